// The banner at the end of a match, with the trophies, the coins and the kit bag that it brought.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class VictoryDefeatAnim_C : public Component {
 public:
  static Ref<VictoryDefeatAnim_C>& instance;
  Ref<Node> newParent;  // the whole screen
  Ref<Group> victoryHolder, defeatHolder, rewardHolder, trophyHolder, bagHolder;
  Ref<Node> particleSystem;
  Ref<Label> rewardsText, trophyText, bagText;
  bool showVictory = false, has_won_bag = false;
  bool has_no_slot = false;  // no free slot for the kit bag of this victory
  int TrophyWon = 0, CoinsWon = 0;

  void ShowVictoryDefeatAnimation(bool victory);
  void show_victory_banner();  // without trophies and coins
  void HideUI();
  void DisableScreen();

  SCENE_CLASS(VictoryDefeatAnim_C)

 private:
  void created() override;
  void show(bool victory, bool with_rewards);
  void arrange();
  void AnimateCoinHolders();
  void AnimateTrophyHolder();
  bool shows_bag() const { return showVictory && (has_won_bag || has_no_slot); }
  void SetRewardValue();
  void UpdateTrophiesValues();
  void TweenText(int from, int to, const Ref<Label>& text);
  void ResetAllUI();
};

}  // namespace game
