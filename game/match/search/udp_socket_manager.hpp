// Two clients for servers that speak in datagrams. A program that needs one derives from it and says what is to happen.
#pragma once
#include "engine/engine.hpp"
#include "engine/net/net.hpp"
#include "game/club/servers/message_queues.hpp"

namespace game {

namespace PalvenorNetworkClient {

// One frame a datagram, handed on as it comes.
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
  net::Link listener_;
};

// Datagrams wait on both sides: for the port to be had, and for somebody to ask.
class UdpSocketManager : public Object, protected MessageQueues {
 public:
  virtual void AssignPort(const std::string& ip, int port);
  void Connect();  // anew, if it was connected; what waited to be sent is lost
  bool Send(const std::string& data);
  void Disconnect();
  void StopServer() { Disconnect(); }
  int GetListenPort() const { return client_.port; }  // of this side; 0 before it has one
  bool IsInitializationCompleted() const { return GetListenPort() > 0; }

 protected:
  virtual void OnReceived(const std::string& /*payload*/) {}
  virtual void OnConnected() {}
  virtual void OnUnableToConnectServer(const std::string& /*error*/) {}
  void HandleMessageByte(const std::string& datagram);  // hands on its payload, if it is one whole frame

 private:
  static Task<> open(Ref<UdpSocketManager> self, int connection);
  std::string ip_;
  int port_ = 0;
  int connections_ = 0;
  net::Datagrams client_;
};

}  // namespace PalvenorNetworkClient

}  // namespace game
