#include "engine/net/websocket.hpp"

#include "engine/net/indoors.hpp"

namespace net {

// An unplugged cable or a sleeping machine sends no goodbye. So the link ends if data isn't acknowledged for this long.
static void notice_silence(tcp::socket& socket, Ms longest) {
  using Unconfirmed = asio::detail::socket_option::integer<IPPROTO_TCP, TCP_USER_TIMEOUT>;
  beast::error_code ignored;
  socket.set_option(Unconfirmed(int(longest.count())), ignored);
}

Link websocket(std::string host, int port, std::string path, Ms timeout, std::string key) {
  if (indoors()) return call_indoors(host, port, std::move(key));
  Link link;
  auto end = std::make_shared<WebSocket>(link.on, beast::tcp_stream(io()));
  link.wire = wire_to(end);
  if (!key.empty())
    end->stream.set_option(
        ws::stream_base::decorator([key = std::move(key)](ws::request_type& request) { request.set(key_field, key); }));
  spawn([end, host = std::move(host), port, path = std::move(path), timeout]() -> Work {
    try {
      const auto until = Clock::now() + timeout;
      co_await connect(end->stream.next_layer(), host, port, until, &end->closing);
      notice_silence(end->stream.next_layer().socket(), timeout);
      end->prepare(std::max(Ms(1), std::chrono::ceil<Ms>(until - Clock::now())));
      co_await end->stream.async_handshake(host + ":" + std::to_string(port), path, use_awaitable);
    } catch (const Error& error) { co_return end->failed(error); }
    co_await end->read();
  });
  return link;
}

}  // namespace net
