#include "server/matchmaking/bot_teams.hpp"

#include <algorithm>
#include <cstdlib>

#include "engine/runtime/random.hpp"
#include "engine/storage/table.hpp"

namespace server {
namespace {

constexpr std::size_t keeper = 4, first_bowler = 7, fitting_teams = 24, choice = 10;

struct Row {
  std::string id, name, country;
  int trophies = 0;
  std::vector<int> characters, positions;
  std::vector<std::string> distances;
  std::vector<int> look;
  TABLE_ROW(id, name, country, trophies, characters, positions, distances, look)
};

BotTeam team(const Row& row) {
  BotTeam team{row.id, row.name, row.country, row.trophies, {}, {row.look.begin(), row.look.end()}};
  team.side.tmChar.assign(row.characters.begin(), row.characters.end());
  team.side.wkpId = row.characters.at(keeper);
  std::size_t next = 0;
  for (std::size_t place = 0; place < row.characters.size(); ++place)
    if (place != keeper && place != first_bowler) {
      team.side.field.push_back(
          {std::to_string(row.characters[place]), std::to_string(row.positions.at(next)), row.distances.at(next)});
      ++next;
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
Teams others(const std::vector<std::string>& met) {
  Teams teams;
  const auto last = met.end() - long(std::min(met.size(), strangers));
  for (auto& team : bot_teams())
    if (std::find(last, met.end(), team.id) == met.end()) teams.push_back(&team);
  return teams;
}

}  // namespace

const BotTeam& bot_for(int trophies, int matches, const std::vector<std::string>& met,
                       const std::vector<std::int32_t>& own) {
  auto teams = others(met);
  if (matches < first_matches) return *nearest(std::move(teams), bot_teams().at(std::size_t(matches)).trophies).front();
  teams = nearest(std::move(teams), trophies);
  teams.resize(std::min(teams.size(), fitting_teams));
  const auto shared = [&](const BotTeam* team) {
    return std::ranges::count_if(own, [&](int man) { return std::ranges::count(team->side.tmChar, man) > 0; });
  };
  std::ranges::stable_sort(teams, {}, shared);
  while (teams.size() > choice && shared(teams.back())) teams.pop_back();
  const auto times = [&](const BotTeam* team) { return std::ranges::count(met, team->id); };
  const auto least = times(std::ranges::min(teams, {}, times));
  std::erase_if(teams, [&](auto* team) { return times(team) != least; });
  return *teams.at(std::size_t(rt::random_int(0, int(teams.size()))));
}

const BotTeam& captain_from(const std::string& country, int trophies, const std::vector<std::string>& met) {
  auto teams = others(met);
  std::erase_if(teams, [&](auto* team) { return team->country != country; });
  return teams.empty() ? bot_for(trophies, first_matches, met) : *nearest(std::move(teams), trophies).front();
}

records::ProtoPlayerShortInfo BotTeam::profile() const {
  records::ProtoPlayerShortInfo info;
  info.rId = std::to_string(account());
  info.name = name, info.country = country, info.trophy = std::to_string(trophies), info.clan = "";
  info.Jersy = std::to_string(look.at(0)), info.logoid = std::to_string(look.at(4));
  info.IsPlayerFacebookLoggedIn = "0";
  info.characters = side.tmChar;
  info.characterupgradeLevel.assign(side.tmChar.size(), 0);
  return info;
}

}  // namespace server
