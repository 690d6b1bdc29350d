#include "game/player/player_info.hpp"

SCENE_FIELDS(PlayerLogin, AutoConnect, ConnectInUpdate)
