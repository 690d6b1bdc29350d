#include "game/menu/social/sharing.hpp"

#include "engine/script/calls.hpp"
#include "engine/ui/share_sheet.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/club/servers/link_state.hpp"
#include "game/club/servers/local_server.hpp"
#include "game/club/servers/master_server.hpp"
#include "game/club/servers/record_serializer.hpp"
#include "game/core/game_constants.hpp"
#include "game/core/present_scene.hpp"
#include "game/core/widgets/show_toast.hpp"
#include "game/menu/home/leave_menu.hpp"
#include "game/menu/home/navigation_manager.hpp"
#include "game/menu/social/player_links.hpp"
#include "game/menu/social/social_hub_m.hpp"

namespace game {

Ref<AppShare_M>& AppShare_M::instance = initially();
bool& AppShare_M::isInvitingFriend = each_session(false);

SCENE_FIELDS(AppShare_M)
SCRIPT_CALLS(AppShare_M, &AppShare_M::SendInviteMessage, &AppShare_M::RequestPlayWithFrind, &AppShare_M::EnterInGame,
             &AppShare_M::CloseEnterInGamePanel)

static FirebaseDynamicLink_C& links() { return *FirebaseDynamicLink_C::instance; }

std::string AppShare_M::default_body() {
  return "Corvel Cricket - Download and play this super exciting cricket game. Download from - " +
         PalvenorConfig::PLAYSTORE_URL;
}

void AppShare_M::created() {
  if (instance) return node().destroy_now();
  instance = this;
  node().keep_across_scenes();
  on_leave_menu += {this, &AppShare_M::cancel_invitation};
}
void AppShare_M::started() { cancel_invitation(); }
void AppShare_M::hide_panels() {
  const auto navigation = NavigationManager::instance;
  if (!navigation) return;
  navigation->enterInGamePopup->activate(false);
  navigation->enterInGamePopupWithBlock->activate(false);
}

// ---- to the share sheet

void AppShare_M::OnShareCall(const std::string& about, const std::string& text) {
  subject = about;
  body = text;
  OnShare();
}
void AppShare_M::OnShare() { pass_on(""); }
void AppShare_M::pass_on(const std::string& advice) {
  LinkState::is_away_on_purpose = true;
  share({subject, body, "", "", advice});
}
void AppShare_M::share_link(const std::string& text_before_link) {
  body = text_before_link + links().logText;
  // Only the game can open the link: its address leads nowhere.
  const auto command = join_command();
  pass_on("To open this link, start Cricket" + (command.empty() ? "." : " with   " + command) +
          "\nThen copy this whole message, and press Ctrl+V in the game.");
}
void AppShare_M::SendInviteRefferalCode(const std::string& kind, const std::string& code) {
  links().CreateAndDisplayLongLinkSocialHub(kind, code);
  share_link("Use My Referral code to get Rewards - ");
}
void AppShare_M::SendInviteAddFriend(const std::string& kind, const std::string& id) {
  links().CreateAndDisplayLongLinkSocialHub(kind, id);
  share_link("Add me using My Id - ");
}

// ---- a match by link

void AppShare_M::SendInviteMessage() {
  if (isClickable) return;
  NavigationManager::instance->enterInGamePopupWithBlock->activate(true);
  RegisterPlaywithfriendInServer();
  isClickable = true;
  after(2, {this, &AppShare_M::allow_next_invitation}, replace);
}

void AppShare_M::RegisterPlaywithfriendInServer() {
  isInvitingFriend = true;
  const int request = ++last_link_request_;
  links().isPlayerPlaywithfriend = false;
  PalvenorApiWrapper::API.SocialHub.RequestRegisterPlayWithFriend(std::to_string(PlayerDataInfo::GetRid()))
      .OnReceiveByteResponse(
          {this, [this, request](bool done, const Bytes& reply, auto&&...) {
             if (!isInvitingFriend || request != last_link_request_) return;  // the player has cancelled it
             const auto match = done ? PalvNetSerializer::GetProtoBufStruct<records::ProtoRegisterPlayWithFriend>(reply)
                                     : std::nullopt;
             if (!match || match->MatchId.value_or("").empty()) {
               log(Level::info,
                   "AppShare_M-RegisterPlaywithfriendInServer-REQUEST_REGISTER_PLAYWITHFRIEND, "
                   "Status  failed ");
               isInvitingFriend = false;
               hide_panels();  // there is no match to enter
               return ShowToast::ShowToastToUser(ToastMessageType::REQUEST_FAIL);
             }
             links().uid = *match->MatchId;
             links().CreateAndGetLongDynamicLink();
             share_link("Let's start a friendly match. Use this link - ");
             isShared = true;
           }});
}

void AppShare_M::app_focused(bool) {
  if (isShared && NavigationManager::instance) NavigationManager::instance->enterInGamePopup->activate(true);
}

void AppShare_M::EnterInGame() {
  cancel_invitation();
  PlayerDataInfo::playingWithFriendMatchId = links().uid;
  links().isPlayerPlaywithfriend = true;
  NavigateToPlayWithFriend();
}
void AppShare_M::NavigateToPlayWithFriend() {
  if (PalvenorSceneManager::currentSceneMode == MainMenu_Scene && links().isPlayerPlaywithfriend)
    SocialHub_M::begin_match(PlayerDataInfo::playingWithFriendMatchId);
}
void AppShare_M::CloseEnterInGamePanel() {
  cancel_invitation();
  PlayerDataInfo::playingWithFriendMatchId = std::to_string(PlayerDataInfo::GetRid());
}
void AppShare_M::cancel_invitation() {
  isShared = isInvitingFriend = false;
  hide_panels();
}

}  // namespace game
