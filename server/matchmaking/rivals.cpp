/*
 * Keeps two records of each player in the database: the bots' sides that he met, in order, and how
 * many matches he won and lost against each side. remember_side and remember_result write them.
 * rival_of works out the rival from both records and the trophies at each call, so no choice of a
 * rival is stored here. The client gets the duels and the rival as the answer to RIVALS, while the
 * account key "rival" rewrites both records to bring about a certain rival.
 */
#include "server/matchmaking/rivals.hpp"

#include <algorithm>
#include <cstdlib>
#include <ctime>
#include <ranges>

#include "engine/runtime/errors.hpp"
#include "engine/runtime/values.hpp"
#include "records/rivals.hpp"
#include "server/hub/room.hpp"
#include "server/master/answers.hpp"
#include "server/orders.hpp"
#include "server/server.hpp"

namespace server {
namespace {

using namespace records;

// SQLite numbers a new row above all that exist, so the order of numbers is the order of meetings.
// sides_met may hold a side several times, but duels has one row for a player and a side: the
// upsert in remember_result relies on that key.
const bool tables = schema("sides_met", R"(
  CREATE TABLE sides_met(number INTEGER PRIMARY KEY, rid INT NOT NULL REFERENCES accounts, team TEXT NOT NULL) STRICT;
  CREATE INDEX sides_met_by_rid ON sides_met(rid);
  ALTER TABLE sides_met ADD COLUMN met_at INT NOT NULL DEFAULT 0;
  CREATE TABLE duels(rid INT NOT NULL REFERENCES accounts, team TEXT NOT NULL, won INT NOT NULL, lost INT NOT NULL,
    last INT NOT NULL, PRIMARY KEY(rid, team)) STRICT, WITHOUT ROWID;
)");

std::vector<Duel> duels(Database& db, int rid) {
  std::vector<Duel> all;
  for (auto& [team, won, lost, last] :
       db.rows<std::string, int, int, int>("SELECT team, won, lost, last FROM duels WHERE rid = ?", rid))
    all.push_back({team, won, lost, Duel::Last(last)});
  return all;
}

std::int64_t midnight_after(std::int64_t moment) {  // where the server is: it stands in the players' home
  const std::time_t seconds = moment;
  std::tm day{};
  localtime_r(&seconds, &day);
  // mktime carries surplus days into the next month: 31 January becomes the 32nd, and that 1
  // February, 0:00.
  ++day.tm_mday;
  // With -1, mktime finds out by itself whether summer time applies at that midnight. It may
  // differ from the moment given.
  day.tm_hour = day.tm_min = day.tm_sec = 0, day.tm_isdst = -1;
  return std::mktime(&day);
}

// In the last over, 40 runs against 46 are narrow, 40 against 47 aren't. It doesn't matter here
// who won.
bool narrow(const Score& score) {  // decided in the last over, by no more than one hit
  return score.now().overs >= overs_a_match - 1 && std::abs(score.first().runs - score.now().runs) <= 6;
}

ProtoRivals tell(Account& account) {
  ProtoRivals all;
  const Rivalry rival = rival_of(account.db, account.rid, account.now);
  for (const Duel& duel : duels(account.db, account.rid)) {
    const auto side = std::ranges::find(bot_teams(), duel.team, &BotTeam::id);
    // A duel with a side that isn't in the list of bots is left out, as there is no account to
    // name.
    if (side == bot_teams().end()) continue;
    all.met.push_back({side->account(), duel.won, duel.lost});
  }
  if (!rival.side) return all;
  all.rival = rival.side->profile(), all.comes_from = rival.comes_from;
  return all;
}

void set_rival(Account& account, const std::string& value) {  // SIDE,WON,LOST: comes today
  const auto parts = rt::split(value);
  // Anything but three parts counts as an unknown side, so one check refuses both before the
  // database changes.
  const auto side = parts.size() == 3 ? std::ranges::find(bot_teams(), parts[0], &BotTeam::id) : bot_teams().end();
  if (side == bot_teams().end()) throw rt::BadArgument(value, "Not like 126,2,1");
  account.db.run("DELETE FROM sides_met WHERE rid = ?", account.rid);
  account.db.run("DELETE FROM duels WHERE rid = ?", account.rid);
  // Time 0 puts the last meeting in 1970, so midnight_after returns a moment long past.
  remember_side(account.db, account.rid, side->id, 0);
  // Takes one more than strangers because the chosen side may be among them, and is then skipped.
  for (const BotTeam& other : bot_teams() | std::views::take(strangers + 1))
    if (other.id != side->id) remember_side(account.db, account.rid, other.id, 0);
  const auto won = whole_number(parts[1]), lost = whole_number(parts[2]);
  // "126,2,1" is stored as hardly won, "126,1,2" as lost last. A tie counts as hardly won.
  account.db.run("INSERT INTO duels VALUES(?, ?, ?, ?, ?)", account.rid, side->id, won, lost,
                 int(lost > won ? Duel::lost_last : Duel::hardly_won));
}
const bool registered = answer(ApiEventID::RIVALS, tell) && account_key("rival", set_rival);

}  // namespace

// A side that was met twice is listed twice.
std::vector<std::string> sides_met(Database& db, int rid) {
  std::vector<std::string> met;
  for (auto& [team] : db.rows<std::string>("SELECT team FROM sides_met WHERE rid = ? ORDER BY number", rid))
    met.push_back(team);
  return met;
}
void remember_side(Database& db, int rid, const std::string& team, std::int64_t now) {
  constexpr int remembered = 60;  // matches: who hasn't come since is new again
  db.run("INSERT INTO sides_met(rid, team, met_at) VALUES(?, ?, ?)", rid, team, now);
  // The offset skips the latest 60 rows and finds the 61st, which goes with all older ones. With
  // fewer rows the subquery is NULL, so the comparison holds for none and nothing is deleted.
  db.run(
      "DELETE FROM sides_met WHERE rid = ? AND number <="
      " (SELECT number FROM sides_met WHERE rid = ? ORDER BY number DESC LIMIT 1 OFFSET ?)",
      rid, rid, remembered);
}

// The match must have its result already, as that is read before the first check. Matches without
// a bot or without a winner change nothing.
void remember_result(Database& db, const Room& match) {
  const auto& seats = match.seats();
  const auto bot = std::ranges::find(seats, true, &Room::Seat::bot);
  const std::string& winner = match.result()->front();
  if (bot == seats.end() || winner == nobody_won) return;
  const auto side = std::ranges::find(bot_teams(), bot->account, &BotTeam::account);
  if (side == bot_teams().end()) return;
  // "0" means that the master won. So the player lost if the bot is master and "0" won, or if the
  // bot isn't master and "0" didn't win.
  const bool lost = (&match.master() == &*bot) == (winner == "0");
  const auto last = lost ? Duel::lost_last : narrow(match.score()) ? Duel::hardly_won : Duel::clearly_won;
  // After 2 victories and 1 defeat, another defeat adds 0 and 1, which makes 2 and 2. Only the
  // latest outcome is kept in last.
  db.run(
      "INSERT INTO duels VALUES(?1, ?2, 1 - ?3, ?3, ?4)"
      " ON CONFLICT DO UPDATE SET won = won + excluded.won, lost = lost + excluded.lost, last = excluded.last",
      match.opponent(bot->id)->account, side->id, int(lost), int(last));
}

Rivalry rival_of(Database& db, int rid, std::int64_t now) {
  // A clock that was ahead for a while keeps nobody away.
  const auto last = db.one<std::int64_t>("SELECT max(met_at) FROM sides_met WHERE rid = ? AND met_at <= ?", rid, now);
  const int trophies = db.one<int>("SELECT trophies FROM players WHERE rid = ?", rid).value_or(0);
  // Who has met nobody gets a time in 1970, so the date holds no rival back.
  return {rival_for(trophies, sides_met(db, rid), duels(db, rid)), midnight_after(last.value_or(0))};
}

}  // namespace server
