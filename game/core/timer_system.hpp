// Countdowns with a label each. They continue while the game isn't running.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

struct Duration {
  int hour = 0, minute = 0, second = 0;
  int isCompleted = 0, isStarted = 0, ShouldShowHour = 0;
  SCENE_RECORD(hour, minute, second, isCompleted, isStarted, ShouldShowHour)

  int total_seconds() const { return hour * 3600 + minute * 60 + second; }
  void total_seconds(int left) {
    hour = left / 3600;
    minute = left / 60 % 60;
    second = left % 60;
  }
  std::string text() const;
};

class TimerSystem : public Component {
 public:
  std::vector<Ref<Label>> timerText;
  std::vector<Duration> duration;          // as set in the scene
  std::vector<Duration> durationsCurrent;  // what is left
  std::string previousDateTIme;
  bool isGamePause = false;
  bool deleteAllFile = false;  // deletes all preferences at the start, and keeps nothing

  void LoadTimerData();
  void SaveTimerData();
  void StartTimerInstance(int index, Ref<Label> label);
  Routine StartTimer(int index, Ref<Label> label);
  void ReStartTimer();  // restarts the completed ones
  SCENE_CLASS(TimerSystem)

 protected:
  void started() override;
  void update() override;
  void app_paused(bool paused) override;
  void app_quitting() override;
};

}  // namespace game
