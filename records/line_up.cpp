/*
 * Checks a line-up from general to particular and returns the first problem as a sentence. The
 * side's characters are settled first, since the keeper and each fielder are then looked up in
 * that set.
 */
#include "records/line_up.hpp"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <set>

namespace records {
namespace {

constexpr int players_per_side = 8, fielder_count = 6;
const std::set<int> positions{2, 3, 4, 6, 7, 8, 11, 12, 13, 14, 16, 17, 18, 19, 22, 23};

// The whole text must be a number: "12a", " 12" and "" give nothing.
template <class Number>
std::optional<Number> read_number(const std::string& text) {
  Number value{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size()) return {};
  return value;
}

}  // namespace

std::optional<std::string> line_up_problem(const LineUp& line_up, const std::function<bool(int)>& is_owned) {
  const std::set<int> characters(line_up.characters.begin(), line_up.characters.end());
  if (line_up.characters.size() != players_per_side || characters.size() != players_per_side)
    return "a side has eight different characters";
  for (int character : characters)
    if (character < 0 || character >= character_count || !is_owned(character))
      return "character " + std::to_string(character) + " isn't the player's";
  if (!characters.contains(line_up.keeper)) return "the keeper isn't in the side";
  if (line_up.field.size() != fielder_count) return "a side has six fielders";
  for (auto& [character, position, distance] : line_up.field) {
    // An unreadable id becomes -1, which can't be in the set, as negative characters were refused
    // above.
    if (!characters.contains(read_number<int>(character).value_or(-1)))
      return "fielder " + character + " isn't in the side";
    if (!positions.contains(read_number<int>(position).value_or(-1))) return "nobody can stand on position " + position;
    // Unreadable text becomes NaN, and "nan" itself can be read. Comparisons with NaN are false,
    // so the negated range test refuses both.
    if (const float fraction = read_number<float>(distance).value_or(NAN); !(fraction >= 0 && fraction <= 1))
      return "the distance " + distance + " is no part of the field";
  }
  return {};
}

}  // namespace records
