// Watches one ball of an online match against the clock, and tells the reconnect manager what is late: the opponent's
// delivery after 12 s, his shot after 10, or the whole ball. It stands still while a pop-up is up. Everything in real
// time.
#pragma once
#include <stop_token>

#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class GameCycleTimer : public Component {
 public:
  static Ref<GameCycleTimer>& instance;  // none: nobody watches
  static bool& isWaitTimeEnable;         // a countdown runs
  Ref<Label> waitTimeText;               // hidden: for whoever looks into a running match
  float TotalRemainingTime = 0;          // whole seconds
  float ElapsTime = 0;                   // without pauses
  bool pauseTimer = false;

  void StartFirstTimeEnableTimer();            // before the match's first ball
  Task<> EnableTimer(int extra_milliseconds);  // both are ready: a new ball
  void ProcessPauseGameCycle();
  void ProcessResumeCycle();
  void ResetData();  // nothing is watched, and no start that still waits begins

  bool ShouldExpectGameCycleTimeOut(float remaining, float whole) const;  // the opponent's part is late
  static float GetRamainingTimeExpireFor_102(float remaining, float whole);
  static float GetRamainingTimeExpireFor_104(float remaining, float whole);

  void created() override;

  // ---- promised: the game itself calls none of these
  void ResetGameCycle() { ResetData(); }

  SCENE_CLASS(GameCycleTimer)

 private:
  Task<> EnableWaitTimer(float whole);
  void show();
  void stop_counting();
  std::stop_source EnableTimerCancelationSource;
  Real timeStart{0};
  int resets_ = 0;
};

}  // namespace game
