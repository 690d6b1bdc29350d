// Everything that travels between the game and its servers is a plain struct with one list of its fields:
//    struct ProtoName { Text Name; int numberOfTimeNameModified = 0; JSON_FIELDS(Name, numberOfTimeNameModified) };
//    Bytes bytes = write_proto(name);       std::optional<ProtoName> name = read_proto<ProtoName>(bytes);
// The list defines three formats: Protocol Buffers, where the first field has number 1 and the next one 2; a
// MessagePack array in the same order; and JSON (write_json). So new fields go to the end of the list.
//
// Absent isn't the same as empty. Empty texts and records are written; 0, false and absent values are not. A member
// that always exists is a plain one, and a record that may be absent is a std::optional.
#pragma once
#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/storage/json.hpp"

namespace google::protobuf::io {
class CodedInputStream;
}

namespace records {

using rt::read_json, rt::write_json;

struct Text : std::optional<std::string> {
  using optional::optional;
  operator const std::string&() const;  // empty if absent
  friend bool operator==(const Text& a, const Text& b) { return *a.self() == *b.self(); }
  template <std::convertible_to<std::string_view> T>
  friend bool operator==(const Text& a, const T& b) {
    return a && std::string_view(*a) == b;
  }

 private:
  const optional* self() const { return this; }
};
struct Bytes : Text {
  using Text::Text;
};

template <class T>
T read_json(const Text& text) {
  return rt::read_json<T>(static_cast<const std::string&>(text));
}
template <class T>
Bytes write_proto(const T& record);
// Nothing if the bytes are absent, or don't hold such a record.
template <class T>
std::optional<T> read_proto(const Bytes& bytes, std::string* error_text = nullptr);
template <class T>
Bytes write_pack(const T& record);
template <class T>
std::optional<T> read_pack(const Bytes& bytes, std::string* error_text = nullptr);

// ---- implementation

struct BadRecord : std::runtime_error {
  using runtime_error::runtime_error;
};

namespace detail {
using rt::JsonRecord;

class ProtoWriter {
 public:
  std::string bytes;
  void put(int number, bool value);
  void put(int number, std::int32_t value) { put(number, std::int64_t(value)); }
  void put(int number, std::int64_t value);
  void put(int number, float value);
  void put(int number, const std::string& value);
  void put(int number, const Text& value) {
    if (value) put(number, *value);
  }
  void put(int number, const std::vector<std::int32_t>& list);  // unpacked, including zeros
  template <JsonRecord T>
  void put(int number, const T& record) {
    put(number, *write_proto(record));
  }
  template <class T>
  void put(int number, const std::optional<T>& record) {
    if (record) put(number, *record);
  }
  template <class T>
  void put(int number, const std::vector<T>& list) {
    for (auto& item : list) put(number, item);
  }
};

class ProtoReader {
 public:
  explicit ProtoReader(google::protobuf::io::CodedInputStream& in) : in_(in) {}
  template <class T>
  void read(T& record) {
    while (next()) {
      const int wanted_number = number_;  // reading a nested record changes `number_`
      int number = 0;
      record.json_fields([&](std::string_view, auto& member) {
        if (++number == wanted_number) take(member);
      });
      if (wanted_number > number) skip();
    }
  }
  void take(bool& value) { value = read_integer() != 0; }
  void take(std::int32_t& value) { value = std::int32_t(read_integer()); }
  void take(std::int64_t& value) { value = read_integer(); }
  void take(float& value);
  void take(std::string& value);
  void take(Text& value) { take(value.emplace()); }
  void take(std::vector<std::int32_t>& list);  // packed or not
  template <JsonRecord T>
  void take(T& record) {
    const int old_limit = enter_record();
    read(record);
    leave_record(old_limit);
  }
  template <class T>
  void take(std::optional<T>& record) {
    take(record ? *record : record.emplace());
  }
  template <class T>
  void take(std::vector<T>& list) {  // two bytes can ask for a large record, so lists are limited
    if (list.size() == 10'000) throw BadRecord("a list is too long");
    take(list.emplace_back());
  }

 private:
  bool next();  // reads the field's number and kind; false at the end of the record
  void skip();
  std::int64_t read_integer();
  int enter_record();
  void leave_record(int old_limit);
  google::protobuf::io::CodedInputStream& in_;
  int number_ = 0, kind_ = 0;
};
bool read_proto(const Bytes& bytes, std::string* error_text, void* record, void (*read)(void*, ProtoReader&));

class PackWriter {
 public:
  std::string bytes;
  void put(bool value);
  void put(std::int32_t value) { put(std::int64_t(value)); }
  void put(std::int64_t value);
  void put(const Text& value);
  void put(const Bytes& value);
  void put_nil();
  void put_list(std::size_t length);  // its items follow
  template <JsonRecord T>
  void put(const T& record) {
    int length = 0;
    const_cast<T&>(record).json_fields([&](auto&&...) { ++length; });
    put_list(length);
    const_cast<T&>(record).json_fields([&](std::string_view, auto& member) { put(member); });
  }
  template <class T>
  void put(const std::optional<T>& value) {
    value ? put(*value) : put_nil();
  }
  template <class T>
  void put(const std::vector<T>& list) {
    put_list(list.size());
    for (auto& item : list) put(item);
  }
};

class Packed {  // one value of a MessagePack message
 public:
  explicit Packed(const void* value) : value_(value) {}
  void take(bool& value) const;
  void take(std::int32_t& value) const;
  void take(std::int64_t& value) const;
  void take(Text& value) const;
  void take(Bytes& value) const;
  template <JsonRecord T>
  void take(T& record) const {
    const std::size_t length = this->length();
    std::size_t index = 0;
    record.json_fields([&](std::string_view, auto& member) {
      if (index < length) item(index++).take(member);
    });
  }
  template <class T>
  void take(std::optional<T>& value) const {
    if (!is_nil()) take(value.emplace());
  }
  template <class T>
  void take(std::vector<T>& list) const {
    for (std::size_t i = 0, n = length(); i < n; ++i) item(i).take(list.emplace_back());
  }

  bool is_nil() const;
  std::size_t length() const;
  Packed item(std::size_t index) const;

 private:
  const void* value_;
};
bool read_pack(const Bytes& bytes, std::string* error_text, void* record, void (*read)(void*, const Packed&));
}  // namespace detail

template <class T>
Bytes write_proto(const T& record) {
  detail::ProtoWriter out;
  int number = 0;
  const_cast<T&>(record).json_fields([&](std::string_view, auto& member) { out.put(++number, member); });
  return std::move(out.bytes);
}
template <class T>
std::optional<T> read_proto(const Bytes& bytes, std::string* error_text) {
  std::optional<T> record(std::in_place);
  const auto read = [](void* to, detail::ProtoReader& in) { in.read(*static_cast<T*>(to)); };
  if (!detail::read_proto(bytes, error_text, &*record, read)) record.reset();
  return record;
}
template <class T>
Bytes write_pack(const T& record) {
  detail::PackWriter out;
  out.put(record);
  return std::move(out.bytes);
}
template <class T>
std::optional<T> read_pack(const Bytes& bytes, std::string* error_text) {
  std::optional<T> record(std::in_place);
  const auto read = [](void* to, const detail::Packed& in) { in.take(*static_cast<T*>(to)); };
  if (!detail::read_pack(bytes, error_text, &*record, read)) record.reset();
  return record;
}

}  // namespace records

namespace rt {  // as Base64
template <>
Json to_json(const records::Bytes& value);
template <>
void from_json(const Json& json, records::Bytes& value);
}  // namespace rt
