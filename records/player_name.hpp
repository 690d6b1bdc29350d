// Which names a player may choose. The game's text field and the server use the same rule.
#pragma once
#include <algorithm>
#include <string_view>

#include "engine/runtime/text.hpp"

namespace records {

constexpr std::string_view forbidden_characters = "/?;|,=\\'\"";
constexpr int max_name_letters = 20;  // letters; opponents get the name in a message of limited size

// Signs that can't be seen, or that turn the words around a name. The joiners of Indian scripts are allowed.
inline bool is_invisible(char16_t sign) {
  const auto is_within = [sign](char16_t first, char16_t last) { return sign >= first && sign <= last; };
  return is_within(0x7f, 0x9f) || sign == 0x200b || is_within(0x200e, 0x200f) || is_within(0x2028, 0x202e) ||
         is_within(0x2060, 0x206f) || sign == 0xfeff;
}

inline bool is_player_name(std::string_view name) {
  const auto letters = std::ranges::count_if(name, [](char c) { return (c & 0xc0) != 0x80; });
  return name.find_first_not_of(' ') != name.npos && letters <= max_name_letters &&
         name.find_first_of(forbidden_characters) == name.npos && name.find('%') == name.npos &&
         std::ranges::none_of(name, [](unsigned char c) { return c < ' '; }) &&
         std::ranges::none_of(rt::to_utf16(name), is_invisible) && rt::to_utf8(rt::to_utf16(name)) == name;
}

}  // namespace records
