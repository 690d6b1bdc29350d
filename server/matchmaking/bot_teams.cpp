#include "server/matchmaking/bot_teams.hpp"

#include <algorithm>
#include <cstdlib>

#include "engine/runtime/random.hpp"
#include "engine/storage/table.hpp"

namespace server {
namespace {

constexpr std::size_t keeper_index = 4, first_bowler_index = 7, fitting_teams = 24, min_choice = 10;

struct Row {
  std::string id, name, country;
  int trophies = 0;
  std::vector<int> characters, positions;
  std::vector<std::string> distances;
  std::vector<int> look;
  int meets = 0;
  TABLE_ROW(id, name, country, trophies, characters, positions, distances, look, meets)
};

BotTeam team(const Row& row) {
  BotTeam team{
      row.id, row.name, row.country, row.trophies, Opponent(row.meets), {}, {row.look.begin(), row.look.end()}};
  team.side.tmChar.assign(row.characters.begin(), row.characters.end());
  team.side.wkpId = row.characters.at(keeper_index);
  std::size_t next_fielder = 0;
  for (std::size_t place = 0; place < row.characters.size(); ++place)
    if (place != keeper_index && place != first_bowler_index) {
      team.side.field.push_back({std::to_string(row.characters[place]), std::to_string(row.positions.at(next_fielder)),
                                 row.distances.at(next_fielder)});
      ++next_fielder;
    }
  return team;
}

}  // namespace

const std::vector<BotTeam>& bot_teams() {
  static const auto teams = [] {
    std::vector<BotTeam> list;
    for (auto& row : rt::read_table<Row>("bot_teams")) list.push_back(team(row));
    return list;
  }();
  return teams;
}

namespace {

using Teams = std::vector<const BotTeam*>;

Teams nearest(Teams teams, int trophies) {
  std::ranges::stable_sort(teams, {}, [&](auto* team) { return std::abs(team->trophies - trophies); });
  return teams;
}
// Leaves out the sides of the player's last matches.
Teams teams_not_met_lately(const std::vector<std::string>& met) {
  Teams teams;
  const auto recent = met.end() - long(std::min(met.size(), matches_without_repeat));
  for (auto& team : bot_teams())
    if (std::find(recent, met.end(), team.id) == met.end()) teams.push_back(&team);
  return teams;
}
bool suits(Opponent player, const BotTeam& team) {
  return player == Opponent::anybody ? team.meets != Opponent::strong_batter : team.meets == player;
}

}  // namespace

const BotTeam& bot_for(Opponent player, int trophies, int matches, const std::vector<std::string>& met_teams,
                       const std::vector<std::int32_t>& own_characters) {
  auto teams = teams_not_met_lately(met_teams);
  std::erase_if(teams, [&](auto* team) { return !suits(player, *team); });
  if (matches < beginner_matches && player != Opponent::strong_batter)
    return *nearest(std::move(teams), bot_teams().at(std::size_t(matches)).trophies).front();
  teams = nearest(std::move(teams), trophies);
  teams.resize(std::min(teams.size(), fitting_teams));
  const auto shared_characters = [&](const BotTeam* team) {
    return std::ranges::count_if(own_characters,
                                 [&](int character) { return std::ranges::count(team->side.tmChar, character) > 0; });
  };
  std::ranges::stable_sort(teams, {}, shared_characters);
  while (teams.size() > min_choice && shared_characters(teams.back())) teams.pop_back();
  const auto times_met = [&](const BotTeam* team) { return std::ranges::count(met_teams, team->id); };
  const auto fewest = times_met(std::ranges::min(teams, {}, times_met));
  std::erase_if(teams, [&](auto* team) { return times_met(team) != fewest; });
  return *teams.at(std::size_t(rt::random_int(0, int(teams.size()))));
}

const BotTeam& captain_from(const std::string& country, int trophies, const std::vector<std::string>& met_teams) {
  auto teams = teams_not_met_lately(met_teams);
  std::erase_if(teams, [&](auto* team) { return team->country != country; });
  return teams.empty() ? bot_for(Opponent::anybody, trophies, beginner_matches, met_teams)
                       : *nearest(std::move(teams), trophies).front();
}

records::ProtoPlayerShortInfo BotTeam::profile() const {
  records::ProtoPlayerShortInfo info;
  info.rId = std::to_string(account());
  info.name = name;
  info.country = country;
  info.trophy = std::to_string(trophies);
  info.clan = "";
  info.Jersy = std::to_string(look.at(0));
  info.logoid = std::to_string(look.at(4));
  info.IsPlayerFacebookLoggedIn = "0";
  info.characters = side.tmChar;
  info.characterupgradeLevel.assign(side.tmChar.size(), 0);
  return info;
}

}  // namespace server
