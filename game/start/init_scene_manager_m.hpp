// Starts the game without any server: prepares what outlives all scenes, gives the player what he last had, and goes on
// to the menu.
#pragma once
#include "engine/engine.hpp"

class InitSceneManager_M : public Component {
 public:
  static inline Ref<InitSceneManager_M>& instance = initially();
  static inline bool& is_ready = initially(false);  // the player's record and all tables are there
  std::string next_scene = "MainMenu";              // none: it stays here

  SCENE_CLASS(InitSceneManager_M)

 protected:
  void created() override;
  void started() override { start(StartGame()); }

 private:
  Routine StartGame();
};
