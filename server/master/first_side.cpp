#include "server/master/first_side.hpp"

#include <array>

#include "engine/storage/files.hpp"
#include "engine/storage/table.hpp"

namespace server {
namespace {

struct Character {
  int charId = 0, rarity = 0;
  TABLE_ROW(charId, rarity)
};

}  // namespace

const records::TeamConf& first_side() {
  static const auto side =
      rt::read_json<records::TeamConf>(rt::read_whole_file(rt::shipped("data/settings/lineup_player.json")).value());
  return side;
}

int first_level(int character) {
  constexpr std::array levels{0, 2, 5, 8};  // common, rare, epic, legendary
  static const auto characters = rt::read_table<Character>("characters");
  for (auto& one : characters)
    if (one.charId == character) return levels.at(std::size_t(one.rarity));
  return 0;
}

}  // namespace server
