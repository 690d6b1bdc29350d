// The plain HTTP service that knows the country of whoever asks.
#pragma once
#include <functional>
#include <string>

namespace game {

class PalvenorClientNetworkManager;

class InfoServer {
 public:
  PalvenorClientNetworkManager* NetworkManager = nullptr;  // its HTTP requests are used
  void Init(PalvenorClientNetworkManager* manager) { NetworkManager = manager; }
  void GetCountry(std::function<void(const std::string& country, bool status)> done);  // "", false: no answer
};

}  // namespace game
