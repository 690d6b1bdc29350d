// Who calls and says nothing takes a file of this process and a few microseconds, and hears nobody. So a crowd of
// silent callers doesn't keep those waiting who have something to say.
#pragma once
#include <functional>
#include <memory>

namespace net {

// Takes in whoever calls this socket, and hands on those who speak, on a thread of its own. It closes the socket when
// it is destroyed: then the port is free. If too many are silent, who has been so for longest must go. From another
// machine a hundred a second may speak: it is one player, or an attack.
class Porter {
 public:
  using Speaks = std::function<void(int caller)>;
  Porter(int listening, Speaks speaks);
  ~Porter();
  Porter(const Porter&) = delete;
  struct Hall;

 private:
  std::unique_ptr<Hall> hall_;
};

}  // namespace net
