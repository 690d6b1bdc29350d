// The single entry to the analytics services, for events and player properties.
#pragma once
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "engine/storage/json.hpp"

namespace game {

using AnalyticsParameters = std::map<std::string, rt::Json>;  // texts and whole numbers; true and false are 1 and 0

struct AmplitudeManager {  // the primary service; exists once it is started
  void Initialize();
  void RecordEvent(const std::string& name, const std::optional<AnalyticsParameters>& parameters);
  void SetUserProperties(const AnalyticsParameters& properties);
  void SetUserPropertyEmail(const std::string& address);
};

struct AnalyticsManager {
  using Parameters = std::optional<AnalyticsParameters>;
  static std::shared_ptr<AnalyticsManager>& instance;
  static int& eventCount;  // events of this session
  static std::optional<AmplitudeManager>& amplitude;
  bool disposedValue = false;

  static void Initialize();
  static void RecordAnalyticsEvent(const std::string& name, const Parameters& parameters = {},
                                   const Parameters& props = {});
  // Adds device, player, balances, session and the event's number. If the caller gives its own device, player or
  // session, the primary service receives those; the second service always receives the current values.
  static void RecordAnalyticsEventWithUserProperties(const std::string& name, Parameters parameters = {},
                                                     Parameters props = {});
  static void SendAnalyticsToFirebase(const std::string& name);
  static void SetUserProperties(const AnalyticsParameters& properties, const AnalyticsParameters& props);
  static void ResetEventCount() { eventCount = 1; }
  static void SetMixPannleIdentify();
  static void SetAnalyticsProfileWithOnlyDeviceId();
  void Dispose() { disposedValue = true; }

  // An older interface that no longer sends anything.
  static void RecordEvent(const std::string&, const AnalyticsParameters& = {}) {}
  static void SetUserPropertyEmail(const std::string&) {}

  // ---- promised: the game itself calls none of these
  static void RecordTeamSelected(const std::string&) {}
};

}  // namespace game
