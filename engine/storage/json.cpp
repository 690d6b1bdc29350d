#include "engine/storage/json.hpp"

#include <charconv>
#include <nlohmann/json.hpp>

#include "engine/runtime/values.hpp"

namespace rt {

namespace {
using Library = nlohmann::ordered_json;

Json from_library(const Library& j, int depth = 0) {
  if (depth > 200) throw BadJson("too many lists or records within each other");  // they would fill the stack
  switch (j.type()) {
    case Library::value_t::boolean:
      return j.get<bool>();
    case Library::value_t::number_integer:
      return j.get<std::int64_t>();
    case Library::value_t::number_unsigned:
      return std::int64_t(j.get<std::uint64_t>());
    case Library::value_t::number_float:
      return j.get<double>();
    case Library::value_t::string:
      return j.get_ref<const std::string&>();
    case Library::value_t::array: {
      Json::List list;
      for (auto& item : j) list.push_back(from_library(item, depth + 1));
      return list;
    }
    case Library::value_t::object: {
      Json::Members members;
      for (auto& [name, item] : j.items()) members.emplace_back(name, from_library(item, depth + 1));
      return members;
    }
    default:
      return {};
  }
}

Library to_library(const Json& j) {
  if (j.null()) return nullptr;
  if (j.is_text()) return j.text();
  if (j.is_list()) {
    Library list = Library::array();
    for (auto& item : j.list()) list.push_back(to_library(item));
    return list;
  }
  if (j.is_object()) {
    Library members = Library::object();
    for (auto& [name, item] : j.members()) members[name] = to_library(item);
    return members;
  }
  return nullptr;
}

[[noreturn]] void wrong(const char* wanted) { throw BadJson(std::string("not ") + wanted); }
}  // namespace

Json::Json() = default;
Json::Json(std::string value) : value_(std::move(value)) {}
Json::Json(List value) : value_(std::move(value)) {}
Json::Json(Members value) : value_(std::move(value)) {}
Json::Json(Exactly, bool value) : value_(value) {}
Json::Json(Exactly, std::int64_t value) : value_(value) {}
Json::Json(Exactly, double value) : value_(value) {}
Json::Json(const Json&) = default;
Json::Json(Json&&) noexcept = default;
Json& Json::operator=(const Json&) = default;
Json& Json::operator=(Json&&) noexcept = default;
Json::~Json() = default;

Json Json::read(std::string_view text) {
  try {
    return from_library(Library::parse(text));
  } catch (const Library::exception& e) { throw BadJson(e.what()); }
}

std::string Json::write(bool lines) const {
  if (auto* b = std::get_if<bool>(&value_)) return *b ? "true" : "false";
  if (auto* n = std::get_if<std::int64_t>(&value_)) return std::to_string(*n);
  if (auto* d = std::get_if<double>(&value_)) {
    char digits[32];
    if (!std::isfinite(*d)) return "0";
    auto end = std::to_chars(digits, digits + sizeof digits, *d).ptr;
    return {digits, end};
  }
  if (null()) return "null";
  if (is_text()) return to_library(*this).dump(-1, ' ', false, Library::error_handler_t::replace);
  std::string out(1, is_list() ? '[' : '{');
  const char* between = "";
  auto next = [&] { out += between, between = lines ? ",\n " : ","; };
  if (is_list())
    for (auto& item : list()) next(), out += item.write();
  else
    for (auto& [name, item] : members()) next(), out += Json(name).write() + ":" + item.write();
  return out += is_list() ? ']' : '}';
}

double Json::short_double(float value) {
  char digits[32];
  auto end = std::to_chars(digits, digits + sizeof digits, value).ptr;
  double read = 0;
  std::from_chars(digits, end, read);
  return read;
}

bool Json::flag() const {
  if (auto* b = std::get_if<bool>(&value_)) return *b;
  wrong("a flag");
}
std::int64_t Json::whole() const {
  if (auto* n = std::get_if<std::int64_t>(&value_)) return *n;
  if (auto* d = std::get_if<double>(&value_); d && std::abs(*d) < 9e18) return std::int64_t(*d);
  wrong("a whole number");
}
double Json::number() const {
  if (auto* n = std::get_if<std::int64_t>(&value_)) return double(*n);
  if (auto* d = std::get_if<double>(&value_)) return *d;
  wrong("a number");
}
const std::string& Json::text() const {
  if (auto* t = std::get_if<std::string>(&value_)) return *t;
  wrong("a text");
}
const Json::List& Json::list() const {
  if (auto* l = std::get_if<List>(&value_)) return *l;
  wrong("a list");
}
const Json::Members& Json::members() const {
  if (auto* m = std::get_if<Members>(&value_)) return *m;
  wrong("an object");
}

const Json* Json::find(std::string_view name) const {
  if (auto* all = std::get_if<Members>(&value_))
    for (auto& [key, item] : *all)
      if (key == name) return &item;
  return nullptr;
}
const Json& Json::operator[](std::string_view name) const {
  static const Json none;
  auto* found = find(name);
  return found ? *found : none;
}
Json& Json::at(std::string_view name) {
  if (null()) value_ = Members();
  members();
  auto& all = std::get<Members>(value_);
  for (auto& [key, item] : all)
    if (key == name) return item;
  return all.emplace_back(name, Json()).second;
}
void Json::add(Json item) {
  if (null()) value_ = List();
  list();
  std::get<List>(value_).push_back(std::move(item));
}

std::int64_t detail::number_of(std::string_view key) {
  std::int64_t number = 0;
  if (!read_value(key, number)) throw BadJson("not a number: " + std::string(key));
  return number;
}
std::string_view detail::next_json_name(std::string_view& names) {
  auto name = names.substr(0, names.find(','));
  names.remove_prefix(std::min(names.size(), name.size() + 1));
  name.remove_prefix(std::min(name.size(), name.find_first_not_of(' ')));
  return name.substr(0, name.find_last_not_of(' ') + 1);
}

}  // namespace rt
