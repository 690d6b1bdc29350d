// What the master server answers. Each request has one handler, registered in the file of its subject:
//    ProtoResourcesCoins add_coins(Account& account, const ResourceCoinsRequest& request) { ... }
//    const bool registered = handle<ResourceCoinsRequest>(ApiEventID::ADD_COINS, add_coins);
// A handler returns a record, a text, or both (RecordAndText). Its changes are stored before the answer leaves.
// Anything it throws, usually Refused, refuses the request and undoes its changes. A handler that takes a Server&
// instead of the account also answers clients that haven't signed in. A `std::string` request is the plain text; a
// handler without one takes no body.
#pragma once
#include <functional>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <type_traits>

#include "records/gateway.hpp"
#include "records/possessions.hpp"
#include "server/accounts/accounts.hpp"

namespace server {

class Server;

struct Refused : std::runtime_error {
  using runtime_error::runtime_error;
};
inline void check(bool condition, const std::string& error) {
  if (!condition) throw Refused(error);
}

template <class Record>
struct RecordAndText {
  Record record;
  std::string text;
};
struct NoBody {};

struct Reply {  // as sent
  records::Bytes bytes;
  records::Text text;
};

constexpr std::size_t max_request_bytes = 16 << 10;  // unless its handler allows more

struct RequestHandler {
  bool needs_no_account = false;
  std::size_t max_bytes = max_request_bytes;
  std::function<Reply(Server&, Account&, const records::Bytes& body)> run;
  // For `show` and `instead`: both directions as JSON.
  std::function<std::string(const records::Bytes& body)> show_request;
  std::function<std::string(const Reply&)> show_reply;
  std::function<Reply(const rt::Json&)> make_reply;
};
using Request = std::pair<int, int>;  // service and event
Request request_of(records::ApiEventID event);
std::map<Request, RequestHandler>& request_handlers();

// Answers a request of this account. A repeated change gets the answer of the first time.
records::GatewayResponse answer_request(Server& server, const records::GatewayRequest& request, int rid);

// What a subject adds to the two big answers at sign-in.
bool extend_inventory(std::function<void(Account&, records::ProtoInventoryItems&)> contribution);
bool extend_player_information(std::function<void(Account&, records::ProtoPlayerInformationResponse&)> contribution);

// ---- implementation

namespace detail {

template <class T>
T read_body(const records::Bytes& body) {
  if constexpr (std::is_same_v<T, NoBody>) return {};
  else if constexpr (std::is_same_v<T, std::string>) return body.value_or("");
  else {
    auto record = records::read_proto<T>(body ? body : records::Bytes(""));
    check(record.has_value(), "the request can't be read");
    return *std::move(record);
  }
}

template <class T>
struct ReplyFormat {  // a record
  static Reply reply(const T& record) { return {records::write_proto(record), {}}; }
  static std::string show(const Reply& reply) {
    const auto record = records::read_proto<T>(reply.bytes);
    return record ? records::write_json(*record) : "";
  }
  static Reply make(const rt::Json& json) {
    T record;
    rt::from_json(json, record);
    return reply(record);
  }
};
template <>
struct ReplyFormat<std::string> {
  static Reply reply(const std::string& text) { return {{}, text}; }
  static std::string show(const Reply& reply) { return reply.text.value_or(""); }
  static Reply make(const rt::Json& json) { return {{}, json.is_text() ? json.text() : json.write()}; }
};
template <class T>
struct ReplyFormat<RecordAndText<T>> {
  static Reply reply(const RecordAndText<T>& both) { return {records::write_proto(both.record), both.text}; }
  static std::string show(const Reply& reply) { return ReplyFormat<T>::show(reply) + " " + reply.text.value_or(""); }
  static Reply make(const rt::Json& json) { return ReplyFormat<T>::make(json); }
};

}  // namespace detail

template <class Body = NoBody, class F>
bool handle(records::ApiEventID event, F handler, std::size_t max_bytes = max_request_bytes) {
  constexpr bool has_no_body = std::is_same_v<Body, NoBody>;
  constexpr bool needs_no_account = std::is_invocable_v<F, Server&> || std::is_invocable_v<F, Server&, const Body&>;
  const auto call = [handler](auto& caller, const Body& body) {
    if constexpr (has_no_body) {
      (void)body;
      return handler(caller);
    } else {
      return handler(caller, body);
    }
  };
  RequestHandler request_handler;
  request_handler.needs_no_account = needs_no_account;
  request_handler.max_bytes = max_bytes;
  using Caller = std::conditional_t<needs_no_account, Server, Account>;
  using Result = std::remove_cvref_t<decltype(call(std::declval<Caller&>(), std::declval<const Body&>()))>;
  request_handler.run = [call](Server& server, Account& account, const records::Bytes& bytes) {
    const Body body = detail::read_body<Body>(bytes);
    if constexpr (needs_no_account) {
      (void)account;
      return detail::ReplyFormat<Result>::reply(call(server, body));
    } else {
      (void)server;
      return detail::ReplyFormat<Result>::reply(call(account, body));
    }
  };
  request_handler.show_request = [](const records::Bytes& bytes) -> std::string {
    if constexpr (has_no_body) return bytes ? std::to_string(bytes->size()) + " bytes" : "";
    else if constexpr (std::is_same_v<Body, std::string>) return bytes.value_or("");
    else {
      const auto record = records::read_proto<Body>(bytes);
      return record ? records::write_json(*record) : "";
    }
  };
  request_handler.show_reply = detail::ReplyFormat<Result>::show;
  request_handler.make_reply = detail::ReplyFormat<Result>::make;
  return request_handlers().emplace(request_of(event), std::move(request_handler)).second;
}

}  // namespace server
