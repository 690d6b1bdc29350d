// Records of the player's account and of other players. Amounts are decimal texts, as the servers send them.
#pragma once
#include <map>
#include <string>

#include "engine/engine.hpp"
#include "engine/storage/json.hpp"

namespace game {

struct PlayerInfo {
  int rID = 0;
  std::string playerid;  // empty for a guest
  std::string email, token, clan, country, deviceID;
  std::string name;  // without '%'
  std::string coins, gems, wmqTeam, jersy, logoId, trophies;

  PlayerInfo() = default;
  explicit PlayerInfo(std::string name) : name(std::move(name)) {}
  PlayerInfo(int rID, std::string playerid, std::string deviceID)
      : rID(rID), playerid(std::move(playerid)), deviceID(std::move(deviceID)) {}
  PlayerInfo(int rID, std::string playerid, std::string email, std::string token, std::string clan, std::string country,
             std::string deviceID, std::string name, std::string coins, std::string gems,
             std::string trophies,  // trophies come before the team here
             std::string wmqTeam, std::string jersy, std::string logoId)
      : rID(rID),
        playerid(std::move(playerid)),
        email(std::move(email)),
        token(std::move(token)),
        clan(std::move(clan)),
        country(std::move(country)),
        deviceID(std::move(deviceID)),
        name(std::move(name)),
        coins(std::move(coins)),
        gems(std::move(gems)),
        wmqTeam(std::move(wmqTeam)),
        jersy(std::move(jersy)),
        logoId(std::move(logoId)),
        trophies(std::move(trophies)) {}

  // ---- promised: the game itself calls none of these
  void UpdatePlayerName() {}
};

struct PlayerShortInfo {
  std::string rId;
  std::string name;  // may contain '%'
  std::string country, trophy, clan, logoid, Jersy;
  bool isOpponentLoggedInFacebook = false;
  std::map<int, int> characterupgradelevelDictionary;  // by character ID
  JSON_FIELDS(rId, name, country, trophy, clan, logoid, Jersy, isOpponentLoggedInFacebook,
              characterupgradelevelDictionary)
};

struct RequestOpponentInfo {  // about a match that ended because a player disconnected; "1": yes
  std::string isMatchDisconnected, isPlayerWon, opponentRid, opponentMs, ms, opponentTrophyReward;
  JSON_FIELDS(isMatchDisconnected, isPlayerWon, opponentRid, opponentMs, ms, opponentTrophyReward)
};

struct PlayerGameProgression {
  int isPlayerIsMaster = 0;  // promised: never read
  void AssignData(int master) { isPlayerIsMaster = master; }
};

struct PlayerIdentification {
  int rID = 0;
  std::string playerId;
};

struct PlayerInfoForAuthuntication {
  int rID = 0;
  std::string playerid, oldId, email, deviceID, token, country, isTesting;
  PlayerInfoForAuthuntication() = default;
  PlayerInfoForAuthuntication(int rID, std::string playerid, std::string oldId, std::string deviceID, std::string email,
                              std::string token, std::string country, std::string isTesting)
      : rID(rID),
        playerid(std::move(playerid)),
        oldId(std::move(oldId)),
        email(std::move(email)),
        deviceID(std::move(deviceID)),
        token(std::move(token)),
        country(std::move(country)),
        isTesting(std::move(isTesting)) {}
};

struct PlayerData {
  std::string playername;
  int playerScore = 0;
  std::string mode;
};

struct PlayerLogin : Component {
  bool AutoConnect = false;
  std::uint8_t Version = 1;
  bool ConnectInUpdate = true;

  // ---- promised: the game itself calls none of these
  void ManuallyConnectToRandomGame() {}

  SCENE_CLASS(PlayerLogin)
};

}  // namespace game
