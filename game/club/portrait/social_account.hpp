// FbManager_C: the player's account in a social network. The picture there replaces the player's emblem, and other
// players see it, too. One instance lives for the whole run.
#pragma once
#include <map>

#include "engine/engine.hpp"
#include "engine/platform/social_network.hpp"
#include "engine/ui/widgets.hpp"
#include "game/club/portrait/logo_holder_c.hpp"

namespace game {

class FbManager_C : public Component {
 public:
  static Ref<FbManager_C>& Instance;
  static bool& ShouldUpdateFbId;  // `fb_id` still has to be sent to the master server
  static std::string& fb_id;
  Ref<LogoHolder_C> logoHolder_C;  // of the dashboard
  Ref<Label> fbBtnInSettingsText;
  std::map<int, std::string> fbFriendsData;
  bool once = false;  // the master server knows the player's friends in the network

  void LoginOrLogout();
  void Login();
  void LogOut();
  static bool IsFacebookLoggedin() { return social_network::logged_in(); }
  static TexturePtr FbProfileSprite() { return Instance ? Instance->fbProfileSprite : nullptr; }
  static TexturePtr OpponentFbProfileSprite() { return Instance ? Instance->opponentFbProfileSprite : nullptr; }

  void ReceiveTexture();
  void ReceiveOpponentTexture(int rid);
  static void ResetOpponentFbProfilePicOnceMatchOver();
  static void SetProfilePicInLogoholder();
  void GetFriendsPlayingThisGame();

  // Pictures on this device, by the owner's ID in the network; "me" is the player. Null if there is no usable one.
  static TexturePtr picture_of(const std::string& id);
  static TexturePtr picture_of(int rid);                                   // of the player or a friend
  static TexturePtr picture_of_friend(const std::string& id, int medium);  // null unless the player is logged in
  SCENE_CLASS(FbManager_C)

 protected:
  void created() override;
  void started() override;
  void update() override;

 private:
  void adopt_menu(const FbManager_C& new_menu);
  void set_button_text(const char* text);
  void on_logged_in();
  void FetchProfile();
  void FetchPicture(const std::string& id);
  void FetchFriends();
  void on_friends_received(const std::string& json);
  void send_own_picture(const std::string& png);
  void update_logo();
  TexturePtr fbProfileSprite, opponentFbProfileSprite;
};

// The network's login page.
class SocialLogin_C : public Component {
 public:
  Ref<Node> rows;
  Template row;
  void Choose(int person);
  void Cancel();
  SCENE_CLASS(SocialLogin_C)

 protected:
  void created() override;

 private:
  void finish_login(const std::string& id);
};
class SocialLoginRow_C : public Component {
 public:
  Ref<Label> name;
  Ref<Picture> portrait;
  int person = 0;
  void Choose();
  SCENE_CLASS(SocialLoginRow_C)
};

}  // namespace game
