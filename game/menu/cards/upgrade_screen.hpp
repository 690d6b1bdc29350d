// CharacterUpgradeManager: the upgrade screen: all characters as cards to look at, the player's own first. UpgradesWait
// tells on the way there how many of them could be better at once.
#pragma once
#include <vector>

#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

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
  void enabled() override;  // opens where the first one is who can be better at once
};

class UpgradesWait : public Component {
 public:
  std::vector<Ref<Node>> marks;
  Ref<Label> count;
  static int waiting();
  SCENE_CLASS(UpgradesWait)

 protected:
  void update() override;
};

}  // namespace game
