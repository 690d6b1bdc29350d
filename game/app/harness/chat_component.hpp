// Manual control of the link to the game server, with a chat. Needs a match against the game server: `place
// ChatComponent`.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/text_field.hpp"
#include "records/game_server.hpp"

namespace game {

namespace Assets::Scripts {

class ChatComponent : public Component {
 public:
  static Ref<ChatComponent>& Instance;
  Ref<Label> ChatText, JoinOrLeaveButtonText, ConnectButtonText;
  Ref<Button> JoinOrLeaveButton, ConnectButton, SendMessageButton;
  Ref<TextField> InPut;

  void ReconnectOrDisconnectServer();
  void DisconnectServer();
  void JoinOrLeave();
  void SendChatMessage();
  void SendShotSelected();
  void SendDeliverySelected() {}
  void SendDeliveryOutCome() {}

  // ---- events of the link
  void OnConneted();
  void OnDisconnected();
  void OnJoin(const records::MessageResponse& message);
  void OnSendMessage(const records::MessageResponse& message);
  void OnLeave(const records::MessageResponse& message);
  void OnPlayerLeft(const std::string& userId);

  SCENE_CLASS(ChatComponent)

 protected:
  void created() override { Instance = this; }
  void enabled() override;
  void started() override;

 private:
  void on_link_connected(bool ok, const std::string&);
  void on_link_disconnected(bool, const std::string&) { OnDisconnected(); }
  void on_link_lost(bool, bool);
  void on_chat_text(const std::string& text);
  void set_buttons_usable(bool on);
  void add_event_line(const std::string& userId, const char* event_text);
};

}  // namespace Assets::Scripts

using Assets::Scripts::ChatComponent;

}  // namespace game
