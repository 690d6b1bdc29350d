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
  void OnJoin(const records::MessageResponse& who);
  void OnSendMessage(const records::MessageResponse& message);
  void OnLeave(const records::MessageResponse& who);
  void OnPlayerLeft(const std::string& userId);

  SCENE_CLASS(ChatComponent)

 protected:
  void created() override { Instance = this; }
  void enabled() override;
  void started() override;

 private:
  void connected(bool ok, const std::string&);
  void disconnected(bool, const std::string&) { OnDisconnected(); }
  void left(bool, bool);
  void chat(const std::string& text);
  void usable(bool on);
  void grey_line(const std::string& userId, const char* what);
};

}  // namespace Assets::Scripts

using Assets::Scripts::ChatComponent;

}  // namespace game
