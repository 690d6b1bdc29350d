// A caller who says nothing costs a file descriptor and a few microseconds, and delays nobody. So a crowd of silent
// callers doesn't hold up those who have something to say.
#pragma once
#include <functional>
#include <memory>

namespace net {

// Accepts connections on this socket, on its own thread, and passes on those that speak. Destroying it closes the
// socket and frees the port.
// If too many callers are silent, the one that has been silent for longest is closed. From another machine at most a
// hundred callers a second are passed on: it is one player, or an attack.
class EpollAcceptor {
 public:
  using OnCaller = std::function<void(int caller)>;
  EpollAcceptor(int listening_socket, OnCaller on_caller);
  ~EpollAcceptor();
  EpollAcceptor(const EpollAcceptor&) = delete;
  struct Port;

 private:
  std::unique_ptr<Port> port_;
};

}  // namespace net
