#include "records/hub.hpp"

namespace records {

std::optional<HubHead> read_head(const Bytes& frame) {
  HubHead head;
  const auto read = [](void* to, const detail::Packed& in) {
    auto& head = *static_cast<HubHead*>(to);
    const auto length = in.length();
    if (length < 2) throw BadRecord("a frame has two items or more");
    head.kind = length == 3 ? HubHead::call : length == 4 ? HubHead::error : HubHead::broadcast;
    if (head.kind != HubHead::broadcast) in.item(0).take(head.id);
    if (head.kind != HubHead::error) in.item(head.kind == HubHead::call).take(head.method);
  };
  return detail::read_pack(frame, nullptr, &head, read) ? std::optional(head) : std::nullopt;
}

}  // namespace records
