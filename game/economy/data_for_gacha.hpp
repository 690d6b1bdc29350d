// Upgrades and chests.
#pragma once

class DataForGacha {
 public:
  static int GetDefaultUpgradeLevelIndexForRarity(int rarity) { return rarity == 0 ? 0 : rarity == 1 ? 2 : rarity == 2 ? 5 : 8; }
};
