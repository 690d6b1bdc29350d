#include "server/matchmaking/bot_teams.hpp"

#include <algorithm>
#include <cstdlib>

#include "engine/runtime/random.hpp"
#include "engine/storage/table.hpp"
#include "records/jerseys.hpp"

namespace server {
namespace {

constexpr std::size_t keeper = 4, first_bowler = 7, fitting_teams = 4;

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

const BotTeam& bot_for(int trophies, int matches, const std::string& last_team, int jersey) {
  std::vector<const BotTeam*> teams;
  for (auto& team : bot_teams())
    if (!records::is_jersey(jersey) || records::apart(team.look.at(0), jersey) > records::told_apart)
      teams.push_back(&team);
  if (matches < first_matches) {
    const auto next = std::size_t(matches);
    return *teams.at(teams.at(next)->id == last_team ? next + 1 : next);  // he has changed his jersey
  }
  std::erase_if(teams, [&](auto* team) { return team->id == last_team; });
  std::ranges::stable_sort(teams, {}, [&](auto* team) { return std::abs(team->trophies - trophies); });
  return *teams.at(rt::random_int(0, int(std::min(fitting_teams, teams.size()))));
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
