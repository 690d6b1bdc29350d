// The end of a level: the result, and the buttons to continue or retry.
#pragma once
#include "engine/engine.hpp"
#include "engine/tween/tween.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class BatsmanController2;
class BowlerController2;

class OnboardingVictoryDefeatAnim_C : public Component {
 public:
  static Ref<OnboardingVictoryDefeatAnim_C>& instance;

  Ref<Node> newParent;                    // the whole screen
  Ref<Rect> victoryHolder, defeatHolder;  // the banners
  Ref<Rect> levelCompletedRect;           // "LESSON 3"
  Ref<Label> levelText, objectiveText;
  Ref<Group> objectiveCG;
  Ref<Picture> tickImage, coachImage;
  std::vector<std::string> tickSprite, coachSprites;  // for victory and defeat
  Ref<Rect> coachImgRect, continueButtonRect;
  Ref<Label> coachMsgText;
  Ref<Node> retryButtonObj, particleSystem;

  void ShowVictoryDefeatAnimation(bool target_reached);
  void OnClickContinue();
  void OnClickRetry();
  void hurry();  // a tap shows the buttons at once

  SCENE_CLASS(OnboardingVictoryDefeatAnim_C)

 protected:
  void created() override;

 private:
  void ResetAllUI();
  Vector3 animate_hero(BatsmanController2& batter, BowlerController2& bowler) const;
  void show_hero();
  void animate();
  void celebrate();
  void SetLevelEndAnalytics();
  static int SetAttemptsAnalytics(int level, bool won);
  static void CalculateCoinsGems(int level);
  void record_victory();
  void leave_level(bool retry);
  static void ShowAdvert();

  bool showVictory = false, canLoadScene = true, is_banner_shown_ = false;
  Sequence animation_;
};

}  // namespace game
