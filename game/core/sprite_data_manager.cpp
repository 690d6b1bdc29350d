#include "game/core/sprite_data_manager.hpp"

namespace game {

SCENE_FIELDS(SpriteDataManager, spriteData, chestSpriteData)

}  // namespace game
