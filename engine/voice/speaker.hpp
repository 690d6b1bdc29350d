// Plays one speaker's voice from coded pieces, and codes the player's own.
#pragma once
#include <memory>
#include <string>

#include "engine/voice/microphone.hpp"

namespace rt {

class VoiceSpeaker {
 public:
  VoiceSpeaker();
  ~VoiceSpeaker();
  // Numbers count up; a missing piece is filled, and a late one is dropped.
  void hear(int number, const std::string& coded);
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
