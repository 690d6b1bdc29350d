// The cards panel: one tab with the team and its cards, one with the wardrobe.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class CardScreen_C : public Component {
 public:
  static Ref<CardScreen_C>& instance;
  Ref<Node> InventoryScreen, TacticsScreen;
  Ref<Picture> InventoryTabButton, TacticsTAbButton;
  std::vector<std::string> buttonSprites;  // closed tab, open tab
  Ref<Button> InventoryButton, CardsButton;
  int currentTabIndex = 0;     // 1: the wardrobe
  bool is_shop_visit = false;  // the player came from another panel and hasn't opened the team's tab since

  void GoToInventoryTab();
  void GoToTacticsTab();
  void GoToTactics();
  void ResetCardScreen();  // call when leaving the panel
  void set_tabs_usable(bool usable) { InventoryButton->usable = CardsButton->usable = usable; }

  // ---- promised: the game itself calls none of these
  Ref<Button> GetCardsButton() const { return CardsButton; }
  Ref<Button> GetInventoryButton() const { return InventoryButton; }

  SCENE_CLASS(CardScreen_C)

 protected:
  void created() override { instance = this; }

 private:
  void open_tab(int tab);
};

}  // namespace game
