// How a batter runs between the wickets: one leg for each run, with a stop and a turn after each but the last. Striker
// and non-striker both run like this, at the same time.
#pragma once
#include "engine/animation/animator.hpp"
#include "engine/engine.hpp"
#include "engine/tween/tween.hpp"

namespace game {

class RunBetweenWickets : public Component {
 public:
  Ref<Animator> anim, animBat;
  Event<> home;  // at the end of the last leg

  int runCount = 0;       // number of legs begun
  float runDuration = 0;  // seconds of the present leg
  Vector3 runDirection;   // where it ends
  int energySpent = 0;    // for all legs

  // `batter`: the character. The first leg begins when the body enters the state "RunStart".
  void prepare(int batter, int runs, Vector3 start, Vector3 end);
  void stop();

  void on_enter(const StateInfo& state);
  void on_exit(const StateInfo& state);

  void PlayGroundStopAnimation() { play("GroundStop"); }
  void PlayRunContinueAnimation() { play("RunContinue"); }
  void PlayRunCompleteAnimation();

  SCENE_CLASS(RunBetweenWickets)

 private:
  void play(std::string_view trigger);
  void ActiveRunning();
  void pass_partner();
  void reach_crease();
  void OnRunComplete();

  int batter_ = -1, runs_ = 0;
  std::vector<float> leg_seconds_;
  Vector3 start_, end_;
  Tween runningTween;
};

}  // namespace game
