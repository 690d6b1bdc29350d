// Letters of a label in their places: tags read, lines broken.
#pragma once
#include <map>
#include <string_view>
#include <vector>

#include "engine/render/font.hpp"
#include "engine/ui/widgets.hpp"

namespace rt {

struct PlacedLetter {
  Glyph* glyph;
  float x, y, size;  // of the pen on the base line; y goes down from the first line's top as a negative number
  Color color;
  bool blank;
};

struct TextLayout {
  std::vector<PlacedLetter> letters;
  Vector2 size;
};
// How a label's text reads in the player's language; null: as it is written. Without a function all texts do.
using Reading = const std::string* (*)(const std::string& text);
extern Reading& in_players_language;
// Likewise the few pictures that hold words: by name, what is drawn in their place.
extern std::map<std::string, std::string>& words_in_pictures;

TextLayout lay_out(const Label& label, float size, float width);       // width 0: lines break only at <br>
TextLayout lay_out_in(Vector2 room, const Label& label, float& size);  // in smaller letters, if the label fits

}  // namespace rt
