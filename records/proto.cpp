#include <google/protobuf/io/coded_stream.h>

#include <bit>

#include "engine/storage/cipher.hpp"
#include "records/record.hpp"

using google::protobuf::io::CodedInputStream;
using google::protobuf::io::CodedOutputStream;

namespace records {

Text::operator const std::string&() const {
  static const std::string none;
  return has_value() ? **this : none;
}

namespace detail {
namespace {
enum Kind { varint = 0, eight_bytes = 1, block = 2, four_bytes = 5 };

void add_whole(std::string& bytes, std::uint64_t value) {
  std::uint8_t room[10];
  bytes.append(room, CodedOutputStream::WriteVarint64ToArray(value, room));
}
void add_tag(std::string& bytes, int number, Kind kind) { add_whole(bytes, std::uint32_t(number) << 3 | kind); }

void demand(bool sound) {
  if (!sound) throw BadRecord("the bytes are no such record");
}
}  // namespace

void ProtoWriter::put(int number, bool value) { put(number, std::int64_t(value)); }

void ProtoWriter::put(int number, std::int64_t value) {
  if (!value) return;
  add_tag(bytes, number, varint);
  add_whole(bytes, std::uint64_t(value));
}

void ProtoWriter::put(int number, float value) {
  const auto bits = std::bit_cast<std::uint32_t>(value);
  if (!bits) return;
  add_tag(bytes, number, four_bytes);
  std::uint8_t room[4];
  CodedOutputStream::WriteLittleEndian32ToArray(bits, room);
  bytes.append(room, room + 4);
}

void ProtoWriter::put(int number, const std::string& value) {
  add_tag(bytes, number, block);
  add_whole(bytes, value.size());
  bytes += value;
}

void ProtoWriter::put(int number, const std::vector<std::int32_t>& list) {
  for (const std::int64_t item : list) add_tag(bytes, number, varint), add_whole(bytes, std::uint64_t(item));
}

bool ProtoReader::next() {
  if (in_.BytesUntilLimit() == 0) return false;
  const std::uint32_t tag = in_.ReadTag();
  number_ = int(tag >> 3), kind_ = int(tag & 7);
  demand(number_ > 0);
  return true;
}

void ProtoReader::skip() {
  std::uint64_t value;
  int length = 0;
  if (kind_ == varint) return demand(in_.ReadVarint64(&value));
  if (kind_ == eight_bytes) length = 8;
  else if (kind_ == four_bytes) length = 4;
  else demand(kind_ == block && in_.ReadVarintSizeAsInt(&length));
  demand(in_.Skip(length));
}

std::int64_t ProtoReader::whole() {
  std::uint64_t value = 0;
  demand(kind_ == varint && in_.ReadVarint64(&value));
  return std::int64_t(value);
}

void ProtoReader::take(float& value) {
  std::uint32_t bits = 0;
  demand(kind_ == four_bytes && in_.ReadLittleEndian32(&bits));
  value = std::bit_cast<float>(bits);
}

void ProtoReader::take(std::string& value) {
  int length = 0;
  demand(kind_ == block && in_.ReadVarintSizeAsInt(&length) && length <= in_.BytesUntilLimit());
  demand(in_.ReadString(&value, length));
}

void ProtoReader::take(std::vector<std::int32_t>& list) {
  if (kind_ != block) return list.push_back(std::int32_t(whole()));
  const int outer = enter();
  kind_ = varint;
  while (in_.BytesUntilLimit() > 0) list.push_back(std::int32_t(whole()));
  leave(outer);
}

int ProtoReader::enter() {
  int length = 0;
  demand(kind_ == block && in_.ReadVarintSizeAsInt(&length) && length <= in_.BytesUntilLimit());
  return in_.PushLimit(length);
}
void ProtoReader::leave(int outer) { in_.PopLimit(outer); }

bool read_proto(const Bytes& bytes, std::string* why_not, void* record, void (*read)(void*, ProtoReader&)) {
  try {
    if (!bytes) throw BadRecord("there are no bytes");
    CodedInputStream in(reinterpret_cast<const std::uint8_t*>(bytes->data()), int(bytes->size()));
    in.PushLimit(int(bytes->size()));
    ProtoReader reader(in);
    read(record, reader);
    return true;
  } catch (const BadRecord& error) {
    if (why_not) *why_not = error.what();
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
  if (json.null()) return;
  auto bytes = from_base64(json.text());
  if (!bytes) throw BadJson("not Base64");
  value = std::move(*bytes);
}
}  // namespace rt
