// The bots' sides: data/tables/bot_teams.tsv, which ./dev sides makes.
#pragma once
#include <string>
#include <vector>

#include "records/matchmaking.hpp"

namespace server {

// Whom a side meets. Strong batters only meet sides that are made for them, which others never meet.
enum class Opponent { anybody, strong_batter, beaten_player };

struct BotTeam {
  std::string id, name, country;
  int trophies = 0;
  Opponent meets = Opponent::anybody;
  records::ProtoTeamConfiguration side;
  std::vector<std::int32_t> look;  // jersey, shoes, emoji, celebration, emblem

  int account() const { return -std::stoi(id) - 1; }  // negative, so never a person's; -1 means none
  records::ProtoPlayerShortInfo profile() const;
};

const std::vector<BotTeam>& bot_teams();

constexpr int beginner_matches = 3;                // of a new player, against ever stronger sides
constexpr std::size_t matches_without_repeat = 5;  // number of matches in which no side comes twice

// Picks a side that fits the player's trophies, preferably one that they have rarely met. A beginner's trophies say
// little, so in the first `beginner_matches`, only the number of matches counts.
// `met_teams`: ids of past opponents, latest last. `own_characters`: the player's, who play for a bot only if there is
// no choice.
const BotTeam& bot_for(Opponent player, int trophies, int matches, const std::vector<std::string>& met_teams,
                       const std::vector<std::int32_t>& own_characters = {});
const BotTeam& captain_from(const std::string& country, int trophies, const std::vector<std::string>& met_teams);

}  // namespace server
