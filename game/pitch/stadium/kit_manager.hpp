// Sets the jerseys. Both batters share one material, and all fielders another one. ShirtNumber sets the numbers.
#pragma once
#include "engine/engine.hpp"
#include "engine/render/mesh_renderer.hpp"

namespace game {

class KitManager : public Component {
 public:
  static Ref<KitManager>& instance;
  Ref<MeshRenderer> battingPlayer, bowlerPlayer;
  bool playLobbyGame = false;

  void Init(bool lobbyGame);
  void SetKitForFirstInnings();
  void SetKitForSecondInnings() { SetKitBasedOnRole(); }
  void SetKitBasedOnRoleFromServer() { SetKitBasedOnRole(); }
  void SetKitBasedOnRole();
  void SetBattingTeamColors(bool isOpponent);
  void SetFieldingTeamColors(bool isOpponent);

  SCENE_CLASS(KitManager)

 private:
  int jersey_of(bool isOpponent) const;
};

}  // namespace game
