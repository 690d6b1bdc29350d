#include "game/ui/settings_holder_c.hpp"

int SettingsHolder_C::GraphicsSettingStatus() { return preferences::get_int(PalvenorConfig::HIGH_END_GRAPHICS, 0); }
bool SettingsHolder_C::VisualEffects() { return preferences::get_int(PalvenorConfig::VFX, 1) == 1; }
