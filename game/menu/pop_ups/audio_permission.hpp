// The player is asked whether he may be heard: why, from the settings, and then, as a phone does, the plain question.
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
