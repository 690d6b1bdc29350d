// One server: the accounts behind it and the links in front. It runs in the frames of a World, whose clock it uses.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/runtime/errors.hpp"
#include "server/accounts/accounts.hpp"
#include "server/link.hpp"
#include "server/switches.hpp"

namespace server {

class Server {
 public:
  // `accounts`: the file that keeps them. Throws if somebody listens on that address already.
  Server(std::string address, const std::string& accounts_file);
  void step();  // once a frame, after the world's

  const std::string address;
  Accounts accounts;
  Switches switches;
  std::vector<std::unique_ptr<Link>> links;

  template <class L>
  L& find() {  // another link: server.find<HubLink>()
    for (auto& link : links)
      if (auto* found = dynamic_cast<L*>(link.get())) return *found;
    throw rt::KeyNotFound("this server has no such link");
  }
  double seconds() const;    // since the start, by the server's clock
  std::int64_t utc() const;  // in seconds
};

constexpr int overs_a_match = 3;  // of an innings; the games are told

// Where data/settings/network.json puts the servers of these kinds, for every kind of build.
std::vector<int> ports(const std::vector<std::string>& kinds);

}  // namespace server
