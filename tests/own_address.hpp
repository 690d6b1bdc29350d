// Each process has a loopback address of its own, so that tests side by side don't meet: neither servers on the ports
// of the settings, nor a server that comes back to the port that it had.
#pragma once
#include <unistd.h>

#include <string>

inline std::string own_address() {
  const int id = ::getpid();
  return "127." + std::to_string(64 + id / 65536 % 64) + "." + std::to_string(id / 256 % 256) + "." +
         std::to_string(id % 256);
}
