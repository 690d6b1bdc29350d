// Small test objects for developers. They are placed by a script step or are in the scene "Demo" (option --scene). Each
// one tests one part of the game.
#pragma once
#include "engine/animation/clip.hpp"
#include "engine/ui/views.hpp"

namespace game {

class GameLogicTester : public Component {  // the score's rules, ball by ball, without a match
 public:
  bool acceptNewDelivery = false;
  void StartNewGame();
  void BowlNextDelivery();
  void SendDeliveryEventsUpdate();
  void EndOfDelivery();
  void StartNewOver() { acceptNewDelivery = true; }
  SCENE_CLASS(GameLogicTester)

 private:
  bool advance_match();
};

class GameOverTesting : public Component {
 public:
  void ShowGameOverTest();
  SCENE_CLASS(GameOverTesting)
};

class MainMenuTesting : public Component {  // its panel is removed at once; scripts call its functions
 public:
  static void UnlockCity();
  static void UnlockTeam();
  static void UnlockTactics();
  static void Showpupup();
  SCENE_CLASS(MainMenuTesting)

 protected:
  void created() override;
};

class AnimExperiments : public Component {  // plays a random clip in the slot "6_0"
 public:
  std::vector<std::string> m1;
  std::vector<ClipPtr> clips;
  void RandomClip();
  SCENE_CLASS(AnimExperiments)

 protected:
  void enabled() override { RandomClip(); }

 private:
  void AssignRandomClip();
  void TriggerAnimation();
};

class TweenTest : public Component {
 public:
  Tween t;
  float totalDuration = 4;  // seconds
  Vector3 startPos{-25, 0, 0}, endPos{25, 0, 0};
  static float EaseOut(float power, float ratio);
  static float EaseIn(float power, float ratio);
  Vector3 GetOutQuadPoint(float t, float b, float c, float d) const;
  static Vector3 GetBall3Point(float ratio, Vector3 startPos, Vector3 endPos, float curvePower);
  SCENE_CLASS(TweenTest)

 protected:
  void created() override;
  void enabled() override;

 private:
  double started_at_ = 0;
};

class UINotificationTest : public Component {  // while on, reminders come minutes after the player leaves
 public:
  static bool& debugNotification;
  Ref<Label> buttonText;
  void OnButtonClick();
  SCENE_CLASS(UINotificationTest)

 protected:
  void created() override;
  void started() override { update_button_text(); }

 private:
  void update_button_text();
};

class DoozyTestScript : public Component {  // key A shows a view, S hides it
 public:
  Ref<View> doozyUI;
  Ref<Rect> highlighterObject, des;
  void ShowUI();
  void HideUI() { doozyUI->hide(); }
  SCENE_CLASS(DoozyTestScript)

 protected:
  void update() override;
};

class StartGame : public Component {  // loads the texts, then opens "Demo"
 public:
  SCENE_CLASS(StartGame)

 protected:
  void started() override { start(open_demo()); }

 private:
  Routine open_demo();
};

class PlayerRosterTest : public Component {
 public:
  enum class Test {
    DEFAULT,
    RESOURCE_VALIDATION_REQUEST_COIN,
    TEAM_CONFIGURATION_REQUEST,
    UNLOCKED_CHARS_REQUEST,
    UDATE_UGRADE_CHAR_REQUEST,
    UDATE_TEAM_CONF_REQUEST,
    RESOURCE_VALIDATION_REQUEST_GEMS,
    UDATE_UGRADE_CHAR_REQUEST_1,
    REQUEST_WMQ_LEADERBOARD,
    REQUEST_WMQ_INFO
  } currentTest = Test::DEFAULT;
  bool shouldSend = false;
  SCENE_CLASS(PlayerRosterTest)

 protected:
  void update() override { shouldSend = false; }
};

}  // namespace game
