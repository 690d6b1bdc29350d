// The outside services that receive data about the player: the game's keys for them, and how often each was started.
#pragma once
#include <map>
#include <string>

#include "engine/storage/json.hpp"

namespace game {

struct ServiceKeys {  // data/settings/services.json
  std::string analytics, attribution, recording, adverts, push;
  JSON_FIELDS(analytics, attribution, recording, adverts, push)
  static const ServiceKeys& instance();
};

struct ServiceCalls {  // counted by names like "AnalyticsManager,Initialize"
  static std::map<std::string, int>& call_counts;
  static void count_call(const std::string& operation);
  static int times(const std::string& operation) { return call_counts[operation]; }
};

}  // namespace game
