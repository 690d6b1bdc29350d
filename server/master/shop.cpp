// The shop: purchases, which of them are in use, and the welcome pack.
#include <algorithm>

#include "engine/runtime/values.hpp"
#include "engine/storage/table.hpp"
#include "records/shared_rules.hpp"
#include "server/master/answers.hpp"
#include "server/master/possessions.hpp"
#include "server/orders.hpp"

namespace server {
namespace {

using namespace records;

// Sells items for the prices in the server's tables and records what is owned and what is in use;
// only power-ups go by the phone's price. buy_item looks up the price and the ownership, then
// pays, gives and puts the item in use, while select_item only switches between things already
// owned. Characters take their own path, with cards instead of rows in items. A row in
// welcome_packs means that the account has claimed its pack.
const bool tables = schema("shop", R"(
  CREATE TABLE welcome_packs(rid INTEGER PRIMARY KEY REFERENCES accounts) STRICT;
)");

struct Item {
  std::string category;
  int itemID = 0, Cost = 0;
  TABLE_ROW(category, itemID, Cost)
};
struct CharacterPrice {
  int cost = 0;
  TABLE_ROW(cost)
};

// A character's number is its row in character_items, whereas other items are found by category
// and number. Both tables are read once, at the first call. An unknown item stops the order
// instead of costing nothing.
int price_of(const std::string& category, int item) {
  static const auto items = rt::read_table<Item>("shop_items");
  static const auto characters = rt::read_table<CharacterPrice>("character_items");
  if (category == "Character") {
    check(item >= 0 && item < int(characters.size()), "no such character");
    return characters[std::size_t(item)].cost;
  }
  const auto found = std::ranges::find_if(
      items, [&](const Item& item_row) { return item_row.category == category && item_row.itemID == item; });
  check(found != items.end(), "the shop has no such item");
  return found->Cost;
}

int read_item_id(const Text& text) {
  int number = -1;
  // The test of text comes first, because an absent value can't be read.
  check(text && rt::read_value(*text, number), "not an item's number");
  return number;
}

bool owns(Account& account, const std::string& category, int item) {
  if (category == "Character") return owns_character(account, item);
  return account.db.has_row("SELECT 1 FROM items WHERE rid = ? AND category = ? AND item = ?", account.rid, category,
                            item);
}

void set_in_use(Account& account, const std::string& category, int item) {
  // The values go by position, so the table's columns have to stay in the order account, category,
  // item.
  account.db.run("INSERT OR REPLACE INTO items_in_use VALUES(?, ?, ?)", account.rid, category, item);
}

// Each power-up costs more than the last. Only the phone knows how many the player has, so its price is accepted.
std::string buy_power_up(Account& account, const RequestBuyPurhasingItem& request) {
  const int price = request.PurchaseAmmount;
  check(price > 0, "no price");
  // Only the exact word coin takes coins; any other value takes gems.
  request.Resourcestype == "coin" ? pay_resources(account, price, 0) : pay_resources(account, 0, price);
  give_power_up(account, read_item_id(request.Id));
  return "bought";
}

std::string buy_item(Account& account, const RequestBuyPurhasingItem& request) {
  constexpr int holiday_jersey = 19;
  const std::string category = request.PurhasbleType.value_or("");
  if (category == "PowerUps") return buy_power_up(account, request);
  // The price is looked up even if nothing will be paid, which also refuses items that the shop
  // doesn't have.
  const int item = read_item_id(request.Id), cost = price_of(category, item);
  const bool is_owned = owns(account, category, item);  // if so, the answer to an earlier request got lost
  const bool is_free_gift = category == "Jersey" && item == holiday_jersey && request.PurchaseAmmount == 0;
  // The cost is in gems and comes from the table. The amount sent by the phone matters only for
  // the holiday jersey, which is free if that amount is 0.
  if (!is_owned && !is_free_gift) pay_resources(account, 0, cost);
  if (category == "Character") {
    // A new character starts with 0 cards. For one already owned, a repeated order changes
    // nothing.
    if (!is_owned) give_cards(account, item, 0);
    return "bought";
  }
  give_item(account, category.c_str(), item);
  // A bought item is in use at once. A repeated order for an owned item also gets here, without
  // paying again.
  set_in_use(account, category, item);
  return "bought";
}

std::string select_item(Account& account, const RequestSelectPurchasingItem& request) {
  const std::string category = request.PurhasbleType.value_or("");
  const int item = read_item_id(request.SelectedId);
  // Characters are refused even if owned, because items_in_use holds only the other categories.
  check(category != "Character" && owns(account, category, item), "the player doesn't own it");
  set_in_use(account, category, item);
  return std::to_string(item);
}

// Its coins aren't booked here: the phone reports them with its other winnings.
std::string claim_welcome_pack(Account& account, const std::string&) {
  account.db.run("INSERT OR IGNORE INTO welcome_packs VALUES(?)", account.rid);
  // Only the first claim adds a row and brings the contents. Later ones change nothing but get the
  // same answer, so the phone can repeat the order.
  if (account.db.changed_rows() > 0) {
    // A player who already has the character gets one card for it; otherwise the character comes
    // with 0 cards.
    give_cards(account, pack_character, owns_character(account, pack_character) ? 1 : 0);
    give_item(account, "Jersey", pack_jersey);
    give_item(account, "Shoes", pack_shoes);
  }
  return "claimed";
}

// A nonzero number marks the pack as claimed without giving its contents. With 0 the mark is
// removed, and the pack can be claimed again.
void set_welcome_pack(Account& account, const std::string& value) {
  if (whole_number(value)) account.db.run("INSERT OR IGNORE INTO welcome_packs VALUES(?)", account.rid);
  else account.db.run("DELETE FROM welcome_packs WHERE rid = ?", account.rid);
}

const bool registered = handle<RequestBuyPurhasingItem>(ApiEventID::BUY_PURCHASINGITEM_INFO, buy_item) &&
                        handle<RequestSelectPurchasingItem>(ApiEventID::SELECT_PURCHASINGITEM_INFO, select_item) &&
                        handle<std::string>(ApiEventID::BUY_BUNDLE_PACK, claim_welcome_pack) &&
                        register_account_key("pack", set_welcome_pack) &&
                        extend_player_information([](Account& account, ProtoPlayerInformationResponse& all) {
                          // This is read from the table for each answer, so a claim or a change by
                          // the key shows in the next one.
                          const bool claimed =
                              account.db.has_row("SELECT 1 FROM welcome_packs WHERE rid = ?", account.rid);
                          all.WelcomePack = {"", claimed ? "1" : "0"};
                        });

}  // namespace
}  // namespace server
