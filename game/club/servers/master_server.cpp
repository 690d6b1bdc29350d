#include "game/club/servers/master_server.hpp"

#include "engine/input/keys.hpp"
#include "engine/script/calls.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/club/servers/link_state.hpp"
#include "game/club/servers/maintenance.hpp"
#include "game/club/servers/master_link.hpp"
#include "game/club/servers/project_setting.hpp"
#include "game/core/present_scene.hpp"
#include "game/core/small_helpers.hpp"
#include "game/core/transitions.hpp"

namespace game {

Ref<PalvenorApiWrapper>& PalvenorApiWrapper::Instance = initially();

SCENE_FIELDS(PalvenorApiWrapper)
SCRIPT_CALLS(PalvenorApiWrapper, &PalvenorApiWrapper::ConnecteToServer, &PalvenorApiWrapper::ReConnecteToServer,
             &PalvenorApiWrapper::StopServer, &PalvenorApiWrapper::IsClientConnected)

void PalvenorApiWrapper::created() {
  if (Instance) return node().destroy_now();
  Instance = this;
  node().keep_across_scenes();
  NetworkManager = std::make_shared<PalvenorClientNetworkManager>();
  InfoServer.Init(NetworkManager.get());
}

bool PalvenorApiWrapper::IsClientConnected() const { return NetworkManager->IsOpen(); }

Task<> PalvenorApiWrapper::ConnecteToServer() {
  PlayerDataInfo::SetGoToMainMenu(false);
  const auto self = Ref(this);
  if (!co_await delay(10ms, lifetime())) co_return;
  const auto& gateway = ProjectSetting::GetgatewayServerInfo();
  self->NetworkManager->RegisterHost(gateway.GetAddressName(), gateway.port);
  self->NetworkManager->InitServer(
      [self] {
        if (self) self->OnClientConnect();
      },
      [] { PalvenorUtils::Log("PalvenorApiWrapper,OnClientDisconnected"); },
      [self](ERROR kind, const std::string& text) {
        if (self) self->OnConnectError(kind, text);
      });
}

void PalvenorApiWrapper::ReConnecteToServer() { NetworkManager->Reconnect(); }

void PalvenorApiWrapper::StopServer() {
  PalvenorUtils::Log("PalvenorApiWrapper,StopServer");
  NetworkManager->CloseConn();
}

void PalvenorApiWrapper::DestroyObj() { NetworkManager->ShutDown(); }

void PalvenorApiWrapper::update() {
  // Only an open link. If it were closed while it opens, the start would wait for it forever.
  if (key_pressed("c") && IsClientConnected()) NetworkManager->CloseConn();
}

void PalvenorApiWrapper::destroyed() {
  if (Instance != this) return;
  DestroyObj();
  Instance = {};
}

// The tutorial works without the connection. Only a sign-in during the tutorial needs its events.
static bool in_tutorial() { return PalvenorSceneManager::currentSceneMode == Tutorial_Scene; }

void PalvenorApiWrapper::OnClientConnect() {
  transitions().on_reconnected();
  if (in_tutorial()) {
    if (MaintainenceHandler::tutorial_sign_in) MaintainenceHandler::OnboardingMaintainence();
    return;
  }
  if (!std::exchange(LinkState::has_master_link_opened, true)) MaintainenceHandler::Init();
}

void PalvenorApiWrapper::OnConnectError(ERROR kind, const std::string& text) {
  PalvenorUtils::Log("PalvenorApiWrapper,OnConnectError" + text);
  if (kind == ERROR::FORECFULLY_DISCONNECTED) return;  // the game closed it; the next request reconnects
  if (in_tutorial()) return MaintainenceHandler::OnboardingMaintainenceFailuure();
  transitions().offer_restart("IsInternetAvailable");
}

}  // namespace game
