// Records that travel over the hub during a match.
#pragma once
#include "records/record.hpp"

namespace records {

struct GameEvents {
  enum : std::int32_t {
    FIRST_TIME_JOIN_GAMES = 1,
    JOIN_GAMES = 2,
    LEAVE_GAMES = 3,
    READY_DELIVERY = 4,
    BOTH_READY_DELIVERY = 5,
    GAME_STATE = 6,
    DELIVERY_SELECTED = 7,
    SHOT_SELECTED = 8,
    DELIVERY_OUTCOME = 9,
    MATCH_COMPLETE = 10,
    SELF_READY_DELIVERY = 11,
    SELF_GAME_STATE = 12,
    MATCH_COMPLETE_SPECIAL = 13,
    UPDATE_POSITION = 14,
    REMATCH = 15,
    REMATCH_CONFORMATION = 16,
    CONNECT_REMATCH = 17,
    CONNECTED_REMATCH = 18,
    REJECT_REMATCH = 19,
    EMOJI_CHAT = 100
  };
};

// The text of a refused join, for example after the server was restarted.
constexpr const char* no_such_match = "no such match";
constexpr const char* nobody_won = "-1";  // the winning side of a match without a loser

// Codes from before the hub existed. The game's own bookkeeping still names messages by them.
struct PalvenorServerEvents {
  enum : std::int32_t {
    READY_DELIVERY = 27,
    DELIVERY_SELECTED = 102,
    SPEED_FACTOR_BEING_SELECTED = 103,
    SHOT_SELECTED = 104,
    DELIVERY_OUTCOME = 105
  };
};

// Seconds that a player may still be away.
struct RemainingTime {
  Text userId;
  std::int64_t Time = 0;
  JSON_FIELDS(userId, Time)
};

// A call to the hub, and a message from it. `EventId` is one of GameEvents. The payload is one of the records below, or
// a text.
struct MessageRequest {
  std::int32_t EventId = 0;
  Text UserId, RoomId;
  Bytes MessageByte;
  Text MessageString;
  bool Status = false;
  std::int64_t RemainingTimeoutUser = 0, RemainingTimeOpponent = 0;
  JSON_FIELDS(EventId, UserId, RoomId, MessageByte, MessageString, Status, RemainingTimeoutUser, RemainingTimeOpponent)
};

struct MessageResponse {
  std::int32_t EventId = 0;
  Text UserId;
  Bytes MessageByte;
  Text MessageString;
  bool Status = false;
  std::optional<std::vector<records::RemainingTime>> RemainingTime;
  JSON_FIELDS(EventId, UserId, MessageByte, MessageString, Status, RemainingTime)
};

struct MessageTest {
  Text EventId, UserId, RoomId;
  JSON_FIELDS(EventId, UserId, RoomId)
};

struct RequestFirstTimeJoinGame {
  Text UserId, OpponentId, MasterId;
  bool IsPlayerIsMaster = false, IsOpponentIsBot = false;
  Text UserRId, OpponentRId;
  JSON_FIELDS(UserId, OpponentId, MasterId, IsPlayerIsMaster, IsOpponentIsBot, UserRId, OpponentRId)
};

using RequestJoinGame = RequestFirstTimeJoinGame;

struct ResponseJoinGame {
  Text UserId, OpponentId, MasterId;
  bool IsPlayerIsMaster = false, IsOpponentIsBot = false;
  std::int64_t RemainingTimeOfOpponent = 0;
  bool OpponentCame = false;
  Text IsOpponentSentReadyDelivery;
  JSON_FIELDS(UserId, OpponentId, MasterId, IsPlayerIsMaster, IsOpponentIsBot, RemainingTimeOfOpponent, OpponentCame,
              IsOpponentSentReadyDelivery)
};

struct ResponseFirstTimeJoinGame {
  Text UserId, OpponentId, MasterId;
  bool IsPlayerIsMaster = false, IsOpponentIsBot = false;
  std::int64_t RemainingTimeOfOpponent = 0;
  bool OpponentCame = false;
  JSON_FIELDS(UserId, OpponentId, MasterId, IsPlayerIsMaster, IsOpponentIsBot, RemainingTimeOfOpponent, OpponentCame)
};

// Ready for the next ball, with this side's view of the match. Indices are character ids.
struct RequestReadyDelivery {
  std::int32_t TotalBallsCompletedInCurrentOver = 0;
  Text IsPlayerIsBatting;
  std::int32_t DeliveryResult = 0;
  Text IsOpponentisBot;
  float FielderSimulationtime = 0;
  Text CurrentBallkey;
  std::int32_t BatsManIndex = 0, NonStrikerIndex = 0, BowlerIndex = 0, CurrentInnings = 0;
  bool IsReviewUsed = false;
  JSON_FIELDS(TotalBallsCompletedInCurrentOver, IsPlayerIsBatting, DeliveryResult, IsOpponentisBot,
              FielderSimulationtime, CurrentBallkey, BatsManIndex, NonStrikerIndex, BowlerIndex, CurrentInnings,
              IsReviewUsed)
};

struct PlayedBall {
  std::int32_t Innings = 0, BatsManIndex = 0, BowlerIndex = 0, DeliveryResult = 0;
  JSON_FIELDS(Innings, BatsManIndex, BowlerIndex, DeliveryResult)
};

// Both players are ready, and this is the score that counts. In the first innings `TargetScore` is -1 and
// `FirstInningsWickets` 0.
struct ResponseBothReadyDelivery {
  std::int32_t Over = 0, CurrentBallsCompleted = 0, CurrentScore = 0, Wickets = 0, TargetScore = 0;
  std::vector<std::int32_t> deliveryOutcomeListOfAOver;
  std::int32_t BatsManIndex = 0, NonStrikerIndex = 0, BowlerIndex = 0;
  bool IsReviewUsed = false;
  std::int32_t FirstInningsWickets = 0;
  std::vector<std::int32_t> Batted;  // in this innings, including the present two
  std::vector<PlayedBall> Played;    // in this match, because a restarted game has forgotten them
  JSON_FIELDS(Over, CurrentBallsCompleted, CurrentScore, Wickets, TargetScore, deliveryOutcomeListOfAOver, BatsManIndex,
              NonStrikerIndex, BowlerIndex, IsReviewUsed, FirstInningsWickets, Batted, Played)
};

// After a reconnection: what this side still waits for (a GameEvents code, or -1).
struct RequestGameState {
  bool IsGameCycleCompleted = false;
  std::int32_t ExpectedEvent = 0;
  Bytes RequestReadyDeliveryMessage;
  JSON_FIELDS(IsGameCycleCompleted, ExpectedEvent, RequestReadyDeliveryMessage)
};

struct ResponseGameState {
  std::int32_t Over = 0, CurrentBallsCompleted = 0, CurrentScore = 0, Wickets = 0, TargetScore = 0;
  std::vector<std::int32_t> deliveryOutcomeListOfAOver;
  std::int32_t BatsManIndex = 0, NonStrikerIndex = 0, BowlerIndex = 0;
  JSON_FIELDS(Over, CurrentBallsCompleted, CurrentScore, Wickets, TargetScore, deliveryOutcomeListOfAOver, BatsManIndex,
              NonStrikerIndex, BowlerIndex)
  ResponseBothReadyDelivery GetResponseDelivery() const {
    return {Over,         CurrentBallsCompleted, CurrentScore, Wickets, TargetScore, deliveryOutcomeListOfAOver,
            BatsManIndex, NonStrikerIndex,       BowlerIndex};
  }
};

struct MessageListOfString {
  std::vector<std::string> msg;
  JSON_FIELDS(msg)
};

// The last message of a kind, kept for sending it again.
struct EventSendStructure {
  std::int32_t eventid = 0;
  Bytes message;
  Text timeStamp;
  JSON_FIELDS(eventid, message, timeStamp)
};

struct MessageListOfInt {
  std::vector<std::int32_t> msg;
  JSON_FIELDS(msg)
};

// The game server's frames from before the hub existed.
struct MessageReceiveGameServer {
  std::int32_t messageType = 0, eventid = 0;
  Text timeStamp;
  Bytes message;
  float opponentReconnectingTimeRemaining = 0;
  JSON_FIELDS(messageType, eventid, timeStamp, message, opponentReconnectingTimeRemaining)
};

struct MessageSendNewGameServer {
  std::int32_t messageType = 0, eventid = 0;
  Text ms, timeStamp;
  Bytes message;
  float userReconnectingTimeRemaining = 0;
  Text subTimeStamp;
  JSON_FIELDS(messageType, eventid, ms, timeStamp, message, userReconnectingTimeRemaining, subTimeStamp)
};

}  // namespace records
