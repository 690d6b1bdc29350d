// Screens about the player's characters that come later. What the menu calls of them does nothing yet, except what a
// match needs to know of the line-up.
#pragma once
#include <string>
#include <vector>

#include "engine/engine.hpp"

struct TeamScreen_C {
  static void ShowTeamScreen() {}
};
struct CardScreen_C {
  static void ResetCardScreen();
};
struct RecoveryCharacterPopup_C {
  static void PrepareToShowRecoveryCharacterPopup(const std::vector<int>&, const std::vector<int>&) {}
};
struct InventoryCharacterController {
  static void HideCharacterModel() {}
  static void SHowGroundModel(bool) {}
};
struct PlayerRecover {
  static void StartCharacterUnlockAnimation(int) {}
};

struct WelcomePackStruct {
  std::string EmailId, WelcomePack;  // the latter "0": not bought
};

struct CustomizationScreen_C {  // what the player wears, as the server has it
  static inline WelcomePackStruct& welcomePackStruct = initially();
  static int jerseySelectedID();
  static int shoesSelectedID();
  static int emojiSelectedID();
  static int celebrationSelectedID();
  static int emblemsSelectedID();
  static void PopulateAllItems() {}
  static void ResetAllList() {}
  static void PrepareCustomizationScreen() {}
  static void EventShopClose() {}
};
