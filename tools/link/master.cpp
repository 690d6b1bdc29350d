// The master link: one WebSocket frame for each request, and one for each answer.
#include <algorithm>
#include <iomanip>
#include <iostream>

#include "engine/engine.hpp"
#include "game/club/servers/server_requests.hpp"
#include "tools/link/link.hpp"

using namespace game;

namespace {

using namespace records;

// Writes and reads one kind of content: a record, a text, or none.
struct Content {
  std::string (*show)(const Bytes&);
  Bytes (*make)(const Json&);
  bool text;
};
template <class T>
struct ContentOf {
  static std::string show(const Bytes& bytes) {
    const auto record = read_proto<T>(bytes);
    return record ? write_json(*record) : "";
  }
  static Bytes make(const Json& json) { return write_proto(record_from<T>(json)); }
};
template <class T>
struct ContentOf<Encoded<T>> : ContentOf<T> {};
template <>
struct ContentOf<std::string> {
  static std::string show(const Bytes& bytes) { return bytes.value_or(""); }
  static Bytes make(const Json& json) {
    if (json.is_null()) return {};
    return json.is_text() ? json.text() : json.write();
  }
};
template <>
struct ContentOf<Bytes> : ContentOf<std::string> {};
template <>
struct ContentOf<Nothing> {
  static std::string show(const Bytes&) { return ""; }
  static Bytes make(const Json&) { return {}; }
};
template <class T>
constexpr Content content{ContentOf<T>::show, ContentOf<T>::make, std::is_same_v<T, std::string>};

struct Row {
  const char* name;
  ServiceEventID service;
  ApiEventID event;
  Content request, answer;
  const char *service_name, *event_name;
};
const Row rows[] = {
#define GROUP(name)
#define REQUEST(name, service, event, Body, Answer) \
  {#name, ServiceEventID::service, ApiEventID::event, content<Body>, content<Answer>, #service, #event},
#define END
#include "records/catalogue.inc"
#undef GROUP
#undef REQUEST
#undef END
};  // namespace
const Row* find_row(auto condition) {
  const auto found = std::ranges::find_if(rows, condition);
  return found == std::end(rows) ? nullptr : &*found;
}
const Row* row_of(int service, int event) {
  return find_row([&](auto& row) { return int(row.service) == service && int(row.event) == event; });
}

std::string describe(const net::Bytes& frame, Side sender) {
  if (sender == Side::game) {
    const auto request = read_proto<GatewayRequest>(frame);
    const Row* row = request ? row_of(request->ServiceId, request->EventID) : nullptr;
    if (!row) return "";
    return row->name + (" " + request->RequestId.value_or("")) + " rid " + std::to_string(request->RelationshipId) +
           " " + row->request.show(request->Message);
  }
  const auto answer = read_proto<GatewayResponse>(frame);
  const Row* row = answer ? row_of(answer->ServiceId, answer->EventID) : nullptr;
  if (!row) return "";
  const std::string text = answer->MessageString.value_or("");
  return row->name + (" " + answer->RequestId.value_or("")) + (answer->Status ? " " : " refused ") +
         row->answer.show(row->answer.text ? Bytes(text) : answer->Message) + (row->answer.text ? "" : text) +
         answer->ErroMessage.value_or("");
}

GatewayResponse response(const Row& row, const std::string& id, const Json& json) {
  GatewayResponse response{int(row.service), int(row.event), id};
  Bytes payload = row.answer.make(json);
  if (row.answer.text) response.MessageString = payload.value_or("");
  else response.Message = std::move(payload);
  response.Status = true;
  return response;
}

int last_request = 0;
net::Bytes make_frame(const std::string& name, const Json& json, Side sender) {
  const Row* row = find_row([&](auto& row) { return row.name == name; });
  if (!row) throw BadArgument(name, "The master server takes no such request");
  if (sender == Side::server) return *write_proto(response(*row, std::to_string(last_request), json));
  GatewayRequest request{int(row->service), int(row->event), identity().rid, 0, std::to_string(++last_request), 6};
  request.Message = row->request.make(json);
  return *write_proto(request);
}
std::optional<net::Bytes> make_answer(const net::Bytes& frame, const Json& json) {
  const auto request = read_proto<GatewayRequest>(frame);
  const Row* row = request ? row_of(request->ServiceId, request->EventID) : nullptr;
  if (!row) return {};
  read_value(request->RequestId.value_or(""), last_request);
  return *write_proto(response(*row, request->RequestId.value_or(""), json));
}

const bool is_registered = register_protocol(
    {"master", 47004, false,
     [](const std::string& host, int port) {
       return net::websocket(host, port, std::chrono::seconds(5), identity().device);
     },
     [](const std::string& address, int port, net::Accept accept) {
       return net::serve_web(address, port, [](auto&) { return net::HttpReply{404}; }, std::move(accept));
     },
     describe, make_frame, make_answer});

}  // namespace

void print_catalogue() {
  for (const Row& row : rows)
    std::cout << std::left << std::setw(38) << row.name << std::setw(11) << row.service_name << std::right
              << std::setw(4) << int(row.event) << " " << row.event_name << "\n";
}
