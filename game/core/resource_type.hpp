#pragma once

enum class ResourceType { COIN, GEM, GOLD };
