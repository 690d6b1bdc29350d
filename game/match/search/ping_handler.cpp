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
  constexpr int shortest_plausible = 5;  // milliseconds; shorter times are implausible and reported as 300
  while (co_await delay(10s, stopped)) {
    const auto answer = net::ping(address);
    if (!co_await delay(10s, stopped)) break;
    if (!answer.came()) continue;
    if (const int way = co_await answer; way >= 0 && self) self->OnPingReceived(way < shortest_plausible ? 300 : way);
  }
}

}  // namespace PalvenorNetworkClient

}  // namespace game
