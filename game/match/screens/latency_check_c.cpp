#include "game/match/screens/latency_check_c.hpp"

#include "engine/net/ping.hpp"

namespace game {

Ref<LatencyCheck_C>& LatencyCheck_C::Instance = initially();

SCENE_FIELDS(LatencyCheck_C, wifiImage, pingText)
SCENE_FIELDS(PlayerInPool_C, nameText, logo)

static constexpr Color good = Color::hex(0x35d45a), fair = Color::hex(0xffd23f), poor = Color::hex(0xe5383b);

Task<> LatencyCheck_C::Init(std::string host) {
  const int run = ++run_;  // a new match ends the previous check
  co_await delay(200ms);
  if (!alive() || host.empty()) co_return;
  log("latency check Init, ip to ping-> " + host);
  // Looked up once, not for each ping: without a network that takes long, and delays the lookup for a new connection.
  PingUpdate(co_await net::find_address(host), run);
}

Task<> LatencyCheck_C::PingUpdate(std::string address, int run) {
  while (alive() && run == run_) {
    const auto round_trip_ms = co_await net::ping(address).within(timeOut);
    if (!alive()) co_return;
    if (round_trip_ms) show(float(*round_trip_ms));
    else log(Level::warning, "Request Timed Out. " + address);  // the sign keeps the last value
    if (round_trip_ms) co_await delay(pingDelay);
  }
}

void LatencyCheck_C::show(float milliseconds) {
  pingTime = milliseconds;
  const bool is_known = milliseconds >= 1;
  wifiImage->node().activate(is_known);
  pingText->node().activate(is_known);
  if (!is_known) return;
  pingText->text = decimal(milliseconds) + "ms";
  SetPingColour(milliseconds <= 100 ? good : milliseconds <= 200 ? fair : poor);
}
void LatencyCheck_C::SetPingColour(Color colour) { wifiImage->color = pingText->color = colour; }

void PlayerInPool_C::SetPlayerDetails(const std::string& player, int number) {
  name = player;
  logoNumber = number;
  UpdateDisplay();
}

}  // namespace game
