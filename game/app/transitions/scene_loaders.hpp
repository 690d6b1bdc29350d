// The transitions between menu and match. The match scene is loaded on top of the menu's scene, which stays loaded.
#pragma once
#include "engine/engine.hpp"

namespace game {

class SceneLoader_1_2_M : public Component {  // from menu to match
 public:
  static Ref<SceneLoader_1_2_M>& instance;
  int nextSceneNumber = 2;
  bool readyForSceneActivation = false;
  bool canLoadTheScene = false;

  void AsyncLoadNextScene();     // creates the match's interface; the scene waits for its activation
  void FinishSceneActivation();  // stops the main music and starts the match scene
  void ReloadDevarurAdu();       // from the practice game to the real match, or to a rematch

  void created() override { instance = this; }
  void enabled() override;
  void update() override;
  SCENE_CLASS(SceneLoader_1_2_M)

 private:
  void on_game_start_answer(bool can_start);
  std::shared_ptr<SceneLoading> loading_;
  bool is_stadium_requested_ = false;
};

class SceneLoader_2_1_M : public Component {  // from match to menu
 public:
  static Ref<SceneLoader_2_1_M>& instance;
  void LoadMainMenu();
  void MakeActivemainMenu(bool isComingFromGameOver);

  void created() override { instance = this; }
  SCENE_CLASS(SceneLoader_2_1_M)
};

}  // namespace game
