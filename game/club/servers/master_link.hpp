// PalvenorClientNetworkManager: the WebSocket connection to the master server. It opens when a request must be sent,
// and closes after three minutes without messages. While it is down, requests wait in a queue.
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
  void RegisterHost(const std::string& host, std::uint32_t port);  // clears the queue
  void InitServer(std::function<void()> on_connected, std::function<void()> on_disconnected,
                  std::function<void(ERROR, const std::string&)> on_error);
  void Connect();  // does nothing if the connection is open or opening
  void Reconnect();
  void CloseConn();  // lost connections aren't reported from now on, until the next RegisterHost
  Task<> ShutDown();
  void Dispose();
  void SendMessage(const Message& message);
  std::string GetUrl() const;
  bool IsOpen() const { return is_open_; }
  bool IsConnecting() const { return webSocket_ && !is_open_; }
  bool IsDown() const { return has_host() && !is_open_; }  // requests wait in the queue

  // `on_done` receives the body of any reply, even of an error page; empty if nobody answers.
  void GetHttpRequest(const std::string& url, std::function<void(const std::optional<std::string>&)> on_done);

 private:
  bool has_host() const { return !_serverHost.IP.empty() || !_serverHost.DomainName.empty(); }  // not in offline games
  void OnOpen();
  void OnClosed(const net::End& end);
  void OnError(const std::string& text);
  void OnBinaryMessageReceived(const Bytes& frame);
  Task<> CheckLivelyNess(std::stop_token stop_token);
  void StopCheckingLivelyness() { checkLivelyNess_.request_stop(); }

  ServerHost _serverHost;
  std::map<int, net::Link> sockets_;  // includes connections that are still closing
  int webSocket_ = 0;                 // the current connection; 0: none
  bool is_open_ = false;
  bool is_reopening_ = false;  // the connection broke and is being reopened
  std::deque<Message> sendQueue;
  std::optional<Message> last_change_;  // that was sent, until the next connection
  std::stop_source checkLivelyNess_;
  RealTime LastMessageReceived{0};
  bool isForcefullyDisconnected = false, disposedValue = false;
};

}  // namespace game
