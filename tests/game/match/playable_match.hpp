// A matchmaking confirmation that passes validation.
#pragma once
#include "records/matchmaking.hpp"

namespace game {

inline records::ResponseConnectMatchMakingServer playable_match() {
  records::ResponseConnectMatchMakingServer match;
  match.Ms = "mine";
  match.OpponentMs = "his";
  match.isPlayerisMaster = "0";
  match.botMode = "0";
  match.matchFix = "-1";
  match.desiredIpandPort = "127.0.0.1|5000";
  match.protoPlayerShortInfoList.resize(2);
  match.teamConfiguration = {{1, 2, 3, 4, 5, 6, 7, 8}, 5, {}};
  for (auto fielder : {"1", "2", "3", "4", "6", "7"}) match.teamConfiguration.field.push_back({fielder, "3", "0.5"});
  return match;
}

}  // namespace game
