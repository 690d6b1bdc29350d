// CharacterUpgradeManager: the upgrade screen: all characters as cards to look at, the player's own first.
#pragma once
#include <vector>

#include "engine/engine.hpp"

namespace game {

class ChestCharCard_C;

class CharacterUpgradeManager : public Component {
 public:
  static Ref<CharacterUpgradeManager>& instance;
  Template cardPrefab;
  Ref<Node> contentHolder;
  std::vector<Ref<ChestCharCard_C>> allCharChards;

  static void ShowCharUpgradeScreen();
  void CloseCharUpgradeScreen();
  SCENE_CLASS(CharacterUpgradeManager)

 protected:
  void created() override { instance = this; }
};

}  // namespace game
