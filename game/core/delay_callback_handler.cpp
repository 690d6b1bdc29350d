#include "game/core/delay_callback_handler.hpp"

namespace game {

DelayCallbackHandler& DelayCallbackHandler::SetDelay(float seconds) {
  delayInsecond = seconds;
  return *this;
}

static Task<> run_after(RealTime length, std::stop_token token, std::function<void()> action) {
  if (co_await delay(length, token) && action) action();
}

void DelayCallbackHandler::OnComplete(std::function<void()> action) {
  const std::chrono::milliseconds length(std::llround(delayInsecond * 1000.0));
  run_after(length, source.get_token(), std::move(action));
}

}  // namespace game
