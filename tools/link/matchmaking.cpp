// The matchmaking link: length-prefixed frames. Events are identified by their number.
#include "records/matchmaking.hpp"

#include <random>

#include "engine/engine.hpp"
#include "tools/link/link.hpp"

namespace {

using namespace records;

constexpr const char *connect = "1", *connected = "2", *final_request = "4", *confirmation = "5";

template <class T>
std::string shown(const Bytes& bytes) {
  const auto record = read_proto<T>(bytes);
  return record ? write_json(*record) : "";
}
template <class T>
Bytes made(const Json& json) {
  if (json.null()) return {};
  return write_proto(filled<T>(json));
}

std::string show(const net::Bytes& frame, Side speaker) {
  if (speaker == Side::game) {
    const auto event = read_proto<MessageSendMatchMakingServer>(frame);
    if (!event || !event->eventid) return "";
    return *event->eventid + " rid " + event->rid.value_or("") + " session " + event->sessionId.value_or("") + " " +
           (event->eventid == connect ? shown<RequestConnectMatchMakingServer>(event->message) : "");
  }
  const auto event = read_proto<MessageReciveMatchMakingServer>(frame);
  if (!event || !event->eventid) return "";
  return *event->eventid + " status " + event->status.value_or("") + " " +
         (event->eventid == confirmation ? shown<ResponseConnectMatchMakingServer>(event->message) : "");
}

const std::string& session() {  // of this run
  static const std::string name = "link" + std::to_string(std::random_device()() % 1000000);
  return name;
}
net::Bytes from_server(const std::string& event, const Json& json) {
  return *write_proto(MessageReciveMatchMakingServer{
      event, event == confirmation ? made<ResponseConnectMatchMakingServer>(json) : Bytes(), "1"});
}
net::Bytes say(const std::string& event, const Json& json, Side speaker) {
  int number = 0;
  if (!read_value(event, number) || number < 1 || number > 7) throw BadArgument(event, "Events have numbers, 1 to 7");
  if (speaker == Side::server) return from_server(event, json);
  return *write_proto(MessageSendMatchMakingServer{
      event, std::to_string(identity().rid), session() + "_" + std::to_string(identity().rid),
      event == connect ? made<RequestConnectMatchMakingServer>(json.null() ? Json(Json::Members()) : json) : Bytes(),
      identity().device});
}
std::optional<net::Bytes> answer(const net::Bytes& frame, const Json& json) {
  const auto event = read_proto<MessageSendMatchMakingServer>(frame);
  if (event && event->eventid == connect) return from_server(connected, json);
  if (event && event->eventid == final_request) return from_server(confirmation, json);
  return {};
}

const bool registered =
    language({"matchmaking", 47016, true,
              [](const std::string& host, int port) { return net::plain_tcp(host, port, std::chrono::seconds(5)); },
              net::serve_plain_tcp, show, say, answer});

}  // namespace
