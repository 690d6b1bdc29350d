#pragma once

namespace game {

enum class ResourceType { COIN, GEM, GOLD };

}  // namespace game
