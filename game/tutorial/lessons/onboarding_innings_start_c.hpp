// The card before a level's first ball: the player against the coach, with the player's role and task.
#pragma once
#include "game/match/screens/innings_card.hpp"

namespace game {

class OnboardingInningsStart_C : public InningsCard {
 public:
  static Ref<OnboardingInningsStart_C>& instance;
  std::vector<std::string> inningsRoleSprites;  // the player's role; the second one is for the last level
  Ref<Node> goes_on;                            // the hint that a tap continues
  void StartPreMatchShow();                     // hides when the innings begins
  void DisableInningStatsUI();
  void go_on();  // called by a tap
  bool is_shown() const { return is_shown_; }

  SCENE_CLASS(OnboardingInningsStart_C)

 protected:
  void created() override { instance = this; }

 private:
  void allow_continue();
  bool is_shown_ = false;
};

}  // namespace game
