// An HTTP service that returns the country of the caller.
#pragma once
#include <functional>
#include <string>

namespace game {

class PalvenorClientNetworkManager;

class InfoServer {
 public:
  PalvenorClientNetworkManager* NetworkManager = nullptr;  // sends the HTTP requests
  void Init(PalvenorClientNetworkManager* manager) { NetworkManager = manager; }
  // Without an answer: "", false.
  void GetCountry(std::function<void(const std::string& country, bool status)> on_done);
};

}  // namespace game
