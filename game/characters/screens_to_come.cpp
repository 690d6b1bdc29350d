#include "game/characters/screens_to_come.hpp"

#include "game/characters/character_system4_data.hpp"
#include "game/characters/player_roster2.hpp"
#include "game/core/extensions.hpp"
#include "game/line_up/tactics_c.hpp"
#include "game/player/player_data_info.hpp"
#include "game/progression/xp_manager.hpp"

// As the server sent it; without a server, what the roster has.
static int selected(const PurchasingItem& item, CustomizationSetting::Slot slot) {
  return item.selectedId.empty() ? PlayerRoster2::instance().customizationSetting.selected(slot)
                                 : StringExtensions::ToInt(item.selectedId);
}
static const RespPurchasingItemInfo& items() { return PlayerDataInfo::respPurchaseItem; }
int CustomizationScreen_C::jerseySelectedID() { return selected(items().jersey, CustomizationSetting::Jersey); }
int CustomizationScreen_C::shoesSelectedID() { return selected(items().shoes, CustomizationSetting::Shoes); }
int CustomizationScreen_C::emojiSelectedID() { return selected(items().emoji, CustomizationSetting::Emoji); }
int CustomizationScreen_C::celebrationSelectedID() {
  return selected(items().celebration, CustomizationSetting::Celebration);
}
int CustomizationScreen_C::emblemsSelectedID() { return selected(items().emblems, CustomizationSetting::Emblems); }

void CardScreen_C::ResetCardScreen() {
  Tactics_C::instance->CloseTacticsScreen();
  Tactics_C::instance->CloseTacticsScreen();  // the second one sends a changed line-up once more
  Tactics_C::instance->GoToLineUpTab();
}
