// What the player says, in pieces of 20 ms. The microphone is open only while such an object exists.
#pragma once
#include <array>
#include <string>
#include <vector>

namespace rt {

constexpr int voice_rate = 48000;  // samples per second, one channel
using VoicePiece = std::array<float, voice_rate / 50>;

std::vector<float> read_wav(const std::string& file, int rate);  // one channel; empty if it can't be read

class Microphone {
 public:
  Microphone();  // without a device it stays silent, which isn't an error
  ~Microphone();
  Microphone(const Microphone&) = delete;
  Microphone& operator=(const Microphone&) = delete;
  bool next(VoicePiece& piece);  // false: nothing new has come. What piles up during a long frame is dropped

  // Set these once, at the start. --microphone FILE plays a file instead; without a window there is no device.
  static std::string& file();
  static bool& has_device();

 private:
  unsigned device_ = 0;
  std::vector<float> file_samples_;  // samples of the file, repeated
  std::size_t file_position_ = 0;
  double next_piece_at_ = 0;  // real seconds
};

// Detects speech: only what stands out from steady noise, however loud that is.
class SpeechDetector {
 public:
  bool is_speech(const VoicePiece& piece);

 private:
  double noise_level_ = -1;
  int remaining_pieces_ = 0;  // pieces for which the player still counts as speaking after the last sound
};

}  // namespace rt
