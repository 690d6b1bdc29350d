// Counts the starts of the game on this device, and identifies the current session.
#pragma once
#include "engine/engine.hpp"

namespace game {

class SessionTracker : public Component {
 public:
  static Ref<SessionTracker>& instance;
  static int& SessionNumber;              // from 1
  static std::string& SessionId;          // device ID and time in seconds; empty until it is created
  static std::int64_t& SessionStartTime;  // seconds of the device's clock

  static void SaveSessionNumber();
  static void UpdateSessionId();  // does nothing if there is one
  static void UpdateSessionIdAfterAppResume();
  static void ResetSessionId() { SessionId.clear(); }
  static void OnMinimiseGame();
  static void RestartSessionManually();

  void created() override;
  void started() override;
  void app_quitting() override { OnMinimiseGame(); }
  SCENE_CLASS(SessionTracker)
};

}  // namespace game
