// The voice lobby's form. It only shows the matching fields and reports which button was pressed.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/text_field.hpp"

namespace game {

class MainViewManager : public Component {
 public:
  static constexpr const char *ViewName = "MAIN", *ButtonIdLogin = "LOGIN", *ButtonIdJoin = "JOIN",
                              *ButtonIdChannel = "CHANNEL", *ButtonTextLogin = "Login", *ButtonTextLogout = "Logout",
                              *DEFAULT_MATCH_CHANNEL_NAME = "Match";
  enum class MatchType { NonPositional, Positional };
  static Event<const std::string&, const std::string&, const std::string&>& ButtonClickedHandler;

  Ref<TextField> UsernameInput, ChannelInput;
  Ref<Label> MainLoginButtonText;
  Ref<DropDown> MatchTypeDropdown, TeamDropdown;
  Ref<Node> NonPositionalJoinButton, TeamText, ChannelObjects, NetworkingLobbyView;

  std::string Username() const { return UsernameInput ? UsernameInput->text : ""; }
  std::string Team() const { return TeamDropdown ? TeamDropdown->label->text : ""; }
  std::string ChannelName() const {
    return ChannelInput->text.empty() ? DEFAULT_MATCH_CHANNEL_NAME : ChannelInput->text;
  }
  void SetPreLogin();
  void SetPostLogin();
  void SetNonPositionalMatchUI(bool on);
  void SetPositionalMatchUI(bool on);
  void SetupUI(int matchType);
  void OnButtonClicked(const std::string& buttonId);
  void onUsernameInputSubmitted() { OnButtonClicked(ButtonIdLogin); }  // with the return key
  void onChannelButtonPressed() { OnButtonClicked(ButtonIdChannel); }
  SCENE_CLASS(MainViewManager)
};

}  // namespace game
