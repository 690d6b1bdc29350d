// The league event: who plays for which team, the cups that their matches add, and what the end of a fixture brings.
#include "records/league.hpp"

#include <algorithm>
#include <array>
#include <numeric>

#include "engine/runtime/errors.hpp"
#include "engine/runtime/random.hpp"
#include "engine/runtime/values.hpp"
#include "records/shared_rules.hpp"
#include "server/master/answers.hpp"
#include "server/master/first_side.hpp"
#include "server/master/league_calendar.hpp"
#include "server/master/possessions.hpp"
#include "server/orders.hpp"

namespace server {
namespace {

using namespace records;
using namespace league;

constexpr int first_league_arena = 2;  // a player's first evenings are without the league

// A player who joins during a round has a place in their team from then on. `cups`: all that they have added; single
// matches are deleted after the round. `result`: what the player is then told.
const bool tables = schema("league", R"(
  CREATE TABLE league_places(rid INT NOT NULL REFERENCES accounts, round INT NOT NULL, team INT NOT NULL,
    from_day INT NOT NULL, reward INT NOT NULL, result TEXT NOT NULL DEFAULT '', PRIMARY KEY(rid, round))
    STRICT, WITHOUT ROWID;
  CREATE INDEX league_places_by_team ON league_places(round, team);
  CREATE TABLE league_cups(rid INT NOT NULL REFERENCES accounts, match_ended INT NOT NULL, cups INT NOT NULL,
    PRIMARY KEY(rid, match_ended)) STRICT, WITHOUT ROWID;
  ALTER TABLE league_places RENAME COLUMN from_day TO since;
  ALTER TABLE league_places ADD COLUMN cups INT NOT NULL DEFAULT 0;
  UPDATE league_places SET cups = (SELECT ifnull(sum(of_day), 0) FROM (SELECT min(sum(league_cups.cups), 5) AS of_day
    FROM league_cups WHERE league_cups.rid = league_places.rid AND match_ended / 345600 = round + 1
    GROUP BY match_ended / 86400));
  DROP INDEX league_places_by_team;
  CREATE INDEX league_places_of_team ON league_places(round, team, since, cups);
)");

std::string text(std::int64_t number) { return std::to_string(number); }
std::string team_name(int team) { return league_teams.at(std::size_t(team)); }

// ---- the player's place

// The rarest character that the player doesn't own, up to those of the next arena, who can't be met elsewhere yet. If
// the player owns them all, it is one of theirs. `last`: the previous reward, which they may have won.
int choose_reward_character(Account& account, int last) {
  const int next_arena = arena(account) + 1;
  auto candidates = characters();
  rt::shuffle(candidates);
  const auto value = [&](const Character& one) {
    const bool is_new = !owns_character(account, one.charId);
    const bool is_beyond_next_arena = is_new && one.unlockArena > next_arena;
    return is_beyond_next_arena || one.charId == last ? -1 : one.rarity + (is_new ? 4 : 0);
  };
  return std::ranges::max_element(candidates, {}, value)->charId;
}

struct Place {
  int team = 0, reward = 0;
};
// The place in the present round, in the same team as before. None if the player can't take part yet.
std::optional<Place> find_or_take_place(Account& account) {
  const int round = round_at(account.now);
  if (const auto place = account.db.row<int, int>("SELECT team, reward FROM league_places WHERE rid = ? AND round = ?",
                                                  account.rid, round))
    return Place{std::get<0>(*place), std::get<1>(*place)};
  const auto last_place = account.db.row<int, int>(
      "SELECT team, reward FROM league_places WHERE rid = ? ORDER BY round DESC LIMIT 1", account.rid);
  if (!last_place && arena(account) < first_league_arena) return {};
  const auto [team, last] = last_place.value_or(std::tuple(account.rid % teams, -1));
  const Place place{team, choose_reward_character(account, last)};
  account.db.run("INSERT INTO league_places(rid, round, team, since, reward) VALUES(?, ?, ?, ?, ?)", account.rid, round,
                 place.team, account.now, place.reward);
  return place;
}

// ---- cups

std::array<int, days> cups_of_player(Account& account, int round) {
  std::array<int, days> all{};
  for (auto& [day, cups] :
       account.db.rows<int, int>("SELECT (match_ended - ?2) / 86400 AS day, min(sum(cups), ?4) FROM league_cups"
                                 " WHERE rid = ?1 AND match_ended >= ?2 AND match_ended < ?3 GROUP BY day",
                                 account.rid, start_of(round), start_of(round + 1), max_league_cups_per_day))
    all[std::size_t(day)] = cups;
  return all;
}
void store_cup_total(Account& account, int round) {  // after each change of the player's cups
  const auto cups = cups_of_player(account, round);
  account.db.run("UPDATE league_places SET cups = ? WHERE rid = ? AND round = ?",
                 std::accumulate(cups.begin(), cups.end(), 0), account.rid, round);
}

// Until a player takes a place, one of the server's own men collects cups there.
std::array<int, teams> cups_of_teams(Account& account, int round) {
  std::array<int, teams> all{};
  for (auto& [team, cups] :
       account.db.rows<int, int>("SELECT team, sum(cups) FROM league_places WHERE round = ? GROUP BY team", round))
    all[std::size_t(team)] = cups;
  for (int team = 0; team < teams; ++team) {
    const auto join_times = account.db.rows<std::int64_t>(
        "SELECT since FROM league_places WHERE round = ? AND team = ? ORDER BY since LIMIT ?", round, team, places);
    for (int place = 0; place < places; ++place) {
      const bool is_joined = place < int(join_times.size());
      const std::int64_t until = is_joined ? std::get<0>(join_times[std::size_t(place)]) : account.now;
      for (int day = 0; day < days; ++day) all[std::size_t(team)] += cups_of_place(place, team, round, day, until);
    }
  }
  return all;
}

// ---- the end of a fixture

constexpr const char* no_reward = "-";  // the fixture brought the player nothing

std::string end_fixture(Account& account, int round, const Place& place) {
  const auto cups = cups_of_teams(account, round);
  const auto own_cups = cups_of_player(account, round);
  const int opponent = opponent_of(place.team, round);
  LeagueResult result{account.now,
                      team_name(place.team),
                      team_name(opponent),
                      cups[std::size_t(place.team)],
                      cups[std::size_t(opponent)],
                      std::accumulate(own_cups.begin(), own_cups.end(), 0)};
  if (result.own_cups == 0 || !result.won()) return no_reward;
  result.character = place.reward;
  result.cards = cards_for_duplicate(account, place.reward);
  give_cards(account, result.character, result.cards);
  return write_json(result);
}

void end_fixtures(Account& account) {
  for (auto& [round, team, reward] : account.db.rows<int, int, int>(
           "SELECT round, team, reward FROM league_places WHERE rid = ? AND round < ? AND result = '' ORDER BY round",
           account.rid, round_at(account.now)))
    account.db.run("UPDATE league_places SET result = ? WHERE rid = ? AND round = ?",
                   end_fixture(account, round, {team, reward}), account.rid, round);
  account.db.run("DELETE FROM league_cups WHERE rid = ? AND match_ended < ?", account.rid,
                 start_of(round_at(account.now)));
}

// ---- what the player is told

using Season = std::vector<std::array<int, teams>>;  // each round's cups, up to the present one

std::vector<LeagueStanding> standings(const Season& season) {
  struct Row {
    int team = 0, points = 0, cups = 0;
  };
  std::vector<Row> all;
  const int played = int(season.size()) - 1;
  for (int team = 0; team < teams; ++team) {
    Row& row = all.emplace_back(Row{team});
    for (int round = 0; round < played; ++round) {
      const auto& cups = season[std::size_t(round)];
      const int own_cups = cups[std::size_t(team)], opponent_cups = cups[std::size_t(opponent_of(team, round))];
      row.points += own_cups > opponent_cups ? 2 : own_cups == opponent_cups ? 1 : 0;
      row.cups += own_cups;
    }
  }
  std::ranges::stable_sort(all, std::ranges::greater(), [](const Row& row) { return std::pair(row.points, row.cups); });
  std::vector<LeagueStanding> table;
  for (const Row& row : all)
    table.push_back(
        {text(int(table.size()) + 1), team_name(row.team), "", text(row.points), text(played), text(row.cups), ""});
  return table;
}

std::string fixtures(const Season& season, int first, const Place& place) {
  std::string all;
  for (int round = first; round < first + rounds; ++round) {
    const auto played = std::size_t(round - first);
    const bool at_home = is_at_home(place.team, round), is_current = played + 1 == season.size();
    const int other = opponent_of(place.team, round), home = at_home ? place.team : other,
              away = at_home ? other : place.team;
    const auto cups = [&](int team) { return played < season.size() ? season[played][std::size_t(team)] : 0; };
    const int reward = is_current ? place.reward : -1;
    all += "(" + text(number_of_match(place.team, round)) + "%" + team_name(home) + "%" + team_name(away);
    for (const std::int64_t field :
         {start_of(round, days - 1), start_of(round + 1), start_of(round), start_of(round, 1), start_of(round, 2),
          std::int64_t(reward), std::int64_t(cups(home)), std::int64_t(cups(away)), std::int64_t(reward)})
      all += "%" + text(field);
    all += "),";
  }
  return all;
}

ResponseCups cups(Account& account, int round, const Place& place, const std::array<int, teams>& team_cups) {
  const int today = day_at(account.now);
  const auto own_cups = cups_of_player(account, round);
  const auto day = [&](int index) {
    return index < today ? "99" : index > today ? "" : text(own_cups[std::size_t(index)]);
  };
  return {day(0),
          day(1),
          day(2),
          day(3),
          text(team_cups[std::size_t(place.team)]),
          text(team_cups[std::size_t(opponent_of(place.team, round))])};
}

ProtoLeague league_answer(Account& account) {
  const auto place = find_or_take_place(account);
  if (!place) return {};
  end_fixtures(account);
  const int round = round_at(account.now), first = season_of(round);
  Season season;
  for (int past_round = first; past_round <= round; ++past_round) season.push_back(cups_of_teams(account, past_round));
  ProtoLeague all{team_name(place->team),
                  fixtures(season, first, *place),
                  standings(season),
                  cups(account, round, *place, season.back()),
                  {}};
  if (const auto last = account.db.scalar<std::string>(
          "SELECT result FROM league_places WHERE rid = ? AND result NOT IN ('', ?) ORDER BY round DESC LIMIT 1",
          account.rid, no_reward)) {
    const auto result = rt::read_json<LeagueResult>(*last);
    if (result.booked_at >= start_of(round)) all.last = result;  // an older result is no news, not even on a new device
  }
  return all;
}

// ---- orders

void set_team(Account& account, const std::string& name) {
  const auto found = std::ranges::find(league_teams, name);
  if (found == league_teams.end()) throw rt::BadArgument(name, "No team of the league, as DUN is one");
  account.db.run(
      "INSERT INTO league_places(rid, round, team, since, reward) VALUES(?, ?, ?, ?, ?)"
      " ON CONFLICT DO UPDATE SET team = excluded.team",
      account.rid, round_at(account.now), found - league_teams.begin(), account.now,
      choose_reward_character(account, -1));
}

void set_cups(Account& account, const std::string& count) {  // that the player has added today
  account.db.run("DELETE FROM league_cups WHERE rid = ? AND match_ended >= ?", account.rid,
                 start_of(round_at(account.now), day_at(account.now)));
  store_cup_total(account, round_at(account.now));
  add_league_cups(account, int(whole_number(count)), account.now);
}

// Pretends that the player's last fixture has just ended this way, and that the player hasn't been told yet. To do so,
// it moves the player to a team with such a result.
void set_last_fixture(Account& account, const std::string& result) {
  if (result != "won" && result != "lost") throw rt::BadArgument(result, "Neither won nor lost");
  const int round = round_at(account.now) - 1;
  for (int day = 0; day < days; ++day)
    account.db.run("INSERT OR REPLACE INTO league_cups VALUES(?, ?, 3)", account.rid, start_of(round, day));
  for (int team = 0; team < teams; ++team) {
    set_team(account, team_name(team));
    account.db.run(
        "INSERT OR REPLACE INTO league_places(rid, round, team, since, reward) SELECT rid, ?, team, 0, reward"
        " FROM league_places WHERE rid = ? AND round = ?",
        round, account.rid, round + 1);
    store_cup_total(account, round);
    const auto cups = cups_of_teams(account, round);
    if ((cups[std::size_t(team)] > cups[std::size_t(opponent_of(team, round))]) != (result == "won")) continue;
    const int won = find_or_take_place(account).value().reward;
    return account.db.run("UPDATE league_places SET reward = ? WHERE rid = ? AND round = ?",
                          choose_reward_character(account, won), account.rid, round + 1);
  }
  throw rt::BadArgument(result, "No team has this result");
}

const bool registered = handle(ApiEventID::LEAGUE, league_answer) && register_account_key("league", set_team) &&
                        register_account_key("cups", set_cups) && register_account_key("fixture", set_last_fixture);

}  // namespace

void add_league_cups(Account& account, int cups, std::int64_t match_ended) {
  constexpr int max_clock_difference = 60;
  if (!find_or_take_place(account) || cups == 0) return;
  if (match_ended <= 0 || match_ended > account.now + max_clock_difference) match_ended = account.now;
  // The player has no place in the next round yet.
  match_ended = std::min(match_ended, start_of(round_at(account.now) + 1) - 1);
  // Whatever a report claims, a finished fixture stays as it is, and a full day takes no more rows.
  account.db.run(
      "INSERT OR IGNORE INTO league_cups SELECT ?1, ?2, ?3"
      " WHERE EXISTS (SELECT 1 FROM league_places WHERE rid = ?1 AND round = ?4 AND result = '') AND"
      " (SELECT total(cups) FROM league_cups WHERE rid = ?1 AND match_ended / 86400 = ?2 / 86400) < ?5",
      account.rid, match_ended, cups, round_at(match_ended), max_league_cups_per_day);
  if (account.db.changed_rows()) store_cup_total(account, round_at(match_ended));
}

std::string league_team(Account& account) {
  const auto place = find_or_take_place(account);
  return place ? team_name(place->team) : "";
}

}  // namespace server
