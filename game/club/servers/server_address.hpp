// Server: the address of a server.
#pragma once
#include <cstdint>
#include <string>

#include "engine/storage/json.hpp"

namespace game {

enum class AccesServerBy { DOMAIN_NAME, IP_PORT };

struct Server {
  std::string name;
  AccesServerBy accesServerBy = AccesServerBy::IP_PORT;
  std::string Ip;
  std::uint16_t port = 0;
  std::string domainName;
  JSON_FIELDS(name, accesServerBy, Ip, port, domainName)

  const std::string& GetAddressName() const { return accesServerBy == AccesServerBy::IP_PORT ? Ip : domainName; }
  static std::string GetHttpUrl(const Server& server, const std::string& path) {  // always uses the IP address
    return "http://" + server.Ip + ":" + std::to_string(server.port) + "/" + path;
  }
};

struct ServerHost {  // the registered address of the master server
  std::string IP;
  std::uint32_t Port = 0;
  std::string DomainName;  // used instead of the IP address, if set
};

}  // namespace game
