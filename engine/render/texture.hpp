// Pictures, from files or made at run time. Their sizes are known even without a window.
#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/runtime/math.hpp"

namespace rt {

struct Texture {
  std::string file;  // "textures/grass" is assets/textures/grass.png; empty: made at run time
  int width = 0, height = 0;
  std::vector<std::uint32_t> pixels;  // of a picture made at run time: red in the lowest byte, top row first
  std::vector<std::uint8_t> shades;   // used instead if red, green, blue and alpha are all the same
  unsigned version = 0;               // increase it after writing pixels
  bool smooth = true;                 // false: hard pixels when enlarged
  bool repeats = true;                // outside 0 to 1
  bool is_camera_target = false;      // a camera draws into it
  bool opaque = false;                // a file without transparent pixels
  bool is_short_lived = false;        // always read ahead (`preload_picture`), so it needn't stay while nobody sees it
  struct Border {
    float left = 0, bottom = 0, right = 0, top = 0;
  };
  std::optional<Border> border;  // pixels that don't stretch (assets/ui/borders.tsv)

  void fill(Color color);
  void pixel(int x, int y, Color color);  // y is counted from the top
};
using TexturePtr = std::shared_ptr<Texture>;

// The same name gives the same object. A missing file is reported, and shown as a chequered picture.
TexturePtr texture(std::string_view file);
TexturePtr make_texture(int width, int height, Color color = {0, 0, 0, 0}, bool smooth = true);
TexturePtr camera_texture(int width, int height);  // for Camera::target
bool read_value(std::string_view text, TexturePtr& value);

std::uint32_t pack_color(Color color);  // red in the lowest byte; clamped

// PNG files
bool read_png(const std::string& path, Texture& into);  // into `into.pixels`; false if it can't be read
bool write_png(const std::string& path, const Texture& picture);
bool read_png_header(const std::string& path, Texture& into);  // reads its size, and whether it is opaque
std::string to_png(const Texture& picture);                    // as the bytes of a PNG file
// For data from outside: nothing if it is no PNG, or has more than `max_side` pixels on a side.
TexturePtr texture_from_png(std::string_view bytes, int max_side);

}  // namespace rt
