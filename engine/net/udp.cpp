#include "engine/net/sockets.hpp"
// These need the macro that sockets.hpp defines.
#include <boost/asio/ip/udp.hpp>

namespace net {
namespace {

using asio::ip::udp;

struct Datagram final : SocketEnd {
  udp::socket socket;
  explicit Datagram(std::weak_ptr<Events> on) : SocketEnd(std::move(on)), socket(io()) {}
  void abort() override {
    beast::error_code closed;
    socket.close(closed);
  }
  void close_gracefully() override { abort(); }
  Work write(const Bytes& bytes) override { co_await socket.async_send(asio::buffer(bytes), use_awaitable); }

  Work run(std::string host, int port) {
    try {
      udp::resolver resolver(io());
      const auto found =
          co_await resolver.async_resolve(udp::v4(), current_address(host), std::to_string(port), use_awaitable);
      socket.connect(*found.begin());
      on_open();
      for (Bytes bytes;; on_data(std::move(bytes))) {
        bytes.resize(1 << 16);
        bytes.resize(co_await socket.async_receive(asio::buffer(bytes), use_awaitable));
      }
    } catch (const Error& error) { fail(error); }
  }
};

}  // namespace

Datagrams datagrams(std::string host, int port) {
  Datagrams result;
  auto end = std::make_shared<Datagram>(result.link.on);
  result.link.transport = transport_to(end);
  end->socket.open(udp::v4());
  end->socket.bind({udp::v4(), 0});
  result.port = end->socket.local_endpoint().port();
  spawn([end, host = std::move(host), port] { return end->run(host, port); });
  return result;
}

}  // namespace net
