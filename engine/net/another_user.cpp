#include <unistd.h>

#include <array>
#include <cstdio>
#include <fstream>
#include <sstream>

#include "engine/net/sockets.hpp"

namespace net {

static std::string as_listed(const tcp::endpoint& end) {  // "0100007F:1F90"
  std::array<char, 16> text{};
  std::snprintf(text.data(), text.size(), "%08X:%04X", htonl(end.address().to_v4().to_uint()), unsigned(end.port()));
  return text.data();
}

// TCP doesn't tell who is calling, but the system lists the owner of each socket. A client that isn't listed has closed
// its socket, or uses an IPv6 one, as no game does.
bool is_another_users(const tcp::endpoint& here, const tcp::endpoint& peer) {
  if (!here.address().is_v4() || !here.address().is_loopback()) return false;  // other machines call there, too
  const std::string socket = " " + as_listed(peer) + " " + as_listed(here) + " ";
  std::ifstream all("/proc/net/tcp");
  for (std::string line; std::getline(all, line);) {
    if (line.find(socket) == line.npos) continue;
    std::istringstream words(line);
    std::string user;
    for (int i = 0; i < 8; ++i) words >> user;  // the eighth column
    return user != std::to_string(::geteuid());
  }
  return true;
}

}  // namespace net
