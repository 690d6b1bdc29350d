// Reads values from the texts of data files. For another type, overload `read_value` beside that type.
#pragma once
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/runtime/math.hpp"

namespace rt {

// Pieces without the blanks around them; empty ones are left out.
std::vector<std::string_view> split(std::string_view text, char separator = ',');
std::vector<std::string_view> split_all(std::string_view text, char separator);  // unchanged, including empty ones
// Removes the first name from a macro's argument list, like "digits, pips, &CountdownView::Skip", and returns it
// without its class.
std::string_view next_name(std::string_view& names);

bool read_value(std::string_view text, int& value);
bool read_value(std::string_view text, std::int64_t& value);
bool read_value(std::string_view text, float& value);
bool read_value(std::string_view text, double& value);
bool read_value(std::string_view text, bool& value);     // true, false
bool read_value(std::string_view text, Vector2& value);  // 1, 2.5
bool read_value(std::string_view text, Vector3& value);
bool read_value(std::string_view text, Color& value);  // #2f6ff0, #2f6ff080
inline bool read_value(std::string_view text, std::string& value) {
  value = text;
  return true;
}

// Enumerations are written as numbers, or as names if `names_of(Type)` lists them in order: "left, right".
template <class E>
  requires std::is_enum_v<E>
bool read_value(std::string_view text, E& value) {
  if constexpr (requires { names_of(value); }) {
    auto names = split(names_of(value));
    for (std::size_t i = 0; i < names.size(); ++i)
      if (names[i] == text) {
        value = E(i);
        return true;
      }
  }
  int number = 0;
  return read_value(text, number) && (value = E(number), true);
}

template <class E>
  requires requires(E value) { names_of(value); }
std::string name_of(E value) {
  return std::string(split(names_of(value)).at(std::size_t(value)));
}

template <class T>
  requires requires(T& item) { read_value(std::string_view(), item); }
bool read_value(std::string_view text, std::vector<T>& list) {
  list.clear();
  for (auto part : split(text)) {
    T item{};
    if (!read_value(part, item)) return false;
    list.push_back(std::move(item));
  }
  return true;
}

}  // namespace rt
