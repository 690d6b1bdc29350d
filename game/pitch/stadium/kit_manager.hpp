// Puts the jerseys on: one material is shared by both batsmen, another by all who field (shirts follow: ShirtNumber).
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
