// TcpSocketManagerZoneServer: the link to a server that speaks in frames: connects, again and again if nobody answers,
// sends one frame at a time, and keeps what arrives until it is asked for. Who derives from it decides what is said.
#pragma once
#include <stop_token>

#include "engine/engine.hpp"
#include "engine/net/net.hpp"
#include "game/club/servers/message_queues.hpp"
#include "game/club/servers/server_address.hpp"
#include "records/record.hpp"

namespace game {

namespace PalvenorNetworkClient {

class TcpSocketManagerZoneServer : public Component, protected MessageQueues {
 public:
  bool ZoneServerIsON = false;  // a session is on; it stays so while connecting is tried again
  bool _isClientConnected = false;
  bool _isClientSentFirstMessage = false;         // from then on nobody connects again
  bool _networkUnreachable = false;               // the link was lost since somebody last looked
  bool shoulGoToMainMenuUnableToConnect = false;  // nobody answers, and no further attempt follows
  bool isForcefullyCanceled = false;              // the session was abandoned

  void StopServer();  // also forgets all requests

 protected:
  static constexpr int last_retry = 6;

  virtual void OnConnected() {}
  virtual void OnDisConnected() {}
  virtual void OnUnableToConnectServer(const std::string& /*error*/) {}
  virtual void OnSentStatus(bool /*status*/, const std::string& /*message*/) {}

  void AssignServerInfo(const Server& server);  // begins a session
  void Connect();
  bool Send(const std::string& message);  // false: not connected, or one has left in this frame
  void Disconnect();                      // the session ends
  void Resetvariable();
  void StopWatching() { ctx.request_stop(); }  // no further attempt to connect

 private:
  static Task<> watch(Ref<TcpSocketManagerZoneServer> self, std::stop_token stopped);
  void close();
  net::Link listener;
  Server server;
  std::stop_source ctx;
  int _retryConnectCounter = 0;
  std::uint64_t sent_in_ = 0;  // frame
  bool connecting_ = false;
};

}  // namespace PalvenorNetworkClient

}  // namespace game
