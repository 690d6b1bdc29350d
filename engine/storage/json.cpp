#include "engine/storage/json.hpp"

#include <charconv>
#include <map>
#include <nlohmann/json.hpp>

namespace rt {

namespace {
using Library = nlohmann::ordered_json;

// Lists and records nested too deeply would overflow the stack.
void check_depth(std::string_view text) {
  constexpr int max_depth = 200;
  int depth = 0;
  bool quoted = false;
  for (std::size_t i = 0; i < text.size(); ++i) {
    const char c = text[i];
    if (quoted && c == '\\') ++i;
    else if (c == '"') quoted = !quoted;
    else if (quoted) continue;
    else if ((c == '[' || c == '{') && ++depth > max_depth)
      throw BadJson("too many lists or records within each other");
    else if (c == ']' || c == '}') --depth;
  }
}

// Builds the tree while the text is read. The library's own type that keeps the order searches all members for each new
// one.
struct Builder final : nlohmann::json_sax<Library> {
  struct OpenValue {
    bool object = false;
    Json::List list = {};
    Json::Members members = {};
    // Of each name; if it comes twice, the last value counts.
    std::map<std::string, std::size_t, std::less<>> member_indexes = {};
    std::size_t current_index = 0;  // of the member being read
  };
  std::vector<OpenValue> open_values;
  Json root;
  std::string error_text;

  bool add_value(Json value) {
    if (open_values.empty()) root = std::move(value);
    else if (auto& parent = open_values.back(); parent.object)
      parent.members[parent.current_index].second = std::move(value);
    else parent.list.push_back(std::move(value));
    return true;
  }
  bool begin(bool object) {
    open_values.push_back({object});
    return true;
  }
  bool end() {
    OpenValue last = std::move(open_values.back());
    open_values.pop_back();
    return add_value(last.object ? Json(std::move(last.members)) : Json(std::move(last.list)));
  }

  bool null() override { return add_value({}); }
  bool boolean(bool value) override { return add_value(value); }
  bool number_integer(std::int64_t value) override { return add_value(value); }
  bool number_unsigned(std::uint64_t value) override { return add_value(std::int64_t(value)); }
  bool number_float(double value, const std::string&) override { return add_value(value); }
  bool string(std::string& value) override { return add_value(std::move(value)); }
  bool binary(Library::binary_t&) override { return false; }  // JSON text has none
  bool start_array(std::size_t) override { return begin(false); }
  bool end_array() override { return end(); }
  bool start_object(std::size_t) override { return begin(true); }
  bool end_object() override { return end(); }
  bool key(std::string& name) override {
    auto& [object, list, members, member_indexes, current_index] = open_values.back();
    const auto [found, is_new] = member_indexes.emplace(name, members.size());
    current_index = found->second;
    if (is_new) members.emplace_back(std::move(name), Json());
    return true;
  }
  bool parse_error(std::size_t, const std::string&, const Library::exception& e) override {
    error_text = e.what();
    return false;
  }
};

[[noreturn]] void throw_wrong_kind(const char* expected) { throw BadJson(std::string("not ") + expected); }
}  // namespace

Json::Json() = default;
Json::Json(std::string value) : kind_(Kind::text), text_(std::move(value)) {}
Json::Json(List value) : kind_(Kind::list), list_(std::move(value)) {}
Json::Json(Members value) : kind_(Kind::object), members_(std::move(value)) {}
Json::Json(Exactly, bool value) : kind_(Kind::flag), integer_(value) {}
Json::Json(Exactly, std::int64_t value) : kind_(Kind::integer), integer_(value) {}
Json::Json(Exactly, double value) : kind_(Kind::number), number_(value) {}
Json::Json(const Json&) = default;
Json::Json(Json&&) noexcept = default;
Json& Json::operator=(const Json&) = default;
Json& Json::operator=(Json&&) noexcept = default;
Json::~Json() = default;

Json Json::read(std::string_view text) {
  check_depth(text);
  Builder builder;
  if (!Library::sax_parse(text, &builder)) throw BadJson(builder.error_text);
  return std::move(builder.root);
}

std::string Json::write(bool lines) const {
  if (kind_ == Kind::flag) return integer_ ? "true" : "false";
  if (kind_ == Kind::integer) return std::to_string(integer_);
  if (kind_ == Kind::number) {
    char digits[32];
    if (!std::isfinite(number_)) return "0";
    auto end = std::to_chars(digits, digits + sizeof digits, number_).ptr;
    return {digits, end};
  }
  if (is_null()) return "null";
  if (is_text()) return Library(text_).dump(-1, ' ', false, Library::error_handler_t::replace);
  std::string out(1, is_list() ? '[' : '{');
  const char* separator = "";
  auto next = [&] {
    out += separator;
    separator = lines ? ",\n " : ",";
  };
  if (is_list())
    for (auto& item : list()) {
      next();
      out += item.write();
    }
  else
    for (auto& [name, item] : members()) {
      next();
      out += Json(name).write() + ":" + item.write();
    }
  return out += is_list() ? ']' : '}';
}

double Json::short_double(float value) {
  char digits[32];
  auto end = std::to_chars(digits, digits + sizeof digits, value).ptr;
  double rounded = 0;
  std::from_chars(digits, end, rounded);
  return rounded;
}

bool Json::flag() const { return kind_ == Kind::flag ? integer_ != 0 : (throw_wrong_kind("a flag"), false); }
std::int64_t Json::integer() const {
  if (kind_ == Kind::integer) return integer_;
  if (kind_ == Kind::number && std::abs(number_) < 9e18) return std::int64_t(number_);
  throw_wrong_kind("a whole number");
}
double Json::number() const {
  if (kind_ == Kind::integer) return double(integer_);
  if (kind_ == Kind::number) return number_;
  throw_wrong_kind("a number");
}
const std::string& Json::text() const {
  if (!is_text()) throw_wrong_kind("a text");
  return text_;
}
const Json::List& Json::list() const {
  if (!is_list()) throw_wrong_kind("a list");
  return list_;
}
const Json::Members& Json::members() const {
  if (!is_object()) throw_wrong_kind("an object");
  return members_;
}

const Json* Json::find(std::string_view name) const {
  for (auto& [key, item] : members_)
    if (key == name) return &item;
  return nullptr;
}
const Json& Json::operator[](std::string_view name) const {
  static const Json none;
  auto* found = find(name);
  return found ? *found : none;
}
Json& Json::at(std::string_view name) {
  if (is_null()) kind_ = Kind::object;
  members();
  for (auto& [key, item] : members_)
    if (key == name) return item;
  return members_.emplace_back(name, Json()).second;
}

std::int64_t detail::number_of(std::string_view key) {
  std::int64_t number = 0;
  if (!read_value(key, number)) throw BadJson("not a number: " + std::string(key));
  return number;
}

}  // namespace rt
