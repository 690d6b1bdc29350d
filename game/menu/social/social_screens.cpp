#include "game/menu/social/social_screens.hpp"

#include "engine/ui/views.hpp"
#include "game/menu/home/main_canvas_controller.hpp"
#include "game/menu/home/main_menu_c.hpp"
#include "game/menu/progress/leaderboard_c.hpp"
#include "game/menu/social/friends_list_pop_up.hpp"

namespace game {

Ref<KovSocialHub>& KovSocialHub::Instance = initially();

SCENE_FIELDS(KovSocialHub, socialHub, inviteAFriend, addFriend, removeFriend, parentPanelIndex)

void KovSocialHub::Init() {
  Instance = this;
  make_social_hub();
}

// Places the screen in front of the friends list, which opens it, and behind everything that blocks the menu.
template <class T>
Ref<T> KovSocialHub::make_screen(const Template& from) {
  auto screen = instantiate(from, MainCanvasController::instance->GetMainMenuUITransFrom());
  screen->index(FriendsListPopUp::instance->node().index() + 1);
  screens_.push_back(screen);
  return screen->get_all<T>().front();
}

Task<> KovSocialHub::make_social_hub() {
  if (!co_await delay(1ms, lifetime()) || socialHub_M) co_return;
  socialHub_M = node().add<SocialHub_M>();
  screens_.push_back(instantiate(socialHub, MainMenu_C::instance->content(parentPanelIndex)));
  socialHub_C = screens_.back()->find("Hub")->get<SocialHub_C>();
  socialHub_M->Init(socialHub_C);
  if (!co_await delay(1ms, lifetime())) co_return;
  inviteFriend_C = make_screen<InviteFriend_C>(inviteAFriend);
  addAFriend_C = make_screen<AddAFriend_C>(addFriend);
  addAFriend_C->InIt(socialHub_M, socialHub_C);
  removeFriendPopUp_C = make_screen<RemoveFriendPopUp_C>(removeFriend);
  InviteFriend_C::show_pending_referrals();
}

void KovSocialHub::Release() {
  SocialHub_C::ElementsPlaceHolder.clear();
  for (auto& screen : screens_)
    if (screen) screen->destroy();
  screens_.clear();
  socialHub_C = {};
  inviteFriend_C = {};
  addAFriend_C = {};
  removeFriendPopUp_C = {};
  if (socialHub_M) socialHub_M->remove();
  socialHub_M = {};
}

void KovSocialHub::InitFriendsList() {
  if (socialHub_M) socialHub_M->InitFriendsList();
}
void KovSocialHub::ActivcateSocialHub() {
  if (socialHub_M) socialHub_M->Activate();
}
void KovSocialHub::DeactivateSocialHub() {
  if (socialHub_M) socialHub_M->Deactivate();
}

static Ref<Node> ranks_node() { return find_view("MainMenu", "Leaderboard")->node().find("Area/Ranks"); }
void KovSocialHub::Openleaderboard() { ranks_node()->get<Leaderboard_M>()->Openleaderboard(); }
void KovSocialHub::CloseLeaderBoard() { ranks_node()->get<Leaderboard_C>()->CloseObj(); }

}  // namespace game
