// Which names a player may choose. The game's text field and the server use the same rule.
#pragma once
#include <algorithm>
#include <string_view>

#include "engine/runtime/text.hpp"

namespace records {

constexpr std::string_view forbidden_characters = "/?;|,=\\'\"";
constexpr int max_name_letters = 20;  // letters; opponents get the name in a message of limited size

inline bool is_player_name(std::string_view name) {
  const auto letters = std::ranges::count_if(name, [](char c) { return (c & 0xc0) != 0x80; });
  return name.find_first_not_of(' ') != name.npos && letters <= max_name_letters &&
         name.find_first_of(forbidden_characters) == name.npos && name.find('%') == name.npos &&
         std::ranges::none_of(name, [](unsigned char c) { return c < ' ' || c == 127; }) &&
         rt::to_utf8(rt::to_utf16(name)) == name;
}

}  // namespace records
