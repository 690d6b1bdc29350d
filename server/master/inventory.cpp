// What a player owns: characters and kit.
#include <array>

#include "engine/runtime/errors.hpp"
#include "engine/runtime/values.hpp"
#include "engine/storage/table.hpp"
#include "records/possessions.hpp"
#include "records/shared_rules.hpp"
#include "records/xp_level_data.hpp"
#include "server/master/answers.hpp"
#include "server/master/first_side.hpp"
#include "server/master/possessions.hpp"
#include "server/orders.hpp"

namespace server {
namespace {

using namespace records;

// Keeps what each account owns: characters with their level, cards and rest, the kit, and the one
// item in use of each category. An initializer deals the first stock, handlers report and upgrade
// it, and the functions at the end let other parts give, tire and restore. A match takes one of
// cards_left from each character in the line-up; at 0 a rest begins, and recovers_at holds its end
// in seconds. It ends when that time has passed or when end_rest is called, and the cards are then
// refilled. A recovers_at of -1 means that no rest is running.
const bool tables = schema("inventory", R"(
  CREATE TABLE characters(rid INT NOT NULL REFERENCES accounts, character INT NOT NULL, level INT NOT NULL,
    free_cards INT NOT NULL, recovers_at INT NOT NULL DEFAULT -1, cards_left INT NOT NULL,
    used INT NOT NULL DEFAULT 0, PRIMARY KEY(rid, character)) STRICT, WITHOUT ROWID;
  CREATE TABLE items(rid INT NOT NULL REFERENCES accounts, category TEXT NOT NULL, item INT NOT NULL,
    PRIMARY KEY(rid, category, item)) STRICT, WITHOUT ROWID;
  CREATE TABLE items_in_use(rid INT NOT NULL REFERENCES accounts, category TEXT NOT NULL, item INT NOT NULL,
    PRIMARY KEY(rid, category)) STRICT, WITHOUT ROWID;
)");

// The index is shop_rarity_of: a character of rarity 2 rests for 5 hours, or 18000 seconds. The
// initializer takes the last value as the longest rest, so the hours must not fall towards the
// end.
constexpr std::array rest_hours{3, 3, 5, 10};  // by rarity
// The order is shared with set_items and with the record that the inventory fills below. The names
// themselves are stored in the tables, so a renamed category would no longer find its rows.
constexpr std::array categories{"Jersey", "Shoes", "Emoji", "Celebration", "Emblems"};

// A value of cards_left that tire_line_up doesn't count down, so that such a character never gets
// to 0 and never rests.
constexpr int unlimited = -1;
constexpr int first_jersey = 15;  // yellow, as in the lessons; the jersey worn there, 0, is a gift of the welcome pack
constexpr int free_jersey = 18;   // costs nothing in the shop, so it isn't locked

// Can run again for an account that is already set up: each step either looks for existing rows or
// settles the conflict in SQL.
const bool initializer_registered = register_account_initializer([](Account& account) {
  if (!account.db.has_row("SELECT 1 FROM characters WHERE rid = ?", account.rid)) {
    for (int character : first_side().tmChar)
      account.db.run("INSERT INTO characters(rid, character, level, free_cards, cards_left) VALUES(?, ?, ?, 0, ?)",
                     account.rid, character, initial_level(character), cards_after_rest);
  }
  // Must come after the first side: these rows would make the check above find a character, and a
  // new account would never get its side. A substitute who is already owned keeps level and free
  // cards.
  for (int character : substitutes)
    account.db.run(
        "INSERT INTO characters(rid, character, level, free_cards, cards_left) VALUES(?, ?, ?, 0, ?)"
        " ON CONFLICT DO UPDATE SET cards_left = excluded.cards_left, recovers_at = -1",
        account.rid, character, initial_level(character), unlimited);
  // No rest can end later than 10 hours from now, even if the clock was set back meanwhile. For
  // characters who aren't resting, min keeps the -1.
  account.db.run("UPDATE characters SET recovers_at = min(recovers_at, ?) WHERE rid = ?",
                 account.now + 3600 * rest_hours.back(), account.rid);
  for (auto* category : categories) {
    // The string_view makes this compare the text; two plain pointers would be compared by
    // address.
    const int first = category == std::string_view("Jersey") ? first_jersey : 0;
    if (account.db.has_row("SELECT 1 FROM items WHERE rid = ? AND category = ?", account.rid, category)) continue;
    give_item(account, category, first);
    account.db.run("INSERT INTO items_in_use VALUES(?, ?, ?)", account.rid, category, first);
  }
  // Must follow the loop: given earlier, this jersey would make the loop skip the category, and no
  // jersey would be in use.
  give_item(account, "Jersey", free_jersey);
  give_level_rewards(account);  // for accounts that rose before levels brought gifts
});

ProtoPurchasingItem items(Account& account, const char* category) {
  ProtoPurchasingItem items;
  for (auto& [item] :
       account.db.rows<int>("SELECT item FROM items WHERE rid = ? AND category = ?", account.rid, category))
    items.Id.push_back(item);
  // Without an item in use, 0 is reported as the selected one.
  items.SelectedId = std::to_string(
      account.db.scalar<int>("SELECT item FROM items_in_use WHERE rid = ? AND category = ?", account.rid, category)
          .value_or(0));
  return items;
}

// BETWEEN 0 leaves out the -1 of characters who aren't resting; otherwise each call would refill
// their cards too.
void end_finished_rests(Account& account, std::int64_t latest_end) {
  account.db.run("UPDATE characters SET recovers_at = -1, cards_left = ? WHERE rid = ? AND recovers_at BETWEEN 0 AND ?",
                 cards_after_rest, account.rid, latest_end);
}

// The line-up comes first, in batting order, because the profile shows the first of the most used characters. A rest
// that has ended is reported once more: the phone greets the character, and ends the rest itself.
ProtoUnlockedCharFinalResponse owned_characters(Account& account) {
  ProtoUnlockedCharFinalResponse all{"1", std::to_string(account.now), {}};
  // "place IS NULL" is 0 for the line-up and 1 for the others. Without it SQLite would sort the
  // missing places first, and the line-up would come last.
  for (auto& [character, level, free_cards, recovers_at, cards_left, used] :
       account.db.rows<int, int, int, std::int64_t, std::int64_t, std::int64_t>(
           "SELECT character, level, free_cards, recovers_at, cards_left, used FROM characters"
           " LEFT JOIN line_up_places USING(rid, character) WHERE rid = ? ORDER BY place IS NULL, place, character",
           account.rid))
    all.unlockedChars.push_back(
        {std::to_string(character), std::to_string(level), std::to_string(free_cards), recovers_at, cards_left, used});
  // Has to follow the query: this answer still shows the old recovers_at, and the next one shows
  // -1.
  end_finished_rests(account, account.now);
  return all;
}

// Computed as on the phone: no other request reports an upgrade's coins, cards or XP.
std::string upgrade(Account& account, const std::string& text) {
  static const XpLevelData xp;
  const int id = int(whole_number(rt::read_json<RequestUpgradeCharacter>(text).id));
  const auto character = account.db.row<int, int>(
      "SELECT level, free_cards FROM characters WHERE rid = ? AND character = ?", account.rid, id);
  check(character.has_value(), "the player doesn't own this character");
  // Cards, coins and XP below all depend on the level before the upgrade, so these copies must be
  // read before the UPDATE.
  const auto [level, cards] = *character;
  check(level < max_character_level, "this character has the highest level");
  const int rarity = rarity_of(id), needed = chest_tables().GetCardsRequiredForUpgrade(level, rarity);
  check(cards >= needed, "there aren't enough cards");
  account.db.run("UPDATE characters SET level = level + 1, free_cards = free_cards - ? WHERE rid = ? AND character = ?",
                 needed, account.rid, id);
  // If this throws, the cards taken above aren't lost, because answer_request doesn't commit.
  pay_resources(account, chest_tables().GetCoinsRequiredForUpgrade(level, rarity), 0);
  // A negative entry in the XP table counts as 0, so that an upgrade can't take XP away. An entry
  // of 40 brings 80 with double XP.
  add_xp(account, std::max(xp.GetXpGainedFromCharUpgrade(level, rarity), 0) * (has_double_xp(account) ? 2 : 1));
  return text;
}

// "36,0,6" gives character 36 at level index 0 with 6 free cards. REPLACE drops an existing row,
// so the count of uses starts at 0 again and a rest is over.
void set_character(Account& account, const std::string& value) {  // ID,LEVEL INDEX,FREE CARDS
  const auto parts = rt::split(value);
  if (parts.size() != 3) throw rt::BadArgument(value, "Not like 36,0,6");
  const int id = int(whole_number(parts[0]));
  if (id < 0 || id >= int(characters().size())) throw rt::BadArgument(value, "There are characters 0 to 79");
  account.db.run(
      "INSERT OR REPLACE INTO characters(rid, character, level, free_cards, cards_left) VALUES(?, ?, ?, ?, ?)",
      account.rid, id, whole_number(parts[1]), whole_number(parts[2]), cards_after_rest);
}

// After "53,1" the next match in the line-up uses up character 53's last card and starts a rest.
// If the player doesn't own the character, no row matches and nothing happens.
void set_cards(Account& account, const std::string& value) {  // ID,CARDS LEFT
  const auto parts = rt::split(value);
  if (parts.size() != 2) throw rt::BadArgument(value, "Not like 53,1");
  account.db.run("UPDATE characters SET cards_left = ?, recovers_at = -1 WHERE rid = ? AND character = ?",
                 whole_number(parts[1]), account.rid, whole_number(parts[0]));
}
// "53,3600" lets character 53 rest for an hour from now, in the same state in which tire_line_up
// leaves a character without cards.
void set_rest(Account& account, const std::string& value) {  // ID,SECONDS
  const auto parts = rt::split(value);
  if (parts.size() != 2) throw rt::BadArgument(value, "Not like 53,3600");
  account.db.run("UPDATE characters SET cards_left = 0, recovers_at = ? WHERE rid = ? AND character = ?",
                 account.now + whole_number(parts[1]), account.rid, whole_number(parts[0]));
}

void set_items(Account& account, const std::string& value) {  // in use: jersey, shoes, emoji, celebration, emblem
  const auto parts = rt::split(value);
  if (parts.size() != categories.size()) throw rt::BadArgument(value, "Not like 4,2,0,0,7");
  for (std::size_t i = 0; i < parts.size(); ++i) {
    // Given first, so that whatever is in use is also owned. In "4,2,0,0,7" the jersey is 4, the
    // shoes are 2 and the emblem is 7.
    give_item(account, categories[i], int(whole_number(parts[i])));
    account.db.run("INSERT OR REPLACE INTO items_in_use VALUES(?, ?, ?)", account.rid, categories[i],
                   whole_number(parts[i]));
  }
}

// The chain runs from left to right as the program starts, and a registration that returned false
// would keep the later ones from happening.
const bool registered =
    handle<std::string>(ApiEventID::UPGRADE_UNLOCKED_CHARACTER, upgrade) &&
    register_account_key("character", set_character) && register_account_key("items", set_items) &&
    register_account_key("cards", set_cards) && register_account_key("rest", set_rest) &&
    handle(ApiEventID::UNLOCKED_CHARACTER, owned_characters) &&
    extend_inventory(
        [](Account& account, ProtoInventoryItems& all) { all.unlockCharacter = owned_characters(account); }) &&
    extend_inventory([](Account& account, ProtoInventoryItems& all) {
      auto& kit = all.purchasingItem;
      // Pairs the record's fields with the categories by index alone, so both lists must have the
      // same order. The pointers lead into the caller's record, which the loop fills in place.
      const std::array categories_in_record{&kit.Jersey, &kit.Shoes, &kit.Emoji, &kit.Celebration, &kit.Emblems};
      for (std::size_t i = 0; i < categories.size(); ++i) *categories_in_record[i] = items(account, categories[i]);
    });

}  // namespace

// A character who isn't owned yet joins at the initial level with these cards; for an owned one
// they are added, and level and rest stay. With 0 cards it only unlocks the character, or changes
// nothing.
void give_cards(Account& account, int character, int cards) {
  account.db.run(
      "INSERT INTO characters(rid, character, level, free_cards, cards_left) VALUES(?, ?, ?, ?, ?)"
      " ON CONFLICT DO UPDATE SET free_cards = free_cards + excluded.free_cards",
      account.rid, character, initial_level(character), cards, cards_after_rest);
}

void tire_line_up(Account& account) {
  // Must come first: a character whose rest is over still has 0 cards in the table, and would be
  // sent straight into another rest.
  end_finished_rests(account, account.now);
  const bool is_free = has_infinite_cards(account);
  for (auto& [character, cards] : account.db.rows<int, int>(
           "SELECT character, cards_left FROM characters JOIN line_up_places USING(rid, character) WHERE rid = ?",
           account.rid)) {
    // With 3 cards left, 2 remain and recovers_at becomes -1. With 1 left, 0 remain, and a
    // character of shop rarity 3 rests for 36000 seconds. Unlimited cards, or an account with
    // infinite cards, keep their number.
    const int left = cards == unlimited || is_free ? cards : std::max(cards - 1, 0);
    const auto rest_ends_at = account.now + 3600 * rest_hours.at(std::size_t(shop_rarity_of(character)));
    account.db.run(
        "UPDATE characters SET used = used + 1, cards_left = ?, recovers_at = ? WHERE rid = ? AND character = ?", left,
        left == 0 ? rest_ends_at : -1, account.rid, character);
  }
}

// Only compares the gems with the price and doesn't take them from the account. A rest whose time
// has passed still counts until end_finished_rests has cleared it.
void end_rest(Account& account, int character, std::int64_t gems) {
  check(account.db.has_row("SELECT 1 FROM characters WHERE rid = ? AND character = ? AND recovers_at >= 0", account.rid,
                           character),
        "this character isn't resting");
  check(gems == gems_for_recovery.at(std::size_t(shop_rarity_of(character))), "a rest has another price");
  account.db.run("UPDATE characters SET recovers_at = -1, cards_left = ? WHERE rid = ? AND character = ?",
                 cards_after_rest, account.rid, character);
}

namespace {
// One row of the xp_levels table, whose index is the level. The numbers are those of characters
// and items.
struct LevelGifts {
  std::vector<int> characters, jerseys, shoes;
  TABLE_ROW(characters, jerseys, shoes)
};
}  // namespace
// Goes through all levels up to the present one each time, so gifts that an account missed are
// made up for. Repeating it is harmless for earlier levels: owned items are ignored, and
// characters get 0 cards. Only new_level brings cards for a character who is already owned.
void give_level_rewards(Account& account, int new_level) {
  static const auto levels = rt::read_table<LevelGifts>("xp_levels");
  for (int level = 0; level <= xp_level(account); ++level) {
    // This at() throws if the table has no row for the level, so the two loops below can index it
    // directly.
    for (int character : levels.at(std::size_t(level)).characters)
      give_cards(account, character, level == new_level ? cards_for_duplicate(account, character) : 0);
    for (int jersey : levels[std::size_t(level)].jerseys) give_item(account, "Jersey", jersey);
    for (int shoes : levels[std::size_t(level)].shoes) give_item(account, "Shoes", shoes);
  }
}

// Giving an item twice changes nothing. It doesn't put the item in use; that takes a row in
// items_in_use.
void give_item(Account& account, const char* category, int item) {
  account.db.run("INSERT OR IGNORE INTO items VALUES(?, ?, ?)", account.rid, category, item);
}

bool owns_character(Account& account, int character) {
  return account.db.has_row("SELECT 1 FROM characters WHERE rid = ? AND character = ?", account.rid, character);
}
// Ask before give_cards, as its callers do: afterwards the character is owned, and a new one would
// count as a duplicate.
int cards_for_duplicate(Account& account, int character) {
  return owns_character(account, character) ? cards_for_owned_character.at(std::size_t(rarity_of(character))) : 0;
}
bool Accounts::owns(int rid, int character) {
  Account account{db, rid};
  return owns_character(account, character);
}

}  // namespace server
