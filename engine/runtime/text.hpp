// Numbers and letters as text, the same under every language setting.
#pragma once
#include <set>
#include <string>
#include <string_view>

namespace rt {

std::string decimal(float value);               // up to 7 significant digits, no trailing zeros: "8.5", "0", "12.35"
std::string fixed(double value, int decimals);  // "12.50"; exact halves round to even
inline const char* true_false(bool value) { return value ? "True" : "False"; }
int round_to_even(double value);  // 2.5 gives 2, 3.5 gives 4

std::string lower(std::string text);                  // only letters without accents change
std::string to_hex(std::string_view bytes);           // "00ff2a"
std::string to_ranges(const std::set<int>& numbers);  // "5000, 47016 to 47019"

std::u16string to_utf16(std::string_view utf8);  // invalid UTF-8 becomes U+FFFD
std::string to_utf8(std::u16string_view utf16);

}  // namespace rt
