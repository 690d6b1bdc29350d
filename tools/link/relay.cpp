// The relay for push texts: length-prefixed JSON frames, identified by their "message":
//   connect relay 127.0.0.12
//   send relay hello {"device": "0123456789abcdef"}
//   send relay post {"number": 1, "contents": {"en": "1|42|ID|MATCH"}, "include_player_ids": ["ID"]}
#include "engine/engine.hpp"
#include "tools/link/link.hpp"

namespace {

std::string show(const net::Bytes& frame, Side) {
  try {
    return Json::read(frame)["message"].text() + " " + frame;
  } catch (const BadJson&) { return ""; }
}
net::Bytes say(const std::string& name, const Json& content, Side) {
  Json message = Json::Members{{"message", name}};
  if (content.is_object())
    for (auto& [key, value] : content.members()) message.at(key) = value;
  return message.write();
}
std::optional<net::Bytes> answer(const net::Bytes& frame, const Json& content) {
  const Json message = Json::read(frame);
  if (message["message"].text() == "hello")
    return say("hello", content.null() ? Json(Json::Members{{"id", "me"}}) : content, {});
  Json posted = Json::Members{{"number", message["number"]}};
  return say("posted", posted, {});
}

const bool registered =
    language({"relay", 47019, true,
              [](const std::string& host, int port) { return net::plain_tcp(host, port, std::chrono::seconds(5)); },
              net::serve_plain_tcp, show, say, answer});

}  // namespace
