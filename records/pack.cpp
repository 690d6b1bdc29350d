/*
 * Writes values as MessagePack with msgpack-c and reads them back, while record.hpp sees only
 * untyped pointers. Each put appends to the writer's `bytes`. For reading, read_pack unpacks the
 * whole message first and gives its root to the callback; Packed values only point into that
 * message, so they are valid only during the call. Wrong types throw, and read_pack turns this
 * into false and a text. The macro must stand before the include that looks at it.
 */
#define MSGPACK_NO_BOOST
#include <msgpack.hpp>

#include "records/record.hpp"

namespace records::detail {
namespace {
struct Sink {
  std::string& bytes;
  void write(const char* data, std::size_t size) { bytes.append(data, size); }
};
// The packer keeps a reference, so the sink must outlive it.
msgpack::packer<Sink> packer(Sink& sink) { return msgpack::packer<Sink>(sink); }

const msgpack::object& object(const void* value) { return *static_cast<const msgpack::object*>(value); }

// Hostile messages may claim any length, and room for a list is reserved before its items are read.
constexpr std::size_t max_list_length = 1000, max_depth = 16;
}  // namespace

void PackWriter::put(bool value) {
  Sink sink{bytes};
  value ? packer(sink).pack_true() : packer(sink).pack_false();
}
void PackWriter::put(std::int64_t value) {
  Sink sink{bytes};
  packer(sink).pack_int64(value);  // in the shortest form
}
void PackWriter::put(const Text& value) {
  Sink sink{bytes};
  // Absent is nil, not left out: an array has no names, so a missing item would shift all later
  // members.
  if (!value) return put_nil();
  packer(sink).pack_str(std::uint32_t(value->size())).pack_str_body(value->data(), std::uint32_t(value->size()));
}
void PackWriter::put(const Bytes& value) {
  Sink sink{bytes};
  if (!value) return put_nil();
  packer(sink).pack_bin(std::uint32_t(value->size())).pack_bin_body(value->data(), std::uint32_t(value->size()));
}
void PackWriter::put_nil() {
  Sink sink{bytes};
  packer(sink).pack_nil();
}
// Writes only the count. Exactly that many values must be put next, or what follows is misread.
void PackWriter::put_list(std::size_t length) {
  Sink sink{bytes};
  packer(sink).pack_array(std::uint32_t(length));
}

void Packed::take(bool& value) const { object(value_).convert(value); }
void Packed::take(std::int32_t& value) const { object(value_).convert(value); }
void Packed::take(std::int64_t& value) const { object(value_).convert(value); }
void Packed::take(Text& value) const {
  if (is_nil()) return;
  // convert() would also accept BIN for a std::string, so the type is checked first.
  if (object(value_).type != msgpack::type::STR) throw msgpack::type_error();
  object(value_).convert(value.emplace());
}
void Packed::take(Bytes& value) const {
  if (is_nil()) return;
  if (object(value_).type != msgpack::type::BIN) throw msgpack::type_error();
  object(value_).convert(value.emplace());
}
bool Packed::is_nil() const { return object(value_).is_nil(); }
std::size_t Packed::length() const {
  if (is_nil()) throw BadRecord("typecode is null, struct not supported");
  if (object(value_).type != msgpack::type::ARRAY) throw msgpack::type_error();
  return object(value_).via.array.size;
}
// `index` must be below length(), which also makes sure that this is an array.
Packed Packed::item(std::size_t index) const { return Packed(object(value_).via.array.ptr + index); }

bool read_pack(const Bytes& bytes, std::string* error_text, void* record, void (*read)(void*, const Packed&)) {
  try {
    if (!bytes) throw BadRecord("there are no bytes");
    const auto size = bytes->size();
    // No text can be longer than its message, so `size` is limit enough for texts, binaries and
    // extensions.
    const msgpack::unpack_limit limit(max_list_length, max_list_length, size, size, size, max_depth);
    const auto message = msgpack::unpack(bytes->data(), size, nullptr, nullptr, limit);
    read(record, Packed(&message.get()));
    return true;
  } catch (const std::exception& error) {
    if (error_text) *error_text = error.what();
    return false;
  }
}

}  // namespace records::detail
