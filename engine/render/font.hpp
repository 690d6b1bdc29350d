// Letters: their measures, which need no window, and their pictures, in an atlas that grows as letters are used. The
// atlas holds distances to the edge. So one size serves all, and outlines need no pictures of their own.
#pragma once
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/render/texture.hpp"

namespace rt {

struct FontFile;
struct Glyph {                        // measures for a font size of 1; y goes up from the base line
  Vector2 low, high;                  // corners of its quad; equal if there is nothing to draw, or before `Font::draw`
  Vector2 picture_low, picture_high;  // the same corners in the atlas
  FontFile* undrawn = nullptr;        // the file that draws it; null once it is drawn
  std::uint32_t index = 0;            // in that file
};

// A glyph of a text, in the order on the line. In many scripts letters change places and join, so only whole texts can
// be shaped.
struct PlacedGlyph {
  Glyph* glyph = nullptr;
  Vector2 shift;  // from the pen, which then moves on by `advance`
  float advance = 0;
  bool blank = false;
  bool may_begin_line = false;  // even without a blank before it
};

class Font {
 public:
  explicit Font(const std::string& file);
  ~Font();
  // Letters that the font lacks come from the fonts of their scripts, which are opened when needed. Letters that no
  // font has are drawn as boxes. Results are kept for a while, but the reference is only valid until the next call.
  const std::vector<PlacedGlyph>& shape(std::string_view utf8);
  float width(std::string_view utf8);
  void draw(Glyph& glyph);  // puts it into the atlas; texts that are only measured don't need that
  float ascent = 0.8f, descent = 0.2f, line_height = 1.2f;
  // An outline of a width w (for a font size of 1, up to 0.24) begins at the distance value 0.5 - w / outline_unit.
  static constexpr float outline_unit = 0.5f;
  const TexturePtr& atlas() const { return atlas_; }  // another one once this is full

 private:
  using Texts = std::unordered_map<std::string, std::vector<PlacedGlyph>>;
  std::vector<FontFile*> files_for(const std::u32string& letters);
  std::vector<PlacedGlyph> shape_uncached(std::string_view utf8);
  Glyph& glyph(FontFile& file, std::uint32_t index);
  bool reserve_atlas_space(int width, int height);
  FontFile* main_file_;
  std::unordered_map<std::uint64_t, Glyph> glyphs_;
  Texts recent_, older_;
  TexturePtr atlas_;
  int x_ = 4, y_ = 4, row_ = 0;
};

Font& font(std::string_view name);  // "display", "text"
bool has_glyph(char32_t letter);    // one of our fonts has it
void prepare_letters();  // draws a few more of the usual ones; in quiet frames this saves time for later ones

char32_t next_letter(std::string_view& utf8);  // removes the first letter and returns it; invalid bytes give U+FFFD

}  // namespace rt
