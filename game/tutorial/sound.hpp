// Calls to the sound manager. They do nothing without one, for example in tests.
#pragma once
#include "game/core/sounds.hpp"

namespace game {

inline void call_sound_manager(void (PalvSoundManager::*method)()) {
  if (PalvSoundManager::instance) ((*PalvSoundManager::instance).*method)();
}
inline void loop_sound(PalvSoundManager::SoundType kind) {
  if (PalvSoundManager::instance) PalvSoundManager::instance->PlaySound(kind, true);
}
inline void stop_game_over_sounds() {  // the menu's music returns
  if (PalvSoundManager::instance) PalvSoundManager::instance->StopGameOverSounds(false);
}

}  // namespace game
