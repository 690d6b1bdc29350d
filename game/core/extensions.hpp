// Conversions of texts, and small helpers for lists and maps.
#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/engine.hpp"

namespace game {

struct StringExtensions {  // 0 if the text isn't such a number or is out of range; the default value is ignored
  static int ToInt(std::string_view text, int defaultvalue = 0);
  static std::int64_t ToLong(std::string_view text, std::int64_t defaultvalue = 0);
  static float ToFloat(std::string_view text, float defaultvalue = 0);

  // ---- promised: the game itself calls none of these
  static double ToDouble(std::string_view text, double defaultvalue = 0);
};

template <class T>
T value_of(std::string_view text) {  // throws if the text doesn't hold such a value
  T value{};
  if (read_value(text, value)) return value;
  throw BadArgument(std::string(text), std::is_integral_v<T>         ? "Not a whole number"
                                       : std::is_floating_point_v<T> ? "Not a number"
                                                                     : "It can't be read");
}

std::string upper(std::string text);  // in all alphabets
inline bool is_blank(const std::string& text) { return text.find_first_not_of(" \t\r\n") == text.npos; }

struct Extensions {
  template <class T>
  static std::vector<T> Clone(const std::vector<T>& list) {
    return list;
  }
};

struct GeneralExtensions {
  template <class T>
  static std::vector<T>& Swap(std::vector<T>& list, int indexA, int indexB) {
    std::swap(list.at(indexA), list.at(indexB));
    return list;
  }
};

template <class K1, class K2, class V>
struct MultiKeyDictionary : std::map<K1, std::map<K2, V>> {  // operator[] adds a missing first key

  // ---- promised: the game itself calls none of these
  bool ContainsKey(const K1& key1, const K2& key2) const {
    const auto inner = this->find(key1);
    return inner != this->end() && inner->second.contains(key2);
  }
};

}  // namespace game
