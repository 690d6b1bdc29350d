// The player's settings that a match reads. The settings screen itself comes later.
#pragma once
#include "engine/storage/preferences.hpp"
#include "game/core/palvenor_config.hpp"

class SettingsHolder_C {
 public:
  static int GraphicsSettingStatus();  // 0 high, 1 medium, 2 low
  static bool VisualEffects();

  static inline bool& shouldShowSignOutInButton = initially(false);  // he has signed in with an account
  static void ConformedSignOut();  // forgets the account on this device, and restarts into the sign-in prompt
};
