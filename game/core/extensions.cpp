#include "game/core/extensions.hpp"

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
  for (char& c : text) c = char(std::toupper(static_cast<unsigned char>(c)));
  return text;
}

}  // namespace game
