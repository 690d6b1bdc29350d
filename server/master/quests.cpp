// Quests: four at a time, one of each kind, and a gold chest for collecting them all.
#include "engine/runtime/errors.hpp"
#include "engine/runtime/random.hpp"
#include "engine/runtime/values.hpp"
#include "engine/storage/table.hpp"
#include "records/progress.hpp"
#include "server/master/answers.hpp"
#include "server/master/possessions.hpp"
#include "server/orders.hpp"

namespace server {
namespace {

using namespace records;

// Each account has a row for each quest slot and one row in quest_periods, whose end time decides
// when begin_period pays what is still owed, draws new quests and clears the collected mark. In
// between, the phone's orders move this state: store_progress raises progress, claim pays for one
// slot and claim_all brings the chest. renew_expired_quests is the entry for other code, and until
// it runs, an expired period simply goes on. last_quests keeps the previous period's quests if
// they brought no chest, so that a late report can still earn it.
constexpr int slots = 4;

// The table of quests is in progress.cpp.
const bool tables = schema("quest_periods", R"(
  CREATE TABLE quest_periods(rid INTEGER PRIMARY KEY REFERENCES accounts, ends INT NOT NULL,
    collected INT NOT NULL DEFAULT 0) STRICT;
  CREATE TABLE last_quests(rid INT NOT NULL REFERENCES accounts, slot INT NOT NULL, objective INT NOT NULL,
    target INT NOT NULL, PRIMARY KEY(rid, slot)) STRICT, WITHOUT ROWID;
)");
// This may run again for an account that already has its rows. OR IGNORE then leaves the quests as
// they are, and min() can bring the end of the period forward but never put it off.
const bool initializer_registered = register_account_initializer([](Account& account) {
  constexpr std::pair<int, int> easy[]{{0, 5}, {8, 5}, {15, 5}, {22, 2}};  // the same for every new player
  for (int slot = 0; slot < slots; ++slot)
    account.db.run("INSERT OR IGNORE INTO quests(rid, slot, objective, target) VALUES(?, ?, ?, ?)", account.rid, slot,
                   easy[slot].first, easy[slot].second);
  account.db.run(
      "INSERT INTO quest_periods(rid, ends) VALUES(?, ?) ON CONFLICT DO UPDATE SET ends = min(ends, excluded.ends)",
      account.rid, next_daily_reset(account));
});

struct Objective {
  int slot = 0, least = 0, most = 0;
  TABLE_ROW(slot, least, most)
};
// An objective's number, as stored in quests and sent to the phone, is its index in this list.
// Reordering the table would therefore change the meaning of stored quests. A row with most = 0
// keeps its number but is never drawn.
const std::vector<Objective>& objectives() {
  static const auto all = rt::read_table<Objective>("quests");
  return all;
}

// REPLACE writes a whole new row, so a column left out here, such as claimed, goes back to its
// default and doesn't carry over from the slot's old quest.
void store_quest(Account& account, int slot, int objective, int target, int progress) {
  account.db.run("INSERT OR REPLACE INTO quests(rid, slot, objective, target, progress) VALUES(?, ?, ?, ?, ?)",
                 account.rid, slot, objective, target, progress);
}

struct QuestReward {
  int coins = 0, gems = 0;
  TABLE_ROW(coins, gems)
};
// The player's level is the row number in quest_rewards, and at() throws if the table is too
// short. Slots 0 and 1 pay coins, slots 2 and 3 pay gems.
void give_reward(Account& account, int slot) {
  static const auto rewards = rt::read_table<QuestReward>("quest_rewards");
  const QuestReward& level = rewards.at(std::size_t(xp_level(account)));
  slot < 2 ? add_resources(account, level.coins, 0) : add_resources(account, 0, level.gems);
}

// Pays for quests that were done but never collected. The phone books the same (QuestManager).
void pay_finished_quests(Account& account) {
  for (auto& [slot] : account.db.rows<int>(
           "SELECT slot FROM quests WHERE rid = ? AND progress >= target AND NOT claimed", account.rid))
    give_reward(account, slot);
  // The count gives one row even if nothing matches. Four finished quests give 1 and three give 0;
  // a collected period also gives 0, because the last condition then removes its rows.
  const auto all_done = account.db.row<int>(
      "SELECT count(*) = 4 FROM quests JOIN quest_periods USING(rid)"
      " WHERE rid = ? AND progress >= target AND NOT collected",
      account.rid);
  const bool had_chest = account.db.has_row("SELECT 1 FROM quest_periods WHERE rid = ? AND collected", account.rid);
  // The older copy goes first, so that last_quests never mixes two periods. A new copy is made
  // only if the chest is neither owed now nor collected before, since only then may a late report
  // still bring it.
  account.db.run("DELETE FROM last_quests WHERE rid = ?", account.rid);
  if (all_done == std::tuple(1)) owe_chest(account, ChestType::GOLD);
  else if (!had_chest)
    account.db.run("INSERT INTO last_quests SELECT rid, slot, objective, target FROM quests WHERE rid = ?",
                   account.rid);
}

// The last match of a period may have completed all quests, and the phone reports that only now. It has already booked
// their coins and gems.
bool completed_last_quests(Account& account, const UpdateQuestInfo& report) {
  int done = 0;
  // A slot counts if the report names its old objective and reaches its target: for a target of 5,
  // progress 5 counts and 4 doesn't. An empty or shorter report can't reach the total of four.
  for (std::size_t slot = 0; slot < report.ObjectiveIndex.size(); ++slot)
    done +=
        account.db.has_row("SELECT 1 FROM last_quests WHERE rid = ? AND slot = ? AND objective = ? AND target <= ?",
                           account.rid, int(slot), report.ObjectiveIndex[slot], report.ObjectiveCountProgress[slot]);
  return done == slots;
}

void begin_period(Account& account) {
  // This must come before the loop, which overwrites the rows that show what is still unpaid.
  pay_finished_quests(account);
  for (int slot = 0; slot < slots; ++slot) {
    std::vector<int> candidates;
    for (int i = 0; i < int(objectives().size()); ++i)
      if (objectives()[std::size_t(i)].slot == slot && objectives()[std::size_t(i)].most) candidates.push_back(i);
    // The upper bound is exclusive, hence also the most + 1 below, which lets the target be most
    // itself. The table needs at least one row with a nonzero most for each slot.
    const int objective = candidates[std::size_t(rt::random_int(0, int(candidates.size())))];
    const Objective& chosen = objectives()[std::size_t(objective)];
    store_quest(account, slot, objective, rt::random_int(chosen.least, chosen.most + 1), 0);
  }
  // As collected isn't listed, the replaced row starts again at 0 and the new period's chest can
  // be collected.
  account.db.run("INSERT OR REPLACE INTO quest_periods(rid, ends) VALUES(?, ?)", account.rid,
                 next_daily_reset(account));
}

void add_quests(Account& account, ProtoPlayerInformationResponse& all) {
  const auto [ends, collected] =
      account.db.row<std::int64_t, int>("SELECT ends, collected FROM quest_periods WHERE rid = ?", account.rid).value();
  PrototQuestInfo& quests = all.QuestInfo;
  quests.CollectedAll = std::to_string(collected);
  quests.ResetQuestTime = std::to_string(ends);
  // The place in these lists is the slot, and store_progress reads the phone's lists in the same
  // way, so the order by slot is essential.
  for (auto& [objective, target, progress, claimed] : account.db.rows<int, int, int, int>(
           "SELECT objective, target, progress, claimed FROM quests WHERE rid = ? ORDER BY slot", account.rid)) {
    quests.ObjectiveIndex.push_back(objective);
    quests.ObjectiveCount.push_back(target);
    quests.ObjectiveCountProgress.push_back(progress);
    quests.QuestClaimedValue.push_back(claimed);
  }
  all.MegaQuestCollectReward = owes_chest(account, ChestType::GOLD) ? "1" : "0";
}

std::string store_progress(Account& account, const std::string& text) {
  const auto report = rt::read_json<UpdateQuestInfo>(text);
  check(report.ObjectiveIndex.size() == report.ObjectiveCountProgress.size() && report.ObjectiveIndex.size() <= slots,
        "lists of unequal length");
  // This comes before the updates below, because a report about the previous period would usually
  // fail their check on the objective.
  if (completed_last_quests(account, report)) {
    // Without the copy, the same report sent again can't bring a second chest.
    account.db.run("DELETE FROM last_quests WHERE rid = ?", account.rid);
    owe_chest(account, ChestType::GOLD);
    return "stored";
  }
  for (int slot = 0; slot < int(report.ObjectiveIndex.size()); ++slot) {
    const std::size_t index = std::size_t(slot);
    // max() keeps a report that arrives late from lowering the progress. A row whose value stays
    // the same still counts as changed, so the check fails only if the slot has another objective.
    account.db.run("UPDATE quests SET progress = max(progress, ?) WHERE rid = ? AND slot = ? AND objective = ?",
                   report.ObjectiveCountProgress[index], account.rid, slot, report.ObjectiveIndex[index]);
    check(account.db.changed_rows() > 0, "these are the quests of another period");
  }
  return "stored";
}

// Doesn't check the progress, because that report may have got lost. A collected quest counts as done, also for the
// chest.
std::string claim(Account& account, const std::string& text) {
  const auto claimed_quest = rt::read_json<ClaimQuest>(text);
  // The phone counts quests from 1, so its quest 1 is slot 0.
  const int slot = int(whole_number(claimed_quest.quesType)) - 1;
  // The condition claimed = 0 lets a quest pay once. A slot or objective that isn't the player's
  // current one changes no row either, and the check stops it before give_reward.
  account.db.run(
      "UPDATE quests SET claimed = 1, progress = max(progress, target)"
      " WHERE rid = ? AND slot = ? AND objective = ? AND claimed = 0",
      account.rid, slot, whole_number(claimed_quest.ObjectiveIndex));
  check(account.db.changed_rows() > 0, "there is nothing to collect");
  give_reward(account, slot);
  return text;
}

std::string claim_all(Account& account) {
  account.db.run("UPDATE quest_periods SET collected = 1 WHERE rid = ? AND collected = 0", account.rid);
  check(account.db.changed_rows() > 0, "it was collected already");
  owe_chest(account, ChestType::GOLD);
  return "collected";
}

// In the example 0,7,20,19, slot 0 gets objective 7 with 19 of 20 done, one step short of its
// target. Storing it also replaces the slot's claimed mark.
void set_quest(Account& account, const std::string& value) {  // SLOT,OBJECTIVE,TARGET,PROGRESS
  const auto parts = rt::split(value);
  if (parts.size() != 4) throw rt::BadArgument(value, "Not like 0,7,20,19");
  const auto slot = whole_number(parts[0]), objective = whole_number(parts[1]);
  if (slot < 0 || slot >= slots || objective < 0 || objective >= std::int64_t(objectives().size()))
    throw rt::BadArgument(value, "No such slot or objective");
  store_quest(account, int(slot), int(objective), int(whole_number(parts[2])), int(whole_number(parts[3])));
}

const bool registered =
    extend_player_information(add_quests) && handle<std::string>(ApiEventID::UPDATE_QUEST_INFO, store_progress) &&
    handle<std::string>(ApiEventID::CLAIM_QUEST_INFO, claim) &&
    handle(ApiEventID::CLAIM_OVERALL_QUEST_INFO, claim_all) && register_account_key("quest", set_quest) &&
    register_account_key("period", [](Account& account, auto& value) {
      // The value counts from now. With 0, the period has ended by the next call of
      // renew_expired_quests.
      account.db.run("UPDATE quest_periods SET ends = ? WHERE rid = ?", account.now + whole_number(value), account.rid);
    });

}  // namespace

// The end itself already belongs to the next period, because the comparison is <=. An account
// without a row in quest_periods is left alone.
void renew_expired_quests(Account& account) {
  if (account.db.has_row("SELECT 1 FROM quest_periods WHERE rid = ? AND ends <= ?", account.rid, account.now))
    begin_period(account);
}

}  // namespace server
