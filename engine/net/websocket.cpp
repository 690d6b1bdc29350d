#include "engine/net/websocket.hpp"

namespace net {

Link websocket(std::string host, int port, std::string path, Ms timeout) {
  Link link;
  auto end = std::make_shared<WebSocket>(link.on, beast::tcp_stream(io()));
  link.wire = wire_to(end);
  spawn([end, host = std::move(host), port, path = std::move(path), timeout]() -> Work {
    try {
      const auto until = Clock::now() + timeout;
      co_await connect(end->stream.next_layer(), host, port, until, &end->closing);
      end->prepare(std::max(Ms(1), std::chrono::ceil<Ms>(until - Clock::now())));
      co_await end->stream.async_handshake(host + ":" + std::to_string(port), path, use_awaitable);
    } catch (const Error& error) { co_return end->failed(error); }
    co_await end->read();
  });
  return link;
}

}  // namespace net
