// The hub's streaming call. A call or broadcast is identified by its method or its message number. The content is the
// payload's record, and {"MessageString": ...} may stand beside it.
#include "engine/engine.hpp"
#include "server/hub/messages.hpp"
#include "tools/link/link.hpp"

using namespace rt;

namespace {

using namespace records;
using server::HubMessage, server::Payload;
using Reply = HubCall<std::optional<MessageResponse>>;

// Lets the link program show the hub's frames as text, build them by name and answer calls. The
// functions find a message's names, number and payload formats in HubMessage. The sender decides
// the direction: the game sends calls with from_phone payloads, the server sends broadcasts with
// to_phone payloads, and replies. They are handed over in the Protocol that is registered at the
// end.
template <class Message>  // with the payload as text instead of bytes
std::string payload_as_text(const Message& message, const Payload& payload) {
  Json json = rt::to_json(message);
  if (payload.to_json && message.MessageByte) json.at("MessageByte") = payload.to_json(message.MessageByte);
  return json.write();
}

std::string describe(const net::Bytes& frame, Side sender) {
  const auto head = read_header(frame);
  if (!head) return "";
  // Id 7 gives "error 7 {...}"; an id of 0 is left out.
  const std::string id = head->id ? " " + std::to_string(head->id) + " " : " ";
  if (head->kind == HubHeader::error) {
    const auto error = read_pack<HubError>(frame);
    return "error" + id + (error ? write_json(*error) : "");
  }
  if (sender == Side::game) {
    const auto call = read_pack<HubCall<MessageRequest>>(frame);
    // The event number goes along with the method to find the message. A call that can't be read
    // passes 0, and if the method is still found, its name is shown without content.
    const auto* message = HubMessage::by_method(head->method, call ? call->argument.EventId : 0);
    if (!message) return "";
    return std::string(message->method) + id + (call ? payload_as_text(call->argument, message->from_phone) : "");
  }
  // From the server, a frame of this kind is the reply to a call.
  if (head->kind == HubHeader::call) {
    const auto reply = read_pack<Reply>(frame);
    return "reply" + id + (reply && reply->argument ? write_json(*reply->argument) : "");
  }
  const auto* message = HubMessage::by_callback(head->method);
  const auto broadcast = read_pack<HubBroadcast<MessageResponse>>(frame);
  if (!message || !broadcast) return "";
  return std::string(message->callback) + id + payload_as_text(broadcast->argument, message->to_phone);
}

Bytes payload_bytes(const Payload& kind, const Json& json) {
  // No content means no bytes at all, and a payload without to_bytes travels as JSON text.
  if (json.is_null()) return {};
  if (!kind.to_bytes) return json.write();
  return kind.to_bytes(json);
}

// Incremented before use, so the first call has id 1 and 0 stays free.
int last_call = 0;
net::Bytes make_frame(const std::string& name, const Json& json, Side sender) {
  // If by_name doesn't know the name, the messages numbered 1 to 100 are searched for a method of
  // that name, up to the first hit.
  const HubMessage* message = HubMessage::by_name(name);
  for (int code = 1; !message && code <= 100; ++code)
    if (auto* each = HubMessage::by_code(code); each && each->method == name) message = each;
  // A message may lack a name in one direction; for that sender it counts as unknown.
  if (!message || (sender == Side::game ? message->method : message->callback).empty())
    throw BadArgument(name, "Nothing on the hub has that name");
  const Text text = json["MessageString"].is_null() ? Text() : Text(json["MessageString"].text());
  if (sender == Side::server) {
    MessageResponse response{message->code, identity().user, payload_bytes(message->to_phone, json), text, true};
    return *write_pack(HubBroadcast<MessageResponse>{method_id(message->callback), response});
  }
  MessageRequest request{message->code, identity().user, identity().room, payload_bytes(message->from_phone, json),
                         text};
  return *write_pack(HubCall<MessageRequest>{++last_call, method_id(message->method), request});
}
std::optional<net::Bytes> make_answer(const net::Bytes& frame, const Json& json) {
  const auto head = read_header(frame);
  if (!head || head->kind != HubHeader::call) return {};
  // Starts with a response in place for from_json to fill; an empty optional would be a reply
  // without a result.
  std::optional<MessageResponse> result(std::in_place);
  rt::from_json(json, *result);
  if (json.is_null()) result->Status = true;
  return *write_pack(Reply{head->id, head->method, result});
}

// Initialising this constant is what registers the protocol. The values follow the order of
// Protocol's members, so 5000 is the default port and false means that it isn't a byte stream.
const bool is_registered = register_protocol(
    {"hub", 5000, false,
     [](const std::string& host, int port) { return net::hub(host, port, {.key = identity().device}); },
     [](const std::string& address, int port, net::Accept accept) {
       return net::serve_hub(address, port, std::move(accept));
     },
     describe, make_frame, make_answer});

}  // namespace
