#include "engine/render/font.hpp"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_MODULE_H
#include <hb.h>

#include <algorithm>
#include <map>

#include "engine/runtime/errors.hpp"
#include "engine/storage/files.hpp"

namespace rt {

namespace {
constexpr int size = 48, spread = 12, side = 1024;  // pixels in the atlas
static_assert(Font::outline_unit == 2.f * spread / size);

FT_Library library() {
  static const FT_Library made = [] {
    FT_Library l = nullptr;
    FT_Init_FreeType(&l);
    FT_Int width = spread;
    FT_Property_Set(l, "sdf", "spread", &width);
    FT_Property_Set(l, "bsdf", "spread", &width);
    return l;
  }();
  return made;
}

FT_Face open_face(const std::string& file) {
  FT_Face face = nullptr;
  if (FT_New_Face(library(), file.c_str(), 0, &face)) return nullptr;
  FT_Set_Pixel_Sizes(face, 0, size);
  return face;
}
}  // namespace

struct Font::Face {
  FT_Face own = nullptr, spare = nullptr;  // spare: for letters that this font lacks
  hb_font_t* shaper = nullptr;

  explicit Face(const std::string& file) : own(open_face(file)) {
    if (own && !file.ends_with("/text.ttf")) spare = open_face(shipped("assets/fonts/text.ttf"));
    hb_blob_t* blob = hb_blob_create_from_file_or_fail(file.c_str());
    if (!blob) return;
    hb_face_t* face = hb_face_create(blob, 0);
    shaper = hb_font_create(face);
    hb_face_destroy(face), hb_blob_destroy(blob);
  }
  ~Face() {
    if (own) FT_Done_Face(own);
    if (spare) FT_Done_Face(spare);
    if (shaper) hb_font_destroy(shaper);
  }
  float width(std::initializer_list<std::uint32_t> letters) const {  // of their first one, in this company
    hb_buffer_t* buffer = hb_buffer_create();
    hb_buffer_add_utf32(buffer, letters.begin(), int(letters.size()), 0, -1);
    hb_buffer_guess_segment_properties(buffer);
    hb_shape(shaper, buffer, nullptr, 0);
    unsigned count = 0;
    const hb_glyph_position_t* at = hb_buffer_get_glyph_positions(buffer, &count);
    const float units = float(hb_face_get_upem(hb_font_get_face(shaper)));
    const float result = count == letters.size() ? at[0].x_advance / units : 0;  // 0: they melt into one glyph
    hb_buffer_destroy(buffer);
    return result;
  }
};

Font::Font(const std::string& file) : face_(std::make_unique<Face>(file)) {
  atlas_ = make_texture(side, side);
  if (!face_->own) {
    log(Level::warning, "No font " + file);
    return;
  }
  const float units = face_->own->units_per_EM;
  ascent = face_->own->ascender / units;
  descent = -face_->own->descender / units;
  line_height = std::max(face_->own->height / units, ascent + descent);
}
Font::~Font() = default;

const Glyph& Font::glyph(char32_t letter) {
  if (auto found = glyphs_.find(letter); found != glyphs_.end()) return found->second;
  Glyph& made = glyphs_[letter];
  made.advance = 0.5f;
  FT_Face face = face_->own;
  if (!face) return made;
  if (!FT_Get_Char_Index(face, letter) && face_->spare && FT_Get_Char_Index(face_->spare, letter)) face = face_->spare;
  if (FT_Load_Char(face, letter, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP)) return made;
  const FT_GlyphSlot slot = face->glyph;
  made.advance = float(slot->linearHoriAdvance) / 65536 / size;
  if (slot->outline.n_points == 0 || FT_Render_Glyph(slot, FT_RENDER_MODE_SDF)) return made;
  const int w = int(slot->bitmap.width), h = int(slot->bitmap.rows);
  if (x_ + w + 1 > side) x_ = 4, y_ += row_ + 1, row_ = 0;
  if (w == 0 || y_ + h + 1 > side) return made;  // the atlas is full: this letter stays invisible
  for (int y = 0; y < h; ++y)
    for (int x = 0; x < w; ++x)
      atlas_->pixels[std::size_t(y_ + y) * side + x_ + x] =
          0x01010101u * slot->bitmap.buffer[y * slot->bitmap.pitch + x];
  ++atlas_->version;
  made.low = {float(slot->bitmap_left) / size, float(slot->bitmap_top - h) / size};
  made.high = made.low + Vector2{float(w), float(h)} / size;
  made.picture_low = Vector2{float(x_), float(y_ + h)} / side;
  made.picture_high = Vector2{float(x_ + w), float(y_)} / side;
  x_ += w + 1, row_ = std::max(row_, h);
  return made;
}

float Font::kerning(char32_t left, char32_t right) {
  const auto [known, fresh] = kernings_.try_emplace(std::uint64_t(left) << 32 | right, 0.f);
  if (fresh && face_->shaper && FT_Get_Char_Index(face_->own, left) && FT_Get_Char_Index(face_->own, right))
    if (const float together = face_->width({left, right}); together > 0)
      known->second = together - face_->width({left});
  return known->second;
}

Font& font(std::string_view name) {
  static std::map<std::string, std::unique_ptr<Font>, std::less<>> fonts;
  auto found = fonts.find(name);
  if (found == fonts.end())
    found =
        fonts.emplace(std::string(name), std::make_unique<Font>(shipped("assets/fonts/" + std::string(name) + ".ttf")))
            .first;
  return *found->second;
}

char32_t next_letter(std::string_view& text) {
  const auto first = static_cast<unsigned char>(text[0]);
  const int more = first < 0x80 ? 0 : first >= 0xf0 && first < 0xf8 ? 3 : first >= 0xe0 ? 2 : first >= 0xc0 ? 1 : -1;
  char32_t letter = more <= 0 ? first : first & (0x3f >> more);
  bool whole = more >= 0 && first < 0xf8 && text.size() > std::size_t(more);
  for (int i = 1; whole && i <= more; ++i) {
    const auto next = static_cast<unsigned char>(text[i]);
    whole = (next & 0xc0) == 0x80;
    letter = letter << 6 | (next & 0x3f);
  }
  text.remove_prefix(whole ? more + 1 : 1);
  return whole ? letter : U'\ufffd';
}

}  // namespace rt
