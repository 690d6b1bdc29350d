// Shown before the league's season: a countdown to its start, then the choice of a team.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class WmqHolder_C : public Component {
 public:
  Ref<Group> holderCg;
  Ref<Node> playButton, settingsButton, blocker;
  Ref<Node> teams;  // hidden after the choice
  Ref<Picture> selectedTeamLogo;
  Ref<Label> countdown, startDateText;

  void ShowWmqHolder();
  void HideWmqHolder() { node().activate(false); }
  bool IsTimeLeftForWmqStart();
  void UpdateUnlockDateText();
  void ShowCountdown();
  void CountdownUpdate();
  void ForcePlayerToSelectTeam();
  void OnClickTeam();
  void OnClickResetTeam() {}

  // ---- promised: the game itself calls none of these
  void OnCountdownComplete() { ForcePlayerToSelectTeam(); }

  SCENE_CLASS(WmqHolder_C)

 protected:
  void disabled() override { cancel_calls(this); }

 private:
  double timeLeft = 0;
};

}  // namespace game
