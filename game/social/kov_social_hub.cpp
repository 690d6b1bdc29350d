#include "game/social/kov_social_hub.hpp"

#include "engine/ui/views.hpp"
#include "game/progression/leaderboard_c.hpp"
#include "game/ui/main_menu_c.hpp"
#include "game/ui/navigation_manager.hpp"

SCENE_FIELDS(KovSocialHub)

static void show(bool shown) {
  if (MainMenu_C::instance) MainMenu_C::instance->content(MainMenu_C::social)->activate(shown);
}
void KovSocialHub::ActivcateSocialHub() { show(true); }
void KovSocialHub::DeactivateSocialHub() { show(false); }
static Ref<Node> ranks() { return find_view("MainMenu", "Leaderboard")->node().find("Area/Ranks"); }
void KovSocialHub::Openleaderboard() { ranks()->get<Leaderboard_M>()->Openleaderboard(); }
void KovSocialHub::CloseLeaderBoard() { ranks()->get<Leaderboard_C>()->CloseObj(); }
