// The steps between loading the match scene and the first ball of an innings. InningsStart_C shows them.
#pragma once
#include "engine/engine.hpp"

namespace game {

class InningsManager_M;
class InningsStart_C;

class InningsStart_M : public Component {
 public:
  Ref<InningsStart_C> inningsStart_C;
  Ref<InningsManager_M> inningsManager_M;
  bool playLobbyGame = false;

  void Init(Ref<InningsStart_C> view, Ref<InningsManager_M> innings, bool lobby);
  void StartPreMatchShow();                // called once, when the scene has started
  void StartMatchAfterDelay(float delay);  // an opponent was found; the scene reloads after the introduction
  void skip_introduction() { match_start_time_ = 0; }
  void BothPlayersReadyToStart();
  void ShowEndOfFirstInnings();
  void StartNewInnings();

  SCENE_CLASS(InningsStart_M)

 private:
  Routine StartMatch(float delay);
  double match_start_time_ = 0;
  bool has_joined_game_server() const;  // true if the player has joined the match's room, or needs none
};

}  // namespace game
