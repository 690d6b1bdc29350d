// Letters: measures without a window, and pictures of them in an atlas that grows as letters are used.
// The atlas holds distances to the edge, so one size serves all, and outlines need no pictures of their own.
#pragma once
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/render/texture.hpp"

namespace rt {

struct FontFile;
struct Glyph {                        // lengths for a font size of 1; y up from the base line
  Vector2 low, high;                  // corners of its quad; equal: nothing to draw, or `Font::draw` hasn't seen it yet
  Vector2 picture_low, picture_high;  // of those corners in the atlas
  FontFile* undrawn = nullptr;        // whose
  std::uint32_t index = 0;            // it is there
};

// A glyph of a piece of text, in the order in which they stand on the line. In many scripts letters change their places
// and melt into one, so only whole pieces have one.
struct PlacedGlyph {
  Glyph* glyph = nullptr;
  Vector2 shift;  // from the pen, which then moves on by `advance`
  float advance = 0;
  bool blank = false;
  bool may_begin_line = false;  // though there is no blank before it
};

class Font {
 public:
  explicit Font(const std::string& file);
  ~Font();
  // Letters that the font lacks come from the fonts of their scripts, whose files are opened then; those that nobody
  // has are drawn as boxes. What was shaped is remembered for a while; the reference holds until the next call.
  const std::vector<PlacedGlyph>& shape(std::string_view utf8);
  float width(std::string_view utf8);
  void draw(Glyph& glyph);  // puts it into the atlas. Texts that are only measured need no pictures
  float ascent = 0.8f, descent = 0.2f, line_height = 1.2f;
  // An outline of a width w (for a font size of 1, up to 0.24) begins at the distance value 0.5 - w / outline_unit.
  static constexpr float outline_unit = 0.5f;
  const TexturePtr& atlas() const { return atlas_; }  // another one once this is full

 private:
  using Texts = std::unordered_map<std::string, std::vector<PlacedGlyph>>;
  std::vector<FontFile*> files_of(const std::u32string& letters);
  std::vector<PlacedGlyph> shape_anew(std::string_view utf8);
  Glyph& glyph(FontFile& file, std::uint32_t index);
  bool make_room(int width, int height);
  FontFile* own_;
  std::unordered_map<std::uint64_t, Glyph> glyphs_;
  Texts recent_, earlier_;
  TexturePtr atlas_;
  int x_ = 4, y_ = 4, row_ = 0;
};

Font& font(std::string_view name);   // "display", "text"
bool can_be_drawn(char32_t letter);  // one of our fonts has it
void prepare_letters();              // a few more of the usual ones: called in quiet frames, it saves long ones later

char32_t next_letter(std::string_view& utf8);  // takes it off the front; broken bytes give U+FFFD

}  // namespace rt
