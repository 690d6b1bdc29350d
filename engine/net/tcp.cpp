#include <array>

#include "engine/net/indoors.hpp"
#include "engine/net/sockets.hpp"
// These need the macro that sockets.hpp defines.
#include <boost/asio/read.hpp>
#include <boost/asio/write.hpp>

namespace net {
namespace {

struct Tcp : SocketEnd {
  beast::tcp_stream stream;
  Tcp(std::weak_ptr<Events> on, beast::tcp_stream from) : SocketEnd(std::move(on)), stream(std::move(from)) {}
  void abort() override { stream.close(); }
  // Closes only the sending half. Closing a socket with unread data on it would destroy what is still on its way to the
  // other side.
  void goodbye() override {
    beast::error_code gone;
    stream.socket().shutdown(tcp::socket::shutdown_send, gone);
    spawn([weak = std::weak_ptr(shared_from_this()), this]() -> Work {
      asio::steady_timer patience(io(), std::chrono::seconds(2));
      co_await patience.async_wait(use_awaitable);
      if (auto self = weak.lock()) stream.close();
    });
  }
  virtual Work next() = 0;

  Work read() {
    stream.expires_never();
    opened();
    try {
      for (;;) co_await next();
    } catch (const Error& error) { failed(error, error.code() == asio::error::eof); }
    stream.close();
  }
};

std::string printable(const std::array<unsigned char, 4>& bytes) {
  std::string text;
  for (unsigned char byte : bytes) text += byte >= ' ' && byte <= '~' ? char(byte) : '.';
  return text;
}

struct Framed final : Tcp {
  std::size_t longest;
  Framed(std::weak_ptr<Events> on, beast::tcp_stream from, std::size_t longest)
      : Tcp(std::move(on), std::move(from)), longest(longest) {}

  Work write(const Bytes& bytes) override {
    const auto length = std::uint32_t(bytes.size());
    const std::array<unsigned char, 4> head{
        static_cast<unsigned char>(length >> 24), static_cast<unsigned char>(length >> 16),
        static_cast<unsigned char>(length >> 8), static_cast<unsigned char>(length)};
    const std::array<asio::const_buffer, 2> both{asio::buffer(head), asio::buffer(bytes)};
    co_await asio::async_write(stream, both, use_awaitable);
  }
  Work next() override {
    std::array<unsigned char, 4> head;
    co_await asio::async_read(stream, asio::buffer(head), use_awaitable);
    const std::size_t length =
        std::size_t(head[0]) << 24 | std::size_t(head[1]) << 16 | std::size_t(head[2]) << 8 | head[3];
    if (length > 0x7fffffff) throw Error(asio::error::invalid_argument);  // negative, as a signed number
    if (length > longest) {
      finish({false, too_long, printable(head)});
      throw Error(asio::error::message_size);
    }
    // In pieces, so that a wrong length costs no memory.
    Bytes bytes;
    while (bytes.size() < length) {
      const std::size_t had = bytes.size(), more = std::min<std::size_t>(length - had, 1 << 16);
      bytes.resize(had + more);
      co_await asio::async_read(stream, asio::buffer(bytes.data() + had, more), use_awaitable);
    }
    received(std::move(bytes));
  }
};

struct Plain final : Tcp {
  using Tcp::Tcp;
  Work write(const Bytes& bytes) override { co_await asio::async_write(stream, asio::buffer(bytes), use_awaitable); }
  Work next() override {
    Bytes bytes(4096, '\0');
    bytes.resize(co_await stream.async_read_some(asio::buffer(bytes), use_awaitable));
    received(std::move(bytes));
  }
};

template <class Kind, class... A>
Link call(std::string host, int port, Ms timeout, Asleep asleep, A... how) {
  if (indoors()) return call_indoors(host, port);
  Link link;
  auto end = std::make_shared<Kind>(link.on, beast::tcp_stream(io()), how...);
  end->asleep = asleep;
  link.wire = wire_to(end);
  spawn([end, host = std::move(host), port, timeout]() -> Work {
    try {
      co_await connect(end->stream, host, port, Clock::now() + timeout, &end->closing);
    } catch (const Error& error) { co_return end->failed(error); }
    co_await end->read();
  });
  return link;
}

template <class Kind, class... A>
std::unique_ptr<Listener> serve(const std::string& address, int port, Accept accept, First speaks, A... how) {
  if (indoors()) return listen_indoors(address, port, std::move(accept));
  const auto begin = [accept = std::move(accept), how...](beast::tcp_stream stream) -> Work {
    auto link = accepted(stream);
    auto end = std::make_shared<Kind>(link->on, std::move(stream), how...);
    link->wire = wire_to(end);
    rt::post([accept, link] { accept(std::move(*link)); });
    link.reset();
    co_await end->read();
  };
  return listen(address, port, begin, speaks);
}

}  // namespace

Link framed_tcp(std::string host, int port, Ms timeout, std::size_t longest, Asleep asleep) {
  return call<Framed>(std::move(host), port, timeout, asleep, longest);
}
Link plain_tcp(std::string host, int port, Ms timeout) {
  return call<Plain>(std::move(host), port, timeout, Asleep::waits);
}

std::unique_ptr<Listener> serve_framed_tcp(const std::string& address, int port, Accept accept, std::size_t longest,
                                           First speaks) {
  return serve<Framed>(address, port, std::move(accept), speaks, longest);
}
std::unique_ptr<Listener> serve_plain_tcp(const std::string& address, int port, Accept accept) {
  return serve<Plain>(address, port, std::move(accept), First::anybody);
}

}  // namespace net
