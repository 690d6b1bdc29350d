#include "engine/net/websocket.hpp"

#include "engine/net/in_process.hpp"

namespace net {

// An unplugged cable or a sleeping machine sends no goodbye. So the link ends if data isn't acknowledged for this long.
static void set_silence_timeout(tcp::socket& socket, Ms timeout) {
  using Unconfirmed = asio::detail::socket_option::integer<IPPROTO_TCP, TCP_USER_TIMEOUT>;
  beast::error_code ignored;
  socket.set_option(Unconfirmed(int(timeout.count())), ignored);
}

Link websocket(std::string host, int port, Ms timeout, std::string key) {
  if (is_in_process()) return connect_in_process(host, port, std::move(key));
  Link link;
  auto end = std::make_shared<WebSocket>(link.on, beast::tcp_stream(io()));
  link.transport = transport_to(end);
  if (!key.empty())
    end->stream.set_option(ws::stream_base::decorator(
        [key = std::move(key)](ws::request_type& request) { request.set(key_header_name, key); }));
  spawn([end, host = std::move(host), port, timeout]() -> Work {
    try {
      const auto deadline = Clock::now() + timeout;
      co_await connect(end->stream.next_layer(), host, port, deadline, &end->is_closing);
      set_silence_timeout(end->stream.next_layer().socket(), timeout);
      end->set_timeouts(std::max(Ms(1), std::chrono::ceil<Ms>(deadline - Clock::now())));
      co_await end->stream.async_handshake(host + ":" + std::to_string(port), "/", use_awaitable);
    } catch (const Error& error) { co_return end->fail(error); }
    co_await end->read();
  });
  return link;
}

}  // namespace net
