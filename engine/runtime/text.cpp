#include "engine/runtime/text.hpp"

#include <charconv>
#include <cmath>

namespace rt {

std::string decimal(float value) {
  if (!std::isfinite(value)) return std::isnan(value) ? "NaN" : value > 0 ? "Infinity" : "-Infinity";
  char digits[64];
  auto end = std::to_chars(digits, digits + sizeof digits, value, std::chars_format::general, 7).ptr;
  std::string text(digits, end);
  return text == "-0" ? "0" : text;
}

std::string fixed(double value, int decimals) {
  char digits[400];
  auto end = std::to_chars(digits, digits + sizeof digits, value, std::chars_format::fixed, decimals).ptr;
  std::string text(digits, end);
  if (text[0] == '-' && text.find_first_not_of("-0.") == text.npos) text.erase(0, 1);
  return text;
}

int round_to_even(double value) {
  double down = std::floor(value), rest = value - down;
  bool up = rest > 0.5 || (rest == 0.5 && std::fmod(down, 2) != 0);
  return int(down) + up;
}

std::string in_hex(std::string_view bytes) {
  std::string text;
  for (const unsigned char byte : bytes) text += {"0123456789abcdef"[byte >> 4], "0123456789abcdef"[byte & 15]};
  return text;
}

std::string in_ranges(const std::set<int>& numbers) {
  std::string text;
  for (auto first = numbers.begin(); first != numbers.end();) {
    auto last = first;
    while (std::next(last) != numbers.end() && *std::next(last) == *last + 1) ++last;
    text += (text.empty() ? "" : ", ") + std::to_string(*first);
    if (last != first) text += " to " + std::to_string(*last);
    first = std::next(last);
  }
  return text;
}

// ---- letters

static constexpr char32_t unreadable = 0xfffd;
static bool is_half(char32_t c) { return c >= 0xd800 && c < 0xe000; }  // half of a UTF-16 surrogate pair

// Returns the letter at `i`, and moves `i` behind it.
static char32_t next_letter(std::string_view utf8, std::size_t& i) {
  const unsigned char first = utf8[i++];
  if (first < 0x80) return first;
  const int more = first >= 0xc2 && first < 0xe0   ? 1
                   : first >= 0xe0 && first < 0xf0 ? 2
                   : first >= 0xf0 && first < 0xf5 ? 3
                                                   : 0;
  if (more == 0) return unreadable;
  char32_t letter = first & (0x3f >> more);
  for (int part = 0; part < more; ++part) {
    if (i >= utf8.size() || (utf8[i] & 0xc0) != 0x80) return unreadable;
    letter = letter << 6 | (utf8[i++] & 0x3f);
  }
  return is_half(letter) || letter > 0x10ffff ? unreadable : letter;
}

std::u16string to_utf16(std::string_view utf8) {
  std::u16string out;
  for (std::size_t i = 0; i < utf8.size();) {
    const char32_t c = next_letter(utf8, i);
    if (c < 0x10000) out += char16_t(c);
    else out += char16_t(0xd800 + ((c - 0x10000) >> 10)), out += char16_t(0xdc00 + ((c - 0x10000) & 0x3ff));
  }
  return out;
}

static char32_t next_letter(std::u16string_view utf16, std::size_t& i) {
  const char32_t first = utf16[i++];
  if (!is_half(first)) return first;
  const bool pair = first < 0xdc00 && i < utf16.size() && utf16[i] >= 0xdc00 && utf16[i] < 0xe000;
  return pair ? 0x10000 + ((first - 0xd800) << 10) + (utf16[i++] - 0xdc00) : unreadable;
}

std::string to_utf8(std::u16string_view utf16) {
  std::string out;
  for (std::size_t i = 0; i < utf16.size();) {
    const char32_t c = next_letter(utf16, i);
    const auto rest = [&](int shift) { out += char(0x80 | (c >> shift & 0x3f)); };
    if (c < 0x80) out += char(c);
    else if (c < 0x800) out += char(0xc0 | c >> 6), rest(0);
    else if (c < 0x10000) out += char(0xe0 | c >> 12), rest(6), rest(0);
    else out += char(0xf0 | c >> 18), rest(12), rest(6), rest(0);
  }
  return out;
}

}  // namespace rt
