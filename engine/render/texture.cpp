/*
 * Finds, makes, reads and writes pictures. One from a file starts as a name and a size: texture()
 * reads just the PNG header, and `pixels` stays empty until read_png fills it. One made at run
 * time gets its pixels at once from fill. Since fill, pixel and read_png raise `version`, a copy
 * made earlier can be recognised as outdated.
 */
#include "engine/render/texture.hpp"

#include <png.h>

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <map>

#include "engine/runtime/errors.hpp"
#include "engine/storage/files.hpp"
#include "engine/storage/table.hpp"

namespace rt {

std::uint32_t pack_color(Color c) {
  auto byte = [](float component) { return std::uint32_t(std::clamp(component, 0.f, 1.f) * 255 + 0.5f); };
  return byte(c.r) | byte(c.g) << 8 | byte(c.b) << 16 | byte(c.a) << 24;
}

void Texture::fill(Color color) {
  pixels.assign(std::size_t(width) * height, pack_color(color));
  ++version;
}

// Needs pixels allocated by fill or a reader, since the test looks at width and height, not at the
// vector. Points outside are ignored.
void Texture::pixel(int x, int y, Color color) {
  if (x < 0 || y < 0 || x >= width || y >= height) return;
  pixels[std::size_t(y) * width + x] = pack_color(color);
  ++version;
}

namespace {
struct Border {
  std::string name;
  float left = 0, bottom = 0, right = 0, top = 0;
  TABLE_ROW(name, left, bottom, right, top)
};
}  // namespace

// The map holds a reference, so a picture found here lives until the program ends. A missing file
// is stored too, with a size of 64 by 64, so it is reported once per name.
TexturePtr texture(std::string_view file) {
  static std::map<std::string, TexturePtr, std::less<>> textures;
  if (auto found = textures.find(file); found != textures.end()) return found->second;
  auto created = std::make_shared<Texture>();
  created->file = file;
  // Without a '+', find gives npos and substr the whole name. "a+b" takes its size from a.png.
  const std::string bottom_layer =
      created->file.substr(0, created->file.find('+'));  // "one+other": the other is drawn over it
  if (!read_png_header(installed_path("assets/" + bottom_layer + ".png"), *created)) {
    log(Level::error, "No picture assets/" + created->file + ".png");
    created->width = created->height = 64;
  }
  static const auto borders = read_table<Border>("assets/ui/borders.tsv");
  for (auto& border : borders)
    if (created->file == "ui/" + border.name)
      created->border = {{border.left, border.bottom, border.right, border.top}};
  return textures[created->file] = created;
}

TexturePtr make_texture(int width, int height, Color color, bool smooth) {
  auto created = std::make_shared<Texture>();
  created->width = width;
  created->height = height;
  created->smooth = smooth;
  created->repeats = false;
  created->fill(color);
  return created;
}

TexturePtr camera_texture(int width, int height) {
  auto created = std::make_shared<Texture>();
  created->width = width;
  created->height = height;
  created->is_camera_target = true;
  created->repeats = false;
  return created;
}

bool read_value(std::string_view text, TexturePtr& value) {
  value = text.empty() ? nullptr : texture(text);
  return true;
}

// The first 26 bytes reach as far as the colour type. Palette and grey files don't count as
// opaque. A size with the top bit set turns negative and is refused at the end.
bool read_png_header(const std::string& path, Texture& into) {
  std::ifstream file(path, std::ios::binary);
  unsigned char header[26];
  if (!file.read(reinterpret_cast<char*>(header), sizeof header) || std::memcmp(header + 12, "IHDR", 4) != 0)
    return false;
  auto number = [&](int at) { return header[at] << 24 | header[at + 1] << 16 | header[at + 2] << 8 | header[at + 3]; };
  into.width = number(16);
  into.height = number(20);
  into.opaque = header[25] == PNG_COLOR_TYPE_RGB;
  return into.width > 0 && into.height > 0;
}

// A file that can't be opened leaves `into` as it was. One that breaks off later has already
// changed size, pixels and version, so the result must be checked.
bool read_png(const std::string& path, Texture& into) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  if (!png_image_begin_read_from_file(&image, path.c_str())) return false;
  image.format = PNG_FORMAT_RGBA;
  into.width = int(image.width);
  into.height = int(image.height);
  into.pixels.resize(std::size_t(image.width) * image.height);
  const bool is_complete = png_image_finish_read(&image, nullptr, into.pixels.data(), 0, nullptr);
  png_image_free(&image);
  ++into.version;
  return is_complete;
}

bool write_png(const std::string& path, const Texture& picture) {
  const std::string bytes = to_png(picture);
  std::error_code error;
  std::filesystem::create_directories(std::filesystem::path(path).parent_path(), error);
  // If to_png gave nothing, no file is created. The flush makes write errors count in the result.
  return !bytes.empty() &&
         std::ofstream(path, std::ios::binary).write(bytes.data(), std::streamsize(bytes.size())).flush();
}

std::string to_png(const Texture& picture) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.format = PNG_FORMAT_RGBA;
  image.flags = PNG_IMAGE_FLAG_FAST;  // slightly larger, but written in a third of the time
  image.width = png_uint_32(picture.width);
  image.height = png_uint_32(picture.height);
  // An upper bound; the writer replaces it with the real length, and the string is cut to that.
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
  std::string bytes(size, '\0');
  if (!png_image_write_to_memory(&image, bytes.data(), &size, 0, picture.pixels.data(), 0, nullptr)) return {};
  bytes.resize(size);
  return bytes;
}

TexturePtr texture_from_png(std::string_view bytes, int max_side) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) return nullptr;
  const auto limit = png_uint_32(max_side);
  TexturePtr result;
  // Checked before memory is taken: a few bytes can announce 50000 by 50000 pixels, which would
  // need 10 GB.
  if (image.width <= limit && image.height <= limit) {
    image.format = PNG_FORMAT_RGBA;
    result = make_texture(int(image.width), int(image.height));
    if (!png_image_finish_read(&image, nullptr, result->pixels.data(), 0, nullptr)) result = nullptr;
  }
  png_image_free(&image);
  return result;
}

}  // namespace rt
