// Shows what a super over has paid.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class SuperOverManager_C : public Component {
 public:
  static Event<int>& requestUpdatePlayerStatsOnSuperOver;  // 1: it is over
  Ref<Label> rewardCount, runScored, multiplierText;

  void ShowWinUI(int status);
  void ShowSuperOverUI(int reward, int multiplier);
  void ClickRewardButton();

  SCENE_CLASS(SuperOverManager_C)
};

}  // namespace game
