// Letters: measures without a window, and pictures of them in an atlas that grows as letters are used.
// The atlas holds distances to the edge, so one size serves all, and outlines need no pictures of their own.
#pragma once
#include <memory>
#include <unordered_map>

#include "engine/render/texture.hpp"

namespace rt {

struct Glyph {  // lengths for a font size of 1; y up from the base line
  float advance = 0;
  Vector2 low, high;                  // corners of its quad; equal: nothing to draw
  Vector2 picture_low, picture_high;  // of those corners in the atlas
};

class Font {
 public:
  explicit Font(const std::string& file);
  ~Font();
  const Glyph& glyph(char32_t letter);           // a letter that the font lacks is drawn as a box
  float kerning(char32_t left, char32_t right);  // to add between the two
  float ascent = 0.8f, descent = 0.2f, line_height = 1.2f;
  // An outline of a width w (for a font size of 1, up to 0.24) begins at the distance value 0.5 - w / outline_unit.
  static constexpr float outline_unit = 0.5f;
  const TexturePtr& atlas() const { return atlas_; }

 private:
  struct Face;
  std::unique_ptr<Face> face_;
  std::unordered_map<char32_t, Glyph> glyphs_;
  std::unordered_map<std::uint64_t, float> kernings_;
  TexturePtr atlas_;
  int x_ = 4, y_ = 4, row_ = 0;
};

Font& font(std::string_view name);  // "display", "text"

char32_t next_letter(std::string_view& utf8);  // takes it off the front; broken bytes give U+FFFD

}  // namespace rt
