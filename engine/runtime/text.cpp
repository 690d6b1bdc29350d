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

std::u16string to_utf16(std::string_view s) {
  std::u16string out;
  for (std::size_t i = 0; i < s.size();) {
    unsigned char first = s[i++];
    int more = first < 0x80                    ? 0
               : first >= 0xc2 && first < 0xe0 ? 1
               : first >= 0xe0 && first < 0xf0 ? 2
               : first >= 0xf0 && first < 0xf5 ? 3
                                               : -1;
    char32_t c = more == 0 ? first : more > 0 ? first & (0x3f >> more) : 0xfffd;
    for (std::size_t start = i; more > 0; --more) {
      if (i >= s.size() || (s[i] & 0xc0) != 0x80) {
        c = 0xfffd, i = std::max(start, i);
        break;
      }
      c = c << 6 | (s[i++] & 0x3f);
    }
    if ((c >= 0xd800 && c < 0xe000) || c > 0x10ffff) c = 0xfffd;
    if (c < 0x10000) out += char16_t(c);
    else out += char16_t(0xd800 + ((c - 0x10000) >> 10)), out += char16_t(0xdc00 + ((c - 0x10000) & 0x3ff));
  }
  return out;
}

std::string to_utf8(std::u16string_view s) {
  std::string out;
  for (std::size_t i = 0; i < s.size(); ++i) {
    char32_t c = s[i];
    if (c >= 0xd800 && c < 0xdc00 && i + 1 < s.size() && s[i + 1] >= 0xdc00 && s[i + 1] < 0xe000)
      c = 0x10000 + ((c - 0xd800) << 10) + (s[++i] - 0xdc00);
    else if (c >= 0xd800 && c < 0xe000) c = 0xfffd;
    if (c < 0x80) out += char(c);
    else if (c < 0x800) out += char(0xc0 | c >> 6), out += char(0x80 | (c & 0x3f));
    else if (c < 0x10000)
      out += char(0xe0 | c >> 12), out += char(0x80 | (c >> 6 & 0x3f)), out += char(0x80 | (c & 0x3f));
    else
      out += char(0xf0 | c >> 18), out += char(0x80 | (c >> 12 & 0x3f)), out += char(0x80 | (c >> 6 & 0x3f)),
          out += char(0x80 | (c & 0x3f));
  }
  return out;
}

}  // namespace rt
