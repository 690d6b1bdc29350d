// Two clients for servers that speak in frames over TCP, besides the one for matchmaking. Derived classes override the
// callbacks.
#pragma once
#include "engine/engine.hpp"
#include "engine/net/net.hpp"
#include "game/club/servers/message_queues.hpp"
#include "game/club/servers/server_address.hpp"

namespace game {

namespace PalvenorNetworkClient {

class TcpSocketClient : public Object, protected MessageQueues {  // common base of both clients
 public:
  bool _isClientConnected = false;
  bool _networkUnreachable = false;  // no answer, or the link was lost

  // ---- promised: the game itself calls none of these
  // Handles complete frames that were received in another way.
  void HandleByteMessage(int size, const std::string& bytes);

 protected:
  explicit TcpSocketClient(std::string name) : name_(std::move(name)) {}
  virtual void OnReceived(const std::string& /*payload*/) {}
  virtual void OnConnected() {}
  virtual void OnDisConnected() {}
  virtual void OnUnableToConnectServer(const std::string& /*error*/) {}

  void open_link(const std::string& host, int port);
  bool transmit(const std::string& message);
  void close_link();
  virtual void on_refused(const std::string& reason);
  virtual void on_lost(const std::string& reason) = 0;
  virtual void on_frame_too_long(const std::string& header) = 0;  // a frame of more than 2048 bytes

 private:
  std::string name_;
  net::Link link_;
};

// For a server from the settings.
class TcpSocketManager : public TcpSocketClient {
 public:
  TcpSocketManager() : TcpSocketClient("TcpSocketManager, ") {}
  virtual void AssignServerInfo(const Server& server);
  virtual void Connect();
  virtual bool Send(const std::string& message);  // false: not connected
  virtual void Disconnect();
  virtual void DisoccectSafely();  // disconnects and reconnects; queued messages are kept
  virtual void StopServer() { Disconnect(); }

 protected:
  virtual void OnSentStatus(bool /*status*/, int /*eventID*/, const std::string& /*message*/) {}
  void on_lost(const std::string& reason) override;
  void on_frame_too_long(const std::string& header) override;

 private:
  static Task<> reconnect_later(Ref<TcpSocketManager> self);
  Server server_;
};

// For a game server at a given address.
class TcpSocketManagerGameServer : public TcpSocketClient {
 public:
  bool GameServerIsON = false;

  TcpSocketManagerGameServer() : TcpSocketClient("TcpSocketManagergameServer,") {}
  virtual void AssignPort(const std::string& ip, int port);
  virtual void Connect();
  virtual bool Send(const std::string& message);
  virtual void Disconnect();
  virtual void DisconnectOnError(const std::string& source);  // queued messages are kept for the next connection
  void StopServer() { Disconnect(); }
  void ResetvariableReconnect(bool queues, const std::string& source);
  using MessageQueues::ResetQueue;

 protected:
  virtual void OnSentStatus(bool /*status*/, const std::string& /*frame*/) {}
  // Frames of the older format, which begin with their length in digits.
  virtual void PerformByteOperation(const std::string& bytes);
  void OnReceived(const std::string& payload) override { _receiveQueue.push_back(payload); }
  void on_lost(const std::string& reason) override;
  void on_frame_too_long(const std::string& header) override;

 private:
  std::string ip_ = "127.0.0.1";
  int port_ = 5000;
};

}  // namespace PalvenorNetworkClient

}  // namespace game
