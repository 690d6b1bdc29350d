// The frames of the hub, the streaming call between a player and the game server. They are MessagePack arrays, told
// apart by their length. The game sends calls, the server replies, and the server's own messages are broadcasts.
//    link.send(write_pack(HubCall<MessageRequest>{1, method_id("JoinAsync"), request}));
//    switch (const auto header = read_header(frame); header->method) {
//      case method_id("JoinAsync"): join(header->id, read_pack<HubCall<MessageRequest>>(frame)->argument);
#pragma once
#include "records/record.hpp"

namespace records {

// A method is identified by the hash of its name (FNV-1a), so the spelling is part of the protocol.
constexpr std::int32_t method_id(std::string_view name) {
  std::uint32_t hash = 2166136261;
  for (const char c : name) hash = (hash ^ std::uint8_t(c)) * 16777619;
  return std::int32_t(hash);
}

template <class T>
struct HubCall {  // 3 items. The reply has the same form and id, and its argument is the result, or nothing
  std::int32_t id = 0, method = 0;
  T argument;
  JSON_FIELDS(id, method, argument)
};
struct HubError {  // 4 items: the reply to a failed call
  std::int32_t id = 0, status = 0;
  Text detail, message;
  JSON_FIELDS(id, status, detail, message)
};
template <class T>
struct HubBroadcast {  // 2 items; also a call without a reply
  std::int32_t method = 0;
  T argument;
  JSON_FIELDS(method, argument)
};

struct HubHeader {
  enum Kind { broadcast, call, error } kind = broadcast;
  std::int32_t id = 0, method = 0;  // 0: none
};
std::optional<HubHeader> read_header(const Bytes& frame);  // nothing if the frame isn't valid

}  // namespace records
