/*
 * Delivers the player's voice in 20 ms pieces, from a recording device or a looped WAV file, and
 * tells which pieces contain speech. The constructor picks the source from two static settings, so
 * they must be set before it runs. `next` is then polled: the device hands over what SDL has
 * queued, while the file is paced by real time. The detector carries its noise estimate between
 * pieces, so it needs them in order.
 */
#include "engine/voice/microphone.hpp"

#include <SDL.h>

#include <algorithm>
#include <cmath>

#include "engine/runtime/errors.hpp"
#include "engine/runtime/time.hpp"
#include "engine/script/options.hpp"

namespace rt {

static const bool registered =
    option("--microphone", "FILE", "uses a WAV file, in a loop, as the microphone", [](auto& name) {
      if (read_wav(name, voice_rate).empty()) throw BadArgument(name, "Not a WAV file");
      Microphone::file() = name;
    });

std::string& Microphone::file() {
  static std::string name;
  return name;
}
bool& Microphone::has_device() {
  static bool value = false;
  return value;
}

std::vector<float> read_wav(const std::string& file, int rate) {
  SDL_AudioSpec format{};
  Uint8* bytes = nullptr;
  Uint32 length = 0;
  if (!SDL_LoadWAV(file.c_str(), &format, &bytes, &length)) return {};
  std::vector<float> samples;
  if (auto* stream = SDL_NewAudioStream(format.format, format.channels, format.freq, AUDIO_F32SYS, 1, rate)) {
    SDL_AudioStreamPut(stream, bytes, int(length));
    SDL_AudioStreamFlush(stream);
    samples.resize(std::size_t(SDL_AudioStreamAvailable(stream)) / sizeof(float));
    SDL_AudioStreamGet(stream, samples.data(), int(samples.size() * sizeof(float)));
    SDL_FreeAudioStream(stream);
  }
  SDL_FreeWAV(bytes);
  return samples;
}

Microphone::Microphone() : next_piece_at_(now().real_seconds()) {
  if (!file().empty()) {
    file_samples_ = read_wav(file(), voice_rate);
    return;
  }
  if (!has_device() || SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return;
  SDL_AudioSpec format{};
  format.freq = voice_rate;
  format.format = AUDIO_F32SYS;
  format.channels = 1;
  format.samples = 512;
  device_ = SDL_OpenAudioDevice(nullptr, 1, &format, nullptr, 0);
  if (device_) {
    SDL_PauseAudioDevice(device_, 0);
  } else {
    log("There is no microphone: the player can only listen. " + std::string(SDL_GetError()));
    // The destructor skips a `device_` of 0, so the subsystem is released here.
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }
}
Microphone::~Microphone() {
  if (device_) {
    SDL_CloseAudioDevice(device_);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }
}

bool Microphone::next(VoicePiece& piece) {
  constexpr double piece_seconds = 0.02, max_delay_seconds = 0.1;
  if (device_) {
    // Above 0.1 s, or 19200 bytes, the whole queue goes, not just its oldest part.
    if (SDL_GetQueuedAudioSize(device_) > max_delay_seconds * voice_rate * sizeof(float)) SDL_ClearQueuedAudio(device_);
    if (SDL_GetQueuedAudioSize(device_) < sizeof piece) return false;
    return SDL_DequeueAudio(device_, piece.data(), sizeof piece) == sizeof piece;
  }
  const double time = now().real_seconds();
  if (file_samples_.empty() || time < next_piece_at_ + piece_seconds) return false;
  for (float& sample : piece) {
    sample = file_samples_[file_position_];
    file_position_ = (file_position_ + 1) % file_samples_.size();
  }
  // Steps by exactly one piece, so a late poll catches up: 0.05 s after the start, two calls
  // succeed. More than 0.1 s behind, it restarts from now.
  next_piece_at_ = time - next_piece_at_ > max_delay_seconds ? time : next_piece_at_ + piece_seconds;
  return true;
}

bool SpeechDetector::is_speech(const VoicePiece& piece) {
  constexpr double min_level = 0.006, noise_growth = 1.01, min_ratio = 3;
  constexpr int pause_pieces = 15;  // pieces between two words
  double sum = 0;
  for (const float sample : piece) sum += double(sample) * sample;
  const double level = std::sqrt(sum / double(piece.size()));
  // Falls at once to a quieter piece but rises only 1% per piece, so speech hardly lifts it.
  noise_level_ = noise_level_ < 0 ? level : std::min(level, noise_level_ * noise_growth);
  // The floor is 0.002. After pure silence the level would otherwise be 0, and multiplying could
  // never raise it again.
  noise_level_ = std::max(noise_level_, min_level / min_ratio);
  // After the last loud piece, 14 quiet ones still count as speech.
  if (level > min_level && level > min_ratio * noise_level_) remaining_pieces_ = pause_pieces;
  else if (remaining_pieces_ > 0) --remaining_pieces_;
  return remaining_pieces_ > 0;
}

}  // namespace rt
