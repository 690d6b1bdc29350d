// How each kind of chest looks. On the screen, chests are kit bags.
#pragma once
#include <string>
#include <vector>

#include "engine/engine.hpp"
#include "records/data_for_gacha.hpp"

namespace game {

struct ChestPack {
  // Its picture, its animation when it is opened, and its name.
  std::string fullImageSprite, skeletonDataAsset, chestName;
  SCENE_RECORD(fullImageSprite, skeletonDataAsset, chestName)
};

struct ChestSpriteData {
  ChestPack free, silver, gold, triumph, mega, majestic, corvel, legendary, trainer;
  SCENE_RECORD(free, silver, gold, triumph, mega, majestic, corvel, legendary, trainer)

  const std::string& GetChestFullImage(records::ChestType type) const { return pack(type).fullImageSprite; }
  const std::string& GetChestBagSkeletonGraphic(records::ChestType type) const { return pack(type).skeletonDataAsset; }

  // ---- promised: the game itself calls none of these
  const std::string& GetChestName(records::ChestType type) const { return pack(type).chestName; }

 private:
  const ChestPack& pack(records::ChestType type) const {
    const ChestPack* packs[] = {&free, &silver, &gold, &majestic, &mega, &triumph, &corvel, &legendary, &trainer};
    const int index = int(type);
    return *packs[index >= 1 && index <= 8 ? index : 0];
  }
};

}  // namespace game
