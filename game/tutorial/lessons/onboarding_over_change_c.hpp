// Shows the rest of the task between two overs of a lesson. The next over begins meanwhile.
#pragma once
#include "game/match/screens/over_change_c.hpp"

namespace game {

class OnboardingOverChange_C : public OverChange_C {
 public:
  static Ref<OnboardingOverChange_C>& instance;
  void ShowOverChange() { ShowOverChangeScreen(); }
  void PopulateUI() override;

  SCENE_CLASS(OnboardingOverChange_C)

 protected:
  void created() override;
};

}  // namespace game
