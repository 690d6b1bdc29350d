#include "game/core/people/character_descriptions.hpp"

#include "game/core/people/characters.hpp"
#include "game/core/people/delivery_type.hpp"

namespace game {

static Charcters described(const CharacterSystem4& row) {
  Charcters one;
  one.ID = row.charId;
  one.person.Name = row.name;
  one.gameAttributes.Arms = row.battingTimmingWindow;
  one.gameAttributes.Form = row.form;
  one.gameAttributes.Rarity = int(row.rarity);
  one.roles = {row.role == Role::ALL_ROUNDER, row.role == Role::KEEPER, row.role == Role::BOWLER};
  one.modelAndAnimation.FaceNumber = row.charId;
  auto& bats = one.battingAbility;
  bats.isRightHanded = one.fieldingAbility.isRightHanded = row.isRightHanded == 1;
  // Each batter is strong in three neighbouring sectors and weak in the two before them.
  for (int sector = 0; sector < 10; ++sector) {
    const int away = (sector - row.charId % 10 + 10) % 10;
    (away < 3 ? bats.StrongSectors : away < 8 ? bats.NormalSectors : bats.WeakSectors).push_back(sector);
  }
  const auto& [first, second, third] = DeliveryType::GetDeliveryTypeBasedOnBowlerType(row.bowlerType);
  one.bowlignAbility = {row.isRightHanded == 1, row.rp < 2, row.rp, first, second, third};
  return one;
}

const CharacterSystem& CharacterSystem::asset() {
  static const CharacterSystem all = [] {
    CharacterSystem made;
    for (int id = 0; id < CharacterSystem4_Data::GetTotalCharCount(); ++id)
      made.charcters.push_back(described(CharacterSystem4_Data::character(id)));
    return made;
  }();
  return all;
}

}  // namespace game
