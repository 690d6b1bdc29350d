// The career screen: the payout of the last match, a free chest, and a card for each level.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class LevelCardObjectEntry_C : public Component {
 public:
  Ref<Label> levelCardIndex;
  Ref<Picture> background;
  Ref<Node> shineEffect;
  std::vector<Ref<Node>> starImages;
  int levelNumber = 0;  // from 1

  void SetTextIndex() { levelCardIndex->text = std::to_string(levelNumber); }
  void DisplayLevelScreen(bool isUnlocked, bool isCurrentDisplay);
  void SetStarScreen(int starCount);
  void OnClickButton();

  // ---- promised: the game itself calls none of these
  void ShowLockedMessageAnimation(Vector3 from);
  void UpdateUI(int levelNumber);

  SCENE_CLASS(LevelCardObjectEntry_C)
};

class LevelScreen_C : public Component {
 public:
  static Ref<LevelScreen_C>& instance;
  float moneyTravelDuration = 0.7f;
  Ref<Node> careerHolder;  // coins and gems fly out of it
  Ref<Label> nextRewardTimeText;
  Ref<Button> claimChestButton;
  Ref<Node> chestAvailableGlow, chestAvailableIndicator;
  double chest0AvailableTime = 0;  // seconds since 1970; nothing sets it
  std::string nativeAdLink;

  void ShowKrtLevelScreen();
  void CloseKrtLevelScreen();
  void ShowMoneyGrantAnimation(Vector3 from, int count);
  void ShowGemGrantAnimation(Vector3 from, int count, int countForAnim);
  void UpdateTimeForNextChest();
  void SetChestAsAvailable();
  void SetChestAsUnavailable();
  void ClaimFreeChest() { SetChestAsUnavailable(); }
  void ShowSettings();
  void OnClickNativeAd();

  // ---- promised: the game itself calls none of these
  void UpdateResourceAfterWin();

  SCENE_CLASS(LevelScreen_C)

 protected:
  void created() override { instance = this; }
  void disabled() override { cancel_calls(this); }

 private:
  void show_earnings();
  void StartCountdownByMinute();
  void StartCountdownBySecond();
  bool hasCompletedAnimation = false;
  double timeLeftForChest = 0;
};

}  // namespace game
