// AppShare_M: passes texts and pictures to the device's share sheet. After sharing a link to a match it leads the
// player into that match.
#pragma once
#include "engine/engine.hpp"

namespace game {

class AppShare_M : public Component {
 public:
  static Ref<AppShare_M>& instance;
  static bool& isInvitingFriend;
  std::string subject = "Corvel Cricket", body = default_body();
  bool isShared = false;     // ask on return from the share sheet whether to enter the match
  bool isClickable = false;  // an invitation has just been started

  void OnShareCall(const std::string& about, const std::string& text);
  void OnShare();
  void SendInviteMessage();
  void RequestPlayWithFrind() { RegisterPlaywithfriendInServer(); }
  void SendInviteRefferalCode(const std::string& kind, const std::string& code);
  void SendInviteAddFriend(const std::string& kind, const std::string& id);
  void EnterInGame();
  void CloseEnterInGamePanel();
  void NavigateToPlayWithFriend();
  void cancel_invitation();  // about entering the match
  static std::string default_body();

  // ---- promised: the game itself calls none of these
  void playButtonPressSound() {}

  SCENE_CLASS(AppShare_M)

 protected:
  void created() override;
  void started() override;
  void app_focused(bool) override;

 private:
  void RegisterPlaywithfriendInServer();
  void pass_on(const std::string& advice);
  void share_link(const std::string& text_before_link);
  void allow_next_invitation() { isClickable = false; }
  static void hide_panels();
  int last_link_request_ = 0;  // for a link to a match; answers to earlier requests are ignored
};

}  // namespace game
