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

// Carries the message in runtime_error, so a handler for std::exception can still log it with
// what(), while code that must tell failures apart reads status. GameHubClient itself creates two
// of these: 14 when it isn't connected and 13 when an answer can't be decoded.
struct RpcError : std::runtime_error {
  RpcError(int status, const std::string& message) : runtime_error(message), status(status) {}
  int status;                // gRPC status code
  std::string name() const;  // for example "Unavailable"
};

// Each function is pure virtual, so a receiver has to implement the whole set. Message is a
// reference, not a copy: a receiver that needs the data after the callback returns has to copy it.
struct IGameHubReceiver {
  using Message = const records::MessageResponse&;
  virtual void OnJoin(Message) = 0;
  virtual void OnFirstTimeJoin(Message) = 0;
  virtual void OnLeave(Message) = 0;
  virtual void OnSendMessage(Message) = 0;
  virtual void OnSendChatMessage(const std::string& text) = 0;
  virtual void OnSendMessageBothReadyDelivery(Message) = 0;
  virtual void OnSendMessageSelfReadyDelivery(Message) = 0;
  virtual void OnSendMessageDeliveryOutCome(Message) = 0;
  virtual void OnMatchOverMessage(Message) = 0;
  virtual void OnMatchCompleteSpecial(Message) = 0;
  virtual void OnSentSelfGameState(Message) = 0;
  virtual void OnSendDeliverySelected(Message) = 0;
  virtual void OnSendShotSelected(Message) = 0;
  virtual void OnConnectedRematchServer(Message) = 0;
  virtual void OnConnectRematchServer(Message) = 0;
  virtual void OnReMatchConfomation(Message) = 0;
  virtual void OnRejectRematch(Message) = 0;

 protected:
  // Protected and not virtual: nobody can delete a receiver through this interface, which fits the
  // client, as it only borrows the receiver.
  ~IGameHubReceiver() = default;
};

class GameHubClient {
 public:
  using Request = const records::MessageRequest&;
  using ResponseReply = rt::Reply<records::MessageResponse>;
  using Completion = rt::Reply<>;

  // Connects at once. The receiver must outlive the client, and gets no calls after the client's destruction.
  GameHubClient(const std::string& host, int port, IGameHubReceiver& receiver, net::HubOptions options = {});
  ~GameHubClient();
  Completion WaitForConnect() const { return connected_; }
  Completion WaitForDisconnect() const { return disconnected_; }   // no matter which side closed it
  bool was_closed_by_server() const { return closed_by_server_; }  // the server's machine closed the connection
  void DisposeAsync();

  // The result type decides what the caller learns. The two joins deliver a decoded
  // MessageResponse, whereas a Completion only says that the server has answered.
  ResponseReply JoinAsync(Request r) { return send_call<records::MessageResponse>("JoinAsync", r); }
  ResponseReply FirstTimeJoinAsync(Request r) { return send_call<records::MessageResponse>("FirstTimeJoinAsync", r); }
  Completion LeaveAsync(Request r) { return send_call<void>("LeaveAsync", r); }
  Completion SendMessageAsync(Request r) { return send_call<void>("SendMessageAsync", r); }
  Completion SendMessageReadyDeliveryAsync(Request r) { return send_call<void>("SendMessageReadyDeliveryAsync", r); }
  Completion SendMessageDeliveryOutComeAsync(Request r) {
    return send_call<void>("SendMessageDeliveryOutComeAsync", r);
  }
  Completion SendGameStateAsync(Request r) { return send_call<void>("SendGameStateAsync", r); }
  Completion SendChatMessageAsync(const std::string& text) {
    return send_call<void>("SendChatMessageAsync", records::Text(text));
  }
  Completion GenerateException(const std::string& text) {
    return send_call<void>("GenerateException", records::Text(text));
  }
  // The string is the input of records::method_id and so determines the number that is sent.
  // Renaming the C++ method is harmless, but the string has to keep its spelling.
  Completion SendMessageDeliverySlected(Request r) { return send_call<void>("SendMessageDeliverySlected", r); }
  Completion SendMessageShotSelected(Request r) { return send_call<void>("SendMessageShotSelected", r); }
  Completion SendGameCompleteSpecial(Request r) { return send_call<void>("SendGameCompleteSpecial", r); }
  Completion SendMessagePlayRematch(Request r) { return send_call<void>("SendMessagePlayRematch", r); }
  Completion SendMessageRematchConfomation(Request r) { return send_call<void>("SendMessageRematchConfomation", r); }
  Completion SendMessageRejectReMatch(Request r) { return send_call<void>("SendMessageRejectReMatch", r); }
  Completion SendMessageConnectReMatch(Request r) { return send_call<void>("SendMessageConnectReMatch", r); }

 private:
  // The two closures hide the result type, which lets calls with different answers share one map.
  struct Call {
    std::int32_t method;
    std::function<void(const records::Bytes& frame)> answer;
    std::function<void(const RpcError&)> fail;
  };
  template <class Result, class Argument>
  rt::Reply<Result> send_call(std::string_view method, const Argument& argument);
  void handle_frame(const records::Bytes& frame);
  void handle_broadcast(std::int32_t method, const records::Bytes& frame);
  void end_connection(const RpcError& reason);

  IGameHubReceiver& receiver_;
  net::Link link_;
  Completion connected_, disconnected_;
  std::map<std::int32_t, Call> calls_;  // waiting for an answer
  // Incremented before use, so the first call gets 1, the next 2.
  std::int32_t last_id_ = 0;
  bool is_open_ = false, closed_by_server_ = false;
};

template <class Result, class Argument>
rt::Reply<Result> GameHubClient::send_call(std::string_view method, const Argument& argument) {
  // Copies of a Reply share one outcome: the caller gets this one, the closures below keep theirs,
  // and resolving or failing any of them completes the call.
  const rt::Reply<Result> reply;
  // Refused before an id is taken or an entry is stored. The caller gets a reply that has already
  // failed, not an exception from this function.
  if (!is_open_) {
    reply.fail(RpcError(14, "There is no connection"));
    return reply;
  }
  const std::int32_t id = ++last_id_, number = records::method_id(method);
  // Captures reply by value because this function has long returned when the answer arrives. For a
  // void result the frame isn't decoded at all.
  const auto answer = [reply](const records::Bytes& frame) {
    if constexpr (std::is_void_v<Result>) reply.resolve();
    else if (auto call = records::read_pack<records::HubCall<Result>>(frame)) reply.resolve(std::move(call->argument));
    else reply.fail(RpcError(13, "The answer can't be read"));
  };
  // Stored before the send, so that the entry exists however early the answer comes. The id is the
  // key that leads from an answer back to its caller.
  calls_.emplace(id, Call{number, answer, [reply](const RpcError& error) { reply.fail(error); }});
  link_.send(records::write_pack(records::HubCall<Argument>{id, number, argument}));
  return reply;
}

}  // namespace game
