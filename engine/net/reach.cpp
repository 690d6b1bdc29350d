#include <future>
#include <map>
#include <mutex>

#include "engine/net/sockets.hpp"

namespace net {

static std::mutex moving;
static std::map<std::string, std::string> moves;

void moved(const std::string& host, const std::string& to) {
  std::lock_guard lock(moving);
  moves[host] = to;
}
std::string present_address(const std::string& host) {
  std::lock_guard lock(moving);
  const auto found = moves.find(host);
  return found == moves.end() ? host : found->second;
}

static std::future<Reached> reach(const std::string& host, int port, Ms patience) {
  auto found = std::make_shared<std::promise<Reached>>();
  spawn([found, host, port, patience]() -> Work {
    beast::tcp_stream stream(io());
    try {
      co_await connect(stream, host, port, Clock::now() + patience);
      found->set_value(Reached::yes);
    } catch (const Error& error) {
      const auto& category = error.code().category();
      const bool name =
          category == asio::error::get_netdb_category() || category == asio::error::get_addrinfo_category();
      found->set_value(name                                              ? Reached::no_such_name
                       : error.code() == asio::error::connection_refused ? Reached::nobody_listens
                                                                         : Reached::silence);
    }
  });
  return found->get_future();
}

std::vector<Reached> reach(const std::string& host, const std::vector<int>& ports, Ms patience) {
  std::vector<std::future<Reached>> asked;
  for (const int port : ports) asked.push_back(reach(host, port, patience));
  std::vector<Reached> all;
  for (auto& one : asked) all.push_back(one.get());
  return all;
}

}  // namespace net
