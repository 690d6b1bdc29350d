// The sides that a player has met, and how it stands between them. One of them is his rival, the first whom he meets on
// his next day unless a person looks for a match.
#pragma once
#include <string>
#include <vector>

#include "server/accounts/database.hpp"
#include "server/matchmaking/bot_teams.hpp"

namespace server {

class Room;

std::vector<std::string> sides_met(Database& db, int rid);  // the last one last
void remember_side(Database& db, int rid, const std::string& team, std::int64_t now);
void remember_result(Database& db, const Room& match);

struct Rivalry {
  const BotTeam* side = nullptr;  // nothing: there is none yet
  std::int64_t comes_from = 0;    // UTC in seconds
};
Rivalry rival_of(Database& db, int rid, std::int64_t now);

}  // namespace server
