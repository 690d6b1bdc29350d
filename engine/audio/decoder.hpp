// A sound file that is decoded while it is heard. That takes a thousandth of its length, and no memory for what all
// sounds would fill.
#pragma once
#include <vorbis/vorbisfile.h>

#include <optional>
#include <string>

namespace rt {

class Decoder {
 public:
  explicit Decoder(const std::string& bytes);  // of an OGG file; they must outlive it
  ~Decoder();
  Decoder(const Decoder&) = delete;
  bool open() const { return open_; }  // false: it can't be read, and is silent
  bool hums() const { return hums_; }  // its comments say HUM=yes: it has neither beginning nor end

  struct Frame {
    float left, right;
  };
  std::optional<Frame> next(bool loops);  // nothing: it is over

 private:
  bool read();
  OggVorbis_File file_{};
  float** parts_ = nullptr;  // one a channel
  long at_ = 0, ready_ = 0;
  int right_ = 0;
  bool open_, hums_ = false;
};

}  // namespace rt
