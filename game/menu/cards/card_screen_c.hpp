// The cards panel: the team and its cards on one tab, the wardrobe on the other.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class CardScreen_C : public Component {
 public:
  static Ref<CardScreen_C>& instance;
  Ref<Node> InventoryScreen, TacticsScreen;
  Ref<Picture> InventoryTabButton, TacticsTAbButton;
  std::vector<std::string> buttonSprites;  // a tab that is closed, and open
  Ref<Button> InventoryButton, CardsButton;
  int currentTabIndex = 0;     // 1: the wardrobe
  bool came_for_shop = false;  // from another panel, and hasn't looked at his team since

  void GoToInventoryTab();
  void GoToTacticsTab();
  void GoToTactics();
  void ResetCardScreen();  // the panel is left
  void let_change(bool usable) { InventoryButton->usable = CardsButton->usable = usable; }

  // ---- promised: the game itself calls none of these
  Ref<Button> GetCardsButton() const { return CardsButton; }
  Ref<Button> GetInventoryButton() const { return InventoryButton; }

  SCENE_CLASS(CardScreen_C)

 protected:
  void created() override { instance = this; }

 private:
  void open(int tab);
};

}  // namespace game
