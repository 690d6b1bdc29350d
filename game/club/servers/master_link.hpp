// PalvenorClientNetworkManager: the one link to the master server: a WebSocket. It is opened when something has to be
// sent, and closed after three minutes of silence. What is sent while it is down waits in order.
#pragma once
#include <deque>
#include <map>

#include "engine/net/net.hpp"
#include "game/club/servers/server_requests.hpp"

namespace game {

enum class ERROR { NOINTERNET, DISCONNECTED_RECONNETING, REQUEST_ERROR, FORECFULLY_DISCONNECTED };

class PalvenorClientNetworkManager : public std::enable_shared_from_this<PalvenorClientNetworkManager> {
 public:
  std::function<void()> OnClientConnected, OnClientDisconnected;
  std::function<void(ERROR, const std::string&)> OnConnectError;
  net::Ms ConnectTimeout = 5s;

  ~PalvenorClientNetworkManager() { StopCheckingLivelyness(); }
  void RegisterHost(const std::string& host, std::uint32_t port);  // forgets what still waits
  void InitServer(std::function<void()> connected, std::function<void()> disconnected,
                  std::function<void(ERROR, const std::string&)> failed);
  void Connect();  // unless it is open, or opening
  void Reconnect();
  void CloseConn();  // from now on losses are no news, until the next RegisterHost
  Task<> ShutDown();
  void Dispose();
  void SendMessage(const Message& message);
  std::string GetUrl() const;
  bool IsOpen() const { return open_; }
  bool IsConnecting() const { return webSocket_ && !open_; }

  // The body of whatever comes back, an error page too; nothing if nobody answers.
  void GetHttpRequest(const std::string& url, std::function<void(const std::optional<std::string>&)> done);

 private:
  void OnOpen();
  void OnClosed(const net::End& end);
  void OnError(const std::string& text);
  void OnBinaryMessageReceived(const Bytes& frame);
  Task<> CheckLivelyNess(std::stop_token stopped);
  void StopCheckingLivelyness() { checkLivelyNess_.request_stop(); }

  ServerHost _serverHost;
  std::map<int, net::Link> sockets_;  // those that the game has closed stay until their end is heard
  int webSocket_ = 0;                 // the one in use; 0: none
  bool open_ = false;
  bool broken_ = false;  // it was in use, and is being opened again
  std::deque<Message> sendQueue;
  std::stop_source checkLivelyNess_;
  Real LastMessageReceived{0};
  bool isForcefullyDisconnected = false, disposedValue = false;
};

}  // namespace game
