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
  bool open() const { return open_; }  // false: it can't be read, and stays silent
  bool hums() const { return hums_; }  // marked HUM=yes in its comments: it has neither beginning nor end

  struct Frame {
    float left, right;
  };
  std::optional<Frame> next(bool loops);  // nothing at its end

 private:
  bool read();
  OggVorbis_File file_{};
  float** parts_ = nullptr;  // one per channel
  long at_ = 0, ready_ = 0;
  int right_ = 0;
  bool open_, hums_ = false;
};

}  // namespace rt
