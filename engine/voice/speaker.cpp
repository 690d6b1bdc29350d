#include "engine/voice/speaker.hpp"

#include <SDL.h>
#include <opus/opus.h>

#include <cstdint>

#include "engine/audio/audio.hpp"

namespace rt {

struct VoiceSpeaker::Works {
  OpusDecoder* decoder = opus_decoder_create(voice_rate, 1, nullptr);
  SDL_AudioStream* to_mixer = SDL_NewAudioStream(AUDIO_F32SYS, 1, voice_rate, AUDIO_F32SYS, 1, audio::sample_rate);
  std::shared_ptr<audio::Stream> heard = audio::stream();
  int last = -1;

  ~Works() {
    opus_decoder_destroy(decoder);
    SDL_FreeAudioStream(to_mixer);
  }
  void play(const std::string* coded) {  // null: the codec fills the gap
    VoicePiece piece{};
    const auto* bytes = coded ? reinterpret_cast<const unsigned char*>(coded->data()) : nullptr;
    const int count = opus_decode_float(decoder, bytes, coded ? int(coded->size()) : 0, piece.data(), piece.size(), 0);
    if (count <= 0) return;  // damaged
    SDL_AudioStreamPut(to_mixer, piece.data(), count * int(sizeof(float)));
    std::vector<float> samples(std::size_t(SDL_AudioStreamAvailable(to_mixer)) / sizeof(float));
    SDL_AudioStreamGet(to_mixer, samples.data(), int(samples.size() * sizeof(float)));
    heard->push(samples);
  }
};

VoiceSpeaker::VoiceSpeaker() : works_(std::make_unique<Works>()) {}
VoiceSpeaker::~VoiceSpeaker() = default;
void VoiceSpeaker::volume(float volume) { works_->heard->volume = volume; }

void VoiceSpeaker::hear(int number, const std::string& coded) {
  constexpr int mended = 3;  // pieces; a longer gap stays silent
  int& last = works_->last;
  const int missed = last < 0 ? 0 : std::int16_t(number - last) - 1;  // numbers start again after 65535
  if (missed < 0 && missed > -100) return;
  for (int i = 0; i < missed && missed <= mended; ++i) works_->play(nullptr);
  works_->play(&coded);
  last = number;
}

struct VoiceCoder::Works {
  OpusEncoder* encoder = opus_encoder_create(voice_rate, 1, OPUS_APPLICATION_VOIP, nullptr);
  Works() { opus_encoder_ctl(encoder, OPUS_SET_BITRATE(24000)); }
  ~Works() { opus_encoder_destroy(encoder); }
};

VoiceCoder::VoiceCoder() : works_(std::make_unique<Works>()) {}
VoiceCoder::~VoiceCoder() = default;

std::string VoiceCoder::code(const VoicePiece& piece) {
  std::string coded(400, '\0');
  const int length = opus_encode_float(works_->encoder, piece.data(), piece.size(),
                                       reinterpret_cast<unsigned char*>(coded.data()), int(coded.size()));
  coded.resize(length > 0 ? std::size_t(length) : 0);
  return coded;
}

}  // namespace rt
