// Asks for the microphone. AudioPermission gives the reason, from the settings. MicrophoneQuestion then imitates the
// phone's own permission dialog.
#pragma once
#include "engine/engine.hpp"

namespace game {

class AudioPermission : public Component {
 public:
  void RequestAudioDevicePermission();
  void close();
  SCENE_CLASS(AudioPermission)
};

class MicrophoneQuestion : public Component {
 public:
  void answer(bool allowed);
  SCENE_CLASS(MicrophoneQuestion)
};

}  // namespace game
