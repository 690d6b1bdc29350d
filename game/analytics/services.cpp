#include "game/analytics/services.hpp"

#include "engine/script/calls.hpp"
#include "engine/storage/preferences.hpp"
#include "game/core/palvenor_config.hpp"

void ServiceCalls::note(const std::string& operation, const std::string& details) {
  ++counted[operation];
  log(operation + (details.empty() ? "" : " " + details));
}
SCRIPT_CALLS(ServiceCalls, &ServiceCalls::times)

static void note(const std::string& operation, const std::string& details = "") {
  ServiceCalls::note(operation, details);
}

template <class Service>
static void begin(const std::string& name) {  // once, until its instance is forgotten
  if (Service::instance) return;
  Service::instance = std::make_shared<Service>();
  note(name + ",Initialize");
}

void AnalyticsManager::Initialize() { begin<AnalyticsManager>("AnalyticsManager"); }
void AnalyticsManager::RecordEvent(const std::string& name, const AnalyticsParameters& parameters) {
  note("AnalyticsManager,RecordEvent", name + " " + write_json(parameters));
}
void AnalyticsManager::RecordAnalyticsEventWithUserProperties(const std::string& name,
                                                              const AnalyticsParameters& parameters) {
  RecordEvent(name, parameters);
}
void AnalyticsManager::SetUserPropertyEmail(const std::string&) { note("AnalyticsManager,SetUserPropertyEmail"); }
void AnalyticsManager::SendQueuedEvents() { note("AnalyticsManager,SendQueuedEvents"); }

Json UserPropertiesAnalyticsManager::GetNewUserServerUserProperties() { return Json::Members{}; }
void UserPropertiesAnalyticsManager::SetUserProperties(const Json&) {
  note("UserPropertiesAnalyticsManager,SetUserProperties");
}

void UserPropertiesAnalyticsManager::SetUserName(const std::string&) {
  note("UserPropertiesAnalyticsManager,SetUserName");
}

void PalvenorAnalyticsServer::GetUserProperties(const std::string&, Answer) {
  note("PalvenorAnalyticsServer,GetUserProperties");
}
void PalvenorAnalyticsServer::UpdateUserProperties(const std::string&, Answer) {
  note("PalvenorAnalyticsServer,UpdateUserProperties");
}

void PalvenorAnalyticsCurrencyTracker::CheckAndInitFirstTime() {
  note("PalvenorAnalyticsCurrencyTracker,CheckAndInitFirstTime");
}

void PalvenorAnalyticsCurrencyTracker::UpdateGems(const std::string& source, int amount, bool) {
  note("PalvenorAnalyticsCurrencyTracker,UpdateGems", source + " " + std::to_string(amount));
}

bool PalvenorNotificationManager::IsRecoveryChannelOn() {
  return preferences::get_int(PalvenorConfig::RECOVRY_NOTIF_ON, 1) == 1;
}
bool PalvenorNotificationManager::IsRewardChannelOn() {
  return preferences::get_int(PalvenorConfig::REWARD_NOTIF_ON, 1) == 1;
}

void GenericAdManager::Initialize() { begin<GenericAdManager>("GenericAdManager"); }
void GenericAdManager::OnEnable() { note("GenericAdManager,OnEnable"); }
void GenericAdManager::OnDisable() { note("GenericAdManager,OnDisable"); }
void GenericAdManager::OnApplicationPause(bool) { note("GenericAdManager,OnApplicationPause"); }

void SmartLookManager::Initialize() { note("SmartLookManager,Initialize"); }
void SmartLookManager::OnEnable() { note("SmartLookManager,OnEnable"); }
void SmartLookManager::OnDisable() { note("SmartLookManager,OnDisable"); }
