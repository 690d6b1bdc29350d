// Server: where a server is reached.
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
  static std::string GetHttpUrl(const Server& server, const std::string& path) {  // always by the IP address
    return "http://" + server.Ip + ":" + std::to_string(server.port) + "/" + path;
  }
};

struct ServerHost {  // the master server, as it was registered
  std::string IP;
  std::uint32_t Port = 0;
  std::string DomainName;  // counts before the address, if there is one
};

}  // namespace game
