// Friends, referrals, leaderboards.
#pragma once
#include "records/record.hpp"

namespace records {

// As 0 isn't written, a request with number 0 has no bytes at all, and the reader gets 0 as the
// default. Number 300 gives the bytes 08 AC 02.
struct RequestAddOrRemoveFriend {
  std::int32_t FriendRid = 0;
  JSON_FIELDS(FriendRid)
};

struct ProtoFriend {
  std::int32_t Rid = 0;
  Text Username, CurrentLevel, Country, InGameStatus;
  std::int32_t EmblemId = 0, JerseyId = 0;
  Text OneSignalId, FbId;
  std::int32_t Medium = 0;
  JSON_FIELDS(Rid, Username, CurrentLevel, Country, InGameStatus, EmblemId, JerseyId, OneSignalId, FbId, Medium)
};

// Each friend is a nested record under number 1. An empty list gives present but empty bytes,
// which read back as an empty list, while absent bytes are an error.
struct ProtoFriendList {
  std::vector<ProtoFriend> friends;
  JSON_FIELDS(friends)
};

struct RequestCurrentFriendOnlineList {
  std::int32_t Max = 0;
  JSON_FIELDS(Max)
};

struct ProtoFBInfoUpdateRequest {
  // Plain strings, so each is written under number 1, even an empty one. Reading fails at more
  // than 10,000.
  std::vector<std::string> FriendFbIDs;
  JSON_FIELDS(FriendFbIDs)
};

struct ProtoFBIdUpdateRequest {
  Text FBId;
  JSON_FIELDS(FBId)
};

struct FriendOrOnlineListOrProfilePicReq {
  std::int32_t RId = 0;
  JSON_FIELDS(RId)
};

// A PNG as Base64, with "_" in place of "/".
struct ProfilePictureUpdateRequest {
  std::int32_t RId = 0;
  // Text, not Bytes: the Base64 characters themselves travel, and "_" must become "/" again before
  // an ordinary decoder gets them.
  Text ProfilePicture;
  JSON_FIELDS(RId, ProfilePicture)
};

struct RequestDashboardOpen {
  std::int32_t MaxOnline = 0;
  Text OnesignalId;
  JSON_FIELDS(MaxOnline, OnesignalId)
};

// The statistics and `OnlineString` are JSON texts.
struct ResponseOnDashboardOpen {
  // These need a second step, read_json(), which takes an absent text for an empty one.
  Text RefferalCode, OneSignalId, RefferalCodeStats, OnlineString, OldRefferalCodeStats;
  bool GotReward = false;
  JSON_FIELDS(RefferalCode, OneSignalId, RefferalCodeStats, OnlineString, OldRefferalCodeStats, GotReward)
};

struct RequestUpdateOneSignalId {
  Text OneSignalId;
  JSON_FIELDS(OneSignalId)
};

struct RequestVerifyReferralCode {
  Text ReferralCode;
  JSON_FIELDS(ReferralCode)
};

struct RequestUpdateReferralCodeStats {
  Text ReferredRidsString;
  JSON_FIELDS(ReferredRidsString)
};

struct PlayWithFriend {
  Text MatchId;
  JSON_FIELDS(MatchId)
};

// Has the same bytes as PlayWithFriend, a text under number 1. So the bytes don't tell the two
// apart; the reader must know which one it expects.
struct ProtoRegisterPlayWithFriend {
  Text MatchId;
  JSON_FIELDS(MatchId)
};

struct ProtoLeaderboard {
  Text Rid, Rank, Name, Country, Trophies, NumberOfMatchPlayed, Emblem, Jersey, PlayerXpLevel;
  JSON_FIELDS(Rid, Rank, Name, Country, Trophies, NumberOfMatchPlayed, Emblem, Jersey, PlayerXpLevel)
};

struct ProtoBigLeaderboardInfo {
  // Written even if all its texts are absent: then it is the two bytes 0A 00, a tag and the length
  // 0.
  ProtoLeaderboard MyRank;
  std::vector<ProtoLeaderboard> TopRanks, ArroundMeRank;
  JSON_FIELDS(MyRank, TopRanks, ArroundMeRank)
};

// Not a shortened ProtoBigLeaderboardInfo: ArroundMeRank has number 2 here but 3 there. Bytes of
// the big one, read as this, would put the top ranks into ArroundMeRank and skip the real ones.
struct ProtoMiniLeaderboardInfo {
  ProtoLeaderboard MyRank;
  std::vector<ProtoLeaderboard> ArroundMeRank;
  JSON_FIELDS(MyRank, ArroundMeRank)
};

// ---- as JSON text

struct Friend {
  std::int32_t rID = 0;  // the account's number
  std::string username, current_level, country;
  std::string in_game_status;  // "1": online; "2": in a match; anything else: offline
  std::int32_t emblem_id = 0;
  std::string one_signal_id;  // where push texts reach them
  std::int32_t jersey_id = 0;
  std::string fbID;         // id in the social network; may be empty
  std::int32_t medium = 0;  // how they met; only 0 and 1 allow the network's picture
  // The order differs from ProtoFriend: the seventh member is one_signal_id here and JerseyId
  // there. So copy between them by name, not by position.
  JSON_FIELDS(rID, username, current_level, country, in_game_status, emblem_id, one_signal_id, jersey_id, fbID, medium)
};

struct FriendList {
  std::vector<Friend> friend_list;
  JSON_FIELDS(friend_list)
};

struct OneSignalIDResponse {
  std::int32_t rID = 0;
  std::string one_signal_id;
  JSON_FIELDS(rID, one_signal_id)
};

struct CurrentFriendOnlineList {
  std::int32_t rID = 0, max = 0;
  JSON_FIELDS(rID, max)
};

// The player on this server who can become an opponent soonest.
struct PossibleOpponent {
  // `does` carries these as 0 to 3, so a new state belongs at the end; in the middle it would
  // change the meaning of the later ones for a program that isn't updated.
  enum { none, in_match, idle, searching };
  std::string name;
  std::int32_t does = none;
  JSON_FIELDS(name, does)
};

struct CurrentFriendOnlineListResponse {
  std::vector<CurrentFriendOnlineList> OnlineList;
  std::int32_t maxNumber = 0;
  // A plain record, so it always exists. If nobody fills it, the name is empty and `does` is none.
  PossibleOpponent company;
  JSON_FIELDS(OnlineList, maxNumber, company)
};

struct Referrals {
  std::int32_t rid = 0, reward_collected = 0;
  std::int64_t timestamp = 0;
  JSON_FIELDS(rid, reward_collected, timestamp)
};

struct ReferralCodeStats {
  std::int32_t no_of_times_used = 0, is_already_referred = 0;
  std::vector<Referrals> referred_rids;
  JSON_FIELDS(no_of_times_used, is_already_referred, referred_rids)
};

struct GetRefferalCodeResponse {
  std::string referral_code;
  ReferralCodeStats referral_code_stats;
  JSON_FIELDS(referral_code, referral_code_stats)
};

struct UpdateReferalStats {
  std::vector<Referrals> referred_rids;
  JSON_FIELDS(referred_rids)
};

// Leaderboards as the game stores them.
struct ReceivedStat {
  // In the order of ProtoLeaderboard, but a std::string can't be absent: an absent Text that is
  // converted becomes an empty one, and the difference is lost.
  std::string rID, rank, name, country, trophies, numberOfMatchPlayed, emblem, jersey, playerxplevel;
  JSON_FIELDS(rID, rank, name, country, trophies, numberOfMatchPlayed, emblem, jersey, playerxplevel)
};

struct ReceivedItem {
  ReceivedStat myRank;
  std::vector<ReceivedStat> topRanks, arroundMeRank;
  JSON_FIELDS(myRank, topRanks, arroundMeRank)
};

struct ReceivedMiniBoardItem {
  ReceivedStat myRank;
  std::vector<ReceivedStat> arroundMeRank;
  JSON_FIELDS(myRank, arroundMeRank)
};

}  // namespace records
