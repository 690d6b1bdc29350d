// The coach's bowlers: they answer in place of the other side, and bowl what the level's record lays down.
#pragma once
#include "engine/engine.hpp"

namespace game {

class OnboardingBowlingBOT_C : public Component {
 public:
  static Ref<OnboardingBowlingBOT_C>& instance;
  void StartNewDelivery();
  static std::string SetRandomDelivery();  // the key of the next one

  SCENE_CLASS(OnboardingBowlingBOT_C)

 protected:
  void created() override;
  void enabled() override;

 private:
  void EventOnReadyDelivery();
  void ball_comes(const std::vector<std::string>& delivery);
  Routine answer();
  void advise();  // the coach does
  Routine bowl();
};

}  // namespace game
