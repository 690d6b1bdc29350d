#pragma once

namespace game {

enum class Rarity { Common, Rare, Epic, Legendary };

}  // namespace game
