/*
 * Carries newline-ended text over Unix sockets that never block, and drops a peer whose user id
 * differs. What the kernel doesn't take yet waits in out_, and a line that hasn't fully arrived
 * waits in in_; say() and heard() both push waiting output on. A line that fails just stops being
 * open. Whoever holds the lock file owns the socket file beside it.
 */
#include "engine/platform/user_line.hpp"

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

constexpr std::size_t longest_line = 1 << 20;

// A socket's path is limited to about a hundred characters. Longer ones are reached through their open folder.
struct Address {
  sockaddr_un at{};
  int folder = -1;
  explicit Address(const std::string& path) {
    at.sun_family = AF_UNIX;
    std::string name = path;
    if (name.size() >= sizeof at.sun_path) {
      const std::filesystem::path whole(path);
      folder = ::open(whole.parent_path().c_str(), O_PATH | O_DIRECTORY | O_CLOEXEC);
      name = "/proc/self/fd/" + std::to_string(folder) + "/" + whole.filename().string();
    }
    name.copy(at.sun_path, sizeof at.sun_path - 1);
  }
  // The path may lead through this descriptor, so an Address must outlive the bind() or connect()
  // that uses it.
  ~Address() {
    if (folder >= 0) ::close(folder);
  }
  const sockaddr* address() const { return reinterpret_cast<const sockaddr*>(&at); }
};

int make_socket() { return ::socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0); }
void never_wait(int socket) { ::fcntl(socket, F_SETFL, O_NONBLOCK); }

bool same_user(int socket) {
  ucred other{};
  socklen_t size = sizeof other;
  return ::getsockopt(socket, SOL_SOCKET, SO_PEERCRED, &other, &size) == 0 && other.uid == ::getuid();
}

}  // namespace

// After the swap `other` holds the old socket and closes it when destroyed. The move constructor
// hands over -1 this way.
UserLine& UserLine::operator=(UserLine&& other) noexcept {
  std::swap(socket_, other.socket_), std::swap(in_, other.in_), std::swap(out_, other.out_);
  return *this;
}
UserLine::~UserLine() { close(); }
void UserLine::close() {
  if (socket_ >= 0) ::close(std::exchange(socket_, -1));
}

UserLine UserLine::call(const std::string& path) {
  UserLine line(make_socket());
  never_wait(line.socket_);  // not even for a listener that is too busy to accept anybody
  const Address address(path);
  if (::connect(line.socket_, address.address(), sizeof address.at) != 0 || !same_user(line.socket_)) return {};
  return line;
}

void UserLine::say(std::string_view text) {
  if (!open()) return;
  out_.append(text).append("\n");
  flush();
}
void UserLine::flush() {
  while (open() && !out_.empty()) {
    // Without MSG_NOSIGNAL, a peer that has gone would end the process with SIGPIPE.
    const auto sent = ::send(socket_, out_.data(), out_.size(), MSG_NOSIGNAL);
    if (sent > 0) out_.erase(0, std::size_t(sent));
    else if (sent < 0 && errno == EINTR) continue;
    else if (sent < 0 && errno == EAGAIN && out_.size() < longest_line) return;  // the next call continues
    else return close();
  }
}

std::vector<std::string> UserLine::heard() {
  flush();
  char bytes[4096];
  bool ended = false;
  while (open() && !ended) {
    const auto size = ::recv(socket_, bytes, sizeof bytes, 0);
    if (size > 0) in_.append(bytes, std::size_t(size));
    else if (size < 0 && errno == EINTR) continue;
    else if (size < 0 && errno == EAGAIN) break;
    else ended = true;
    if (in_.size() > longest_line) ended = true;
  }
  std::vector<std::string> lines;
  std::size_t at = 0;
  // From "a\nb\nc" come a and b, while c stays in in_ for the next call.
  for (std::size_t end; (end = in_.find('\n', at)) != in_.npos; at = end + 1) lines.push_back(in_.substr(at, end - at));
  in_.erase(0, at);
  // Only now, so that lines sent just before the peer left are still returned.
  if (ended) close();
  return lines;
}

UserLineListener::UserLineListener(std::string path) : path_(std::move(path)) {
  std::filesystem::create_directories(std::filesystem::path(path_).parent_path());
  lock_ = ::open((path_ + ".lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);  // released when its process ends
  if (lock_ < 0) throw RefusedState(path_ + ".lock can't be written: " + std::strerror(errno));
  try {
    // The lock comes before unlink(): otherwise a second program would remove the socket file of a
    // running listener.
    if (::flock(lock_, LOCK_EX | LOCK_NB) != 0) throw RefusedState(path_ + ": somebody listens there already");
    ::unlink(path_.c_str());  // left by a killed process
    socket_ = make_socket();
    const Address address(path_);
    // Gives the socket file mode 0600, for its owner alone. The mask belongs to the whole process,
    // so it is put back at once.
    const auto mask = ::umask(0177);
    const bool bound = ::bind(socket_, address.address(), sizeof address.at) == 0;
    ::umask(mask);
    if (!bound || ::listen(socket_, 64) != 0) throw RefusedState(path_ + ": can't listen there");
  } catch (...) {
    // A constructor that throws runs no destructor, so both files are closed here.
    close();
    throw;
  }
  never_wait(socket_);
}
// Unlinks while the lock is still held, so this can't hit the file of a successor.
UserLineListener::~UserLineListener() {
  ::unlink(path_.c_str());
  close();
}
void UserLineListener::close() {
  for (const int file : {socket_, lock_})
    if (file >= 0) ::close(file);
}

std::vector<UserLine> UserLineListener::accept() {
  std::vector<UserLine> lines;
  for (int one; (one = ::accept4(socket_, nullptr, nullptr, SOCK_CLOEXEC | SOCK_NONBLOCK)) >= 0;) {
    // Owns the socket before the check, so a stranger's is closed at the end of this round.
    UserLine line(one);
    if (same_user(one)) lines.push_back(std::move(line));
  }
  return lines;
}

}  // namespace rt
