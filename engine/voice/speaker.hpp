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
  void add_piece(int number, const std::string& coded);
  void set_volume(float volume);

 private:
  struct State;
  std::unique_ptr<State> state_;
};

class VoiceCoder {
 public:
  VoiceCoder();
  ~VoiceCoder();
  std::string encode(const VoicePiece& piece);  // some 60 bytes

 private:
  struct State;
  std::unique_ptr<State> state_;
};

}  // namespace rt
