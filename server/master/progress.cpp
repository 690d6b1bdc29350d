// What a player is working towards: XP, badges, power-ups, daily rewards.
#include <algorithm>
#include <array>
#include <limits>

#include "engine/runtime/errors.hpp"
#include "engine/runtime/values.hpp"
#include "records/account.hpp"
#include "records/xp_level_data.hpp"
#include "server/master/answers.hpp"
#include "server/master/career.hpp"
#include "server/master/possessions.hpp"
#include "server/orders.hpp"

namespace server {
namespace {

using namespace records;

// Stores XP, power-ups and daily times, and puts them into the player information; it also creates
// the tables of quests and chests. The initializer makes the rows that the readers here take for
// granted. Times are absolute seconds, measured against `account.now`: a boost runs while its
// `_until` lies ahead, and the daily reward is open once `reward_at` is reached. Reported XP goes
// through `add_xp`, which may raise the level and then hands out the rewards for it.
constexpr std::int64_t unlimited_cards_seconds = 4 * 60 * 60;  // for so long no match tires a new player's characters

// `target` in `xp` follows from `level`, so whatever writes the level must write the target with
// it. `badges` is dropped at the end because badges are computed from the career and need no
// table.
const bool tables = schema("progress", R"(
  CREATE TABLE xp(rid INTEGER PRIMARY KEY REFERENCES accounts, xp INT NOT NULL, level INT NOT NULL,
    target INT NOT NULL) STRICT;
  CREATE TABLE badges(rid INTEGER PRIMARY KEY REFERENCES accounts, runs INT NOT NULL, high_score INT NOT NULL,
    wickets INT NOT NULL, streak INT NOT NULL) STRICT;
  CREATE TABLE power_ups(rid INTEGER PRIMARY KEY REFERENCES accounts, super_balls INT NOT NULL,
    super_shots INT NOT NULL, double_xp_until INT NOT NULL, infinite_cards_until INT NOT NULL,
    bounce_indicators INT NOT NULL) STRICT;
  CREATE TABLE quests(rid INT NOT NULL REFERENCES accounts, slot INT NOT NULL, objective INT NOT NULL,
    target INT NOT NULL, progress INT NOT NULL DEFAULT 0, claimed INT NOT NULL DEFAULT 0,
    PRIMARY KEY(rid, slot)) STRICT, WITHOUT ROWID;
  CREATE TABLE chests(rid INT NOT NULL REFERENCES accounts, slot INT NOT NULL, kind INT NOT NULL DEFAULT -1,
    opens_at INT NOT NULL DEFAULT -1, arena INT NOT NULL DEFAULT -1, PRIMARY KEY(rid, slot)) STRICT, WITHOUT ROWID;
  CREATE TABLE chest_cycle(rid INTEGER PRIMARY KEY REFERENCES accounts, last INT NOT NULL) STRICT;
  CREATE TABLE daily(rid INTEGER PRIMARY KEY REFERENCES accounts, next_reward INT NOT NULL, reward_at INT NOT NULL,
    spin_at INT NOT NULL, super_over_at INT NOT NULL) STRICT;
  DROP TABLE badges;
)");

// The inserts only provide starting values: an account that has its rows keeps them. When this
// runs again for such an account, the update at the end is the one statement that can change
// something.
const bool initializer_registered = register_account_initializer([](Account& account) {
  auto& db = account.db;
  db.run("INSERT OR IGNORE INTO xp VALUES(?, 0, 0, 20)", account.rid);
  // In the order of the columns: five super balls, five super shots, no double XP since 0 lies in
  // the past, unlimited cards for four hours, five bounce indicators.
  db.run("INSERT OR IGNORE INTO power_ups VALUES(?, 5, 5, 0, ?, 5)", account.rid,
         account.now + unlimited_cards_seconds);
  for (int slot = 0; slot < 4; ++slot)
    db.run("INSERT OR IGNORE INTO chests(rid, slot) VALUES(?, ?)", account.rid, slot);
  db.run("INSERT OR IGNORE INTO chest_cycle VALUES(?, -1)", account.rid);
  db.run("INSERT OR IGNORE INTO daily VALUES(?, 0, 0, 0, 0)", account.rid);  // the first reward is open
  // If the clock was set back, nobody waits longer than a full period. Each subject limits its own times.
  db.run(
      "UPDATE daily SET reward_at = min(reward_at, ?2), spin_at = min(spin_at, ?2),"
      " super_over_at = min(super_over_at, ?2) WHERE rid = ?1",
      account.rid, next_daily_reset(account));
});

std::string text(std::int64_t number) { return std::to_string(number); }

// The present time goes along with the stored ones, so that a client can work out the waiting time
// without trusting its own clock.
std::string daily_activity(Account& account) {
  const auto [next, reward_at, spin_at, super_over_at] =
      account.db
          .row<int, std::int64_t, std::int64_t, std::int64_t>(
              "SELECT next_reward, reward_at, spin_at, super_over_at FROM daily WHERE rid = ?", account.rid)
          .value();
  return write_json(
      Resp24HourActivity{text(account.now), text(next), text(reward_at), text(spin_at), text(super_over_at)});
}

// Only the daily reward is checked for its time here: the game offers the others by itself.
std::string claim_daily_rewards(Account& account, const std::string& request) {
  // One request can carry several claims. A flag is tested by its first character because the one
  // for the wheel has the prize behind it.
  const auto claimed = rt::read_json<RequestUpdate24HourActivity>(request);
  const std::int64_t next_claim_at = next_daily_reset(account);
  if (claimed.IsDailyRewardCollected.starts_with("1")) {
    // The condition is part of the update, so a reward that isn't open yet changes no row, and the
    // check then refuses it before a chest is owed. The index runs from 0 to 29 and begins again:
    // (29 + 1) % 30 is 0.
    account.db.run(
        "UPDATE daily SET next_reward = (next_reward + 1) % 30, reward_at = ? WHERE rid = ? AND reward_at <= ?",
        next_claim_at, account.rid, account.now);
    check(account.db.changed_rows() > 0, "the next reward isn't open yet");
    owe_chest(account, ChestType::FREE);
  }
  if (claimed.IsSpinWheeled.starts_with("1")) {
    // "1|coin|500" adds 500 coins and "1|gem|5" adds 5 gems. Any other word in the middle counts
    // as coins.
    const auto won = rt::split(claimed.IsSpinWheeled, '|');
    check(won.size() == 3, "not like 1|coin|500");
    const auto amount = whole_number(won[2]);
    won[1] == "gem" ? add_resources(account, 0, amount) : add_resources(account, amount, 0);
    account.db.run("UPDATE daily SET spin_at = ? WHERE rid = ?", next_claim_at, account.rid);
  }
  // Only the time moves here; no prize is booked.
  if (claimed.IsSuperOverRewardCollected.starts_with("1"))
    account.db.run("UPDATE daily SET super_over_at = ? WHERE rid = ?", next_claim_at, account.rid);
  return daily_activity(account);
}

// "29,3600" makes reward 29 the next one and opens it in an hour, and "29,0" opens it at once. The
// remainder keeps the index in the range that `claim_daily_rewards` uses.
void set_daily(Account& account, const std::string& value) {  // INDEX,SECONDS to go
  const auto parts = rt::split(value);
  if (parts.size() != 2) throw rt::BadArgument(value, "Not like 29,0");
  account.db.run("UPDATE daily SET next_reward = ?, reward_at = ? WHERE rid = ?", whole_number(parts[0]) % 30,
                 account.now + whole_number(parts[1]), account.rid);
}

// Replaces the whole row, so all five values are needed: super balls, super shots, end of double
// XP, end of infinite cards, bounce indicators. The two ends are absolute times, unlike the
// seconds to go in `daily`, and -1 lies in the past, so it switches a boost off.
void set_power_ups(Account& account, const std::string& value) {  // in the order of the record
  const auto parts = rt::split(value);
  if (parts.size() != 5) throw rt::BadArgument(value, "Not like 0,0,-1,-1,0");
  account.db.run("INSERT OR REPLACE INTO power_ups VALUES(?, ?, ?, ?, ?, ?)", account.rid, whole_number(parts[0]),
                 whole_number(parts[1]), whole_number(parts[2]), whole_number(parts[3]), whole_number(parts[4]));
}

const XpLevelData& levels() {
  static const XpLevelData table;
  return table;
}

void add_progress(Account& account, ProtoPlayerInformationResponse& all) {
  auto& db = account.db;
  const auto [xp, level, target] =
      db.row<int, int, int>("SELECT xp, level, target FROM xp WHERE rid = ?", account.rid).value();
  all.PlayerXp = {text(xp), text(level), text(target)};
  all.AchivementBadges = badges(career(account));  // computed as in the game
  const auto [balls, shots, double_xp, cards, bounces] =
      db.row<int, int, std::int64_t, std::int64_t, int>(
            "SELECT super_balls, super_shots, double_xp_until, infinite_cards_until, bounce_indicators FROM power_ups"
            " WHERE rid = ?",
            account.rid)
          .value();
  // The same order as in the table and in `set_power_ups`; a changed order would show one
  // power-up's number under another.
  all.Powerups = {{text(balls), text(shots), text(double_xp), text(cards), text(bounces)}};
  all.DailyActivityInfo = daily_activity(account);
}

// `add_xp` adds whatever it gets, so a negative report has to be stopped here or it would take XP
// away.
std::string add_reported_xp(Account& account, const RequestAddXp& request) {
  check(request.Xp > 0, "no experience to add");
  add_xp(account, request.Xp);
  return "1";
}

const bool registered =
    extend_player_information(add_progress) && handle<RequestAddXp>(ApiEventID::ADD_XPTO_PLAYERXP, add_reported_xp) &&
    handle(ApiEventID::DAILY_ACTIVITY, daily_activity) &&
    handle<std::string>(ApiEventID::UPDATE_DAILY_ACTIVITY, claim_daily_rewards) &&
    register_account_key("daily", set_daily) && register_account_key("powerups", set_power_ups) &&
    register_account_key("level",
                         [](Account& account, auto& value) {
                           // The level is validated before it is used to look up the target, and
                           // both are stored together. The XP stays, and no level rewards are
                           // given.
                           const int level = levels().ValidateXpLevelIndex(int(whole_number(value)));
                           account.db.run("UPDATE xp SET level = ?, target = ? WHERE rid = ?", level,
                                          levels().GetXpRequiredForLevelUp(level), account.rid);
                         }) &&
    register_account_key("spin", [](Account& account, auto& value) {
      // The value is in seconds to go, as in `daily`, so 0 means now.
      account.db.run("UPDATE daily SET spin_at = ? WHERE rid = ?", account.now + whole_number(value), account.rid);
    });

}  // namespace

// Rises by one level at most, and what is left over stays as XP. If level 0 needs 20, a player
// with 15 who gains 30 has 45, rises to level 1 and keeps 25; should that be enough for level 2,
// the next gain brings it. The XP is read as 64 bits so that the sum can't overflow before it is
// capped.
void add_xp(Account& account, int gained) {
  auto [xp, level] = account.db.row<std::int64_t, int>("SELECT xp, level FROM xp WHERE rid = ?", account.rid).value();
  xp = std::min<std::int64_t>(xp + gained, std::numeric_limits<std::int32_t>::max());  // the game can't read more
  const int xp_needed = levels().GetXpRequiredForLevelUp(level);
  // A requirement of 0 or less means that there is no rise from this level, and XP then just piles
  // up to the cap.
  const bool is_promoted = xp_needed > 0 && xp >= xp_needed;
  if (is_promoted) {
    xp -= xp_needed;
    ++level;
  }
  account.db.run("UPDATE xp SET xp = ?, level = ?, target = ? WHERE rid = ?", xp, level,
                 levels().GetXpRequiredForLevelUp(level), account.rid);
  // Comes after the update, so that rewards which ask for the player's level find the new one.
  if (is_promoted) give_level_rewards(account, level);
}
// A missing row counts as level 0, and the stored level is validated on the way out too.
int xp_level(Account& account) {
  return levels().ValidateXpLevelIndex(
      account.db.scalar<int>("SELECT level FROM xp WHERE rid = ?", account.rid).value_or(0));
}

// Twenty hours from the claim, not from midnight: a gift taken at 18:00 is open again at 14:00 the
// next day.
std::int64_t next_daily_reset(const Account& account) { return account.now + 20 * 60 * 60; }

// A column name can't be a bound parameter, so it is joined into the statement; pass fixed names,
// as the two callers below do. In the very second stored as the end, the boost is already over.
static bool is_boost_active(Account& account, const std::string& boost) {
  return account.db.has_row("SELECT 1 FROM power_ups WHERE rid = ? AND " + boost + "_until > ?", account.rid,
                            account.now);
}
bool has_double_xp(Account& account) { return is_boost_active(account, "double_xp"); }
bool has_infinite_cards(Account& account) { return is_boost_active(account, "infinite_cards"); }
void give_power_up(Account& account, int type) {
  constexpr int hour_seconds = 3600;
  // The index is the type, and this order is not that of the table, where super balls come before
  // super shots. The counted ones must stay in front, because `is_counted` goes by the position.
  constexpr std::array columns{"super_shots", "super_balls", "bounce_indicators", "infinite_cards_until",
                               "double_xp_until"};
  check(type >= 0 && type < int(columns.size()), "no such power-up");
  const std::string column = columns[std::size_t(type)];
  // Types 0 to 2 are counters and go up by one. Types 3 and 4 are ends, which are set and not
  // extended: a boost with half an hour left then has one hour, not one and a half.
  const bool is_counted = type < 3;
  account.db.run("UPDATE power_ups SET " + column + " = " + (is_counted ? column + " + ?" : "?") + " WHERE rid = ?",
                 is_counted ? 1 : account.now + hour_seconds, account.rid);
}

}  // namespace server
