#include "records/line_up.hpp"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <set>

namespace records {
namespace {

constexpr int players_a_side = 8, fielders = 6;
const std::set<int> positions{2, 3, 4, 6, 7, 8, 11, 12, 13, 14, 16, 17, 18, 19, 22, 23};

template <class Number>
std::optional<Number> number(const std::string& text) {
  Number value{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size()) return {};
  return value;
}

}  // namespace

std::optional<std::string> fault(const LineUp& side, const std::function<bool(int)>& owned) {
  const std::set<int> characters(side.characters.begin(), side.characters.end());
  if (side.characters.size() != players_a_side || characters.size() != players_a_side)
    return "a side has eight different characters";
  for (int character : characters)
    if (character < 0 || character >= characters_in_all || !owned(character))
      return "character " + std::to_string(character) + " isn't his";
  if (!characters.contains(side.keeper)) return "the keeper isn't in the side";
  if (side.field.size() != fielders) return "a side has six fielders";
  for (auto& [character, position, distance] : side.field) {
    if (!characters.contains(number<int>(character).value_or(-1))) return "fielder " + character + " isn't in the side";
    if (!positions.contains(number<int>(position).value_or(-1))) return "nobody can stand on position " + position;
    if (const float part = number<float>(distance).value_or(NAN); !(part >= 0 && part <= 1))
      return "the distance " + distance + " is no part of the field";
  }
  return {};
}

}  // namespace records
