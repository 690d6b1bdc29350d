#include "game/core/scene_parts.hpp"  // makes them known to scene files
