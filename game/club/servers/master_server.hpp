// PalvenorApiWrapper: the entry to the master server. Every request begins at `API`, which always exists. Before the
// first ConnecteToServer nothing is sent and no request gets an answer; an offline game stays in that state.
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
  void StopServer();  // the next request reconnects
  void DestroyObj();

  void created() override;
  void update() override;
  void app_quitting() override { DestroyObj(); }
  void destroyed() override;
  SCENE_CLASS(PalvenorApiWrapper)

 private:
  void OnClientConnect();
  void OnConnectError(ERROR kind, const std::string& text);
};

}  // namespace game
