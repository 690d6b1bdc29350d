#include <unistd.h>

#include <array>
#include <cstdio>
#include <fstream>
#include <sstream>

#include "engine/net/sockets.hpp"

namespace net {

static std::string kernel_notation(const tcp::endpoint& end) {  // "0100007F:1F90"
  std::array<char, 16> text{};
  std::snprintf(text.data(), text.size(), "%08X:%04X", htonl(end.address().to_v4().to_uint()), unsigned(end.port()));
  return text.data();
}

// TCP doesn't tell who is calling, but the system lists the owner of each socket. A client that isn't listed has closed
// its socket, or uses an IPv6 one, as no game does.
bool belongs_to_other_user(const tcp::endpoint& local, const tcp::endpoint& peer) {
  if (!local.address().is_v4() || !local.address().is_loopback()) return false;  // other machines call there, too
  const std::string socket = " " + kernel_notation(peer) + " " + kernel_notation(local) + " ";
  std::ifstream table("/proc/net/tcp");
  for (std::string line; std::getline(table, line);) {
    if (line.find(socket) == line.npos) continue;
    std::istringstream columns(line);
    std::string user;
    for (int i = 0; i < 8; ++i) columns >> user;  // the eighth column
    return user != std::to_string(::geteuid());
  }
  return true;
}

}  // namespace net
