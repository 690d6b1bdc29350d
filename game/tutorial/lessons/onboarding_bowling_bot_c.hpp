// The bowlers of the batting lessons. This class replaces the other side and bowls the balls of the level's record.
#pragma once
#include "engine/engine.hpp"

namespace game {

class OnboardingBowlingBOT_C : public Component {
 public:
  static Ref<OnboardingBowlingBOT_C>& instance;
  void StartNewDelivery();
  static std::string SetRandomDelivery();  // the key of the next ball

  SCENE_CLASS(OnboardingBowlingBOT_C)

 protected:
  void created() override;
  void enabled() override;

 private:
  void EventOnReadyDelivery();
  void on_delivery_start(const std::vector<std::string>& delivery);
  Routine prepare_ball();
  void schedule_advice();  // lets the coach speak
  Routine bowl();
};

}  // namespace game
