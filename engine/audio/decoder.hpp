// Decodes a sound file while it plays. That takes a thousandth of its length, and saves the memory that all decoded
// sounds would fill.
#pragma once
#include <vorbis/vorbisfile.h>

#include <optional>
#include <string>

namespace rt {

class Decoder {
 public:
  explicit Decoder(const std::string& bytes);  // of an OGG file; they must outlive the decoder
  ~Decoder();
  Decoder(const Decoder&) = delete;
  bool is_open() const { return is_open_; }        // false: it can't be read, and stays silent
  bool is_endless() const { return is_endless_; }  // marked HUM=yes in its comments: it has neither beginning nor end

  struct Frame {
    float left, right;
  };
  std::optional<Frame> next(bool loops);  // nothing at its end

 private:
  bool read();
  OggVorbis_File file_{};
  float** channels_ = nullptr;  // one per channel
  long next_sample_ = 0, sample_count_ = 0;
  int right_channel_ = 0;
  bool is_open_, is_endless_ = false;
};

}  // namespace rt
