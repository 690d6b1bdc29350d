// Lines of text between two programs of the same user on this machine. Nobody else can open one. Nothing here blocks.
//    auto line = LocalSocket::connect(path);   line.send_line("state");   for (auto& text : line.receive_lines()) ...
#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace rt {

class LocalSocket {
 public:
  LocalSocket() = default;
  explicit LocalSocket(int socket) : socket_(socket) {}
  LocalSocket(LocalSocket&& other) noexcept { *this = std::move(other); }
  LocalSocket& operator=(LocalSocket&& other) noexcept;
  ~LocalSocket();
  static LocalSocket connect(const std::string& path);  // not open if nobody listens there

  bool is_open() const { return socket_ >= 0; }  // until the other end has gone, in whatever way
  void send_line(std::string_view line);
  std::vector<std::string> receive_lines();  // whole lines since the last call

 private:
  void flush();
  void close();
  int socket_ = -1;
  std::string received_, unsent_;
};

class LocalSocketListener {
 public:
  explicit LocalSocketListener(std::string path);  // throws if another program listens there
  ~LocalSocketListener();
  LocalSocketListener(const LocalSocketListener&) = delete;
  std::vector<LocalSocket> accept();  // new ones since the last call

 private:
  void close();
  std::string path_;
  int socket_ = -1, lock_ = -1;
};

}  // namespace rt
