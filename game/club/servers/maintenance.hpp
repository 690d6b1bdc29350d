// MaintainenceHandler: asks the master server, once it is reached, whether it is being worked on and which version may
// play; and the information server, in which country the player is.
#pragma once
#include <functional>

#include "engine/engine.hpp"

namespace game {

struct MaintienceStatusServerInfo {
  std::string isMaintainenceOn;                        // "1": closed; "-1": it runs on back-up servers; else open
  std::string maintainenceEndTime, currentServerTime;  // UTC seconds since 1970
  std::string version;                                 // the lowest version code that may play
};

extern int& too_old_for_the_servers;  // the version they expect: the start has ended

class MaintainenceHandler {
 public:
  static MaintienceStatusServerInfo& maintienceStatusServerInfo;
  static Event<const MaintienceStatusServerInfo&>& status_came;  // the start waits for it
  static Event<>& GetMyCountryEvent;
  static bool& shouldUpdateMYcountry;  // the server doesn't know the player's country yet
  static std::function<void(bool)>& isMaintainenceSuccess;
  static Ref<Component>& tutorials_sign_in;  // while it is open, the master link reports here

  static void Init();  // at the first connection of a start
  static void RequestMaintainenceInformation();
  static void GetMyCountry();
  static void GetMyCountryAgain();

  // the same check for the tutorial's sign-in; true: it may go on
  static void RequestOnboardingMaintainence(std::function<void(bool)> result);
  static void OnboardingMaintainence();
  static void OnboardingMaintainenceFailuure();

 private:
  static void RequestMaintanenceServerOnboarding(std::function<void(bool)> result);
  static Task<> GetMyCountryFromInfoServer();
};

}  // namespace game
