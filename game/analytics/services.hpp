// The outside services that the game tells of its player: analytics, adverts, push messages, session recording. None of
// them is there yet: each knows whether it runs, and logs what it is asked.
#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "engine/engine.hpp"
#include "engine/storage/json.hpp"

struct ServiceCalls {  // how often each operation was called: "AnalyticsManager,Initialize"
  static inline std::map<std::string, int>& counted = initially();
  static void note(const std::string& operation, const std::string& details = "");
  static int times(const std::string& operation) { return counted[operation]; }
};

using AnalyticsParameters = std::map<std::string, std::string>;

struct AnalyticsManager {
  static inline std::shared_ptr<AnalyticsManager>& instance = initially();
  bool disposed = false;
  static void Initialize();
  static void RecordEvent(const std::string& name, const AnalyticsParameters& parameters = {});
  static void RecordAnalyticsEventWithUserProperties(const std::string& name,
                                                     const AnalyticsParameters& parameters = {});
  static void SetUserPropertyEmail(const std::string& address);
  static void SendQueuedEvents();
  void Dispose() { disposed = true; }
};

struct UserPropertiesAnalyticsManager {
  static Json GetNewUserServerUserProperties();
  static void SetUserProperties(const Json& known);
  static void SetUserName(const std::string& name);
  static void UpgradeCurrentFriendsCount(int count) { friends("=" + std::to_string(count)); }
  static void IncrementTotalFriendsAdded() { friends("+1"); }
  static void DecrementCurrentFriendsCount() { friends("-1"); }
  static void SetCurrentFbFriendsCount(int count) { friends("of the network =" + std::to_string(count)); }

 private:
  static void friends(const std::string& change) { ServiceCalls::note("UserProperties,friends", change); }
};

struct PalvenorAnalyticsServer {  // never answers
  using Answer = std::function<void(const std::string& text)>;
  static void GetUserProperties(const std::string& deviceId, Answer answer);
  static void UpdateUserProperties(const std::string& json, Answer answer);
};

struct PalvenorAnalyticsCurrencyTracker {
  static void CheckAndInitFirstTime();
  static void UpdateGems(const std::string& source, int amount, bool paid);  // below 0: spent
};

struct GenericAdManager {
  static inline std::shared_ptr<GenericAdManager>& instance = initially();
  bool disposed = false;
  static void Initialize();
  void OnEnable();
  void OnDisable();
  void OnApplicationPause(bool paused);
  void Dispose() { disposed = true; }

  // There are no adverts yet: none is ever loaded.
  static bool IsRewardedVideoAdLoadedIronSource() { return false; }
  static void ShowChestTimmerSpeedUpRewardAd() {}
  static void ShowSpinWheelAd() {}
  static void ShowGameOverElixerBudgetRewardAd() {}
  static void BatsmanRewardedVideo() {}
};

struct PalvenorNotificationManager {  // what may be sent to the player while he is away
  static bool IsRecoveryChannelOn();
  static bool IsRewardChannelOn();
};

struct SmartLookManager {
  static void Initialize();
  static void OnEnable();
  static void OnDisable();
};
