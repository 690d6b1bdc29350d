#include "game/core/sprite_data_manager.hpp"

namespace game {

Ref<SpriteDataManager>& SpriteDataManager::Instance = initially();

SCENE_FIELDS(SpriteDataManager, spriteData, chestSpriteData)

}  // namespace game
