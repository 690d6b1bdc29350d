// Requests to the matchmaking server, and its answer: an opponent.
#pragma once
#include "records/account.hpp"

namespace records {

// The frames. Event codes are digits. `deviceId` proves that the search is the player's own. `status`: "1" done, "-1"
// more pieces follow, anything else: failed.
struct MessageSendMatchMakingServer {
  Text eventid, rid, sessionId;
  Bytes message;
  Text deviceId;
  JSON_FIELDS(eventid, rid, sessionId, message, deviceId)
};

struct MessageReciveMatchMakingServer {
  Text eventid;
  Bytes message;
  Text status;
  JSON_FIELDS(eventid, message, status)
};

struct MatchMakingUserInfo {
  Text tournamnetId, matchDay, teamInfo, playingWithFriendMatchId, countryModeTeamInfo, currentPlayingXpLevel,
      winPercentage, IsServerInMaintainence, Elixirbudget, LastPlayedBotTeamId;
  JSON_FIELDS(tournamnetId, matchDay, teamInfo, playingWithFriendMatchId, countryModeTeamInfo, currentPlayingXpLevel,
              winPercentage, IsServerInMaintainence, Elixirbudget, LastPlayedBotTeamId)
};

// Numbers are decimal texts, flags "1" or "0". `clan` carries the coins.
struct ProtoPlayerShortInfo {
  Text rId, name, country, trophy, clan, logoid, Jersy, IsPlayerFacebookLoggedIn;
  std::vector<std::int32_t> characters, characterupgradeLevel;
  JSON_FIELDS(rId, name, country, trophy, clan, logoid, Jersy, IsPlayerFacebookLoggedIn, characters,
              characterupgradeLevel)
};

using ProtoFielderPlacement = ProtoFieldType;

struct ProtoTeamConfiguration {
  std::vector<std::int32_t> tmChar;
  std::int32_t wkpId = 0;
  std::vector<ProtoFielderPlacement> field;
  JSON_FIELDS(tmChar, wkpId, field)
};

struct RequestConnectMatchMakingServer {
  Text isFreshGame;
  std::optional<MatchMakingUserInfo> matchMakingInfo;
  std::optional<ProtoTeamConfiguration> teamConfiguration;
  std::vector<std::int32_t> selectedId;
  std::optional<ProtoPlayerShortInfo> protoPlayerShortInfo;
  JSON_FIELDS(isFreshGame, matchMakingInfo, teamConfiguration, selectedId, protoPlayerShortInfo)
};

// `desiredIpandPort` is like "127.0.0.1|7000". `Ms` and `OpponentMs` are the players' ids on the game server.
struct ResponseConnectMatchMakingServer {
  std::vector<ProtoPlayerShortInfo> protoPlayerShortInfoList;
  Text matchFix;
  ProtoTeamConfiguration teamConfiguration;
  std::vector<std::int32_t> selectedId;
  Text Ms, OpponentMs, rid, opponentRid, isPlayerisMaster, botMode, desiredIpandPort, botteamId;
  JSON_FIELDS(protoPlayerShortInfoList, matchFix, teamConfiguration, selectedId, Ms, OpponentMs, rid, opponentRid,
              isPlayerisMaster, botMode, desiredIpandPort, botteamId)
};

}  // namespace records
