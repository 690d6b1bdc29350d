#include <future>
#include <map>
#include <mutex>

#include "engine/net/sockets.hpp"

namespace net {

static std::mutex redirect_mutex;
static std::map<std::string, std::string> redirects;

void redirect_host(const std::string& host, const std::string& new_address) {
  std::lock_guard lock(redirect_mutex);
  redirects[host] = new_address;
}
std::string current_address(const std::string& host) {
  std::lock_guard lock(redirect_mutex);
  const auto found = redirects.find(host);
  return found == redirects.end() ? host : found->second;
}

static std::future<PortState> check_port(const std::string& host, int port, Ms timeout) {
  auto promise = std::make_shared<std::promise<PortState>>();
  spawn([promise, host, port, timeout]() -> Work {
    beast::tcp_stream stream(io());
    try {
      co_await connect(stream, host, port, Clock::now() + timeout);
      promise->set_value(PortState::open);
    } catch (const Error& error) {
      const auto& category = error.code().category();
      const bool is_name_error =
          category == asio::error::get_netdb_category() || category == asio::error::get_addrinfo_category();
      promise->set_value(is_name_error                                     ? PortState::unknown_host
                         : error.code() == asio::error::connection_refused ? PortState::refused
                                                                           : PortState::timed_out);
    }
  });
  return promise->get_future();
}

std::vector<PortState> check_ports(const std::string& host, const std::vector<int>& ports, Ms timeout) {
  std::vector<std::future<PortState>> pending;
  for (const int port : ports) pending.push_back(check_port(host, port, timeout));
  std::vector<PortState> states;
  for (auto& state : pending) states.push_back(state.get());
  return states;
}

}  // namespace net
