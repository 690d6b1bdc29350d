// Shows on the screen which clips the fielders play and how the shot was judged. Enter `place TestingManager` after
// `call PalvenorConfig::AnimationTesting true` or `Batting104Testing`. The match always reports to it; without the
// object or its flag nothing happens.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class TestingManager : public Component {
 public:
  static Ref<TestingManager>& instance;
  Ref<Node> FieldingAnimationHolder, battingInput;
  Ref<Label> lblActiveFielderAnimclipName, lblPassiveFielderAnimclipName;
  Ref<Label> lbl104, lblBattingInputVariables, lblBattingConditions, lblBallTriggered;

  static void Test_ShowAcitveFielderClipName(int clipNumber);
  static void Tes_ShowPassiveFielderClipNumber(int clipNumber);
  static void Test_ShowBatting104Msg(const std::vector<std::string>& msg);
  static void Test_ShowBatting104Varibles(const std::string& msg);
  static void Test_ShowBall3TriggeredOrNot(const std::string& msg);

  // ---- promised: the game itself calls none of these
  static void Test_SHowBattingCondition(const std::string& msg);

  SCENE_CLASS(TestingManager)

 protected:
  void created() override;
  void enabled() override;

 private:
  void on_both_ready();
};

}  // namespace game
