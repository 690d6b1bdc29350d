// Pings an address every 20 seconds.
#pragma once
#include <stop_token>

#include "engine/engine.hpp"

namespace game {

namespace PalvenorNetworkClient {

class PingHandler : public Object {
 public:
  ~PingHandler() override { StopPing(); }
  virtual void StartPingAsync(const std::string& ipAdress);
  void StopPing() { stopped_.request_stop(); }

 protected:
  virtual void OnPingReceived(int /*milliseconds*/) {}

 private:
  static Task<> measure(Ref<PingHandler> self, std::string address, std::stop_token stopped);
  std::stop_source stopped_;
};

}  // namespace PalvenorNetworkClient

}  // namespace game
