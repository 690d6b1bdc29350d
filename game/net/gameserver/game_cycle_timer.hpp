// Watches one ball of an online match against the clock, and tells the reconnect manager what is late.
#pragma once
#include "engine/engine.hpp"

class GameCycleTimer : public Component {
 public:
  static inline Ref<GameCycleTimer>& instance = initially();  // none: nobody watches

  void StartFirstTimeEnableTimer() {}
  void EnableTimer(int /*extra_milliseconds*/) {}
  void ProcessPauseGameCycle() {}
  void ProcessResumeCycle() {}
  void ResetData() {}
};
