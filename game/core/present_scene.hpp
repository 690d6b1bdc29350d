// PalvenorSceneManager: the scene that the player is in. These numbers differ from the scenes' places in the build.
#pragma once
#include "engine/engine.hpp"

namespace game {

enum SceneMode { Init_Scene, Tutorial_Scene, MainMenu_Scene, DevarurADU_Scene };

struct PalvenorSceneManager {
  static SceneMode& currentSceneMode;
  static SceneMode& previousSceneMode;
  static void ResetData() { currentSceneMode = previousSceneMode = Init_Scene; }
};

}  // namespace game
