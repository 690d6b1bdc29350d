#include "game/menu/social/player_links.hpp"

#include "engine/platform/links.hpp"
#include "engine/runtime/scenes.hpp"
#include "game/club/account/friends.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/club/reports/services.hpp"
#include "game/club/servers/master_server.hpp"
#include "game/core/chosen_match.hpp"
#include "game/core/game_constants.hpp"
#include "game/core/present_scene.hpp"
#include "game/core/widgets/show_toast.hpp"
#include "game/menu/home/leave_menu.hpp"
#include "game/menu/home/main_canvas_controller.hpp"
#include "game/menu/home/main_menu_starter.hpp"
#include "game/menu/home/navigation_manager.hpp"
#include "game/menu/rewards/chest_slots_c.hpp"
#include "game/menu/social/social_screens.hpp"

namespace game {

std::shared_ptr<FirebaseDynamicLink_C>& FirebaseDynamicLink_C::instance = initially();
Event<>& FirebaseDynamicLink_C::on_invited = initially();

static SceneMode current_scene() { return PalvenorSceneManager::currentSceneMode; }
static bool is_beginner() { return !Friends::can_play_with_friends(); }

void FirebaseDynamicLink_C::Initialize() {
  if (instance) return;
  instance = std::make_shared<FirebaseDynamicLink_C>();
  PlayerDataInfo::playingWithFriendMatchId.clear();
  ServiceCalls::count_call("FirebaseDynamicLink_C,Initialize");
}
void FirebaseDynamicLink_C::InitializeFirebase() {
  ServiceCalls::count_call("FirebaseDynamicLink_C,InitializeFirebase");
  if (std::exchange(firebaseInitialized, true)) return;
  links::listen([](const std::string& link) {
    if (instance) instance->OnDynamicLink(link);
  });
}
void FirebaseDynamicLink_C::OnDestroy() {
  if (std::exchange(firebaseInitialized, false)) links::listen({});
}

// ---- opening a link

void FirebaseDynamicLink_C::OnDynamicLink(const std::string& link) {
  DebugLog("Received dynamic link " + link);
  ReceivedLinkCheck(link);
}

void FirebaseDynamicLink_C::ReceivedLinkCheck(const std::string& link) {
  if (MainCanvasController::isReviewPopUpEnabled) return log(Level::info, "a link came while the match was rated");
  const auto items = split_all(link, '/');
  if (std::exchange(EditorTest, false))
    return OnReceiveCallbackPlayWithFriend(std::string(split_all(items.back(), '&').front()));
  if (items.size() >= 2)
    HandleondynamiccallbackMessage(std::string(items[items.size() - 2]), std::string(items.back()));
}

void FirebaseDynamicLink_C::HandleondynamiccallbackMessage(const std::string& kind, const std::string& value) {
  if (kind == "PlayNow") {
    if (value != std::exchange(PlayWithFriendId, value)) OnReceiveCallbackPlayWithFriend(value);
    return;
  }
  if (current_scene() == DevarurADU_Scene) return;
  if (kind == "AddFriend") {
    AddAFriend_C::RequestAddFriendInDeepLink(value);
    log(Level::info, "ShareIdAddFriend" + value);
  } else if (kind == "Refer") {
    const auto hub = KovSocialHub::Instance;
    if (hub && hub->GetInviteFriend_C()) hub->GetInviteFriend_C()->RequestVerifyCodeInDeepLink(value);
    else InviteFriend_C::RequestVerifyCodeInDeepLinkStatic(value);
    log(Level::info, "ShareRefferalAddFriend" + value);
  }
}

void FirebaseDynamicLink_C::OnReceiveCallbackPlayWithFriend(const std::string& match) {
  if (match.empty()) return;
  const bool is_in_match = current_scene() == DevarurADU_Scene;
  if (is_in_match && chosen_match().with_friend) return;  // the match still uses its ID
  is_following_link = !is_in_match;
  isLinkBlocked = is_beginner();
  PlayerDataInfo::playingWithFriendMatchId = match;
  PlayerDataInfo::shouldCheckPlayerWithFriends = true;
  on_invited();
  if (current_scene() == MainMenu_Scene) ReloadingFriendInviteCheck();
}

void FirebaseDynamicLink_C::EnterTheGameAsAReceiver() {
  isLinkBlocked = is_beginner();  // when the link arrived, the player's trophies may have been unknown
  CheckPlaywithfriendInServer();
}

void FirebaseDynamicLink_C::ReloadingFriendInviteCheck() {
  FriendModeLoading(instance);
  stop(reload_routine_);
  reload_routine_ = PalvenorApiWrapper::Instance->start(ReloadMainMenu(instance, 10));
}

Task<> FirebaseDynamicLink_C::FriendModeLoading(Self self) {
  leave_menu();
  NavigationManager::instance->WaitForPlayWithFreindsResponse();
  co_await delay(1000ms);
  if (current_scene() == MainMenu_Scene) self->CheckPlaywithfriendInServer();
}

void FirebaseDynamicLink_C::CheckPlaywithfriendInServer() {
  isPlayerPlaywithfriend = isLinkHasExpried = false;
  PalvenorApiWrapper::API.SocialHub.RequestCheckPlayWithFriend(PlayerDataInfo::playingWithFriendMatchId)
      .OnReceiveStringResponse([](bool done, auto&&...) {
        if (instance) instance->OnCheckPlaywithfriend(done);
      });
}

void FirebaseDynamicLink_C::OnCheckPlaywithfriend(bool is_open) {
  if (is_beginner()) return ShowToast::ShowToastToUser(Friends::beginner_hint);
  if (current_scene() == DevarurADU_Scene) return;
  if (is_open) {
    isPlayerPlaywithfriend = true;
    SetGameLevelDataAndObjectiveForPlaywithfriend();
  } else isLinkHasExpried = true;  // also after a time-out
  // If the menu has opened meanwhile, nothing else would follow the link.
  if (current_scene() == MainMenu_Scene && !reload_routine_) MainMenuStarter::instance->handle_invitation_link();
}

void FirebaseDynamicLink_C::SetGameLevelDataAndObjectiveForPlaywithfriend() {
  SocialHub_M::SetGameLevelDataAndObjectiveForPlaywithfriend();
}

Routine FirebaseDynamicLink_C::ReloadMainMenu(Self self, double delay_seconds) {
  co_await seconds(delay_seconds);
  self->reload_routine_ = {};
  if (current_scene() != MainMenu_Scene) co_return;  // a friend's invitation started a match first
  if (!self->isLinkBlocked && self->isPlayerPlaywithfriend) {
    SocialHub_M::begin_match(PlayerDataInfo::playingWithFriendMatchId, {}, false);
    co_return;
  }
  co_await seconds(0.5);
  ChestSlots_C::ResetOldData();
  load_scene(1);
}

// ---- creating a link

void FirebaseDynamicLink_C::DebugLog(const std::string& text) {
  log(Level::info, text);
  logText += text + "\n";
  while (logText.size() > kMaxLogSize) logText.erase(0, logText.find('\n') + 1);
}

std::string FirebaseDynamicLink_C::build_link(const std::string& kind, const std::string& value) const {
  const std::string prefix = kDynamicLinksDomain.starts_with("https://") ? "" : "https://";
  return prefix + kDynamicLinksDomain + "/?link=" + PalvenorConfig::PLAYSTORE_URL + "/" + kind + "/" + value +
         "&apn=" + PalvenorConfig::PACKAGE_ID;
}
std::string FirebaseDynamicLink_C::CreateAndGetLongDynamicLink() {
  return CreateAndDisplayLongLinkSocialHub("PlayNow", uid);
}
Task<std::string> FirebaseDynamicLink_C::CreateAndDisplayShortLinkAsync() {
  if (kDynamicLinksDomain == kInvalidDynamicLinksDomain) {
    DebugLog(kDynamicLinksDomainInvalidError);
    throw RefusedState(kDynamicLinksDomainInvalidError);
  }
  const std::string link = build_link("PlayNow", uid);
  DebugLog(link);
  co_return link;
}
std::string FirebaseDynamicLink_C::CreateAndDisplayLongLinkSocialHub(const std::string& kind,
                                                                     const std::string& value) {
  logText.clear();
  const std::string link = build_link(kind, value);
  DebugLog(link);
  return link;
}

}  // namespace game
