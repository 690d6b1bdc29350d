#include "game/core/extensions.hpp"

#include <locale.h>
#include <wctype.h>

#include <cctype>

namespace game {

namespace {

std::string_view trimmed(std::string_view text) {
  const auto first = text.find_first_not_of(" \t\r\n");
  if (first == text.npos) return {};
  text = text.substr(first, text.find_last_not_of(" \t\r\n") - first + 1);
  return text.starts_with('+') && text.size() > 1 && text[1] != '-' ? text.substr(1) : text;
}

template <class T>
T parse_integer(std::string_view text) {
  T value = 0;
  return read_value(trimmed(text), value) ? value : 0;
}

template <class T>
T parse_decimal(std::string_view text) {
  std::string digits(trimmed(text));
  std::erase(digits, ',');  // between groups of digits
  T value = 0;
  return read_value(digits, value) && std::isfinite(value) ? value : 0;
}

}  // namespace

int StringExtensions::ToInt(std::string_view text, int) { return parse_integer<int>(text); }
std::int64_t StringExtensions::ToLong(std::string_view text, std::int64_t) { return parse_integer<std::int64_t>(text); }
float StringExtensions::ToFloat(std::string_view text, float) { return parse_decimal<float>(text); }
double StringExtensions::ToDouble(std::string_view text, double) { return parse_decimal<double>(text); }

std::string upper(std::string text) {
  // The player's own locale must not change names.
  static const locale_t letters = newlocale(LC_CTYPE_MASK, "C.UTF-8", {});
  std::u16string units = to_utf16(text);
  for (char16_t& unit : units)
    unit = char16_t(letters ? towupper_l(unit, letters) : unit < 128 ? std::toupper(unit) : unit);
  return to_utf8(units);
}

}  // namespace game
