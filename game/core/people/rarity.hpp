#pragma once

enum class Rarity { Common, Rare, Epic, Legendary };
