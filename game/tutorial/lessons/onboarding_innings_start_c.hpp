// What a level is about, before its first ball: the player against the coach, his role and his task.
#pragma once
#include "game/match/screens/innings_card.hpp"

namespace game {

class OnboardingInningsStart_C : public InningsCard {
 public:
  static Ref<OnboardingInningsStart_C>& instance;
  std::vector<std::string> inningsRoleSprites;  // his role; the second is the last level's
  Ref<Node> goes_on;                            // says that a tap does
  void StartPreMatchShow();                     // hides itself when the innings begins
  void DisableInningStatsUI();
  void go_on();  // he has seen enough
  bool shown() const { return shown_; }

  SCENE_CLASS(OnboardingInningsStart_C)

 protected:
  void created() override { instance = this; }

 private:
  void let_him_go_on();
  bool shown_ = false;
};

}  // namespace game
