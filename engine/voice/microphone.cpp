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
  static bool has = false;
  return has;
}

std::vector<float> read_wav(const std::string& file, int rate) {
  SDL_AudioSpec found{};
  Uint8* bytes = nullptr;
  Uint32 length = 0;
  if (!SDL_LoadWAV(file.c_str(), &found, &bytes, &length)) return {};
  std::vector<float> samples;
  if (auto* stream = SDL_NewAudioStream(found.format, found.channels, found.freq, AUDIO_F32SYS, 1, rate)) {
    SDL_AudioStreamPut(stream, bytes, int(length));
    SDL_AudioStreamFlush(stream);
    samples.resize(std::size_t(SDL_AudioStreamAvailable(stream)) / sizeof(float));
    SDL_AudioStreamGet(stream, samples.data(), int(samples.size() * sizeof(float)));
    SDL_FreeAudioStream(stream);
  }
  SDL_FreeWAV(bytes);
  return samples;
}

static double real_now() { return std::chrono::duration<double>(now().real).count(); }

Microphone::Microphone() : due_(real_now()) {
  if (!file().empty()) {
    played_ = read_wav(file(), voice_rate);
    return;
  }
  if (!has_device() || SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return;
  SDL_AudioSpec wanted{};
  wanted.freq = voice_rate, wanted.format = AUDIO_F32SYS, wanted.channels = 1, wanted.samples = 512;
  device_ = SDL_OpenAudioDevice(nullptr, 1, &wanted, nullptr, 0);
  if (device_) {
    SDL_PauseAudioDevice(device_, 0);
  } else {
    log("There is no microphone: he only listens. " + std::string(SDL_GetError()));
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }
}
Microphone::~Microphone() {
  if (device_) SDL_CloseAudioDevice(device_), SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

bool Microphone::next(VoicePiece& piece) {
  constexpr double length = 0.02, too_late = 0.1;
  if (device_) {
    if (SDL_GetQueuedAudioSize(device_) > too_late * voice_rate * sizeof(float)) SDL_ClearQueuedAudio(device_);
    if (SDL_GetQueuedAudioSize(device_) < sizeof piece) return false;
    return SDL_DequeueAudio(device_, piece.data(), sizeof piece) == sizeof piece;
  }
  const double time = real_now();
  if (played_.empty() || time < due_ + length) return false;
  for (float& sample : piece) sample = played_[at_], at_ = (at_ + 1) % played_.size();
  due_ = time - due_ > too_late ? time : due_ + length;
  return true;
}

bool SpeechFinder::speaks(const VoicePiece& piece) {
  constexpr double quietest = 0.006, rises = 1.01, stands_out = 3;
  constexpr int pause = 15;  // pieces between two words
  double sum = 0;
  for (const float sample : piece) sum += double(sample) * sample;
  const double level = std::sqrt(sum / double(piece.size()));
  floor_ = floor_ < 0 ? level : std::min(level, floor_ * rises);
  floor_ = std::max(floor_, quietest / stands_out);
  if (level > quietest && level > stands_out * floor_) still_ = pause;
  else if (still_ > 0) --still_;
  return still_ > 0;
}

}  // namespace rt
