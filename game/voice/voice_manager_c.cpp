/*
 * Registers the voice component's one scene field, its roster node.
 */
#include "game/voice/voice_manager_c.hpp"

SCENE_FIELDS(VoiceManager_C, RosterListObj)
