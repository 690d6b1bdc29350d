// Requests to the master server. Its link is down: they wait in a queue, and nobody is called back.
#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/engine.hpp"
#include "game/progression/player_stats.hpp"

enum class ErrorType { NONE, CLIENT, SERVER };

class RequestCallback {  // one request; asking for its answer sends it
 public:
  using Callback = std::function<void(bool done, std::string answer, ErrorType, std::string message)>;
  static inline bool& told = initially(true);  // each request is said on the standard output
  explicit RequestCallback(std::string request) : request(std::move(request)) {}
  void OnReceiveByteResponse(Callback callback) { send(std::move(callback)); }
  void OnReceiveStringResponse(Callback callback) { send(std::move(callback)); }

  struct Waiting {
    std::string request;
    Callback callback;
  };
  static inline std::vector<Waiting>& queue = initially();

 private:
  void send(Callback callback);
  std::string request;
};

struct UserInfo {
  RequestCallback RequestUpdateName(const std::string& name) { return RequestCallback("UPDATE_NAME " + name); }
  RequestCallback RequestUpdateTrophy(int trophies) {
    return RequestCallback("UPDATE_TROPHY " + std::to_string(trophies));
  }
};
struct ResourceInfo {
  RequestCallback RequestAddCoins(std::int64_t coins) { return RequestCallback("ADD_COINS " + std::to_string(coins)); }
  RequestCallback RequestAddGems(std::int64_t gems) { return RequestCallback("ADD_GEMS " + std::to_string(gems)); }
};

struct ChestInfo {
  RequestCallback RequestChestReward(int lastChest, bool playedTutorial) {
    return RequestCallback("CHEST_REWARD " + std::to_string(lastChest) + (playedTutorial ? " tutorial" : ""));
  }
};
struct StatsInfo {
  RequestCallback RequestUpdateStats(const LocalPlayerStats& match) {
    return RequestCallback("UPDATE_STATS " + write_json(match));
  }
};

struct PalvenorApiWrapper {
  struct Groups {
    ::UserInfo UserInfo;
    ResourceInfo Resources;
    ChestInfo Chests;
    StatsInfo Stats;
  };
  static inline Groups API;
};
