#include "game/characters/player_customization_data.hpp"

#include "game/characters/character_system4_data.hpp"

const std::vector<CharacterItem>& character_items() {
  static const auto table = read_table<CharacterItem>("character_items");
  return table;
}

const PlayerCustomizationData& PlayerCustomizationData::instance() {
  static const PlayerCustomizationData catalogue;
  return catalogue;
}

PlayerCustomizationData::PlayerCustomizationData() {
  for (const CharacterItem& item : character_items()) {
    const int id = int(CharacterDataList.size());
    CharacterDataList.push_back(
        {PurchasableType::Character, id, CharacterSystem4_Data::GetCharacterName(id), item.shopRarity, item.cost});
  }
  std::vector<PurchasableItemStruct>* const lists[] = {&CharacterDataList, &JerseyDataList,       &ShoesDataList,
                                                       &EmojiDataList,     &CelebrationsDataList, &EmblemsDataList};
  for (const auto& item : read_table<PurchasableItemStruct>("shop_items")) lists[int(item.category)]->push_back(item);
  using enum ResourceType;
  SuperBallList = SuperShotList = BounceIndicatorList = {{COIN, 500}, {COIN, 1000}, {GEM, 10},  {GEM, 20},  {GEM, 50},
                                                         {GEM, 100},  {GEM, 150},   {GEM, 200}, {GEM, 300}, {GEM, 500}};
  InfiniteCardsList = DoubleXPList = {{GEM, 15}};
}

std::string PlayerCustomizationData::GetPlayerName(int charId) const {
  return charId >= 0 && charId < int(CharacterDataList.size()) ? CharacterDataList[charId].name : "";
}
Rarity PlayerCustomizationData::GetPlayerRarityType(int charId) const {
  return charId >= 0 && charId < int(CharacterDataList.size()) ? CharacterDataList[charId].rarity : Rarity::Common;
}
