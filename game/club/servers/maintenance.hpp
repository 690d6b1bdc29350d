// MaintainenceHandler: after connecting, asks the master server whether it is in maintenance and which game versions it
// accepts. It also asks the information server for the player's country.
#pragma once
#include <functional>

#include "engine/engine.hpp"

namespace game {

struct MaintienceStatusServerInfo {
  std::string isMaintainenceOn;                        // "1": closed; "-1": running on backup servers; otherwise open
  std::string maintainenceEndTime, currentServerTime;  // UTC, in seconds since 1970
  std::string version;                                 // lowest accepted version code
};

extern int& required_version;  // version that the servers expect; if set, the start has stopped

class MaintainenceHandler {
 public:
  static MaintienceStatusServerInfo& maintienceStatusServerInfo;
  static Event<const MaintienceStatusServerInfo&>& status_received;  // the start waits for this
  static Event<>& GetMyCountryEvent;
  static bool& shouldUpdateMYcountry;  // the server doesn't know the player's country yet
  static std::function<void(bool)>& isMaintainenceSuccess;
  static Ref<Component>& tutorial_sign_in;  // while this is open, connection events are reported here

  static void Init();  // at the first connection after a start
  static void RequestMaintainenceInformation();
  static void GetMyCountry();
  static void GetMyCountryAgain();

  // The same check for the sign-in during the tutorial. `result` receives whether it may continue.
  static void RequestOnboardingMaintainence(std::function<void(bool)> result);
  static void OnboardingMaintainence();
  static void OnboardingMaintainenceFailuure();

 private:
  static void RequestMaintanenceServerOnboarding(std::function<void(bool)> result);
  static Task<> GetMyCountryFromInfoServer();
};

}  // namespace game
