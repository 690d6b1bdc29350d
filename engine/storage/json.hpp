// JSON as a tree that keeps the order of its members, and reading and writing of records:
//    struct Kit { int jersey = 0; std::string name; JSON_FIELDS(jersey, name) };
//    std::string text = write_json(kit);     Kit kit = read_json<Kit>(text);     read_json(text, kit);
// The text is compact, with members in declared order and enumerations as numbers. Unknown members are ignored, missing
// ones keep their value, and invalid text throws BadJson.
// A member that the list lacks doesn't compile. Put what shouldn't be written into a struct derived from the record.
#pragma once
#include <array>
#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/runtime/values.hpp"

namespace rt {

struct BadJson : std::runtime_error {
  using runtime_error::runtime_error;
};

class Json {
 public:
  using List = std::vector<Json>;
  using Members = std::vector<std::pair<std::string, Json>>;
  Json();  // null
  Json(std::nullptr_t) : Json() {}
  template <class T>
    requires std::is_arithmetic_v<T> || std::is_enum_v<T>
  Json(T value) : Json(Exactly(), exact(value)) {}
  Json(std::string value);
  Json(std::string_view value) : Json(std::string(value)) {}
  Json(const char* value) : Json(std::string(value)) {}
  Json(List value);
  Json(Members value);
  Json(const Json&);  // defined in json.cpp, like the others, so that this header compiles quickly
  Json(Json&&) noexcept;
  Json& operator=(const Json&);
  Json& operator=(Json&&) noexcept;
  ~Json();

  static Json read(std::string_view text);
  std::string write(bool lines = false) const;

  bool is_null() const { return kind_ == Kind::null; }
  bool is_text() const { return kind_ == Kind::text; }
  bool is_number() const { return kind_ == Kind::integer || kind_ == Kind::number; }
  bool is_list() const { return kind_ == Kind::list; }
  bool is_object() const { return kind_ == Kind::object; }
  // These throw BadJson for a value of another kind.
  bool flag() const;
  std::int64_t integer() const;
  double number() const;
  const std::string& text() const;
  const List& list() const;
  const Members& members() const;
  const Json* find(std::string_view name) const;        // null if there is no such member, or this is no object
  const Json& operator[](std::string_view name) const;  // null if there is none
  Json& at(std::string_view name);                      // created if there is none; a null becomes an object

 private:
  struct Exactly {};
  Json(Exactly, bool value);
  Json(Exactly, std::int64_t value);
  Json(Exactly, double value);
  template <class T>
  static auto exact(T value) {
    if constexpr (std::is_same_v<T, bool>) return value;
    else if constexpr (std::is_same_v<T, float>) return short_double(value);
    else if constexpr (std::is_floating_point_v<T>) return double(value);
    else return std::int64_t(value);
  }
  static double short_double(float value);  // 0.1f is written 0.1
  // Not a variant, which would slow down the compilation of every file that includes this.
  enum class Kind : char { null, flag, integer, number, text, list, object } kind_ = Kind::null;
  union {
    std::int64_t integer_ = 0;  // also for flags
    double number_;
  };
  std::string text_;
  List list_;
  Members members_;
};

// ---- records

template <class T>
concept JsonRecord = requires(T& t) { t.json_fields([](std::string_view, auto&) {}); };

template <class T>
Json to_json(const T& value);
template <class T>
void from_json(const Json& json, T& value);

namespace detail {
template <class T>
struct is_map : std::false_type {};
template <class T>
  requires requires { typename T::mapped_type; }
struct is_map<T> : std::true_type {};
std::int64_t number_of(std::string_view key);  // throws BadJson if it is no number
struct Anything {
  template <class T>
  operator T() const;
};
template <class T, class... Listed>  // can be initialised with one more value
concept HasUnlistedMember =
    std::is_aggregate_v<T> && requires { T{(void(sizeof(Listed)), Anything())..., Anything()}; };
template <class T, class V, class... M>
void visit_fields(const T&, std::string_view names, V&& visit, M&... members) {
  static_assert(!HasUnlistedMember<T, M...>, "JSON_FIELDS lacks a member of this record");
  (visit(next_name(names), members), ...);
}
}  // namespace detail

template <class T>
Json to_json(const T& value) {
  if constexpr (std::is_constructible_v<Json, T>) return Json(value);
  else if constexpr (JsonRecord<T>) {
    Json::Members members;
    const_cast<T&>(value).json_fields(
        [&](std::string_view name, auto& field) { members.emplace_back(name, to_json(field)); });
    return members;
  } else if constexpr (detail::is_map<T>::value) {
    Json::Members members;
    for (auto& [key, item] : value) {
      if constexpr (std::is_arithmetic_v<std::remove_cvref_t<decltype(key)>>)
        members.emplace_back(std::to_string(key), to_json(item));
      else members.emplace_back(key, to_json(item));
    }
    return members;
  } else if constexpr (requires { value.has_value(); }) return value ? to_json(*value) : Json();
  else {
    Json::List list;
    for (auto& item : value) list.push_back(to_json(item));
    return list;
  }
}

template <class T>
void from_json(const Json& json, T& value) {
  if constexpr (std::is_same_v<T, Json>) value = json;
  else if (json.is_null()) return;
  else if constexpr (std::is_same_v<T, bool>) value = json.is_number() ? json.integer() != 0 : json.flag();
  else if constexpr (std::is_floating_point_v<T>) value = T(json.number());
  else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>) value = T(json.integer());
  else if constexpr (std::is_same_v<T, std::string>) value = json.text();
  else if constexpr (JsonRecord<T>) {
    json.members();
    value.json_fields([&](std::string_view name, auto& field) {
      if (auto* given = json.find(name)) from_json(*given, field);
    });
  } else if constexpr (detail::is_map<T>::value) {
    value.clear();
    for (auto& [key, item] : json.members()) {
      if constexpr (std::is_arithmetic_v<typename T::key_type>)
        from_json(item, value[typename T::key_type(detail::number_of(key))]);
      else from_json(item, value[key]);
    }
  } else if constexpr (requires { value.emplace_back(); }) {
    value.clear();
    for (auto& item : json.list()) {
      typename T::value_type made{};
      from_json(item, made);
      value.push_back(std::move(made));
    }
  } else if constexpr (requires { value.has_value(); }) from_json(json, value.emplace());
  else {
    auto& list = json.list();
    for (std::size_t i = 0; i < value.size() && i < list.size(); ++i) from_json(list[i], value[i]);
  }
}

template <class T>
std::string write_json(const T& value) {
  return to_json(value).write();
}
template <class T>
void read_json(std::string_view text, T& value) {
  from_json(Json::read(text), value);
}
template <class T>
T read_json(std::string_view text) {
  T value{};
  read_json(text, value);
  return value;
}

}  // namespace rt

#define JSON_FIELDS(...)                                                 \
  template <class V>                                                     \
  void json_fields(V&& visit) {                                          \
    ::rt::detail::visit_fields(*this, #__VA_ARGS__, visit, __VA_ARGS__); \
  }
