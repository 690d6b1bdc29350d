// The invited side of a match with a friend: a pop-up with the invitation, and what happens after the answer.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"
#include "game/club/portrait/logo_holder_c.hpp"

namespace game {

class PlayRequestManager_C : public Component {  // in the pop-up "RequestPopUp"
 public:
  static float& pop_upTimeOutTime;
  Ref<Node> panel;
  Ref<Label> playerName;
  Ref<Picture> timeLeft;
  Ref<LogoHolder_C> own, friends;

  void ShowPlayerName();
  void OnYesOrNoButtonlick(int index);                      // 1 accepts, 0 declines
  static void accept_invitation();                          // accepts the last invitation
  static void RejectMatch(const std::string& reason = "");  // the player can't answer now
  static void DestroyRequestPopup();
  static void on_reply(bool is_ready, const std::string& text);
  SCENE_CLASS(PlayRequestManager_C)

 protected:
  void enabled() override;
  void destroyed() override;

 private:
  Task<> show_logos();
  void close();
  bool has_accepted_ = false;
};

class RequestSentPopUp_C : public Component {  // tells the inviting player that the friend hasn't answered yet
 public:
  static Ref<RequestSentPopUp_C>& instance;
  Ref<Node> PopUp;
  Ref<Label> text;
  Ref<Picture> timeLeft;
  static void DestroyPopUp();
  SCENE_CLASS(RequestSentPopUp_C)

 protected:
  void created() override {
    if (!instance) instance = this;
  }
  void enabled() override;
};

class EnterInGame_C : public Component {  // after sharing a link to a match: enter it, or not
 public:
  void EnterInGameCall();
  void ClosedEnterInGamePanel();
  SCENE_CLASS(EnterInGame_C)
};

class PlayWithFriend_C : public Component {
 public:
  SCENE_CLASS(PlayWithFriend_C)
};

}  // namespace game
