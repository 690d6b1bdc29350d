// The frames of the hub, the streaming call between a player and the game server: MessagePack arrays, told apart by
// their length. The game calls, the server replies; what the server tells everybody is a broadcast.
//   link.send(write_pack(HubCall<MessageRequest>{1, method_id("JoinAsync"), request}));
//   switch (const auto head = read_head(frame); head->method) {
//     case method_id("JoinAsync"): join(head->id, read_pack<HubCall<MessageRequest>>(frame)->argument);
#pragma once
#include "records/record.hpp"

namespace records {

// A method is known by its name's hash (FNV-1a), so its spelling is part of the protocol.
constexpr std::int32_t method_id(std::string_view name) {
  std::uint32_t hash = 2166136261;
  for (const char c : name) hash = (hash ^ std::uint8_t(c)) * 16777619;
  return std::int32_t(hash);
}

template <class T>
struct HubCall {  // 3 items. The reply has the same form and the same id; its argument is the result, or nothing
  std::int32_t id = 0, method = 0;
  T argument;
  JSON_FIELDS(id, method, argument)
};
struct HubError {  // 4 items: the reply to a call that failed
  std::int32_t id = 0, status = 0;
  Text detail, message;
  JSON_FIELDS(id, status, detail, message)
};
template <class T>
struct HubBroadcast {  // 2 items; also a call that wants no reply
  std::int32_t method = 0;
  T argument;
  JSON_FIELDS(method, argument)
};

struct HubHead {
  enum Kind { broadcast, call, error } kind = broadcast;
  std::int32_t id = 0, method = 0;  // 0: it has none
};
std::optional<HubHead> read_head(const Bytes& frame);  // nothing if it is no frame

}  // namespace records
