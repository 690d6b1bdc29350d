// Runs an action after a delay in real time, even while the game is paused:
//   DelayCallbackHandler().SetDelay(5).OnComplete([] { Retry(); });
// Keep the handler to cancel it; a cancelled action doesn't run.
#pragma once
#include <functional>

#include "engine/engine.hpp"

namespace game {

class DelayCallbackHandler {
 public:
  DelayCallbackHandler& SetDelay(float delayInsecond);
  void OnComplete(std::function<void()> action);
  void CancelDelay() { Dispose(); }
  void Dispose() { source.request_stop(); }

 private:
  std::stop_source source;
  float delayInsecond = 0;
};

}  // namespace game
