/*
 * Writes and reads Protocol Buffers one field at a time, and turns Bytes into Base64 for JSON. The
 * templates in record.hpp count the members to get field numbers; the writer appends a tag and a
 * value for each. In reading, next() stores the tag's number and kind, and one take() or skip()
 * must consume the value before next() runs again. Nested records and packed lists narrow the
 * stream's limit, which marks their end. Malformed input throws BadRecord, and read_proto turns it
 * into false and a text.
 */
#include <google/protobuf/io/coded_stream.h>

#include <bit>

#include "engine/storage/cipher.hpp"
#include "records/record.hpp"

using google::protobuf::io::CodedInputStream;
using google::protobuf::io::CodedOutputStream;

namespace records {

Text::operator const std::string&() const {
  // Static, since the caller gets a reference that must outlive this call.
  static const std::string none;
  return has_value() ? **this : none;
}

namespace detail {
namespace {
enum Kind { varint = 0, eight_bytes = 1, length_delimited = 2, four_bytes = 5 };

void add_varint(std::string& bytes, std::uint64_t value) {
  // 64 bits at 7 a byte take up to 10 bytes.
  std::uint8_t buffer[10];
  bytes.append(buffer, CodedOutputStream::WriteVarint64ToArray(value, buffer));
}
// Number 2 with a text gives 2 << 3 | 2 = 18.
void add_tag(std::string& bytes, int number, Kind kind) { add_varint(bytes, std::uint32_t(number) << 3 | kind); }

void require(bool is_valid) {
  if (!is_valid) throw BadRecord("the bytes are no such record");
}
}  // namespace

void ProtoWriter::put(int number, bool value) { put(number, std::int64_t(value)); }

void ProtoWriter::put(int number, std::int64_t value) {
  // The reader then keeps the member's default.
  if (!value) return;
  add_tag(bytes, number, varint);
  // A negative number always takes ten bytes: -1 becomes 2^64 - 1.
  add_varint(bytes, std::uint64_t(value));
}

void ProtoWriter::put(int number, float value) {
  const auto bits = std::bit_cast<std::uint32_t>(value);
  // The bits are compared, not the number, so -0.0 is written.
  if (!bits) return;
  add_tag(bytes, number, four_bytes);
  std::uint8_t buffer[4];
  CodedOutputStream::WriteLittleEndian32ToArray(bits, buffer);
  bytes.append(buffer, buffer + 4);
}

void ProtoWriter::put(int number, const std::string& value) {
  add_tag(bytes, number, length_delimited);
  add_varint(bytes, value.size());
  bytes += value;
}

void ProtoWriter::put(int number, const std::vector<std::int32_t>& list) {
  // Widened to 64 bits with its sign, so negative items look like single negative integers.
  for (const std::int64_t item : list) {
    add_tag(bytes, number, varint);
    add_varint(bytes, std::uint64_t(item));
  }
}

bool ProtoReader::next() {
  if (in_.BytesUntilLimit() == 0) return false;
  const std::uint32_t tag = in_.ReadTag();
  number_ = int(tag >> 3);
  kind_ = int(tag & 7);
  // ReadTag() gives 0 when it fails, so this also catches a broken tag.
  require(number_ > 0);
  return true;
}

void ProtoReader::skip() {
  std::uint64_t value;
  int length = 0;
  if (kind_ == varint) return require(in_.ReadVarint64(&value));
  if (kind_ == eight_bytes) length = 8;
  else if (kind_ == four_bytes) length = 4;
  else require(kind_ == length_delimited && in_.ReadVarintSizeAsInt(&length));
  require(in_.Skip(length));
}

std::int64_t ProtoReader::read_integer() {
  std::uint64_t value = 0;
  require(kind_ == varint && in_.ReadVarint64(&value));
  return std::int64_t(value);
}

void ProtoReader::take(float& value) {
  std::uint32_t bits = 0;
  require(kind_ == four_bytes && in_.ReadLittleEndian32(&bits));
  value = std::bit_cast<float>(bits);
}

void ProtoReader::take(std::string& value) {
  int length = 0;
  // Checked before reading, so a text can't run past the end of its record.
  require(kind_ == length_delimited && in_.ReadVarintSizeAsInt(&length) && length <= in_.BytesUntilLimit());
  require(in_.ReadString(&value, length));
}

void ProtoReader::take(std::vector<std::int32_t>& list) {
  if (kind_ != length_delimited) return list.push_back(std::int32_t(read_integer()));
  const int old_limit = enter_record();
  // Packed items have no tags of their own, but read_integer() insists on this kind.
  kind_ = varint;
  while (in_.BytesUntilLimit() > 0) list.push_back(std::int32_t(read_integer()));
  leave_record(old_limit);
}

// Narrows the limit to the nested record, so that next() stops at its end. The result must go to
// leave_record(), or the outer record would end there too.
int ProtoReader::enter_record() {
  int length = 0;
  require(kind_ == length_delimited && in_.ReadVarintSizeAsInt(&length) && length <= in_.BytesUntilLimit());
  return in_.PushLimit(length);
}
void ProtoReader::leave_record(int old_limit) { in_.PopLimit(old_limit); }

bool read_proto(const Bytes& bytes, std::string* error_text, void* record, void (*read)(void*, ProtoReader&)) {
  try {
    if (!bytes) throw BadRecord("there are no bytes");
    CodedInputStream in(reinterpret_cast<const std::uint8_t*>(bytes->data()), int(bytes->size()));
    // Without a limit BytesUntilLimit() is -1, and next() would never report the end.
    in.PushLimit(int(bytes->size()));
    ProtoReader reader(in);
    read(record, reader);
    return true;
  } catch (const BadRecord& error) {
    if (error_text) *error_text = error.what();
    return false;
  }
}
}  // namespace detail
}  // namespace records

namespace rt {
template <>
Json to_json(const records::Bytes& value) {
  return value ? Json(to_base64(*value)) : Json();
}
template <>
void from_json(const Json& json, records::Bytes& value) {
  // null leaves the value as it was.
  if (json.is_null()) return;
  auto bytes = from_base64(json.text());
  if (!bytes) throw BadJson("not Base64");
  value = std::move(*bytes);
}
}  // namespace rt
