// MinimiseTimer: the master server's clock: what it last said, and the time that has passed since. All countdowns of
// the menus go by it, so the device's own setting moves none. Before the server has spoken it stands at the year 1. It
// also notices how long the player was away: long enough, and the game starts anew.
#pragma once
#include "engine/engine.hpp"
#include "game/core/date_time.hpp"

namespace game {

class MinimiseTimer : public Component {
 public:
  static Ref<MinimiseTimer>& instance;
  static Event<double>& MinimisedTimeCallback;  // back in the menu, after so many seconds

  double currentMinimizeSeconds = 0;  // the last absence
  double minimizedSeconds = 0;        // all of them

  void UpdateCurrentServerTime(const std::string& seconds);  // UTC, since 1970
  DateTime GetCurrentTime() const;
  std::int64_t GetUtcTimeInSecond() const;
  std::int64_t GetElapsedDays(std::int64_t installed) const;
  void RequestServerTime();  // in the menu only
  void RequestCurrentServerTime() { RequestServerTime(); }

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
  std::optional<Real> since_;  // when it was received
  Real lastMinimize{0};
  bool isPaused = false;
};

std::int64_t server_seconds();  // by that clock, since 1970; 0 where there is none

}  // namespace game
