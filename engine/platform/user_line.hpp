// Lines of text between two programs of the same user on this machine. Nobody else can open one. Nothing here blocks.
//    auto line = UserLine::call(path);      line.say("state");      for (auto& text : line.heard()) ...
#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace rt {

class UserLine {
 public:
  UserLine() = default;
  explicit UserLine(int socket) : socket_(socket) {}
  UserLine(UserLine&& other) noexcept { *this = std::move(other); }
  UserLine& operator=(UserLine&& other) noexcept;
  ~UserLine();
  static UserLine call(const std::string& path);  // not open if nobody listens there

  bool open() const { return socket_ >= 0; }  // until the other end has gone, in whatever way
  void say(std::string_view line);
  std::vector<std::string> heard();  // whole lines since the last call

 private:
  void flush();
  void close();
  int socket_ = -1;
  std::string in_, out_;
};

class UserLineListener {
 public:
  explicit UserLineListener(std::string path);  // throws if another program listens there
  ~UserLineListener();
  UserLineListener(const UserLineListener&) = delete;
  std::vector<UserLine> accept();  // new ones since the last call

 private:
  void close();
  std::string path_;
  int socket_ = -1, lock_ = -1;
};

}  // namespace rt
