// Places the letters of a label: reads tags and breaks lines.
#pragma once
#include <map>
#include <string_view>
#include <vector>

#include "engine/render/font.hpp"
#include "engine/ui/widgets.hpp"

namespace rt {

struct PlacedLetter {
  Glyph* glyph;
  float x, y, size;  // the pen on the base line; y is negative, measured down from the top of the first line
  Color color;
  bool blank;
};

struct TextLayout {
  std::vector<PlacedLetter> letters;
  Vector2 size;
};
// Returns a label's text in the player's language, or null if it stays as it is. Without a function, all texts do.
using Translator = const std::string* (*)(const std::string& text);
extern Translator& translate_label;
// The same for the few pictures that contain words: by name, the picture to draw instead.
extern std::map<std::string, std::string>& translated_pictures;

TextLayout lay_out(const Label& label, float size, float width);  // width 0: lines break only at <br>
// Uses smaller letters if necessary, unless the label has turned `fits` off.
TextLayout lay_out_to_fit(Vector2 available, const Label& label, float& size);

}  // namespace rt
