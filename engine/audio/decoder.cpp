/*
 * Decodes an Ogg Vorbis file held in memory, block by block. The constructor opens it and gives it
 * up again if its sample rate isn't the mixer's. After that, next() hands out single frames from
 * the current block and calls read() for another when that is used up.
 */
#include "engine/audio/decoder.hpp"

#include <cstdio>
#include <string_view>

#include "engine/audio/audio.hpp"

namespace rt {

Decoder::Decoder(const std::string& bytes) {
  std::FILE* const source = bytes.empty() ? nullptr : fmemopen(const_cast<char*>(bytes.data()), bytes.size(), "rb");
  is_open_ = source && ov_open(source, &file_, nullptr, 0) == 0;  // it closes the source when it ends
  if (!is_open_ && source) std::fclose(source);
  if (!is_open_) return;
  const vorbis_info* info = ov_info(&file_, -1);
  right_channel_ = info->channels > 1 ? 1 : 0;
  const vorbis_comment* tags = ov_comment(&file_, -1);
  for (int i = 0; i < tags->comments; ++i)
    is_endless_ = is_endless_ || tags->user_comments[i] == std::string_view("HUM=yes");
  if (info->rate == audio::sample_rate) return;
  ov_clear(&file_);
  is_open_ = false;
}
Decoder::~Decoder() {
  if (is_open_) ov_clear(&file_);
}

bool Decoder::read() {
  int section = 0;
  sample_count_ = is_open_ ? ov_read_float(&file_, &channels_, 1024, &section) : 0;
  next_sample_ = 0;
  return sample_count_ > 0;
}

std::optional<Decoder::Frame> Decoder::next(bool loops) {
  // A loop seeks back to the start and reads once more. If that gives nothing either, the sound
  // ends, so a file without samples can't loop forever.
  if (next_sample_ >= sample_count_ && !read() && !(loops && is_open_ && ov_pcm_seek(&file_, 0) == 0 && read()))
    return {};
  const long i = next_sample_++;
  return Frame{channels_[0][i], channels_[right_channel_][i]};
}

}  // namespace rt
