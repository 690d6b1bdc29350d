/*
 * Turns text into placed glyphs with HarfBuzz, and glyphs into distance fields with FreeType,
 * which are packed into one atlas for each font. shape() splits a text into runs by font file and
 * returns pointers to glyphs that may have no picture yet; draw() makes that picture and notes its
 * place in the atlas. The opened files are shared by all fonts and live until the process ends, so
 * pointers to them stay valid. Shaped texts are cached.
 */
#include "engine/render/font.hpp"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_MODULE_H
#include <hb.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <map>

#include "engine/runtime/errors.hpp"
#include "engine/storage/files.hpp"

namespace rt {

namespace {
constexpr int glyph_size = 48, spread = 12, atlas_width = 1024, max_atlas_height = 4096;  // pixels in the atlas
// Distances reach `spread` pixels to both sides of the outline: 2 * 12 / 48 = 0.5 of the glyph
// size.
static_assert(Font::outline_unit == 2.f * spread / glyph_size);

FT_Library library() {
  static const FT_Library created = [] {
    FT_Library l = nullptr;
    FT_Init_FreeType(&l);
    FT_Int width = spread;
    // The bsdf module computes distances from a bitmap, as draw() needs it; the sdf module, for
    // outlines, has a setting of its own.
    FT_Property_Set(l, "bsdf", "spread", &width);
    return l;
  }();
  return created;
}

// The scripts of the countries where the game is played, each with its own font file.
constexpr std::array<std::pair<hb_script_t, const char*>, 12> scripts{{{HB_SCRIPT_DEVANAGARI, "devanagari.ttf"},
                                                                       {HB_SCRIPT_HAN, "han.otf"},
                                                                       {HB_SCRIPT_ARABIC, "arabic.ttf"},
                                                                       {HB_SCRIPT_BENGALI, "bengali.ttf"},
                                                                       {HB_SCRIPT_GUJARATI, "gujarati.ttf"},
                                                                       {HB_SCRIPT_GURMUKHI, "gurmukhi.ttf"},
                                                                       {HB_SCRIPT_KANNADA, "kannada.ttf"},
                                                                       {HB_SCRIPT_MALAYALAM, "malayalam.ttf"},
                                                                       {HB_SCRIPT_ORIYA, "oriya.ttf"},
                                                                       {HB_SCRIPT_SINHALA, "sinhala.ttf"},
                                                                       {HB_SCRIPT_TAMIL, "tamil.ttf"},
                                                                       {HB_SCRIPT_TELUGU, "telugu.ttf"}}};
hb_script_t script_of(char32_t letter) { return hb_unicode_script(hb_unicode_funcs_get_default(), letter); }
// Blanks, digits, punctuation and joining signs use the font of the letters around them.
bool is_script_neutral(char32_t letter) {
  const hb_script_t script = script_of(letter);
  return script == HB_SCRIPT_COMMON || script == HB_SCRIPT_INHERITED;
}
bool contains(std::u32string_view set, char32_t letter) { return set.find(letter) != set.npos; }

// Chinese has no blanks. A line may end between any two signs, but not before closing or after opening punctuation.
bool can_break_line(char32_t before, char32_t after) {
  if (before == U' ' || after == U' ') return false;  // blanks break lines themselves
  // One Chinese neighbour is enough: a line may end between a Chinese sign and a Latin letter, but
  // not between two Latin letters.
  if (script_of(before) != HB_SCRIPT_HAN && script_of(after) != HB_SCRIPT_HAN) return false;
  return !contains(U"，。、；：？！）》”’」』】…,.;:?!)%", after) && !contains(U"（《“‘「『【(", before);
}
}  // namespace

struct FontFile {  // a font file, opened once for all fonts
  FT_Face file = nullptr;
  hb_font_t* shaper = nullptr;
  float units = 1;

  explicit FontFile(const std::string& path) {
    if (FT_New_Face(library(), path.c_str(), 0, &file)) {
      // The object stays in the map of open() with a null file, so a missing font is reported once
      // and then has no letters.
      file = nullptr;
      log(Level::error, "No font " + path);
      return;
    }
    FT_Set_Pixel_Sizes(file, 0, glyph_size);
    // HarfBuzz measures in these units by default, so dividing by them gives multiples of the text
    // size.
    units = file->units_per_EM;
    hb_blob_t* blob = hb_blob_create_from_file_or_fail(path.c_str());
    hb_face_t* face = hb_face_create(blob, 0);
    shaper = hb_font_create(face);
    // The font keeps its own reference to the face, and the face to the blob.
    hb_face_destroy(face);
    hb_blob_destroy(blob);
  }
  bool has(char32_t letter) const { return file && FT_Get_Char_Index(file, letter); }

  static FontFile& open(const std::string& path) {
    static auto& faces = *new std::map<std::string, FontFile>();  // never destroyed
    // Opens the file only if the path is new. Elements of a map don't move, so callers may keep
    // the address.
    return faces.try_emplace(path, path).first->second;
  }
  // The file that draws this letter if the font itself can't.
  static FontFile& for_letter(char32_t letter, FontFile& preferred) {
    // From the most wanted to the least: the font itself, the common text font, the font of the
    // letter's script, then the Chinese one. If none fits, the preferred file comes back although
    // it lacks the letter.
    if (preferred.has(letter)) return preferred;
    if (FontFile& text = open(installed_path("assets/fonts/text.ttf")); text.has(letter)) return text;
    const hb_script_t script = script_of(letter);
    for (const auto& [font_script, name] : scripts)
      if (script == font_script) return open(installed_path(std::string("assets/fonts/") + name));
    // Such punctuation belongs to no single script, so the table above can't find it.
    FontFile& han = open(installed_path("assets/fonts/han.otf"));
    return letter >= 0x2000 && han.has(letter) ? han : preferred;  // Chinese punctuation
  }
};

bool has_glyph(char32_t letter) {
  FontFile& text = FontFile::open(installed_path("assets/fonts/text.ttf"));
  return FontFile::for_letter(letter, text).has(letter);
}

static TexturePtr make_atlas(int height) {
  auto created = std::make_shared<Texture>();
  created->width = atlas_width;
  created->height = height;
  created->repeats = false;
  created->shades.resize(std::size_t(atlas_width) * height);
  return created;
}

Font::Font(const std::string& file) : main_file_(&FontFile::open(file)) {
  atlas_ = make_atlas(atlas_width / 2);  // it grows when needed
  if (!main_file_->file) return;
  ascent = main_file_->file->ascender / main_file_->units;
  // FreeType counts the descender as negative below the baseline; here it is a positive depth.
  descent = -main_file_->file->descender / main_file_->units;
  line_height = std::max(main_file_->file->height / main_file_->units, ascent + descent);
}
Font::~Font() = default;

// The result is a reference into the cache and doesn't last. When recent_ holds 1000 texts it
// becomes older_, and the previous older_ is destroyed with whatever wasn't asked for again.
const std::vector<PlacedGlyph>& Font::shape(std::string_view utf8) {
  const std::string text(utf8);
  if (auto cached = recent_.find(text); cached != recent_.end()) return cached->second;
  // Scores and countdowns make new texts all the time.
  if (recent_.size() >= 1000) older_ = std::exchange(recent_, {});
  if (auto cached = older_.extract(text)) return recent_.insert(std::move(cached)).position->second;
  return recent_[text] = shape_uncached(text);
}

std::vector<FontFile*> Font::files_for(const std::u32string& letters) {
  std::vector<FontFile*> faces(letters.size());
  for (std::size_t i = 0; i < letters.size(); ++i) {
    faces[i] = &FontFile::for_letter(letters[i], *main_file_);
    // Keeps a run together. In two Hindi words the blank between them comes from the Hindi font,
    // but a blank between a Hindi and a Latin word comes from the main font. Other neutral signs
    // simply follow the letter before them.
    if (i && faces[i - 1] != main_file_ && is_script_neutral(letters[i]) && faces[i - 1]->has(letters[i])) {
      std::size_t next = i;  // a blank belongs to the letters before it only if more of them follow
      while (next < letters.size() && letters[next] == U' ') ++next;
      if (next == i || (next < letters.size() && &FontFile::for_letter(letters[next], *main_file_) == faces[i - 1]))
        faces[i] = faces[i - 1];
    }
  }
  return faces;
}

std::vector<PlacedGlyph> Font::shape_uncached(std::string_view utf8) {
  std::u32string letters;
  while (!utf8.empty()) letters += next_letter(utf8);
  std::vector<PlacedGlyph> glyphs;
  if (!main_file_->file) return glyphs;
  const auto faces = files_for(letters);
  hb_buffer_t* buffer = hb_buffer_create();
  for (std::size_t begin = 0, end; begin < letters.size(); begin = end) {
    FontFile& face = *faces[begin];
    for (end = begin + 1; end < letters.size() && faces[end] == &face;) ++end;
    hb_buffer_clear_contents(buffer);
    // Gets the whole text and the range of this run, so HarfBuzz knows the letters around it, and
    // clusters are indices into `letters` rather than into the run.
    hb_buffer_add_utf32(buffer, reinterpret_cast<const std::uint32_t*>(letters.data()), int(letters.size()),
                        unsigned(begin), int(end - begin));
    hb_buffer_guess_segment_properties(buffer);
    // Our own fonts use no ligatures.
    const std::array<hb_feature_t, 2> no_ligatures{
        {{HB_TAG('l', 'i', 'g', 'a'), 0, 0, unsigned(-1)}, {HB_TAG('c', 'l', 'i', 'g'), 0, 0, unsigned(-1)}}};
    // With a count of 0 the other fonts keep their ligatures.
    hb_shape(face.shaper, buffer, no_ligatures.data(), &face == main_file_ ? unsigned(no_ligatures.size()) : 0);
    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, &count);
    for (unsigned i = 0; i < count; ++i) {
      // One letter can become several glyphs, and several letters one. The cluster is the index of
      // the letter behind a glyph, and only its first glyph may allow a line break, so that a line
      // never ends inside a letter.
      const std::uint32_t letter = infos[i].cluster;
      const bool first = i == 0 || infos[i - 1].cluster != letter;
      glyphs.push_back({&glyph(face, infos[i].codepoint),
                        Vector2{float(positions[i].x_offset), float(positions[i].y_offset)} / face.units,
                        positions[i].x_advance / face.units, letters[letter] == U' ',
                        first && letter > 0 && can_break_line(letters[letter - 1], letters[letter])});
    }
  }
  hb_buffer_destroy(buffer);
  return glyphs;
}

float Font::width(std::string_view utf8) {
  float width = 0;
  for (const PlacedGlyph& glyph : shape(utf8)) width += glyph.advance;
  return width;
}

Glyph& Font::glyph(FontFile& file, std::uint32_t index) {
  // A glyph's index has 16 bits.
  const auto key = std::uint64_t(reinterpret_cast<std::uintptr_t>(&file)) << 16 ^ index;
  return glyphs_.try_emplace(key, Glyph{.undrawn = &file, .index = index}).first->second;
}

void Font::draw(Glyph& glyph) {
  // Clears the mark before anything can fail, so a glyph that can't be drawn isn't tried again
  // each time.
  const FontFile* file = std::exchange(glyph.undrawn, nullptr);
  if (!file || FT_Load_Glyph(file->file, glyph.index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP)) return;
  const FT_GlyphSlot slot = file->file->glyph;
  // The distances are computed from the picture: from the outline, overlapping strokes would leave holes.
  if (slot->outline.n_points == 0 || FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) ||
      FT_Render_Glyph(slot, FT_RENDER_MODE_SDF))
    return;
  const int w = int(slot->bitmap.width), h = int(slot->bitmap.rows);
  if (w == 0 || !reserve_atlas_space(w, h)) return;  // the atlas can't grow any more, so this letter stays invisible
  // Rows lie `pitch` bytes apart in FreeType's bitmap, but atlas_width apart in the atlas.
  for (int y = 0; y < h; ++y)
    std::copy_n(slot->bitmap.buffer + y * slot->bitmap.pitch, w,
                &atlas_->shades[std::size_t(y_ + y) * atlas_width + x_]);
  ++atlas_->version;
  // bitmap_top is the height of the top row above the baseline. With 40 and 60 rows, the letter
  // reaches from -20 / 48 to 40 / 48.
  glyph.low = {float(slot->bitmap_left) / glyph_size, float(slot->bitmap_top - h) / glyph_size};
  glyph.high = glyph.low + Vector2{float(w), float(h)} / glyph_size;
  const float height = float(atlas_->height);
  // Rows of the atlas count downwards from the letter's top, so its low end has the greater y.
  glyph.picture_low = {float(x_) / atlas_width, float(y_ + h) / height};
  glyph.picture_high = {float(x_ + w) / atlas_width, float(y_) / height};
  // One pixel stays free, so that neighbours don't touch.
  x_ += w + 1;
  row_ = std::max(row_, h);
}

bool Font::reserve_atlas_space(int width, int height) {
  // Glyphs fill rows from left to right: at x_ = 1000, a width of 30 needs 1031 of 1024 pixels, so
  // a new row begins below the tallest glyph of this one.
  if (x_ + width + 1 > atlas_width) {
    x_ = 4;
    y_ += row_ + 1;
    row_ = 0;
  }
  if (y_ + height + 1 <= atlas_->height) return true;
  // The height doubles from 512 to 1024, 2048 and 4096, and then no more.
  if (atlas_->height >= max_atlas_height) return false;
  // What this frame has drawn so far keeps the old picture.
  TexturePtr larger = make_atlas(atlas_->height * 2);
  // The width stays the same, so the old rows fit at the start and each glyph keeps its pixels.
  std::ranges::copy(atlas_->shades, larger->shades.begin());
  ++larger->version;
  atlas_ = larger;
  // The same row is now half as far down in relation to the height: 256 / 512 becomes 256 / 1024.
  for (auto& [key, glyph] : glyphs_) {
    glyph.picture_low.y /= 2;
    glyph.picture_high.y /= 2;
  }
  return true;
}

Font& font(std::string_view name) {
  static std::map<std::string, std::unique_ptr<Font>, std::less<>> fonts;
  auto found = fonts.find(name);
  if (found == fonts.end())
    found = fonts
                .emplace(std::string(name),
                         std::make_unique<Font>(installed_path("assets/fonts/" + std::string(name) + ".ttf")))
                .first;
  return *found->second;
}

void prepare_letters() {
  // The statics remember where the last call stopped. Each call goes on for about 4 ms, checked
  // between letters, until both fonts have the signs from blank to tilde; after that it does
  // nothing.
  constexpr char first = ' ', end = '~' + 1;
  static char next = first;
  static const std::array names{"display", "text"};
  static std::size_t name = 0;
  const auto deadline = std::chrono::steady_clock::now() + std::chrono::milliseconds(4);
  while (name < names.size() && std::chrono::steady_clock::now() < deadline) {
    Font& letters = font(names[name]);
    for (const PlacedGlyph& letter : letters.shape({&next, 1})) letters.draw(*letter.glyph);
    if (++next == end) {
      next = first;
      ++name;
    }
  }
}

char32_t next_letter(std::string_view& text) {
  const auto first = static_cast<unsigned char>(text[0]);
  // The first byte tells how many follow; -1 marks a continuation byte, which can't begin a
  // letter. The text must not be empty.
  const int continuation_bytes = first < 0x80                    ? 0
                                 : first >= 0xf0 && first < 0xf8 ? 3
                                 : first >= 0xe0                 ? 2
                                 : first >= 0xc0                 ? 1
                                                                 : -1;
  // Keeps the payload bits of the first byte. For c3 a9 that is c3 & 1f = 3, and the loop makes 3
  // << 6 | 29 = e9 of it.
  char32_t letter = continuation_bytes <= 0 ? first : first & (0x3f >> continuation_bytes);
  bool is_valid = continuation_bytes >= 0 && first < 0xf8 && text.size() > std::size_t(continuation_bytes);
  for (int i = 1; is_valid && i <= continuation_bytes; ++i) {
    const auto next = static_cast<unsigned char>(text[i]);
    is_valid = (next & 0xc0) == 0x80;
    letter = letter << 6 | (next & 0x3f);
  }
  // After a bad sequence only one byte is skipped, so a good letter right behind it isn't lost,
  // and loops over a text still come to an end.
  text.remove_prefix(is_valid ? continuation_bytes + 1 : 1);
  return is_valid ? letter : U'\ufffd';
}

}  // namespace rt
