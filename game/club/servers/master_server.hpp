// PalvenorApiWrapper: the entry to the master server: every request begins at `API`, which is always there. Before the
// first ConnecteToServer nothing is sent and nobody is answered; an offline game stays like that.
#pragma once
#include "game/club/servers/info_server.hpp"
#include "game/club/servers/server_requests.hpp"

namespace game {

class PalvenorClientNetworkManager;
enum class ERROR;

class PalvenorApiWrapper : public Component {
 public:
  static Ref<PalvenorApiWrapper>& Instance;
  static inline const PalvServerApi API;

  std::shared_ptr<PalvenorClientNetworkManager> NetworkManager;
  game::InfoServer InfoServer;

  bool IsClientConnected() const;
  Task<> ConnecteToServer();
  void ReConnecteToServer();
  void StopServer();  // the next request opens the link again
  void DestroyObj();

  void created() override;
  void update() override;
  void app_quits() override { DestroyObj(); }
  void destroyed() override;
  SCENE_CLASS(PalvenorApiWrapper)

 private:
  void OnClientConnect();
  void OnConnectError(ERROR kind, const std::string& text);
};

}  // namespace game
