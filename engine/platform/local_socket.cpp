#include "engine/platform/local_socket.hpp"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <filesystem>
#include <utility>

#include "engine/runtime/errors.hpp"

namespace rt {
namespace {

constexpr std::size_t max_line_bytes = 1 << 20;

// A socket's path is limited to about a hundred characters. Longer ones are reached through their open folder.
struct Address {
  sockaddr_un socket_address{};
  int folder = -1;
  explicit Address(const std::string& path) {
    socket_address.sun_family = AF_UNIX;
    std::string name = path;
    if (name.size() >= sizeof socket_address.sun_path) {
      const std::filesystem::path full_path(path);
      folder = ::open(full_path.parent_path().c_str(), O_PATH | O_DIRECTORY | O_CLOEXEC);
      name = "/proc/self/fd/" + std::to_string(folder) + "/" + full_path.filename().string();
    }
    name.copy(socket_address.sun_path, sizeof socket_address.sun_path - 1);
  }
  ~Address() {
    if (folder >= 0) ::close(folder);
  }
  const sockaddr* address() const { return reinterpret_cast<const sockaddr*>(&socket_address); }
};

int make_socket() { return ::socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0); }
void make_non_blocking(int socket) { ::fcntl(socket, F_SETFL, O_NONBLOCK); }

bool is_same_user(int socket) {
  ucred peer{};
  socklen_t size = sizeof peer;
  return ::getsockopt(socket, SOL_SOCKET, SO_PEERCRED, &peer, &size) == 0 && peer.uid == ::getuid();
}

}  // namespace

LocalSocket& LocalSocket::operator=(LocalSocket&& other) noexcept {
  std::swap(socket_, other.socket_);
  std::swap(received_, other.received_);
  std::swap(unsent_, other.unsent_);
  return *this;
}
LocalSocket::~LocalSocket() { close(); }
void LocalSocket::close() {
  if (socket_ >= 0) ::close(std::exchange(socket_, -1));
}

LocalSocket LocalSocket::connect(const std::string& path) {
  LocalSocket line(make_socket());
  make_non_blocking(line.socket_);  // not even for a listener that is too busy to accept anybody
  const Address address(path);
  if (::connect(line.socket_, address.address(), sizeof address.socket_address) != 0 || !is_same_user(line.socket_))
    return {};
  return line;
}

void LocalSocket::send_line(std::string_view text) {
  if (!is_open()) return;
  unsent_.append(text).append("\n");
  flush();
}
void LocalSocket::flush() {
  while (is_open() && !unsent_.empty()) {
    const auto sent = ::send(socket_, unsent_.data(), unsent_.size(), MSG_NOSIGNAL);
    if (sent > 0) unsent_.erase(0, std::size_t(sent));
    else if (sent < 0 && errno == EINTR) continue;
    else if (sent < 0 && errno == EAGAIN && unsent_.size() < max_line_bytes) return;  // the next call continues
    else return close();
  }
}

std::vector<std::string> LocalSocket::receive_lines() {
  flush();
  char bytes[4096];
  bool is_closed = false;
  while (is_open() && !is_closed) {
    const auto size = ::recv(socket_, bytes, sizeof bytes, 0);
    if (size > 0) received_.append(bytes, std::size_t(size));
    else if (size < 0 && errno == EINTR) continue;
    else if (size < 0 && errno == EAGAIN) break;
    else is_closed = true;
    if (received_.size() > max_line_bytes) is_closed = true;
  }
  std::vector<std::string> lines;
  std::size_t line_start = 0;
  for (std::size_t end; (end = received_.find('\n', line_start)) != received_.npos; line_start = end + 1)
    lines.push_back(received_.substr(line_start, end - line_start));
  received_.erase(0, line_start);
  if (is_closed) close();
  return lines;
}

LocalSocketListener::LocalSocketListener(std::string path) : path_(std::move(path)) {
  std::filesystem::create_directories(std::filesystem::path(path_).parent_path());
  lock_ = ::open((path_ + ".lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);  // released when its process ends
  if (lock_ < 0) throw RefusedState(path_ + ".lock can't be written: " + std::strerror(errno));
  try {
    if (::flock(lock_, LOCK_EX | LOCK_NB) != 0) throw RefusedState(path_ + ": somebody listens there already");
    ::unlink(path_.c_str());  // left by a killed process
    socket_ = make_socket();
    const Address address(path_);
    const auto mask = ::umask(0177);
    const bool bound = ::bind(socket_, address.address(), sizeof address.socket_address) == 0;
    ::umask(mask);
    if (!bound || ::listen(socket_, 64) != 0) throw RefusedState(path_ + ": can't listen there");
  } catch (...) {
    close();
    throw;
  }
  make_non_blocking(socket_);
}
LocalSocketListener::~LocalSocketListener() {
  ::unlink(path_.c_str());
  close();
}
void LocalSocketListener::close() {
  for (const int file : {socket_, lock_})
    if (file >= 0) ::close(file);
}

std::vector<LocalSocket> LocalSocketListener::accept() {
  std::vector<LocalSocket> lines;
  for (int accepted; (accepted = ::accept4(socket_, nullptr, nullptr, SOCK_CLOEXEC | SOCK_NONBLOCK)) >= 0;) {
    LocalSocket line(accepted);
    if (is_same_user(accepted)) lines.push_back(std::move(line));
  }
  return lines;
}

}  // namespace rt
