// CharacterUpgradeManager: the upgrade screen with the cards of all characters, the player's own first. UpgradesWait
// shows on the button to this screen how many characters can be upgraded now.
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
  void enabled() override;  // scrolls to the first character that can be upgraded now
};

class UpgradesWait : public Component {
 public:
  std::vector<Ref<Node>> marks;
  Ref<Label> count;
  static int upgradable_count();
  SCENE_CLASS(UpgradesWait)

 protected:
  void update() override;
};

}  // namespace game
