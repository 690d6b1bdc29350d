// What the player says, in pieces of a fiftieth of a second. It is open only as long as somebody holds one.
#pragma once
#include <array>
#include <string>
#include <vector>

namespace rt {

constexpr int voice_rate = 48000;  // samples a second, one channel
using VoicePiece = std::array<float, voice_rate / 50>;

std::vector<float> read_wav(const std::string& file, int rate);  // one channel; empty: it can't be read

class Microphone {
 public:
  Microphone();  // without a device it stays silent, which is no error
  ~Microphone();
  Microphone(const Microphone&) = delete;
  Microphone& operator=(const Microphone&) = delete;
  bool next(VoicePiece& piece);  // false: nothing has come since. What piled up in a long frame is left out

  // Set once, at the start: --microphone FILE plays a file in its place; without a window there is no device.
  static std::string& file();
  static bool& has_device();

 private:
  unsigned device_ = 0;
  std::vector<float> played_;  // of the file, again and again
  std::size_t at_ = 0;
  double due_ = 0;  // real seconds
};

// Steady noise is no speech, however loud: only what stands out from it.
class SpeechFinder {
 public:
  bool speaks(const VoicePiece& piece);

 private:
  double floor_ = -1;  // the level of the noise
  int still_ = 0;      // pieces for which he counts as speaking after the last sound
};

}  // namespace rt
