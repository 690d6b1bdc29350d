// MinimiseTimer: the master server's clock, calculated from the last time it sent. All menu countdowns use it, so
// changing the device's clock has no effect on them. Before the server's first message it shows the year 1. It also
// measures how long the game was in the background, and restarts the game after a long absence.
#pragma once
#include "engine/engine.hpp"
#include "game/core/date_time.hpp"

namespace game {

class MinimiseTimer : public Component {
 public:
  static Ref<MinimiseTimer>& instance;
  static Event<double>& MinimisedTimeCallback;  // the game has returned to the menu after this many seconds

  double currentMinimizeSeconds = 0;  // length of the last absence
  double minimizedSeconds = 0;        // sum of all absences

  void UpdateCurrentServerTime(const std::string& seconds);  // UTC, since 1970
  DateTime GetCurrentTime() const;
  std::int64_t GetUtcTimeInSecond() const;
  std::int64_t GetElapsedDays(std::int64_t install_time) const;
  void RequestServerTime();  // works only in the menu
  void RequestCurrentServerTime() { RequestServerTime(); }

  // If the machine has slept for long, that counts as time in the background, once the network is back.
  static Task<> on_frame_delayed(RealTime time);

  void created() override;
  void app_paused(bool paused) override;
  void app_focused(bool focused) override;

  // ---- promised: the game itself calls none of these
  void FirstRequestServerTime() { RequestServerTime(); }
  void LogTime() const;

  SCENE_CLASS(MinimiseTimer)

 private:
  Task<> Resume(double seconds);
  DateTime lastServerTimeReceived;
  std::optional<RealTime> received_at_;
  RealTime lastMinimize{0};
  bool isPaused = false;
};

std::int64_t server_seconds();  // seconds since 1970 on that clock; 0 if there is none

}  // namespace game
