// Which names a player may choose. The game's text field and the server use the same rule.
#pragma once
#include <algorithm>
#include <string_view>

#include "engine/runtime/text.hpp"

namespace records {

constexpr std::string_view forbidden_characters = "/?;|,=\\'\"";
constexpr int max_name_letters = 20;  // letters; opponents get the name in a message of limited size

// Spaces, also wide Chinese ones, and the joiners of Indian scripts: a name may contain them, but not consist of them.
inline bool is_space_or_joiner(char16_t sign) {
  return sign == ' ' || sign == 0x3000 || sign == 0x200c || sign == 0x200d;
}

// Signs that can't be seen, or that turn the words around a name.
inline bool is_invisible(char16_t sign) {
  const auto is_within = [sign](char16_t first, char16_t last) { return sign >= first && sign <= last; };
  return sign < ' ' || is_within(0x7f, 0xa0) || sign == 0xad || sign == 0x34f || sign == 0x61c ||
         (is_within(0x2000, 0x200f) && !is_space_or_joiner(sign)) || is_within(0x2028, 0x202f) ||
         is_within(0x205f, 0x206f) || is_within(0xfe00, 0xfe0f) || sign == 0xfeff;
}

inline bool is_player_name(std::string_view name) {
  const auto letters = std::ranges::count_if(name, [](char c) { return (c & 0xc0) != 0x80; });
  const std::u16string signs = rt::to_utf16(name);
  return !std::ranges::all_of(signs, is_space_or_joiner) && std::ranges::none_of(signs, is_invisible) &&
         letters <= max_name_letters && name.find_first_of(forbidden_characters) == name.npos &&
         name.find('%') == name.npos && rt::to_utf8(signs) == name;
}

}  // namespace records
