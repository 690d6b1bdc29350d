// Measures each ball of an online match and tells ReConnectManager what is late: the opponent's delivery after 12 s,
// the opponent's shot after 10 s, or the whole ball. It uses real time and pauses while a pop-up is open.
#pragma once
#include <stop_token>

#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class GameCycleTimer : public Component {
 public:
  static Ref<GameCycleTimer>& instance;  // null: no ball is measured
  static bool& isWaitTimeEnable;         // a countdown is running
  Ref<Label> waitTimeText;               // hidden; for debugging
  float TotalRemainingTime = 0;          // whole seconds
  float ElapsTime = 0;                   // seconds so far, without pauses
  bool pauseTimer = false;

  void StartFirstTimeEnableTimer();            // called before the match's first ball
  Task<> EnableTimer(int extra_milliseconds);  // both are ready: a new ball
  void ProcessPauseGameCycle();
  void ProcessResumeCycle();
  void ResetData();  // stops measuring and cancels starts that are still delayed

  bool ShouldExpectGameCycleTimeOut(float remaining, float total_seconds) const;  // the opponent's message is late
  static float GetRamainingTimeExpireFor_102(float remaining, float total_seconds);
  static float GetRamainingTimeExpireFor_104(float remaining, float total_seconds);

  void created() override;

  // ---- promised: the game itself calls none of these
  void ResetGameCycle() { ResetData(); }

  SCENE_CLASS(GameCycleTimer)

 private:
  Task<> EnableWaitTimer(float total_seconds);
  void show_remaining_time();
  void stop_counting();
  std::stop_source EnableTimerCancelationSource;
  RealTime timeStart{0};
  int reset_count_ = 0;
};

}  // namespace game
