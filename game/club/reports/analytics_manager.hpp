// The one door through which the game tells the analytics services of events and of the player.
#pragma once
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "engine/storage/json.hpp"

namespace game {

using AnalyticsParameters = std::map<std::string, rt::Json>;  // texts and whole numbers; yes and no are 1 and 0

struct AmplitudeManager {  // the primary service, once it is started
  void Initialize();
  void RecordEvent(const std::string& name, const std::optional<AnalyticsParameters>& parameters);
  void SetUserProperties(const AnalyticsParameters& properties);
  void SetUserPropertyEmail(const std::string& address);
};

struct AnalyticsManager {
  using Parameters = std::optional<AnalyticsParameters>;
  static std::shared_ptr<AnalyticsManager>& instance;
  static int& eventCount;  // of the session
  static std::optional<AmplitudeManager>& amplitude;
  bool disposedValue = false;

  static void Initialize();
  static void RecordAnalyticsEvent(const std::string& name, const Parameters& parameters = {},
                                   const Parameters& props = {});
  // With device, player, balances, session and the event's number. What the caller says of device, player and session
  // stays for the primary service; the second one hears what holds now.
  static void RecordAnalyticsEventWithUserProperties(const std::string& name, Parameters parameters = {},
                                                     Parameters props = {});
  static void SendAnalyticsToFirebase(const std::string& name);
  static void SetUserProperties(const AnalyticsParameters& properties, const AnalyticsParameters& props);
  static void ResetEventCount() { eventCount = 1; }
  static void SetMixPannleIdentify();
  static void SetAnalyticsProfileWithOnlyDeviceId();
  void Dispose() { disposedValue = true; }

  // An older way to tell of events, which leads nowhere any more.
  static void RecordEvent(const std::string&, const AnalyticsParameters& = {}) {}
  static void SetUserPropertyEmail(const std::string&) {}

  // ---- promised: the game itself calls none of these
  static void RecordTeamSelected(const std::string&) {}
};

}  // namespace game
