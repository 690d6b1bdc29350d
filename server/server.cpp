#include "server/server.hpp"

#include <chrono>
#include <map>

#include "engine/runtime/time.hpp"
#include "engine/storage/files.hpp"
#include "server/orders.hpp"

namespace server {
namespace {

std::map<std::string, std::function<std::unique_ptr<Link>(Server&)>>& kinds() {
  static std::map<std::string, std::function<std::unique_ptr<Link>(Server&)>> all;
  return all;
}

const bool state = order("state", "", "players, searches, rooms, links and switches", [](Server& server, const Words&) {
  constexpr int lately = 5 * 60;
  std::string text;
  for (auto& [rid, name, trophies] : server.accounts.db.rows<int, std::string, int>(
           "SELECT rid, name, trophies FROM accounts JOIN players USING(rid) WHERE seen > ?", server.utc() - lately))
    text += "player " + std::to_string(rid) + " " + name + ", " + std::to_string(trophies) + " trophies\n";
  for (auto& link : server.links) {
    text += "link " + link->name + ": " + std::to_string(link->lines().size()) + " open\n";
    text += link->state();
  }
  return text + server.switches.list();
});

}  // namespace

bool register_link(std::string name, std::function<std::unique_ptr<Link>(Server&)> make) {
  return kinds().emplace(std::move(name), std::move(make)).second;
}

Server::Server(std::string address, const std::string& accounts_file)
    : address(std::move(address)), accounts(accounts_file) {
  for (auto& [name, make] : kinds()) links.emplace_back(make(*this))->name = name;
  for (auto& link : links) link->start(this->address);
}

void Server::step() {
  for (auto& link : links) link->run();
}

std::vector<int> ports(const std::vector<std::string>& kinds) {
  const auto text = rt::read_whole_file(rt::shipped("data/settings/network.json"));
  if (!text) throw rt::KeyNotFound("data/settings/network.json is missing");
  const auto settings = rt::Json::read(*text);
  std::vector<int> all;
  for (auto& kind : kinds) {
    const auto& servers = settings["serverInformations"][kind];
    if (servers.is_list())
      for (auto& server : servers.list()) all.push_back(int(server["port"].whole()));
    else all.push_back(int(servers["port"].whole()));
  }
  return all;
}

double Server::seconds() const { return std::chrono::duration<double>(rt::now().real).count(); }
std::int64_t Server::utc() const {
  return std::chrono::duration_cast<std::chrono::seconds>(rt::now().utc.time_since_epoch()).count();
}

}  // namespace server
