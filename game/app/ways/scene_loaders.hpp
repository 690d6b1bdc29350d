// The ways between the menu and the match. The match scene is loaded over the menu's, which stays underneath.
#pragma once
#include "engine/engine.hpp"

namespace game {

class SceneLoader_1_2_M : public Component {  // menu to match
 public:
  static Ref<SceneLoader_1_2_M>& instance;
  int nextSceneNumber = 2;
  bool readyForSceneActivation = false;
  bool canLoadTheScene = false;

  void AsyncLoadNextScene();     // makes the match's interface; the scene waits for its activation
  void FinishSceneActivation();  // the main music ends, the match scene begins
  void ReloadDevarurAdu();       // from the practice game to the real match, or to a rematch

  void created() override { instance = this; }
  void enabled() override;
  void update() override;
  SCENE_CLASS(SceneLoader_1_2_M)

 private:
  void game_start_answered(bool may_begin);
  std::shared_ptr<SceneLoading> loading_;
  bool pictures_asked_ = false;
};

class SceneLoader_2_1_M : public Component {  // match to menu
 public:
  static Ref<SceneLoader_2_1_M>& instance;
  void LoadMainMenu();
  void MakeActivemainMenu(bool isComingFromGameOver);

  void created() override { instance = this; }
  SCENE_CLASS(SceneLoader_2_1_M)
};

}  // namespace game
