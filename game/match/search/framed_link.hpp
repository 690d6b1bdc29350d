// TcpSocketManagerZoneServer: a link to a server that speaks in frames. It retries until the server answers, sends at
// most one frame per game frame, and queues what arrives. Derived classes define the messages.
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
  bool ZoneServerIsON = false;  // a session is active, even while connecting is retried
  bool _isClientConnected = false;
  bool _isClientSentFirstMessage = false;         // after that, connecting isn't retried
  bool _networkUnreachable = false;               // the link was lost since the last check
  bool shoulGoToMainMenuUnableToConnect = false;  // all attempts to connect have failed
  bool isForcefullyCanceled = false;              // the session was abandoned

  void StopServer();  // also removes all requests

 protected:
  static constexpr int max_retries = 6;

  virtual void OnConnected() {}
  virtual void OnDisConnected() {}
  virtual void OnUnableToConnectServer(const std::string& /*error*/) {}
  virtual void OnSentStatus(bool /*status*/, const std::string& /*message*/) {}

  void AssignServerInfo(const Server& server);  // starts a session
  void Connect();
  bool Send(const std::string& message);  // false: not connected, or already called in this game frame
  void Disconnect();                      // ends the session
  void Resetvariable();
  void StopWatching() { ctx.request_stop(); }  // no further attempts to connect

 private:
  static Task<> retry_until_connected(Ref<TcpSocketManagerZoneServer> self, std::stop_token stopped);
  void close();
  net::Link link;
  Server server;
  std::stop_source ctx;
  int _retryConnectCounter = 0;
  std::uint64_t last_send_frame_ = 0;  // game frame
  bool connecting_ = false;
};

}  // namespace PalvenorNetworkClient

}  // namespace game
