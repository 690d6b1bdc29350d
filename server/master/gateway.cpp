// The link to the master server: one WebSocket frame for each request, and one for its answer.
#include <algorithm>

#include "server/master/answers.hpp"
#include "server/server.hpp"

namespace server {

std::map<Request, Answer>& answers() {
  static std::map<Request, Answer> all;
  return all;
}

namespace {

using records::Bytes, records::GatewayRequest, records::GatewayResponse, records::read_proto, records::write_proto;

// The names of all requests that games send, like "FRIEND_LIST".
const std::map<Request, std::string>& catalogue() {
  using Services = records::ServiceEventID;
  using Events = records::ApiEventID;
#define GROUP(name)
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

std::string title_of(int service, int event) {
  const auto found = catalogue().find({service, event});
  return found == catalogue().end() ? "" : found->second + " ";
}
std::string name_of(int service, int event) { return std::to_string(service) + "/" + std::to_string(event); }

struct GatewayLink : Link {
  using Link::Link;

  std::vector<std::unique_ptr<net::Listener>> listen(const std::string& address) override {
    std::vector<std::unique_ptr<net::Listener>> all;
    constexpr std::size_t longest = 1 << 19;  // bytes; the largest request is a picture
    for (const int port : ports({"GatewayServer"}))
      all.push_back(net::serve_web(
          address, port, [](auto&) { return net::HttpReply{404, "Only the game calls here.\n"}; }, welcome(), longest));
    return all;
  }
  bool keeps_order() const override { return false; }  // answers carry the number of their request

  void frame(Line& from, const net::Bytes& bytes) override {
    const auto request = read_proto<GatewayRequest>(Bytes(bytes));
    if (!request) return rt::log(rt::Level::warning, "gateway: a frame that is no request");
    from.account = server.may_speak_for(from, from.key(), request->RelationshipId) ? request->RelationshipId : 0;
    const bool at_home = from.here().starts_with("127.");
    if (at_home && server.accounts.exists(from.account)) server.host = from.account;
    server.caller = at_home ? "" : from.peer();
    server.caller_is_too_old = !at_home && from.key().empty();
    auto& [asked, last] = last_[&from];
    if (asked != bytes) {  // a duplicate isn't executed again
      last = *write_proto(answer(*request, from.account));
      asked = bytes;
    }
    from.send(last);
    // Pictures aren't kept: asking for one, or storing it, twice does no harm.
    constexpr std::size_t worth_keeping = 1 << 16;
    if (asked.size() + last.size() > worth_keeping) last_.erase(&from);
  }
  void ended(Line& line) override { last_.erase(&line); }

  GatewayResponse answer(const GatewayRequest& request, int speaks_for) {
    GatewayResponse response{request.ServiceId, request.EventID, request.RequestId};
    try {
      const auto found = answers().find({request.ServiceId, request.EventID});
      check(found != answers().end(), title_of(request.ServiceId, request.EventID) +
                                          name_of(request.ServiceId, request.EventID) + " isn't served");
      check(!request.Message || request.Message->size() <= found->second.longest, "the request is too long");
      Account account{server.accounts.db, speaks_for, server.utc(), &server};
      Database::Transaction whole(account.db);
      check(found->second.for_anybody || server.accounts.exists(account.rid), "nobody has signed in on this device");
      auto reply = found->second.run(server, account, request.Message);
      server.accounts.seen(account);
      whole.commit();
      response.Message = std::move(reply.bytes), response.MessageString = std::move(reply.text);
      response.Status = true;
    } catch (const std::exception& e) {
      response.ErroMessage = e.what();
      rt::log(rt::Level::warning, "gateway " + name_of(request.ServiceId, request.EventID) + ", account " +
                                      std::to_string(request.RelationshipId) + ": refused, " + e.what());
    }
    return response;
  }

  // ---- for the switches

  Label label(const Line&, const net::Bytes& bytes, Way way) override {
    if (way == Way::comes) {
      const auto request = read_proto<GatewayRequest>(Bytes(bytes));
      if (!request) return {"?"};
      const auto found = answers().find({request->ServiceId, request->EventID});
      return {name_of(request->ServiceId, request->EventID), request->RelationshipId, [found, body = request->Message] {
                return found == answers().end() ? "" : found->second.show_request(body);
              }};
    }
    const auto response = read_proto<GatewayResponse>(Bytes(bytes));
    if (!response) return {"?"};
    return {"answer-" + name_of(response->ServiceId, response->EventID), 0, [response] {
              if (!response->Status) return "refused: " + response->ErroMessage.value_or("");
              const auto found = answers().find({response->ServiceId, response->EventID});
              return found == answers().end() ? ""
                                              : found->second.show_reply({response->Message, response->MessageString});
            }};
  }
  net::Bytes refusal(const Line&, const net::Bytes& bytes, Way way) override {
    GatewayResponse response = answer_to(bytes, way);
    response.ErroMessage = "refused by order";
    return *write_proto(response);
  }
  net::Bytes instead(const Line&, const net::Bytes& bytes, Way way, const rt::Json& content) override {
    GatewayResponse response = answer_to(bytes, way);
    response.Status = true;
    const auto found = answers().find({response.ServiceId, response.EventID});
    if (!content.null() && found != answers().end()) {
      auto reply = found->second.make_reply(content);
      response.Message = std::move(reply.bytes), response.MessageString = std::move(reply.text);
    }
    return *write_proto(response);
  }
  static GatewayResponse answer_to(const net::Bytes& bytes, Way way) {
    if (way == Way::goes) {
      const auto response = read_proto<GatewayResponse>(Bytes(bytes)).value_or(GatewayResponse());
      return {response.ServiceId, response.EventID, response.RequestId};
    }
    const auto request = read_proto<GatewayRequest>(Bytes(bytes)).value_or(GatewayRequest());
    return {request.ServiceId, request.EventID, request.RequestId};
  }

  std::map<const Line*, std::pair<std::string, net::Bytes>> last_;  // last request and answer
};

const bool registered = link<GatewayLink>("gateway");

}  // namespace

Request address_of(records::ApiEventID event) {
  const auto found = std::ranges::find(catalogue(), int(event), [](auto& each) { return each.first.second; });
  if (found == catalogue().end()) throw rt::KeyNotFound("no game asks for event " + std::to_string(int(event)));
  return found->first;
}

}  // namespace server
