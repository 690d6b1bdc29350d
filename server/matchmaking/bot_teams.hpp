// The sides that play when nobody else is there: data/tables/bot_teams.tsv.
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

constexpr int first_matches = 3;  // of a new player: his opponents grow from each to the next

// One that fits his trophies, but neither the one he met last nor one in a jersey like his. Who has played fewer than
// `first_matches` meets the sides in their order instead, for a beginner's trophies say little.
const BotTeam& bot_for(int trophies, int matches, const std::string& last_team, int jersey);

}  // namespace server
