#include "engine/voice/speaker.hpp"

#include <SDL.h>
#include <opus/opus.h>

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numeric>
#include <span>

#include "engine/audio/audio.hpp"

namespace rt {

namespace {

// Protects the listener's ears: turns down what is louder than loud speech.
class LoudnessLimiter {
 public:
  void apply(std::span<float> samples) {
    constexpr float max_loudness = 0.25f;  // quadratic mean; a full-scale square wave has 1
    const float energy = std::inner_product(samples.begin(), samples.end(), samples.begin(), 0.f);
    const float loudness = std::sqrt(energy / float(samples.size()));
    const float gain = loudness > max_loudness ? max_loudness / loudness : 1;
    const float start = std::min(last_gain_, gain);  // turns down at once, and up without a click
    for (std::size_t i = 0; i < samples.size(); ++i)
      samples[i] *= std::lerp(start, gain, float(i) / float(samples.size()));
    last_gain_ = gain;
  }

 private:
  float last_gain_ = 1;
};

}  // namespace

struct VoiceSpeaker::State {
  OpusDecoder* decoder = opus_decoder_create(voice_rate, 1, nullptr);
  SDL_AudioStream* to_mixer = SDL_NewAudioStream(AUDIO_F32SYS, 1, voice_rate, AUDIO_F32SYS, 1, audio::sample_rate);
  std::shared_ptr<audio::Stream> stream = audio::open_stream();
  LoudnessLimiter limiter;
  int last_number = -1;

  ~State() {
    opus_decoder_destroy(decoder);
    SDL_FreeAudioStream(to_mixer);
  }
  void play(const std::string* coded) {  // null: the codec fills the gap
    VoicePiece piece{};
    const auto* bytes = coded ? reinterpret_cast<const unsigned char*>(coded->data()) : nullptr;
    const int count = opus_decode_float(decoder, bytes, coded ? int(coded->size()) : 0, piece.data(), piece.size(), 0);
    if (count <= 0) return;  // damaged
    limiter.apply(std::span(piece).first(std::size_t(count)));
    SDL_AudioStreamPut(to_mixer, piece.data(), count * int(sizeof(float)));
    std::vector<float> samples(std::size_t(SDL_AudioStreamAvailable(to_mixer)) / sizeof(float));
    SDL_AudioStreamGet(to_mixer, samples.data(), int(samples.size() * sizeof(float)));
    stream->push(samples);
  }
};

VoiceSpeaker::VoiceSpeaker() : state_(std::make_unique<State>()) {}
VoiceSpeaker::~VoiceSpeaker() = default;
void VoiceSpeaker::set_volume(float volume) { state_->stream->volume = volume; }

void VoiceSpeaker::add_piece(int number, const std::string& coded) {
  constexpr int max_filled_pieces = 3;  // a longer gap stays silent
  int& last_number = state_->last_number;
  const int missing = last_number < 0 ? 0 : std::int16_t(number - last_number) - 1;  // numbers start again after 65535
  if (missing < 0 && missing > -100) return;
  for (int i = 0; i < missing && missing <= max_filled_pieces; ++i) state_->play(nullptr);
  state_->play(&coded);
  last_number = number;
}

struct VoiceCoder::State {
  OpusEncoder* encoder = opus_encoder_create(voice_rate, 1, OPUS_APPLICATION_VOIP, nullptr);
  State() { opus_encoder_ctl(encoder, OPUS_SET_BITRATE(24000)); }
  ~State() { opus_encoder_destroy(encoder); }
};

VoiceCoder::VoiceCoder() : state_(std::make_unique<State>()) {}
VoiceCoder::~VoiceCoder() = default;

std::string VoiceCoder::encode(const VoicePiece& piece) {
  std::string coded(400, '\0');
  const int length = opus_encode_float(state_->encoder, piece.data(), piece.size(),
                                       reinterpret_cast<unsigned char*>(coded.data()), int(coded.size()));
  coded.resize(length > 0 ? std::size_t(length) : 0);
  return coded;
}

}  // namespace rt
