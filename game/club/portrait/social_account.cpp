#include "game/club/portrait/social_account.hpp"

#include "engine/script/calls.hpp"
#include "engine/storage/cipher.hpp"
#include "engine/storage/files.hpp"
#include "engine/ui/views.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/club/portrait/social_library.hpp"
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
constexpr int max_picture_side = 256;  // pixels on a side

// IDs come from outside and become part of a path, so only letters and digits are allowed. The file lies next to the
// player's folder, where earlier versions look for it.
std::string picture_file_of(const std::string& id) {
  const bool is_safe_id = !id.empty() && std::ranges::all_of(id, [](unsigned char c) { return std::isalnum(c); });
  return is_safe_id ? player_folder() + id + ".jpg" : "";
}
std::string to_url_safe_base64(const std::string& png) {
  std::string text = to_base64(png);
  std::ranges::replace(text, '/', '_');
  return text;
}
struct FriendsReply {  // the network's format
  std::vector<social_network::Person> data;
  JSON_FIELDS(data)
};
TexturePtr picture_from_base64(std::string text) {
  std::ranges::replace(text, '_', '/');
  const auto png = from_base64(text);
  return png && png->size() >= 2 ? texture_from_png(*png, max_picture_side) : nullptr;
}

}  // namespace

TexturePtr FbManager_C::picture_of(const std::string& id) {
  const auto file = picture_file_of(id);
  const auto png = file.empty() ? std::nullopt : read_whole_file(file);
  return png ? texture_from_png(*png, max_picture_side) : nullptr;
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
    Instance->adopt_menu(*this);
    return node().destroy_now();
  }
  Instance = this;
  if (social_network::initialised()) social_network::activate_app();
  else social_network::initialise(PalvFacebook::InitCallback);
  social_network::open_login_page = [] { open_pop_up("SocialLogin"); };
  node().keep_across_scenes();
}
void FbManager_C::adopt_menu(const FbManager_C& new_menu) {
  logoHolder_C = new_menu.logoHolder_C;
  fbBtnInSettingsText = new_menu.fbBtnInSettingsText;
  set_button_text(IsFacebookLoggedin() ? "Logout" : "Sign In");
}
void FbManager_C::set_button_text(const char* text) {
  if (fbBtnInSettingsText) fbBtnInSettingsText->text = text;
}

void FbManager_C::started() {
  PlayerDataInfo::isLoggedIntoFacebook = IsFacebookLoggedin();
  set_button_text(IsFacebookLoggedin() ? "Logout" : "Sign In");
  if (!IsFacebookLoggedin()) return;
  if ((fbProfileSprite = picture_of("me"))) update_logo();
  FetchFriends();
}

void FbManager_C::update() {
  if (!std::exchange(ShouldUpdateFbId, false) || fb_id.empty()) return;
  api.SocialHub.RequestFbIdUpdate(fb_id).OnReceiveStringResponse(
      {this, [](bool success, const std::string& reply, auto&&...) {
         log(Level::info, success ? "RequestFbIdUpdate Message Received: " + reply : "RequestFbIdUpdate failure");
       }});
}

void FbManager_C::update_logo() {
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
    if (self) self->on_logged_in();
  });
}
void FbManager_C::on_logged_in() {
  ShouldUpdateFbId = false;
  ShowToast::ShowToastToUser(ToastMessageType::FB_LOGIN_SUCCESS);
  PlayerDataInfo::isLoggedIntoFacebook = true;
  set_button_text("Logout");
  FetchProfile();
  PlayerDataInfo::SetPlayerClickedEmblem(true);  // shows the picture instead of the emblem again
  FetchPicture("me");
  for (const auto& permission : social_network::permissions()) log(Level::info, permission);
  AllAnalyticsManager::EventFacebookSignInCOmplete();
}
void FbManager_C::LogOut() {
  social_network::log_out();
  PlayerDataInfo::isLoggedIntoFacebook = false;
  ShowToast::ShowToastToUser(ToastMessageType::FB_LOGOUT);
  set_button_text("Facebook");
  fbProfileSprite = nullptr;
  update_logo();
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
  const auto on_picture = [self = Ref<FbManager_C>(this), id](const social_network::Reply& reply) {
    if (!self || !reply.error.empty() || picture_file_of(id).empty()) return;
    const auto picture = texture_from_png(reply.text, max_picture_side);
    if (!picture) return;
    replace_file(picture_file_of(id), reply.text);
    if (id != "me") return;
    self->fbProfileSprite = picture;
    self->update_logo();
    self->send_own_picture(reply.text);
    self->FetchFriends();
  };
  social_network::get(id + "/picture?type=small&height=64&width=64", on_picture);
}
void FbManager_C::send_own_picture(const std::string& png) {
  const auto on_reply = [](bool success, auto&&...) {
    log(Level::info, std::string("RequestUpdateProfilePicture: ") + true_false(success));
  };
  api.SocialHub.RequestUpdateProfilePicture(PlayerDataInfo::GetRid(), to_url_safe_base64(png))
      .OnReceiveStringResponse({this, on_reply});
}

void FbManager_C::FetchFriends() {
  social_network::get("/me/friends", [self = Ref<FbManager_C>(this)](const social_network::Reply& reply) {
    if (self && reply.error.empty()) self->on_friends_received(reply.text);
  });
}
void FbManager_C::on_friends_received(const std::string& json) {
  FriendsReply friends;
  try {
    read_json(json, friends);
  } catch (const BadJson&) { return; }
  std::vector<std::string> ids;
  for (const auto& person : friends.data) {
    FetchPicture(person.id);
    ids.push_back(person.id);
  }
  UserPropertiesAnalyticsManager::SetCurrentFbFriendsCount(int(ids.size()));
  ShowToast::ShowToastToUser(ToastMessageType::FB_FETCH_FRIENDLIST, ToastMessageStatus::DISABLE);
  const auto on_reply = [this](bool success, auto&&...) {
    if (success) once = true;
    else log(Level::info, "RequestFbInfoUpdate failure");
  };
  api.SocialHub.RequestFbInfoUpdate(ids).OnReceiveStringResponse({this, on_reply});
}
void FbManager_C::GetFriendsPlayingThisGame() {
  if (!IsFacebookLoggedin()) return Login();
  FetchFriends();
  FetchProfile();
}

// ---- pictures on the master server, for other players

void FbManager_C::ReceiveTexture() {
  if (fbProfileSprite) {
    update_logo();
    return log(Level::info, "Texture already received from server, logo replaced with fb profile pic");
  }
  const auto on_reply = [this](bool success, const std::string& text, auto&&...) {
    if (auto picture = success ? picture_from_base64(text) : nullptr) {
      fbProfileSprite = picture;
      update_logo();
    }
  };
  api.SocialHub.RequestGetProfilePicture(PlayerDataInfo::GetRid()).OnReceiveStringResponse({this, on_reply});
}
void FbManager_C::ReceiveOpponentTexture(int rid) {
  log(Level::info, "ReceiveOpponentTexture " + std::to_string(rid));
  api.SocialHub.RequestGetProfilePicture(rid).OnReceiveStringResponse(
      {this, [this, rid](bool success, const std::string& text, auto&&...) {
         const bool is_still_opponent = PlayerDataInfo::GetOpponentRid() == std::to_string(rid);
         if (auto picture = success && is_still_opponent ? picture_from_base64(text) : nullptr)
           opponentFbProfileSprite = picture;
       }});
}
void FbManager_C::ResetOpponentFbProfilePicOnceMatchOver() {
  if (Instance) Instance->opponentFbProfileSprite = nullptr;
}
void FbManager_C::SetProfilePicInLogoholder() {
  if (FbProfileSprite() && !PlayerDataInfo::IsPlayerClickedEmblem()) Instance->update_logo();
}

// ---- the login page

void SocialLogin_C::created() {
  int person = 0;
  for (const auto& account : social_network::people()) {
    auto login_row = instantiate(row, rows)->find("Row")->get<SocialLoginRow_C>();
    login_row->name->text = escape_tags(account.name);
    login_row->portrait->picture = account.picture;
    login_row->person = person++;
  }
}
void SocialLogin_C::Choose(int person) { finish_login(social_network::people().at(std::size_t(person)).id); }
void SocialLogin_C::Cancel() { finish_login(""); }
void SocialLogin_C::finish_login(const std::string& id) {
  close_pop_up("SocialLogin");
  social_network::on_user_chosen(id);
}
void SocialLoginRow_C::Choose() { node().get_above<SocialLogin_C>()->Choose(person); }

}  // namespace game
