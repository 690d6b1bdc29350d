// The connection to the game server that stays open during a match, with the calls and callbacks of its protocol.
//   hub = std::make_unique<GameHubClient>(ip, port, receiver);
//   co_await hub->WaitForConnect();
//   records::MessageResponse reply = co_await hub->JoinAsync(request);       or .within(5s)
// A call fails with an RpcError if the server refuses it, if its answer can't be read, or if the connection ends.
#pragma once
#include <map>

#include "engine/net/net.hpp"
#include "engine/runtime/reply.hpp"
#include "records/game_server.hpp"
#include "records/hub.hpp"

namespace game {

struct RpcError : std::runtime_error {
  RpcError(int status, const std::string& message) : runtime_error(message), status(status) {}
  int status;                // gRPC status code
  std::string name() const;  // for example "Unavailable"
};

struct IGameHubReceiver {
  using Heard = const records::MessageResponse&;
  virtual void OnJoin(Heard) = 0;
  virtual void OnFirstTimeJoin(Heard) = 0;
  virtual void OnLeave(Heard) = 0;
  virtual void OnSendMessage(Heard) = 0;
  virtual void OnSendChatMessage(const std::string& text) = 0;
  virtual void OnSendMessageBothReadyDelivery(Heard) = 0;
  virtual void OnSendMessageSelfReadyDelivery(Heard) = 0;
  virtual void OnSendMessageDeliveryOutCome(Heard) = 0;
  virtual void OnMatchOverMessage(Heard) = 0;
  virtual void OnMatchCompleteSpecial(Heard) = 0;
  virtual void OnSentSelfGameState(Heard) = 0;
  virtual void OnSendDeliverySelected(Heard) = 0;
  virtual void OnSendShotSelected(Heard) = 0;
  virtual void OnConnectedRematchServer(Heard) = 0;
  virtual void OnConnectRematchServer(Heard) = 0;
  virtual void OnReMatchConfomation(Heard) = 0;
  virtual void OnRejectRematch(Heard) = 0;

 protected:
  ~IGameHubReceiver() = default;
};

class GameHubClient {
 public:
  using Request = const records::MessageRequest&;
  using Answered = rt::Reply<records::MessageResponse>;
  using Done = rt::Reply<>;

  // Connects at once. The receiver must outlive the client, and gets no calls after the client's destruction.
  GameHubClient(const std::string& host, int port, IGameHubReceiver& receiver, net::HubOptions options = {});
  ~GameHubClient();
  Done WaitForConnect() const { return connected_; }
  Done WaitForDisconnect() const { return disconnected_; }  // completes no matter which side closed the connection
  bool was_hung_up() const { return hung_up_; }             // the server's machine closed the connection
  void DisposeAsync();

  Answered JoinAsync(Request r) { return ask<records::MessageResponse>("JoinAsync", r); }
  Answered FirstTimeJoinAsync(Request r) { return ask<records::MessageResponse>("FirstTimeJoinAsync", r); }
  Done LeaveAsync(Request r) { return ask<void>("LeaveAsync", r); }
  Done SendMessageAsync(Request r) { return ask<void>("SendMessageAsync", r); }
  Done SendMessageReadyDeliveryAsync(Request r) { return ask<void>("SendMessageReadyDeliveryAsync", r); }
  Done SendMessageDeliveryOutComeAsync(Request r) { return ask<void>("SendMessageDeliveryOutComeAsync", r); }
  Done SendGameStateAsync(Request r) { return ask<void>("SendGameStateAsync", r); }
  Done SendChatMessageAsync(const std::string& text) { return ask<void>("SendChatMessageAsync", records::Text(text)); }
  Done GenerateException(const std::string& text) { return ask<void>("GenerateException", records::Text(text)); }
  Done SendMessageDeliverySlected(Request r) { return ask<void>("SendMessageDeliverySlected", r); }
  Done SendMessageShotSelected(Request r) { return ask<void>("SendMessageShotSelected", r); }
  Done SendGameCompleteSpecial(Request r) { return ask<void>("SendGameCompleteSpecial", r); }
  Done SendMessagePlayRematch(Request r) { return ask<void>("SendMessagePlayRematch", r); }
  Done SendMessageRematchConfomation(Request r) { return ask<void>("SendMessageRematchConfomation", r); }
  Done SendMessageRejectReMatch(Request r) { return ask<void>("SendMessageRejectReMatch", r); }
  Done SendMessageConnectReMatch(Request r) { return ask<void>("SendMessageConnectReMatch", r); }

 private:
  struct Call {
    std::int32_t method;
    std::function<void(const records::Bytes& frame)> answer;
    std::function<void(const RpcError&)> fail;
  };
  template <class Result, class Argument>
  rt::Reply<Result> ask(std::string_view method, const Argument& argument);
  void read(const records::Bytes& frame);
  void hear(std::int32_t method, const records::Bytes& frame);
  void end(const RpcError& why);

  IGameHubReceiver& receiver_;
  net::Link link_;
  Done connected_, disconnected_;
  std::map<std::int32_t, Call> calls_;  // waiting for an answer
  std::int32_t last_id_ = 0;
  bool open_ = false, hung_up_ = false;
};

template <class Result, class Argument>
rt::Reply<Result> GameHubClient::ask(std::string_view method, const Argument& argument) {
  const rt::Reply<Result> reply;
  if (!open_) {
    reply.fail(RpcError(14, "There is no connection"));
    return reply;
  }
  const std::int32_t id = ++last_id_, number = records::method_id(method);
  const auto answer = [reply](const records::Bytes& frame) {
    if constexpr (std::is_void_v<Result>) reply.give();
    else if (auto call = records::read_pack<records::HubCall<Result>>(frame)) reply.give(std::move(call->argument));
    else reply.fail(RpcError(13, "The answer can't be read"));
  };
  calls_.emplace(id, Call{number, answer, [reply](const RpcError& error) { reply.fail(error); }});
  link_.send(records::write_pack(records::HubCall<Argument>{id, number, argument}));
  return reply;
}

}  // namespace game
