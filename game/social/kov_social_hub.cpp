#include "game/social/kov_social_hub.hpp"

#include "game/ui/main_menu_c.hpp"
#include "game/ui/navigation_manager.hpp"

SCENE_FIELDS(KovSocialHub)

static void show(bool shown) {
  if (MainMenu_C::instance) MainMenu_C::instance->content(MainMenu_C::social)->activate(shown);
}
void KovSocialHub::ActivcateSocialHub() { show(true); }
void KovSocialHub::DeactivateSocialHub() { show(false); }
void KovSocialHub::CloseLeaderBoard() { NavigationManager::instance->GoToDashboard(); }
