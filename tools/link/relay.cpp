// The relay for push texts: length-prefixed JSON frames, identified by their "message":
//   connect relay 127.0.0.12
//   send relay hello {"device": "0123456789abcdef"}
//   send relay post {"number": 1, "contents": {"en": "1|42|ID|MATCH"}, "include_player_ids": ["ID"]}
#include "engine/engine.hpp"
#include "tools/link/link.hpp"

using namespace rt;

namespace {

std::string describe(const net::Bytes& frame, Side) {
  try {
    return Json::read(frame)["message"].text() + " " + frame;
  } catch (const BadJson&) { return ""; }
}
net::Bytes make_frame(const std::string& name, const Json& content, Side) {
  Json message = Json::Members{{"message", name}};
  if (content.is_object())
    for (auto& [key, value] : content.members()) message.at(key) = value;
  return message.write();
}
std::optional<net::Bytes> make_answer(const net::Bytes& frame, const Json& content) {
  const Json message = Json::read(frame);
  if (message["message"].text() == "hello")
    return make_frame("hello", content.is_null() ? Json(Json::Members{{"id", "me"}}) : content, {});
  Json receipt = Json::Members{{"number", message["number"]}};
  return make_frame("posted", receipt, {});
}

const bool is_registered = register_protocol(
    {"relay", 47019, true,
     [](const std::string& host, int port) { return net::plain_tcp(host, port, std::chrono::seconds(5)); },
     net::serve_plain_tcp, describe, make_frame, make_answer});

}  // namespace
