/*
 * Decodes a PNG with libpng into one buffer of two rows, which the next pair overwrites, so
 * on_rows must copy what it wants to keep.
 */
#include "engine/render/png_rows.hpp"

#include <png.h>

#include <csetjmp>
#include <cstdio>
#include <memory>
#include <utility>

namespace rt {

bool read_png_rows(const std::string& path, const std::function<void(Texture& two_rows)>& on_rows) {
  const std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(std::fopen(path.c_str(), "rb"), std::fclose);
  Texture rows;
  if (!file || !read_png_header(path, rows)) return false;
  rows.pixels.resize(std::size_t(2 * rows.width));
  png_structp reader = png_create_read_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
  png_infop info = reader ? png_create_info_struct(reader) : nullptr;
  if (!info) {
    png_destroy_read_struct(&reader, nullptr, nullptr);
    return false;
  }
  const int height = std::exchange(rows.height, 2);
  // Without volatile, a local changed after setjmp has no definite value once libpng has jumped
  // back.
  volatile bool is_complete = false;
  if (!setjmp(png_jmpbuf(reader))) {  // libpng returns here after an error
    png_init_io(reader, file.get());
    png_read_info(reader, info);
    // These conversions turn palette, grey and 16-bit pictures into four bytes per pixel, as the
    // buffer expects.
    png_set_expand(reader);
    png_set_scale_16(reader);
    png_set_gray_to_rgb(reader);
    png_set_add_alpha(reader, 255, PNG_FILLER_AFTER);
    // Of 5 rows, the last is left out; a single row gives no call, but still true.
    for (int y = 0; y + 1 < height; y += 2) {
      for (int row : {0, rows.width}) png_read_row(reader, reinterpret_cast<png_bytep>(&rows.pixels[row]), nullptr);
      on_rows(rows);
    }
    is_complete = true;
  }
  png_destroy_read_struct(&reader, &info, nullptr);
  return is_complete;
}

}  // namespace rt
