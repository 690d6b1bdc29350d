/*
 * Sorts hub frames by array length and reads just the id and method, so a caller can choose the
 * type to unpack.
 */
#include "records/hub.hpp"

namespace records {

std::optional<HubHeader> read_header(const Bytes& frame) {
  HubHeader header;
  const auto read = [](void* to, const detail::Packed& in) {
    auto& header = *static_cast<HubHeader*>(to);
    const auto length = in.length();
    if (length < 2) throw BadRecord("a frame has two items or more");
    header.kind = length == 3 ? HubHeader::call : length == 4 ? HubHeader::error : HubHeader::broadcast;
    if (header.kind != HubHeader::broadcast) in.item(0).take(header.id);
    // A call's method follows its id, at index 1; a broadcast's comes first, at index 0.
    if (header.kind != HubHeader::error) in.item(header.kind == HubHeader::call).take(header.method);
  };
  return detail::read_pack(frame, nullptr, &header, read) ? std::optional(header) : std::nullopt;
}

}  // namespace records
