// The upgrade screen: all characters as cards, first those who are ready for the next level, then the player's others.
// A tap leads to the same card among the team's, where it can be upgraded.
#pragma once
#include <vector>

#include "engine/engine.hpp"

class ChestCharCard_C;

class CharacterUpgradeManager : public Component {
 public:
  static inline Ref<CharacterUpgradeManager>& instance = initially();
  Template cardPrefab;
  Ref<Node> contentHolder;
  std::vector<Ref<ChestCharCard_C>> allCharChards;

  static void ShowCharUpgradeScreen();
  void CloseCharUpgradeScreen();
  void GoToCard(int character);
  SCENE_CLASS(CharacterUpgradeManager)

 protected:
  void created() override { instance = this; }
};
