#include "game/core/sprite_data_manager.hpp"

SCENE_FIELDS(SpriteDataManager, spriteData, chestSpriteData)
