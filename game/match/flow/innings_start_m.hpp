// What happens between the loading of the match scene and the first ball of an innings, apart from the views.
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
  void StartPreMatchShow();                // once, when the scene has started
  void StartMatchAfterDelay(float delay);  // an opponent has been found: the scene is loaded anew after the show
  void go_on() { begins_ = 0; }            // the rest of the show isn't awaited
  void BothPlayersReadyToStart();
  void ShowEndOfFirstInnings();
  void StartNewInnings();

  SCENE_CLASS(InningsStart_M)

 private:
  Routine StartMatch(float delay);
  double begins_ = 0;
  bool on_the_game_server() const;  // joined to the match's room, or nobody needs to be
};

}  // namespace game
