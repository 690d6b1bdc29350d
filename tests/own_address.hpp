// Each process has its own loopback address, so that parallel tests can open servers on the same ports.
#pragma once
#include <unistd.h>

#include <string>

inline std::string own_address() {
  const int id = ::getpid();
  return "127." + std::to_string(64 + id / 65536 % 64) + "." + std::to_string(id / 256 % 256) + "." +
         std::to_string(id % 256);
}
