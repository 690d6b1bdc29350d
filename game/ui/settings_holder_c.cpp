/*
 * Reads two stored settings, each with a default for when nothing is stored, and signs the player
 * out.
 */
#include "game/ui/settings_holder_c.hpp"

#include "engine/script/calls.hpp"
#include "game/player/palvenor_authentication.hpp"
#include "game/player/player_data_info.hpp"

SCRIPT_CALLS(SettingsHolder_C, &SettingsHolder_C::ConformedSignOut)

int SettingsHolder_C::GraphicsSettingStatus() { return preferences::get_int(PalvenorConfig::HIGH_END_GRAPHICS, 0); }
// On by default; a stored value other than 1 turns the effects off.
bool SettingsHolder_C::VisualEffects() { return preferences::get_int(PalvenorConfig::VFX, 1) == 1; }

void SettingsHolder_C::ConformedSignOut() {
  const auto controller = Palvenor::PalvenorAuthentication::instance;
  if (!controller) return;
  if (controller->firebaseUser) {
    controller->firebaseUser.reset();
    PlayerDataInfo::SetUserPlayerId("");
    shouldShowSignOutInButton = false;
    identity::sign_out();
  }
  // Reached even if no user was held, since only the clearing above depends on one. A missing
  // controller ends the method earlier.
  controller->SetSignOutFromSetting();
}
