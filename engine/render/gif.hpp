// Reads animated GIF files, one frame at a time.
#pragma once
#include <memory>
#include <string>

#include "engine/render/texture.hpp"

struct GifFileType;

namespace rt {

class Gif {
 public:
  explicit Gif(std::string path);  // an unreadable file is reported once, and has no frames
  bool is_valid() const { return file_ != nullptr; }
  int width() const { return width_; }
  int height() const { return height_; }
  double seconds() const { return seconds_; }  // of all frames together

  // Draws the next frame into a texture of this size, and returns how many seconds to show it. After the last frame, or
  // where the file is damaged, it returns 0 and leaves the texture as it is.
  double next(Texture& into);
  void rewind();

 private:
  struct Closer {
    void operator()(GifFileType* file) const;
  };
  bool open();
  void measure_length();
  std::string path_;
  std::unique_ptr<GifFileType, Closer> file_;
  int width_ = 0, height_ = 0;
  double seconds_ = 0;
  bool clears_next_ = false;  // the present frame is removed before the next one
};

}  // namespace rt
