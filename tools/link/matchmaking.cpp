// The matchmaking link: length-prefixed frames. Events are identified by their number.
#include "records/matchmaking.hpp"

#include <random>

#include "engine/engine.hpp"
#include "tools/link/link.hpp"

using namespace rt;

namespace {

using namespace records;

constexpr const char *connect = "1", *connected = "2", *final_request = "4", *confirmation = "5";

template <class T>
std::string record_as_text(const Bytes& bytes) {
  const auto record = read_proto<T>(bytes);
  return record ? write_json(*record) : "";
}
template <class T>
Bytes bytes_from(const Json& json) {
  if (json.is_null()) return {};
  return write_proto(record_from<T>(json));
}

std::string describe(const net::Bytes& frame, Side sender) {
  if (sender == Side::game) {
    const auto event = read_proto<MessageSendMatchMakingServer>(frame);
    if (!event || !event->eventid) return "";
    return *event->eventid + " rid " + event->rid.value_or("") + " session " + event->sessionId.value_or("") + " " +
           (event->eventid == connect ? record_as_text<RequestConnectMatchMakingServer>(event->message) : "");
  }
  const auto event = read_proto<MessageReciveMatchMakingServer>(frame);
  if (!event || !event->eventid) return "";
  return *event->eventid + " status " + event->status.value_or("") + " " +
         (event->eventid == confirmation ? record_as_text<ResponseConnectMatchMakingServer>(event->message) : "");
}

const std::string& session() {  // of this run
  static const std::string name = "link" + std::to_string(std::random_device()() % 1000000);
  return name;
}
net::Bytes server_frame(const std::string& event, const Json& json) {
  return *write_proto(MessageReciveMatchMakingServer{
      event, event == confirmation ? bytes_from<ResponseConnectMatchMakingServer>(json) : Bytes(), "1"});
}
net::Bytes make_frame(const std::string& event, const Json& json, Side sender) {
  int number = 0;
  if (!read_value(event, number) || number < 1 || number > 7) throw BadArgument(event, "Events have numbers, 1 to 7");
  if (sender == Side::server) return server_frame(event, json);
  return *write_proto(MessageSendMatchMakingServer{
      event, std::to_string(identity().rid), session() + "_" + std::to_string(identity().rid),
      event == connect ? bytes_from<RequestConnectMatchMakingServer>(json.is_null() ? Json(Json::Members()) : json)
                       : Bytes(),
      identity().device});
}
std::optional<net::Bytes> make_answer(const net::Bytes& frame, const Json& json) {
  const auto event = read_proto<MessageSendMatchMakingServer>(frame);
  if (event && event->eventid == connect) return server_frame(connected, json);
  if (event && event->eventid == final_request) return server_frame(confirmation, json);
  return {};
}

const bool is_registered = register_protocol(
    {"matchmaking", 47016, true,
     [](const std::string& host, int port) { return net::plain_tcp(host, port, std::chrono::seconds(5)); },
     net::serve_plain_tcp, describe, make_frame, make_answer});

}  // namespace
