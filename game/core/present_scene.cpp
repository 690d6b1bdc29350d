#include "game/core/present_scene.hpp"

namespace game {

SceneMode& PalvenorSceneManager::currentSceneMode = initially(Init_Scene);
SceneMode& PalvenorSceneManager::previousSceneMode = initially(Init_Scene);

}  // namespace game
