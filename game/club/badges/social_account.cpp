#include "game/club/badges/social_account.hpp"

#include "engine/script/calls.hpp"
#include "engine/storage/cipher.hpp"
#include "engine/storage/files.hpp"
#include "engine/ui/views.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/club/badges/social_library.hpp"
#include "game/club/reports/all_analytics_manager.hpp"
#include "game/club/reports/user_properties.hpp"
#include "game/club/roster/wardrobe.hpp"
#include "game/club/servers/master_server.hpp"
#include "game/core/widgets/show_toast.hpp"

namespace game {

Ref<FbManager_C>& FbManager_C::Instance = initially();
bool& FbManager_C::ShouldUpdateFbId = initially(false);
std::string& FbManager_C::fb_id = initially();

SCENE_FIELDS(FbManager_C, logoHolder_C, fbBtnInSettingsText)
SCRIPT_CALLS(FbManager_C, &FbManager_C::LoginOrLogout, &FbManager_C::ReceiveTexture,
             &FbManager_C::GetFriendsPlayingThisGame)
SCENE_FIELDS(SocialLogin_C, rows, row, &SocialLogin_C::Cancel)
SCRIPT_CALLS(SocialLogin_C, &SocialLogin_C::Choose, &SocialLogin_C::Cancel)
SCENE_FIELDS(SocialLoginRow_C, name, portrait, &SocialLoginRow_C::Choose)

namespace {

const auto& api = PalvenorApiWrapper::API;
constexpr int largest = 256;  // pixels on a side

// IDs come from outside and become part of a path, so only letters and digits are allowed. The file lies next to the
// player's folder, where earlier versions look for it.
std::string file_of(const std::string& id) {
  const bool plain = !id.empty() && std::ranges::all_of(id, [](unsigned char c) { return std::isalnum(c); });
  return plain ? player_folder() + id + ".jpg" : "";
}
std::string to_travel(const std::string& png) {
  std::string text = to_base64(png);
  std::ranges::replace(text, '/', '_');
  return text;
}
struct FriendsThere {  // the network's format
  std::vector<social_network::Person> data;
  JSON_FIELDS(data)
};
TexturePtr arrived(std::string text) {
  std::ranges::replace(text, '_', '/');
  const auto png = from_base64(text);
  return png && png->size() >= 2 ? picture_of_png(*png, largest) : nullptr;
}

}  // namespace

TexturePtr FbManager_C::picture_of(const std::string& id) {
  const auto file = file_of(id);
  const auto png = file.empty() ? std::nullopt : read_whole_file(file);
  return png ? picture_of_png(*png, largest) : nullptr;
}

TexturePtr FbManager_C::picture_of_friend(const std::string& id, int medium) {
  return (medium == 0 || medium == 1) && PlayerDataInfo::isLoggedIntoFacebook ? picture_of(id) : nullptr;
}

TexturePtr FbManager_C::picture_of(int rid) {
  if (!Instance) return nullptr;
  if (rid == PlayerDataInfo::GetRid()) return Instance->fbProfileSprite;
  const auto found = Instance->fbFriendsData.find(rid);
  return found == Instance->fbFriendsData.end() ? nullptr : picture_of(found->second);
}

// ---- life cycle. A reloaded menu creates a second instance. The first one stays and takes over the new menu's avatar.

void FbManager_C::created() {
  if (Instance) {
    Instance->serve(*this);
    return node().destroy_now();
  }
  Instance = this;
  if (social_network::initialised()) social_network::activate_app();
  else social_network::initialise(PalvFacebook::InitCallback);
  social_network::login_page = [] { open_pop_up("SocialLogin"); };
  node().keep();
}
void FbManager_C::serve(const FbManager_C& new_menus) {
  logoHolder_C = new_menus.logoHolder_C, fbBtnInSettingsText = new_menus.fbBtnInSettingsText;
  caption(IsFacebookLoggedin() ? "Logout" : "Sign In");
}
void FbManager_C::caption(const char* text) {
  if (fbBtnInSettingsText) fbBtnInSettingsText->text = text;
}

void FbManager_C::started() {
  PlayerDataInfo::isLoggedIntoFacebook = IsFacebookLoggedin();
  caption(IsFacebookLoggedin() ? "Logout" : "Sign In");
  if (!IsFacebookLoggedin()) return;
  if ((fbProfileSprite = picture_of("me"))) redraw();
  FetchFriends();
}

void FbManager_C::update() {
  if (!std::exchange(ShouldUpdateFbId, false) || fb_id.empty()) return;
  api.SocialHub.RequestFbIdUpdate(fb_id).OnReceiveStringResponse(
      {this, [](bool done, const std::string& reply, auto&&...) {
         log(Level::info, done ? "RequestFbIdUpdate Message Received: " + reply : "RequestFbIdUpdate failure");
       }});
}

void FbManager_C::redraw() {
  if (logoHolder_C)
    logoHolder_C->UpdateLogo(Wardrobe::jerseySelectedID, Wardrobe::emblemsSelectedID, PlayerDataInfo::GetUserCountry(),
                             fbProfileSprite, true);
}

// ---- logging in and out

void FbManager_C::LoginOrLogout() {
  if (IsFacebookLoggedin()) LogOut();
  else Login();
}
void FbManager_C::Login() {
  social_network::log_in({"public_profile", "user_friends", "email"}, [self = Ref<FbManager_C>(this)] {
    if (!IsFacebookLoggedin()) return log(Level::info, "User cancelled login");
    if (self) self->logged_in();
  });
}
void FbManager_C::logged_in() {
  ShouldUpdateFbId = false;
  ShowToast::ShowToastToUser(ToastMessageType::FB_LOGIN_SUCCESS, ToastMessageStatus::ENABLE);
  PlayerDataInfo::isLoggedIntoFacebook = true;
  caption("Logout");
  FetchProfile();
  PlayerDataInfo::SetPlayerClickedEmblem(true);  // shows the picture instead of the emblem again
  FetchPicture("me");
  for (const auto& granted : social_network::permissions()) log(Level::info, granted);
  AllAnalyticsManager::EventFacebookSignInCOmplete();
}
void FbManager_C::LogOut() {
  social_network::log_out();
  PlayerDataInfo::isLoggedIntoFacebook = false;
  ShowToast::ShowToastToUser(ToastMessageType::FB_LOGOUT, ToastMessageStatus::ENABLE);
  caption("Facebook");
  fbProfileSprite = nullptr;
  redraw();
}

// ---- data from the network

void FbManager_C::FetchProfile() {
  social_network::get("/me?fields=name,email", [](const social_network::Reply& reply) {
    if (!reply.error.empty()) return log(Level::info, "FetchProfileCallback-> " + reply.error);
    fb_id = read_json<social_network::Person>(reply.text).id;
    ShouldUpdateFbId = true;
  });
}

void FbManager_C::FetchPicture(const std::string& id) {
  const auto taken = [self = Ref<FbManager_C>(this), id](const social_network::Reply& reply) {
    if (!self || !reply.error.empty() || file_of(id).empty()) return;
    const auto picture = picture_of_png(reply.text, largest);
    if (!picture) return;
    replace_file(file_of(id), reply.text);
    if (id != "me") return;
    self->fbProfileSprite = picture;
    self->redraw();
    self->send_own_picture(reply.text);
    self->FetchFriends();
  };
  social_network::get(id + "/picture?type=small&height=64&width=64", taken);
}
void FbManager_C::send_own_picture(const std::string& png) {
  const auto answered = [](bool done, auto&&...) {
    log(Level::info, std::string("RequestUpdateProfilePicture: ") + true_false(done));
  };
  api.SocialHub.RequestUpdateProfilePicture(PlayerDataInfo::GetRid(), to_travel(png))
      .OnReceiveStringResponse({this, answered});
}

void FbManager_C::FetchFriends() {
  social_network::get("/me/friends", [self = Ref<FbManager_C>(this)](const social_network::Reply& reply) {
    if (self && reply.error.empty()) self->take_friends(reply.text);
  });
}
void FbManager_C::take_friends(const std::string& json) {
  FriendsThere friends;
  try {
    read_json(json, friends);
  } catch (const BadJson&) { return; }
  std::vector<std::string> ids;
  for (const auto& one : friends.data) {
    FetchPicture(one.id);
    ids.push_back(one.id);
  }
  UserPropertiesAnalyticsManager::SetCurrentFbFriendsCount(int(ids.size()));
  ShowToast::ShowToastToUser(ToastMessageType::FB_FETCH_FRIENDLIST, ToastMessageStatus::DISABLE);
  const auto answered = [this](bool done, auto&&...) {
    if (done) once = true;
    else log(Level::info, "RequestFbInfoUpdate failure");
  };
  api.SocialHub.RequestFbInfoUpdate(ids).OnReceiveStringResponse({this, answered});
}
void FbManager_C::GetFriendsPlayingThisGame() {
  if (!IsFacebookLoggedin()) return Login();
  FetchFriends();
  FetchProfile();
}

// ---- pictures on the master server, for other players

void FbManager_C::ReceiveTexture() {
  if (fbProfileSprite) {
    redraw();
    return log(Level::info, "Texture already received from server, logo replaced with fb profile pic");
  }
  const auto answered = [this](bool done, const std::string& text, auto&&...) {
    if (auto picture = done ? arrived(text) : nullptr) {
      fbProfileSprite = picture;
      redraw();
    }
  };
  api.SocialHub.RequestGetProfilePicture(PlayerDataInfo::GetRid()).OnReceiveStringResponse({this, answered});
}
void FbManager_C::ReceiveOpponentTexture(int rid) {
  log(Level::info, "ReceiveOpponentTexture " + std::to_string(rid));
  api.SocialHub.RequestGetProfilePicture(rid).OnReceiveStringResponse(
      {this, [this, rid](bool done, const std::string& text, auto&&...) {
         const bool still_plays = PlayerDataInfo::GetOpponentRid() == std::to_string(rid);
         if (auto picture = done && still_plays ? arrived(text) : nullptr) opponentFbProfileSprite = picture;
       }});
}
void FbManager_C::ResetOpponentFbProfilePicOnceMatchOver() {
  if (Instance) Instance->opponentFbProfileSprite = nullptr;
}
void FbManager_C::SetProfilePicInLogoholder() {
  if (FbProfileSprite() && !PlayerDataInfo::IsPlayerClickedEmblem()) Instance->redraw();
}

// ---- the login page

void SocialLogin_C::created() {
  int person = 0;
  for (const auto& one : social_network::people()) {
    auto made = make(row, rows)->find("Row")->get<SocialLoginRow_C>();
    made->name->text = plain(one.name);
    made->portrait->picture = one.picture;
    made->person = person++;
  }
}
void SocialLogin_C::Choose(int person) { leave(social_network::people().at(std::size_t(person)).id); }
void SocialLogin_C::Cancel() { leave(""); }
void SocialLogin_C::leave(const std::string& id) {
  close_pop_up("SocialLogin");
  social_network::chosen(id);
}
void SocialLoginRow_C::Choose() { node().get_above<SocialLogin_C>()->Choose(person); }

}  // namespace game
