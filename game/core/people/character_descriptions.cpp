#include "game/core/people/character_descriptions.hpp"

#include "game/core/people/characters.hpp"
#include "game/core/people/delivery_type.hpp"

namespace game {

static Charcters description_of(const CharacterSystem4& row) {
  Charcters character;
  character.ID = row.charId;
  character.person.Name = row.name;
  character.gameAttributes.Arms = row.battingTimmingWindow;
  character.gameAttributes.Form = row.form;
  character.gameAttributes.Rarity = int(row.rarity);
  character.roles = {row.role == Role::ALL_ROUNDER, row.role == Role::KEEPER, row.role == Role::BOWLER};
  character.modelAndAnimation.FaceNumber = row.charId;
  auto& batting = character.battingAbility;
  batting.isRightHanded = character.fieldingAbility.isRightHanded = row.isRightHanded == 1;
  // Each batter is strong in three neighbouring sectors and weak in the two before them.
  for (int sector = 0; sector < 10; ++sector) {
    const int sector_offset = (sector - row.charId % 10 + 10) % 10;
    (sector_offset < 3   ? batting.StrongSectors
     : sector_offset < 8 ? batting.NormalSectors
                         : batting.WeakSectors)
        .push_back(sector);
  }
  const auto& [first, second, third] = DeliveryType::GetDeliveryTypeBasedOnBowlerType(row.bowlerType);
  character.bowlignAbility = {row.isRightHanded == 1, row.rp < 2, row.rp, first, second, third};
  return character;
}

const CharacterSystem& CharacterSystem::asset() {
  static const CharacterSystem all = [] {
    CharacterSystem descriptions;
    for (int id = 0; id < CharacterSystem4_Data::GetTotalCharCount(); ++id)
      descriptions.charcters.push_back(description_of(CharacterSystem4_Data::character(id)));
    return descriptions;
  }();
  return all;
}

}  // namespace game
