// The career: the sum of a player's matches.
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <map>

#include "engine/runtime/errors.hpp"
#include "engine/runtime/values.hpp"
#include "engine/storage/table.hpp"
#include "records/badges.hpp"
#include "records/objectives.hpp"
#include "server/hub/ended_matches.hpp"
#include "server/master/answers.hpp"
#include "server/master/career.hpp"
#include "server/master/possessions.hpp"
#include "server/orders.hpp"
#include "server/server.hpp"

namespace server {
namespace {

using namespace records;

const bool tables = schema("statistics", R"(
  CREATE TABLE statistics(rid INTEGER PRIMARY KEY REFERENCES accounts, matches INT NOT NULL DEFAULT 0,
    wins INT NOT NULL DEFAULT 0, losses INT NOT NULL DEFAULT 0, streak INT NOT NULL DEFAULT 0,
    best_streak INT NOT NULL DEFAULT 0, high_score INT NOT NULL DEFAULT 0, runs INT NOT NULL DEFAULT 0,
    balls_faced INT NOT NULL DEFAULT 0, fours INT NOT NULL DEFAULT 0, sixes INT NOT NULL DEFAULT 0,
    thirties INT NOT NULL DEFAULT 0, fifties INT NOT NULL DEFAULT 0, hundreds INT NOT NULL DEFAULT 0,
    ducks INT NOT NULL DEFAULT 0, wickets INT NOT NULL DEFAULT 0, runs_given INT NOT NULL DEFAULT 0,
    balls_bowled INT NOT NULL DEFAULT 0, maidens INT NOT NULL DEFAULT 0, hattricks INT NOT NULL DEFAULT 0,
    win_day INT NOT NULL DEFAULT 0, wins_that_day INT NOT NULL DEFAULT 0) STRICT;
  ALTER TABLE statistics ADD COLUMN practised INT NOT NULL DEFAULT 0;
  UPDATE statistics SET practised = min(matches, 1);
  ALTER TABLE statistics ADD COLUMN lost_last INT NOT NULL DEFAULT 0;
  ALTER TABLE statistics ADD COLUMN in_a_row INT NOT NULL DEFAULT 0;
  UPDATE statistics SET in_a_row = -lost_last;
  ALTER TABLE statistics DROP COLUMN lost_last;
)");
const bool initializer_registered = register_account_initializer(
    [](Account& account) { account.db.run("INSERT OR IGNORE INTO statistics(rid) VALUES(?)", account.rid); });

std::int64_t day_number(const Account& account) { return account.now / (24 * 60 * 60); }

// Computed as in the game: in single precision, rounded to two places.
std::string ratio_text(int amount, int divisor, double factor = 1) {
  if (divisor == 0) return std::to_string(amount);
  char text[32];
  std::snprintf(text, sizeof text, "%.2f",
                std::nearbyint(double(float(amount) / float(divisor) * float(factor)) * 100) / 100);
  return text;
}

int read_number(const Text& text, int min, int max) {
  int value = 0;
  check(!text || rt::read_value(*text, value), "not a number: " + text.value_or(""));
  check(value >= min && value <= max, "not a number that a match can bring: " + text.value_or(""));
  return value;
}

ProtoRespPlayerStats add_match(Account& account, const ReqUpdatePlayerStatsProto& match) {
  constexpr int max_value = 1000;  // of any figure, in one match
  check(read_number(match.rId, 0, INT_MAX) == account.rid, "that was somebody else's match");
  const int won = read_number(match.win_Loss, 0, 1), runs = read_number(match.r_Scored, 0, max_value);
  const int wickets = read_number(match.w_Taken, 0, max_value), runs_given = read_number(match.r_Given, 0, max_value);
  const int trophies = read_number(match.trophies, -max_value, max_value);
  account.db.run(
      "UPDATE statistics SET matches = matches + 1, wins = wins + ?1, losses = losses + 1 - ?1,"
      " streak = iif(?1, streak + 1, 0), best_streak = max(best_streak, iif(?1, streak + 1, 0)),"
      " high_score = max(high_score, ?2), runs = runs + ?2, balls_faced = balls_faced + ?3, fours = fours + ?4,"
      " sixes = sixes + ?5, thirties = thirties + (?2 BETWEEN 30 AND 49), fifties = fifties + (?2 BETWEEN 50 AND 99),"
      " hundreds = hundreds + (?2 >= 100), ducks = ducks + ?6, wickets = wickets + ?7, runs_given = runs_given + ?8,"
      " balls_bowled = balls_bowled + ?9, maidens = maidens + ?10, hattricks = hattricks + ?11,"
      " practised = practised + ?12,"
      " in_a_row = iif(?12, in_a_row, iif(?1, max(in_a_row, 0) + 1, min(in_a_row, 0) - 1)) WHERE rid = ?13",
      won, runs, read_number(match.b_Faced, 0, max_value), read_number(match.nof_4s, 0, max_value),
      read_number(match.nof_6s, 0, max_value), read_number(match.ducks, 0, max_value), wickets, runs_given,
      read_number(match.b_Bowled, 0, max_value), read_number(match.maiden, 0, max_value),
      read_number(match.hat_Trick, 0, max_value), read_number(match.is_Tutorial, 0, 1), account.rid);
  if (won && match.IsNormalmatch == "1")
    account.db.run(
        "UPDATE statistics SET wins_that_day = iif(win_day = ?1, wins_that_day, 0) + 1, win_day = ?1 WHERE rid = ?2",
        day_number(account), account.rid);
  const int old_trophies =
      account.db.scalar<int>("SELECT trophies FROM players WHERE rid = ?", account.rid).value_or(0);
  set_trophies(account, std::max(0, old_trophies + trophies));
  const auto ended_at = whole_number(match.ended_at.value_or("0"));
  add_league_cups(account, objectives_met(match), ended_at);
  const bool practised = match.is_Tutorial == "1";
  if (account.server && !practised) on_match_reported(*account.server, account.rid, ended_at, runs_given, wickets);
  // A game reports matches without a server later, but only to the server of its own computer.
  if (account.server && practised && account.server->caller_address.empty()) allow_victory(account.db, account.rid);
  return career(account);
}

// A game whose reports got lost keeps counting, and sends its totals when it starts.
ProtoRespPlayerStats raise_totals(Account& account, const RequestModifyPlayerStats& totals) {
  constexpr int max_value = 1'000'000;
  account.db.run(
      "UPDATE statistics SET wins = max(wins, ?), losses = max(losses, ?), matches = max(matches, ?) WHERE rid = ?",
      read_number(totals.TotalWin, 0, max_value), read_number(totals.TotalLosses, 0, max_value),
      read_number(totals.TotalMatchPlayed, 0, max_value), account.rid);
  return career(account);
}

// COUNT:NUMBER,COUNT:NUMBER, named as on the wire
void set_career(Account& account, const std::string& value) {
  static const std::map<std::string_view, const char*> columns{{"TotalMatchPlayed", "matches"},
                                                               {"TotalWins", "wins"},
                                                               {"TotalLoses", "losses"},
                                                               {"CurrentWinStreak", "streak"},
                                                               {"WinStreak", "best_streak"},
                                                               {"HighestScore", "high_score"},
                                                               {"TotalRuns", "runs"},
                                                               {"TotalBallsFaced", "balls_faced"},
                                                               {"Total4s", "fours"},
                                                               {"Total6s", "sixes"},
                                                               {"TotalWickets", "wickets"},
                                                               {"TotalRunsGiven", "runs_given"},
                                                               {"TotalBallsBowled", "balls_bowled"}};
  for (auto part : rt::split(value)) {
    const auto pair = rt::split(part, ':');
    const auto column = pair.size() == 2 ? columns.find(pair[0]) : columns.end();
    if (column == columns.end()) throw rt::BadArgument(std::string(part), "Not like TotalRuns:990");
    account.db.run("UPDATE statistics SET " + std::string(column->second) + " = ? WHERE rid = ?", whole_number(pair[1]),
                   account.rid);
  }
}

const bool registered = register_account_key("career", set_career) &&
                        handle<ReqUpdatePlayerStatsProto>(ApiEventID::UPDATE_PLAYER_STATS, add_match) &&
                        handle<RequestModifyPlayerStats>(ApiEventID::MODIFY_PLAYER_STATS, raise_totals) &&
                        extend_player_information([](Account& account, ProtoPlayerInformationResponse& all) {
                          all.playerStats = career(account);
                          all.DailyLimitWinCount = std::to_string(
                              account.db
                                  .scalar<int>("SELECT wins_that_day FROM statistics WHERE rid = ? AND win_day = ?",
                                               account.rid, day_number(account))
                                  .value_or(0));
                        });

}  // namespace

ProtoRespPlayerStats career(Account& account) {
  const auto [matches, wins, losses, streak, best_streak, high_score, runs, balls_faced, fours, sixes, thirties,
              fifties, hundreds, ducks, wickets, runs_given, balls_bowled, maidens, hattricks] =
      account.db
          .row<int, int, int, int, int, int, int, int, int, int, int, int, int, int, int, int, int, int, int>(
              "SELECT matches, wins, losses, streak, best_streak, high_score, runs, balls_faced, fours, sixes, "
              "thirties,"
              " fifties, hundreds, ducks, wickets, runs_given, balls_bowled, maidens, hattricks FROM statistics WHERE "
              "rid = ?",
              account.rid)
          .value();
  const auto text = [](int number) { return std::to_string(number); };
  ProtoRespPlayerStats all;
  all.TotalMatchPlayed = text(matches);
  all.TotalWins = text(wins);
  all.TotalLoses = text(losses);
  all.CurrentWinStreak = text(streak);
  all.WinStreak = text(best_streak);
  all.HighestScore = text(high_score);
  all.TotalRuns = text(runs);
  all.TotalBallsFaced = text(balls_faced);
  all.Total4s = text(fours);
  all.Total6s = text(sixes);
  all.TotalDucks = text(ducks);
  all.Total30s = text(thirties);
  all.Total50s = text(fifties);
  all.Total100s = text(hundreds);
  all.TotalWickets = text(wickets);
  all.TotalRunsGiven = text(runs_given);
  all.TotalBallsBowled = text(balls_bowled);
  all.TotalMaidens = text(maidens);
  all.TotalHattrick = text(hattricks);
  all.Average = ratio_text(runs, matches);
  all.TotalStrikeRate = ratio_text(runs, balls_faced, 100);
  all.TotalEconomyRate = ratio_text(runs_given, balls_bowled / 6);
  return all;
}

ProtoAchivementBadge badges(const ProtoRespPlayerStats& career) {
  static const auto thresholds = rt::read_table<Badge>("badges");
  const auto level = [](int Badge::* track, const Text& reached) {
    const int value = std::stoi(reached.value_or("0"));
    return std::to_string(std::ranges::count_if(thresholds, [&](const Badge& one) { return value >= one.*track; }));
  };
  return {level(&Badge::total_runs, career.TotalRuns), level(&Badge::high_score, career.HighestScore),
          level(&Badge::total_wickets, career.TotalWickets), level(&Badge::win_streak, career.WinStreak)};
}

int Accounts::matches(int rid) {
  return db.scalar<int>("SELECT max(matches - practised, 0) FROM statistics WHERE rid = ?", rid).value_or(0);
}
int Accounts::defeats(int rid) {
  return db.scalar<int>("SELECT losses FROM statistics WHERE rid = ?", rid).value_or(0);
}
double Accounts::runs_per_ball(int rid) {
  return db.scalar<double>("SELECT runs * 1.0 / max(balls_faced, 1) FROM statistics WHERE rid = ?", rid).value_or(0);
}
int Accounts::streak(int rid) {
  return db.scalar<int>("SELECT in_a_row FROM statistics WHERE rid = ?", rid).value_or(0);
}

}  // namespace server
