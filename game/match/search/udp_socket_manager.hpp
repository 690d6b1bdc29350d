// Two clients for servers that speak in datagrams. Derived classes override the callbacks.
#pragma once
#include "engine/engine.hpp"
#include "engine/net/net.hpp"
#include "game/club/servers/message_queues.hpp"

namespace game {

namespace PalvenorNetworkClient {

// One frame per datagram, passed on as it arrives.
class UdpSocketManagerGameServer : public Object {
 public:
  bool _isClientConnected = false;

  virtual void AssignPort(const std::string& ip, int port);
  virtual void Connect();
  virtual bool Send(const std::string& message);  // false: not connected
  virtual void Disconnect(const std::string& source);
  void StopServer(const std::string& source) { Disconnect(source); }

 protected:
  virtual void OnReceived(const std::string& /*payload*/) {}
  virtual void OnConnected() {}
  virtual void OnDisConnected(const std::string& /*source*/) {}
  virtual void OnUnableToConnectServer(const std::string& /*error*/) {}
  virtual void OnSentStatus(bool /*status*/, const std::string& /*message*/) {}

 private:
  void receive(const std::string& datagram);
  std::string ip_ = "127.0.0.1";
  int port_ = 5000;
  net::Link link_;
};

// Queues datagrams in both directions: until the port is open, and until the game reads them.
class UdpSocketManager : public Object, protected MessageQueues {
 public:
  virtual void AssignPort(const std::string& ip, int port);
  void Connect();  // reconnects if connected; queued messages are lost
  bool Send(const std::string& data);
  void Disconnect();
  void StopServer() { Disconnect(); }
  int GetListenPort() const { return client_.port; }  // local port; 0 before it is known
  bool IsInitializationCompleted() const { return GetListenPort() > 0; }

 protected:
  virtual void OnReceived(const std::string& /*payload*/) {}
  virtual void OnConnected() {}
  virtual void OnUnableToConnectServer(const std::string& /*error*/) {}
  void HandleMessageByte(const std::string& datagram);  // passes on the payload of one complete frame

 private:
  static Task<> open(Ref<UdpSocketManager> self, int connection);
  std::string ip_;
  int port_ = 0;
  int connection_number_ = 0;
  net::Datagrams client_;
};

}  // namespace PalvenorNetworkClient

}  // namespace game
