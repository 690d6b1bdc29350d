// The hub's streaming call. A call or broadcast is identified by its method or its message number. The content is the
// payload's record, and {"MessageString": ...} may stand beside it.
#include "engine/engine.hpp"
#include "server/hub/messages.hpp"
#include "tools/link/link.hpp"

namespace {

using namespace records;
using server::HubMessage, server::Payload;
using Reply = HubCall<std::optional<MessageResponse>>;

template <class Message>  // with the payload as text instead of bytes
std::string shown(const Message& message, const Payload& payload) {
  Json json = rt::to_json(message);
  if (payload.json && message.MessageByte) json.at("MessageByte") = payload.json(message.MessageByte);
  return json.write();
}

std::string show(const net::Bytes& frame, Side speaker) {
  const auto head = read_head(frame);
  if (!head) return "";
  const std::string id = head->id ? " " + std::to_string(head->id) + " " : " ";
  if (head->kind == HubHead::error) {
    const auto error = read_pack<HubError>(frame);
    return "error" + id + (error ? write_json(*error) : "");
  }
  if (speaker == Side::game) {
    const auto call = read_pack<HubCall<MessageRequest>>(frame);
    const auto* message = HubMessage::called(head->method, call ? call->argument.EventId : 0);
    if (!message) return "";
    return std::string(message->method) + id + (call ? shown(call->argument, message->from_phone) : "");
  }
  if (head->kind == HubHead::call) {
    const auto reply = read_pack<Reply>(frame);
    return "reply" + id + (reply && reply->argument ? write_json(*reply->argument) : "");
  }
  const auto* message = HubMessage::heard(head->method);
  const auto told = read_pack<HubBroadcast<MessageResponse>>(frame);
  if (!message || !told) return "";
  return std::string(message->callback) + id + shown(told->argument, message->to_phone);
}

Bytes payload(const Payload& kind, const Json& json) {
  if (json.null()) return {};
  if (!kind.bytes) return json.write();
  return kind.bytes(json);
}

int last_call = 0;
net::Bytes say(const std::string& name, const Json& json, Side speaker) {
  const HubMessage* message = HubMessage::named(name);
  for (int code = 1; !message && code <= 100; ++code)
    if (auto* each = HubMessage::of(code); each && each->method == name) message = each;
  if (!message || (speaker == Side::game ? message->method : message->callback).empty())
    throw BadArgument(name, "Nothing on the hub has that name");
  const Text text = json["MessageString"].null() ? Text() : Text(json["MessageString"].text());
  if (speaker == Side::server) {
    MessageResponse response{message->code, identity().user, payload(message->to_phone, json), text, true};
    return *write_pack(HubBroadcast<MessageResponse>{method_id(message->callback), response});
  }
  MessageRequest request{message->code, identity().user, identity().room, payload(message->from_phone, json), text};
  return *write_pack(HubCall<MessageRequest>{++last_call, method_id(message->method), request});
}
std::optional<net::Bytes> answer(const net::Bytes& frame, const Json& json) {
  const auto head = read_head(frame);
  if (!head || head->kind != HubHead::call) return {};
  std::optional<MessageResponse> result(std::in_place);
  rt::from_json(json, *result);
  if (json.null()) result->Status = true;
  return *write_pack(Reply{head->id, head->method, result});
}

const bool registered =
    language({"hub", 5000, false,
              [](const std::string& host, int port) { return net::hub(host, port, {.key = identity().device}); },
              [](const std::string& address, int port, net::Accept accept) {
                return net::serve_hub(address, port, std::move(accept));
              },
              show, say, answer});

}  // namespace
