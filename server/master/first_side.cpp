/*
 * Reads the character table, the shop table and the first side from their data files, each on
 * first use, and keeps them for the life of the process, so a changed file counts only after a
 * restart.
 */
#include "server/master/first_side.hpp"

#include <algorithm>

#include "engine/storage/files.hpp"
#include "engine/storage/table.hpp"
#include "records/data_for_gacha.hpp"

namespace server {
const records::TeamConf& first_side() {
  static const auto side = rt::read_json<records::TeamConf>(
      rt::read_whole_file(rt::installed_path("data/settings/first_side.json")).value());
  return side;
}

const std::vector<Character>& characters() {
  static const auto all = rt::read_table<Character>("characters");
  return all;
}

// An unknown id gives 0, the same as a common character.
int rarity_of(int character) {
  const auto found = std::ranges::find(characters(), character, &Character::charId);
  return found == characters().end() ? 0 : found->rarity;
}

namespace {
struct ShopItem {
  int topRating = 0, ratingRarity = 0, shopRarity = 0, cost = 0;
  TABLE_ROW(topRating, ratingRarity, shopRarity, cost)
};
}  // namespace
int shop_rarity_of(int character) {
  static const auto all = rt::read_table<ShopItem>("character_items");
  // The row's position is the character's id here; an id outside the table gives 0.
  return std::size_t(character) < all.size() ? all[std::size_t(character)].shopRarity : 0;
}

int initial_level(int character) { return records::DataForGacha::GetLevelNumberByRarity(rarity_of(character)); }

}  // namespace server
