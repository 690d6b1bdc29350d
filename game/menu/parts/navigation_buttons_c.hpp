// A row of buttons that unlock with the player's level. A locked one says at which level it opens.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

// Shows "UNLOCKS AT LEVEL 25" to the right of `from`, unless too many such messages are visible.
void show_locked_message(const Ref<Node>& parent, Vector3 from, int level);

class NavigationButtons_C : public Component {
 public:
  std::vector<Ref<Rect>> navigationButtons;  // city, teams, tactics, league, inventory
  Ref<Picture> selectIndicator;
  std::vector<Ref<Picture>> buttonBg, buttonIcons;
  std::vector<Ref<Node>> buttonLocks;
  std::vector<std::string> selectedSprite, deselectedSprite;
  int xPosOffsetSelected = 10;
  float slideTweenDuration = 0.5f;
  Color unlockedColor{0.21f, 0, 0.21f, 1}, lockedColor{0.21f, 0, 0.21f, 0.5f};

  void ShowNavigationButtons();
  void GoToCityScreen();
  void GoToTeamScreen();
  void GoToTacticsScreen();
  void GoToKrtScreen();
  void GoToShop();
  void UpdateButtons(int selected);
  void UpdateButtonView(int index, bool locked);

  // ---- promised: the game itself calls none of these
  void ShowLockedMessageAnimation(Vector3 from, int level) { show_locked_message(&node(), from, level); }

  SCENE_CLASS(NavigationButtons_C)

 private:
  bool report_if_locked(int index) const;  // if it is, tells the player
  Tween buttonPunchTween;
};

}  // namespace game
