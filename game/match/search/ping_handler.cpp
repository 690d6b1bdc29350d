#include "game/match/search/ping_handler.hpp"

#include "engine/net/ping.hpp"

namespace game {

namespace PalvenorNetworkClient {

void PingHandler::StartPingAsync(const std::string& ipAdress) {
  StopPing();
  stopped_ = std::stop_source();
  measure(this, ipAdress, stopped_.get_token());
}

Task<> PingHandler::measure(Ref<PingHandler> self, std::string address, std::stop_token stopped) {
  constexpr int min_plausible_ms = 5;  // milliseconds; shorter times are implausible and reported as 300
  while (co_await delay(10s, stopped)) {
    const auto answer = net::ping(address);
    if (!co_await delay(10s, stopped)) break;
    if (!answer.has_arrived()) continue;
    if (const int round_trip_ms = co_await answer; round_trip_ms >= 0 && self)
      self->OnPingReceived(round_trip_ms < min_plausible_ms ? 300 : round_trip_ms);
  }
}

}  // namespace PalvenorNetworkClient

}  // namespace game
