// One speaker's voice, from coded pieces to the loudspeakers. And the other way round, for one's own.
#pragma once
#include <memory>
#include <string>

#include "engine/voice/microphone.hpp"

namespace rt {

class VoiceSpeaker {
 public:
  VoiceSpeaker();
  ~VoiceSpeaker();
  void hear(int number, const std::string& coded);  // pieces count up; a missing one is filled, a late one left out
  void volume(float volume);

 private:
  struct Works;
  std::unique_ptr<Works> works_;
};

class VoiceCoder {
 public:
  VoiceCoder();
  ~VoiceCoder();
  std::string code(const VoicePiece& piece);  // some 60 bytes

 private:
  struct Works;
  std::unique_ptr<Works> works_;
};

}  // namespace rt
