// State of the connections to the servers. The network manager has references to these values under its own names.
#pragma once
#include "engine/engine.hpp"

namespace game {

struct TestLoginStructure {  // a developer's account
  std::string playerId;
  int rid = 0;
  std::string deviceid, token;
  bool isTesting = false;
  SCENE_RECORD(playerId, rid, deviceid, token, isTesting)
};

struct LinkState {
  static bool& uses_servers;  // set by the program before the first scene
  static TestLoginStructure& developer_login;
  static bool& has_master_link_opened;  // since the start of the game
  static bool& uses_backup_servers;     // true while the normal servers are in maintenance
  static std::string& host_name;        // name of the player whose computer runs the servers
  static bool& is_away_on_purpose;      // sharing something or watching an advert doesn't count as leaving the game
};

}  // namespace game
