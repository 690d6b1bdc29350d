// The sides that play when nobody else is there: data/tables/bot_teams.tsv, which ./dev sides makes.
#pragma once
#include <string>
#include <vector>

#include "records/matchmaking.hpp"

namespace server {

struct BotTeam {
  std::string id, name, country;
  int trophies = 0;
  records::ProtoTeamConfiguration side;
  std::vector<std::int32_t> look;  // jersey, shoes, emoji, celebration, emblem

  int account() const { return -std::stoi(id) - 1; }  // no person's; -1 means that there is none
  records::ProtoPlayerShortInfo profile() const;
};

const std::vector<BotTeam>& bot_teams();

constexpr int first_matches = 3;      // of a new player: his opponents grow from each to the next
constexpr std::size_t strangers = 5;  // matches in which he meets nobody twice

// One that fits his trophies: whom he has met least often. Who has played fewer than `first_matches` meets the table's
// first sides in their order instead, for a beginner's trophies say little. `met`: his opponents' ids, the last one
// last. `own`: his men, who play for others only if there is no choice.
const BotTeam& bot_for(int trophies, int matches, const std::vector<std::string>& met,
                       const std::vector<std::int32_t>& own = {});
const BotTeam& captain_from(const std::string& country, int trophies, const std::vector<std::string>& met);

}  // namespace server
