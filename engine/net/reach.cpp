#include <future>

#include "engine/net/sockets.hpp"

namespace net {

Reached reach(const std::string& host, int port, Ms patience) {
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
  return found->get_future().get();
}

}  // namespace net
