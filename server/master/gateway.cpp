// The link to the master server: one WebSocket frame for each request, and one for its answer.
#include <algorithm>

#include "server/master/answers.hpp"
#include "server/server.hpp"

namespace server {

// Answers what games ask over WebSocket: a frame is decoded, tied to an account, run by the
// handler found under its service and event numbers, and answered with one frame. Repetitions are
// caught twice: on_frame resends the last answer on a line when the same bytes come again, and
// answer_request looks up the stored answer of a request with a ChangeId. The handler and the
// stored answer share one transaction. The switches use the same handlers to show, refuse or
// replace frames. The map is a local static, so it exists at its first use, even from another
// global's initializer.
std::map<Request, RequestHandler>& request_handlers() {
  static std::map<Request, RequestHandler> all;
  return all;
}

namespace {

using records::Bytes, records::GatewayRequest, records::GatewayResponse, records::read_proto, records::write_proto;

// The names of all requests that games send, like "FRIEND_LIST".
const std::map<Request, std::string>& known_requests() {
  using Services = records::ServiceEventID;
  using Events = records::ApiEventID;
#define GROUP(name)
// Each REQUEST line of the catalogue becomes one map entry: the two enum values form the key, and
// the event's identifier, turned into text, is the value. GROUP and END expand to nothing, so that
// only entries stand between the braces.
#define REQUEST(name, service, event, sent, answered) {{int(Services::service), int(Events::event)}, #event},
#define END
  static const std::map<Request, std::string> all{
#include "records/catalogue.inc"
  };
#undef GROUP
#undef REQUEST
#undef END
  return all;
}

// Ends with a space because the number follows it: a known event reads like "NAME 3/7 isn't
// served", an unknown one just "3/7 isn't served".
std::string event_name(int service, int event) {
  const auto found = known_requests().find({service, event});
  return found == known_requests().end() ? "" : found->second + " ";
}
std::string event_number(int service, int event) { return std::to_string(service) + "/" + std::to_string(event); }

// The last answers to each account's changes. A game only repeats the last one, but older games sent several at once.
const bool tables = schema("answered_changes", R"(
  CREATE TABLE answered_changes(number INTEGER PRIMARY KEY, rid INT NOT NULL REFERENCES accounts, id INT NOT NULL,
    answer TEXT NOT NULL, UNIQUE(rid, id)) STRICT;
)");
constexpr int max_answered_changes = 100;

// Called inside the transaction of answer_request, so that a change and its answer are saved
// together. UNIQUE(rid, id) makes a second answer to the same change an error, so earlier_answer
// has to be asked first.
void store_answer(Account& account, std::int64_t change, const GatewayResponse& response) {
  account.db.run("INSERT INTO answered_changes(rid, id, answer) VALUES(?, ?, ?)", account.rid, change,
                 *write_proto(response));
  // Counted from the newest, OFFSET 100 is the 101st answer; it and all older ones go, and 100
  // stay. With 100 or fewer the subquery is NULL, the comparison is never true, and nothing is
  // deleted.
  account.db.run(
      "DELETE FROM answered_changes WHERE rid = ?1 AND number <= "
      "(SELECT number FROM answered_changes WHERE rid = ?1 ORDER BY number DESC LIMIT 1 OFFSET ?2)",
      account.rid, max_answered_changes);
}
std::optional<GatewayResponse> earlier_answer(Account& account, const GatewayRequest& request) {
  const auto stored = account.db.scalar<std::string>("SELECT answer FROM answered_changes WHERE rid = ? AND id = ?",
                                                     account.rid, request.ChangeId);
  auto response = stored ? read_proto<GatewayResponse>(*stored) : std::nullopt;
  // A repeated change may come under a new RequestId, and the answer must carry the number of the
  // request that it now answers.
  if (response) response->RequestId = request.RequestId;
  return response;
}

struct GatewayLink : Link {
  using Link::Link;

  Listeners listen(const std::string& address) override {
    Listeners all;
    constexpr std::size_t max_frame_bytes = 1 << 19;  // the largest request is a picture
    all.push_back(net::serve_web(
        address, port_of("GatewayServer"), [](auto&) { return net::HttpReply{404, "Only the game calls here.\n"}; },
        acceptor(), max_frame_bytes));
    return all;
  }
  bool keeps_order() const override { return false; }  // answers carry the number of their request

  void on_frame(Line& from, const net::Bytes& bytes) override {
    const auto request = read_proto<GatewayRequest>(Bytes(bytes));
    if (!request) return rt::log(rt::Level::warning, "gateway: a frame that is no request");
    // Account 0 isn't turned away here: answer_request still runs handlers that need no account.
    from.account = account_of(from, *request);
    const bool is_local = from.server_address().starts_with("127.");
    if (is_local && server.accounts.exists(from.account)) server.host_account = from.account;
    // These fields belong to the server, not to the line, so they are set anew for each frame
    // before a handler can read them.
    server.caller_address = is_local ? "" : from.peer();
    server.caller_is_outdated = from.key().empty() && server.is_open_to_others();
    auto& [last_request, last_answer] = last_exchanges_[&from];
    // Whole frames are compared, RequestId included. A change that is repeated under another
    // RequestId passes this test and is caught by its ChangeId in answer_request.
    if (last_request != bytes) {  // a duplicate isn't executed again
      last_answer = *write_proto(answer_request(server, *request, from.account));
      last_request = bytes;
    }
    from.send(last_answer);
    // Pictures aren't kept: asking for one, or storing it, twice does no harm.
    constexpr std::size_t max_cached_bytes = 1 << 16;
    // Both references point into the erased entry, so this must stay the last step, after the
    // send. A request of 40000 bytes with an answer of 30000 is over the limit of 65536 and is
    // forgotten.
    if (last_request.size() + last_answer.size() > max_cached_bytes) last_exchanges_.erase(&from);
  }
  void on_close(Line& line) override { last_exchanges_.erase(&line); }

  // ---- for the switches

  Label label(const Line&, const net::Bytes& bytes, Direction direction) override {
    if (direction == Direction::incoming) {
      const auto request = read_proto<GatewayRequest>(Bytes(bytes));
      if (!request) return {"?"};
      const auto found = request_handlers().find({request->ServiceId, request->EventID});
      // The text is only made when the function is called, so it holds its own copy of the
      // message. The iterator stays valid because adding to a std::map doesn't move its entries.
      return {event_number(request->ServiceId, request->EventID), request->RelationshipId,
              [found, body = request->Message] {
                return found == request_handlers().end() ? "" : found->second.show_request(body);
              }};
    }
    const auto response = read_proto<GatewayResponse>(Bytes(bytes));
    if (!response) return {"?"};
    return {"answer-" + event_number(response->ServiceId, response->EventID), 0, [response] {
              if (!response->Status) return "refused: " + response->ErroMessage.value_or("");
              const auto found = request_handlers().find({response->ServiceId, response->EventID});
              return found == request_handlers().end()
                         ? ""
                         : found->second.show_reply({response->Message, response->MessageString});
            }};
  }
  net::Bytes refusal(const Line& line, const net::Bytes& bytes, Direction direction) override {
    if (direction == Direction::incoming)  // a change that was made keeps its answer
      if (const auto request = read_proto<GatewayRequest>(Bytes(bytes)); request && request->ChangeId) {
        Account account{server.accounts.db, account_of(line, *request), server.utc(), &server};
        // The database already holds the change, so a refusal would leave the game with another
        // state than the server.
        if (const auto earlier = earlier_answer(account, *request)) return *write_proto(*earlier);
      }
    GatewayResponse response = empty_answer_to(bytes, direction);
    response.ErroMessage = "refused by order";
    return *write_proto(response);
  }
  net::Bytes replacement(const Line&, const net::Bytes& bytes, Direction direction, const rt::Json& content) override {
    GatewayResponse response = empty_answer_to(bytes, direction);
    // Null content, or an event without a handler, still gives a successful answer, just without a
    // message.
    response.Status = true;
    const auto found = request_handlers().find({response.ServiceId, response.EventID});
    if (!content.is_null() && found != request_handlers().end()) {
      auto reply = found->second.make_reply(content);
      response.Message = std::move(reply.bytes);
      response.MessageString = std::move(reply.text);
    }
    return *write_proto(response);
  }
  // 0: the client may not use the account that it names.
  int account_of(const Line& line, const GatewayRequest& request) {
    return server.may_speak_for(line, line.key(), request.RelationshipId) ? request.RelationshipId : 0;
  }
  // The direction tells whether the bytes are a request or an answer; both carry the three numbers
  // that the game needs to match the result. Unreadable bytes give the default numbers.
  static GatewayResponse empty_answer_to(const net::Bytes& bytes, Direction direction) {
    if (direction == Direction::outgoing) {
      const auto response = read_proto<GatewayResponse>(Bytes(bytes)).value_or(GatewayResponse());
      return {response.ServiceId, response.EventID, response.RequestId};
    }
    const auto request = read_proto<GatewayRequest>(Bytes(bytes)).value_or(GatewayRequest());
    return {request.ServiceId, request.EventID, request.RequestId};
  }

  // The key is the line's address, which a later line may get again, so on_close has to remove the
  // entry.
  std::map<const Line*, std::pair<std::string, net::Bytes>> last_exchanges_;  // last request and answer
};

const bool registered = register_link<GatewayLink>("gateway");

}  // namespace

// Doesn't pass on a handler's exception: its text becomes ErroMessage in the answer. As commit is
// the last step, whatever throws before it leaves the transaction uncommitted.
GatewayResponse answer_request(Server& server, const GatewayRequest& request, int rid) {
  GatewayResponse response{request.ServiceId, request.EventID, request.RequestId};
  try {
    const auto found = request_handlers().find({request.ServiceId, request.EventID});
    check(found != request_handlers().end(), event_name(request.ServiceId, request.EventID) +
                                                 event_number(request.ServiceId, request.EventID) + " isn't served");
    check(!request.Message || request.Message->size() <= found->second.max_bytes, "the request is too long");
    Account account{server.accounts.db, rid, server.utc(), &server};
    Database::Transaction transaction(account.db);
    check(found->second.needs_no_account || server.accounts.exists(account.rid), "nobody has signed in on this device");
    // A ChangeId of 0 marks a request that isn't a change. Returning here without a commit loses
    // nothing, since nothing has been written yet.
    if (request.ChangeId)
      if (const auto earlier = earlier_answer(account, request)) return *earlier;
    auto reply = found->second.run(server, account, request.Message);
    server.accounts.mark_online(account);
    response.Message = std::move(reply.bytes);
    response.MessageString = std::move(reply.text);
    response.Status = true;
    // Has to follow the lines that fill the response, because a repetition gets exactly what is
    // stored here.
    if (request.ChangeId) store_answer(account, request.ChangeId, response);
    transaction.commit();
  } catch (const std::exception& e) {
    // The response may be filled already, for instance if store_answer throws after Status was
    // set. Starting afresh keeps a refusal from looking like a success.
    response = {request.ServiceId, request.EventID, request.RequestId};
    response.ErroMessage = e.what();
    rt::log(rt::Level::warning, "gateway " + event_number(request.ServiceId, request.EventID) + ", account " +
                                    std::to_string(request.RelationshipId) + ": refused, " + e.what());
  }
  return response;
}

// Compares the event number alone. The map is sorted by service first, so this searches it from
// the start, and the lowest service wins if two share an event number.
Request request_of(records::ApiEventID event) {
  const auto found = std::ranges::find(known_requests(), int(event), [](auto& each) { return each.first.second; });
  if (found == known_requests().end()) throw rt::KeyNotFound("no game asks for event " + std::to_string(int(event)));
  return found->first;
}

}  // namespace server
