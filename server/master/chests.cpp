// Chests: which one a victory brings, when it opens, and what is in it. A player has four slots.
#include <algorithm>
#include <array>
#include <numeric>

#include "engine/runtime/errors.hpp"
#include "engine/runtime/random.hpp"
#include "engine/runtime/values.hpp"
#include "records/refusals.hpp"
#include "records/shared_rules.hpp"
#include "server/master/answers.hpp"
#include "server/master/first_side.hpp"
#include "server/master/possessions.hpp"
#include "server/orders.hpp"

namespace server {
namespace {

using namespace records;

constexpr int none = -1, already_open = 0;

// The table of slots is in progress.cpp.
const bool tables = schema("owed_chests", R"(
  CREATE TABLE owed_chests(rid INT NOT NULL REFERENCES accounts, kind INT NOT NULL, PRIMARY KEY(rid, kind)) STRICT,
    WITHOUT ROWID;
  CREATE TABLE day_victories(rid INTEGER PRIMARY KEY REFERENCES accounts, next_at INT NOT NULL) STRICT;
  ALTER TABLE owed_chests ADD COLUMN more INT NOT NULL DEFAULT 0;
  CREATE TABLE completed_requests(rid INT NOT NULL REFERENCES accounts, event INT NOT NULL, made_at INT NOT NULL,
    PRIMARY KEY(rid, event)) STRICT, WITHOUT ROWID;
  DROP TABLE completed_requests;
)");
const bool initializer_registered = register_account_initializer([](Account& account) {
  account.db.run("UPDATE day_victories SET next_at = min(next_at, ?) WHERE rid = ?", next_daily_reset(account),
                 account.rid);
  for (int kind = 0; kind <= int(ChestType::TRAINER); ++kind)
    account.db.run("UPDATE chests SET opens_at = min(opens_at, ?) WHERE rid = ? AND kind = ?",
                   account.now + chest_tables().GetChestTimeToOpen(kind), account.rid, kind);
});

// Number of chests won in the cycle, minus one. It keeps rising when the cycle starts again.
int last_cycle_index(Account& account) {
  return account.db.scalar<int>("SELECT last FROM chest_cycle WHERE rid = ?", account.rid).value();
}
int cycle_step(int last) { return last % int(chest_tables().chestCycleData.size()); }

std::string slots(Account& account) {
  const auto text = [](auto number) { return std::to_string(number); };
  ChestInfo all;
  all.lastChestSeqIndex = text(cycle_step(last_cycle_index(account)));
  for (auto& [kind, opens_at, arena] : account.db.rows<int, std::int64_t, int>(
           "SELECT kind, opens_at, arena FROM chests WHERE rid = ? ORDER BY slot", account.rid)) {
    all.chestIndexArray.push_back(text(kind));
    all.chestOpenTimeArray.push_back(text(opens_at));
    all.arenaIndexArray.push_back(text(arena));
  }
  return write_json(all);
}

void store_slot(Account& account, int slot, int kind, std::int64_t opens_at, int arena) {
  account.db.run("UPDATE chests SET kind = ?, opens_at = ?, arena = ? WHERE rid = ? AND slot = ?", kind, opens_at,
                 arena, account.rid, slot);
}

// A day's first victory brings a large chest that is ready at once.
bool is_first_of_day(Account& account) {
  account.db.run("INSERT INTO day_victories VALUES(?1, ?2) ON CONFLICT DO UPDATE SET next_at = ?2 WHERE next_at <= ?3",
                 account.rid, next_daily_reset(account), account.now);
  return account.db.changed_rows() > 0;
}

// The cycle's steps are counted here, because the phone's own count rises with everything it shows. Without a free slot
// the cycle waits, and so does the day's large chest.
std::string add_won_chest(Account& account, const RequestChestReward&) {
  const auto free_slot = account.db.scalar<int>(
      "SELECT min(slot) FROM chests WHERE rid = ? AND kind = ? HAVING count(*)", account.rid, none);
  if (!free_slot) return slots(account);
  const int last = last_cycle_index(account);
  // The first two chests are ready at once, and the second is a large one. The third, a TRAINER, teaches the player
  // what START does.
  constexpr std::array first{ChestType::GOLD, ChestType::TRIUMPH, ChestType::TRAINER};
  const auto count = std::size_t(last + 1);  // chests won so far
  if (is_first_of_day(account) && count > 0) {
    store_slot(account, *free_slot, int(ChestType::TRIUMPH), already_open, chest_arena(account));
    return slots(account);
  }
  const auto next = count < first.size() ? first[count] : chest_tables().GetNextChestNumber(cycle_step(last));
  store_slot(account, *free_slot, int(next), last <= 0 ? already_open : none, chest_arena(account));
  account.db.run("UPDATE chest_cycle SET last = last + 1 WHERE rid = ?", account.rid);
  return slots(account);
}

struct Chest {
  int kind = none;
  std::int64_t opens_at = none;
  int arena = none;
};
Chest chest(Account& account, int slot) {
  const auto found = account.db.row<int, std::int64_t, int>(
      "SELECT kind, opens_at, arena FROM chests WHERE rid = ? AND slot = ? AND kind >= 0", account.rid, slot);
  check(found.has_value(), "there is no chest in slot " + std::to_string(slot));
  const auto [kind, opens_at, arena] = *found;
  return {kind, opens_at, arena};
}

std::string start_timer(Account& account, const RequestChestOpenTimer& request) {
  const Chest slot_chest = chest(account, request.SlotNumber);
  check(slot_chest.opens_at == none, "its time runs already");
  check(!account.db.has_row("SELECT 1 FROM chests WHERE rid = ? AND opens_at > ?", account.rid, account.now),
        "another chest's time runs");
  store_slot(account, request.SlotNumber, slot_chest.kind,
             account.now + chest_tables().GetChestTimeToOpen(slot_chest.kind), slot_chest.arena);
  return slots(account);
}

std::string shorten_timer(Account& account, const RequestSpeedUpChestTimer& request) {
  const Chest slot_chest = chest(account, request.SlotNumber);
  check(slot_chest.opens_at != none, "its time doesn't run");
  check(request.SpeedUpTime >= 0, "no time that can be saved");
  store_slot(account, request.SlotNumber, slot_chest.kind, slot_chest.opens_at - request.SpeedUpTime, slot_chest.arena);
  return slots(account);
}

// ---- what is in them

int random_between(int min, int max) { return rt::random_int(std::max(min, 0), std::max(max, 0) + 1); }

struct Candidate {
  int id = 0, rarity = 0, chance = 0;
  bool is_owned = false;
  int missing_cards = 0;  // cards to the next level, if the player can pay for it
};

// What a card is worth to the player: its share of the price of the next level, if they can nearly pay that. So cards
// lead to upgrades instead of piling up. Cards of the line-up are worth three times as much.
int card_value(int rarity, int level, int cards, bool is_in_line_up, std::int64_t coins) {
  const int missing_cards = chest_tables().GetCardsRequiredForUpgrade(level, rarity) - cards;
  const int price = chest_tables().GetCoinsRequiredForUpgrade(level, rarity);
  if (missing_cards <= 0 || price > 2 * coins) return 1;
  return std::max(price / missing_cards, 1) * (is_in_line_up ? 3 : 1);
}

std::vector<Candidate> candidates(Account& account, int arena) {
  constexpr int legendary = 3;
  const std::int64_t coins = coins_of(account);
  std::int64_t price_of_all_levels = 0;  // price of all levels of a legendary character, who needs few cards
  for (int level = 0; level < max_character_level; ++level)
    price_of_all_levels += chest_tables().GetCoinsRequiredForUpgrade(level, legendary);
  // Among characters that the player doesn't own, commons are frequent and legendary ones rare. For a rich player it is
  // the other way round.
  const std::array chances = coins < price_of_all_levels ? std::array{100, 30, 8, 1} : std::array{1, 8, 30, 100};
  std::vector<Candidate> all;
  for (const Character& character : characters()) {
    const auto owned = account.db.row<int, int, int>(
        "SELECT level, free_cards, place IS NOT NULL FROM characters LEFT JOIN line_up_places USING(rid, character)"
        " WHERE rid = ? AND character = ?",
        account.rid, character.charId);
    if (!owned && character.unlockArena <= arena)
      all.push_back({character.charId, character.rarity, chances.at(std::size_t(character.rarity))});
    if (!owned || std::get<0>(*owned) >= max_character_level) continue;
    const auto [level, cards, is_in_line_up] = *owned;
    const bool can_pay = chest_tables().GetCoinsRequiredForUpgrade(level, character.rarity) <= coins;
    const int missing_cards = can_pay ? chest_tables().GetCardsRequiredForUpgrade(level, character.rarity) - cards : 0;
    all.push_back({character.charId, character.rarity, card_value(character.rarity, level, cards, is_in_line_up, coins),
                   true, missing_cards});
  }
  return all;
}

// Chooses whose cards are in a chest.
// - Mostly it is the character whose cards are worth most to the player: spread over many they help nobody. Without
//   coins all are equal, and chance decides.
// - The day's gift brings a new character, as long as there is one.
// - The rarest comes first and gets the fewest cards, unless they complete a level (see `complete_levels`).
std::vector<Candidate> choose_characters(Account& account, int arena, std::size_t count, bool includes_new) {
  constexpr int random_choice_odds = 3;
  auto remaining = candidates(account, arena);
  rt::shuffle(remaining);
  std::vector<Candidate> chosen;
  while (chosen.size() < count && !remaining.empty()) {
    const bool wants_owned = !includes_new || !chosen.empty();
    const bool is_available = std::ranges::count(remaining, wants_owned, &Candidate::is_owned) > 0;
    const auto chance = [&](const Candidate& one) {
      return is_available && one.is_owned != wants_owned ? 0 : one.chance;
    };
    auto chosen_one = std::ranges::max_element(remaining, {}, chance);
    if (!wants_owned || rt::random_int(0, random_choice_odds) == 0) {
      int random_weight =
          rt::random_int(0, std::accumulate(remaining.begin(), remaining.end(), 0,
                                            [&](int sum, const Candidate& one) { return sum + chance(one); }));
      chosen_one =
          std::ranges::find_if(remaining, [&](const Candidate& one) { return (random_weight -= chance(one)) < 0; });
    }
    chosen.insert(chosen.begin(), *chosen_one);  // among equals, the first choice gets the most cards
    remaining.erase(chosen_one);
  }
  std::ranges::stable_sort(chosen, std::ranges::greater(), &Candidate::rarity);
  return chosen;
}

std::vector<int> random_shares(int cards, std::size_t count) {  // at least one for each
  std::vector<int> all(count, 1);
  for (int left = count ? cards - int(count) : 0; left > 0; --left) ++all[std::size_t(rt::random_int(0, int(count)))];
  std::ranges::sort(all);
  return all;
}

// If a few more cards complete a character's next level, the others give them up.
void complete_levels(const std::vector<Candidate>& chosen, std::vector<int>& cards) {
  for (std::size_t i = 0; i < chosen.size(); ++i) {
    const auto spare_cards = [&](std::size_t other) {
      const int needs = chosen[other].missing_cards <= cards[other] ? chosen[other].missing_cards : 1;
      return other == i ? 0 : cards[other] - std::max(needs, 1);
    };
    int needed = chosen[i].missing_cards - cards[i], spare = 0;
    for (std::size_t other = 0; other < chosen.size(); ++other) spare += spare_cards(other);
    for (std::size_t other = 0; needed > 0 && needed <= spare && other < chosen.size(); ++other) {
      const int given = std::min(needed, spare_cards(other));
      cards[other] -= given;
      cards[i] += given;
      needed -= given;
      spare -= given;
    }
  }
}

std::string open_chest(Account& account, const DataForGacha::Reward& contents, int arena, bool includes_new = false) {
  const auto& [coins, gems, cards] = contents;
  const int won_coins = random_between(coins - 5, coins), won_cards = std::max(random_between(cards - 2, cards), 1);
  const int character_count = won_cards >= 100 ? 5 : won_cards >= 6 ? 3 : std::min(won_cards, 2);
  const auto characters = choose_characters(account, arena, std::size_t(character_count), includes_new);
  OpenChestReward reward{
      std::to_string(won_coins), std::to_string(gems), {}, random_shares(won_cards, characters.size())};
  complete_levels(characters, reward.freeCardCount);
  add_resources(account, won_coins, gems);
  for (std::size_t i = 0; i < characters.size(); ++i) {
    reward.characterIds.push_back(std::to_string(characters[i].id));
    give_cards(account, characters[i].id, reward.freeCardCount[i]);
  }
  return write_json(reward);
}

std::string open_slot(Account& account, const RequestChestOpen& request) {
  constexpr int tolerance_seconds = 10;  // the phone's clock may differ
  const Chest slot_chest = chest(account, request.SlotNumber);
  const bool is_not_started = slot_chest.opens_at == none;
  const std::int64_t seconds_left =
      is_not_started ? chest_tables().GetChestTimeToOpen(slot_chest.kind) : slot_chest.opens_at - account.now;
  const int gems = request.SpeedUpGemsRequiredToOpen;
  if (seconds_left >
      (is_not_started ? 0 : tolerance_seconds))  // the phone rounds its price, and ours may be one higher
    check(gems >= std::max<std::int64_t>(seconds_left / seconds_per_gem - 1, 1), "it is still closed");
  pay_resources(account, 0, gems);
  store_slot(account, request.SlotNumber, none, none, none);
  return open_chest(account, chest_tables().GetChestReward(slot_chest.kind, slot_chest.arena), slot_chest.arena);
}

// The calendar announces coins and cards in turn. The day's gift has three times as many of what it announced.
int& announced_reward(Account& account, DataForGacha::Reward& gift) {
  const int next = account.db.scalar<int>("SELECT next_reward FROM daily WHERE rid = ?", account.rid).value();
  return gift[next % 2 ? 0 : 2];  // `next_reward` has already moved on
}

std::string open_owed_chest(Account& account, const RequestSpecialChestOpen& request) {
  check(owes_chest(account, ChestType(request.ChestIndex)), no_chest_owed);
  account.db.run("DELETE FROM owed_chests WHERE rid = ? AND kind = ? AND more = 0", account.rid, request.ChestIndex);
  account.db.run("UPDATE owed_chests SET more = more - 1 WHERE rid = ? AND kind = ?", account.rid, request.ChestIndex);
  const int arena = chest_arena(account);
  auto contents = chest_tables().GetChestReward(request.ChestIndex, arena);
  const bool is_gift = ChestType(request.ChestIndex) == ChestType::FREE;
  if (is_gift) announced_reward(account, contents) *= 3;
  return open_chest(account, contents, arena, is_gift);
}

// ---- orders

int type_by_name(const std::string& name) {
  const auto names = rt::split(names_of(ChestType{}));
  const auto found = std::ranges::find(names, name);
  if (found == names.end()) throw rt::BadArgument(name, "No chest; there are " + std::string(names_of(ChestType{})));
  return int(found - names.begin());
}

void set_chest(Account& account, const std::string& value) {  // SLOT,TYPE,SECONDS to go; -1: not started
  const auto parts = rt::split(value);
  if (parts.size() != 3) throw rt::BadArgument(value, "Not like 0,GOLD,3600");
  const auto slot = whole_number(parts[0]), seconds = whole_number(parts[2]);
  if (slot < 0 || slot > 3) throw rt::BadArgument(value, "There are slots 0 to 3");
  store_slot(account, int(slot), type_by_name(std::string(parts[1])), seconds < 0 ? none : account.now + seconds,
             chest_arena(account));
}

const bool registered =
    handle(ApiEventID::CHEST_SLOT, slots) && handle<RequestChestReward>(ApiEventID::CHEST_REWARD, add_won_chest) &&
    handle<RequestChestOpenTimer>(ApiEventID::CHEST_OPENTIMER, start_timer) &&
    handle<RequestChestOpen>(ApiEventID::CHEST_OPEN, open_slot) &&
    handle<RequestSpecialChestOpen>(ApiEventID::SPECIALCHEST_OPEN, open_owed_chest) &&
    handle<RequestSpeedUpChestTimer>(ApiEventID::SPEEDUPCHEST_TIMER, shorten_timer) &&
    extend_player_information(
        [](Account& account, ProtoPlayerInformationResponse& all) { all.ChestInfo = slots(account); }) &&
    register_account_key("chest", set_chest) && register_account_key("cycle", [](Account& account, auto& value) {
      account.db.run("UPDATE chest_cycle SET last = ? WHERE rid = ?", whole_number(value), account.rid);
    });

}  // namespace

const DataForGacha& chest_tables() {
  static const DataForGacha all;
  return all;
}

int chest_arena(Account& account) { return std::max(arena(account), 1); }

bool owes_chest(Account& account, ChestType type) {
  return account.db.has_row("SELECT 1 FROM owed_chests WHERE rid = ? AND kind = ?", account.rid, int(type));
}
void owe_chest(Account& account, ChestType type) {
  account.db.run("INSERT INTO owed_chests(rid, kind) VALUES(?, ?) ON CONFLICT DO UPDATE SET more = more + 1",
                 account.rid, int(type));
}

}  // namespace server
