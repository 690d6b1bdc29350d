#include "engine/audio/decoder.hpp"

#include <cstdio>
#include <string_view>

#include "engine/audio/audio.hpp"

namespace rt {

Decoder::Decoder(const std::string& bytes) {
  std::FILE* const source = bytes.empty() ? nullptr : fmemopen(const_cast<char*>(bytes.data()), bytes.size(), "rb");
  open_ = source && ov_open(source, &file_, nullptr, 0) == 0;  // it closes the source when it ends
  if (!open_ && source) std::fclose(source);
  if (!open_) return;
  const vorbis_info* info = ov_info(&file_, -1);
  right_ = info->channels > 1 ? 1 : 0;
  const vorbis_comment* says = ov_comment(&file_, -1);
  for (int i = 0; i < says->comments; ++i) hums_ = hums_ || says->user_comments[i] == std::string_view("HUM=yes");
  if (info->rate == audio::sample_rate) return;
  ov_clear(&file_);
  open_ = false;
}
Decoder::~Decoder() {
  if (open_) ov_clear(&file_);
}

bool Decoder::read() {
  int section = 0;
  ready_ = open_ ? ov_read_float(&file_, &parts_, 1024, &section) : 0, at_ = 0;
  return ready_ > 0;
}

std::optional<Decoder::Frame> Decoder::next(bool loops) {
  if (at_ >= ready_ && !read() && !(loops && open_ && ov_pcm_seek(&file_, 0) == 0 && read())) return {};
  const long i = at_++;
  return Frame{parts_[0][i], parts_[right_][i]};
}

}  // namespace rt
