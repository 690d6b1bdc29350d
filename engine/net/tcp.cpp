#include <array>

#include "engine/net/in_process.hpp"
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
  void close_gracefully() override {
    beast::error_code error;
    stream.socket().shutdown(tcp::socket::shutdown_send, error);
    spawn([weak = std::weak_ptr(shared_from_this()), this]() -> Work {
      asio::steady_timer timer(io(), std::chrono::seconds(2));
      co_await timer.async_wait(use_awaitable);
      if (auto self = weak.lock()) stream.close();
    });
  }
  virtual Work read_message() = 0;

  Work read() {
    stream.expires_never();
    on_open();
    try {
      for (;;) co_await read_message();
    } catch (const Error& error) { fail(error, error.code() == asio::error::eof); }
    stream.close();
  }
};

std::string printable(const std::array<unsigned char, 4>& bytes) {
  std::string text;
  for (unsigned char byte : bytes) text += byte >= ' ' && byte <= '~' ? char(byte) : '.';
  return text;
}

struct Framed final : Tcp {
  std::size_t max_frame_bytes;
  Framed(std::weak_ptr<Events> on, beast::tcp_stream from, std::size_t max_frame_bytes)
      : Tcp(std::move(on), std::move(from)), max_frame_bytes(max_frame_bytes) {}

  Work write(const Bytes& bytes) override {
    const auto length = std::uint32_t(bytes.size());
    const std::array<unsigned char, 4> header{
        static_cast<unsigned char>(length >> 24), static_cast<unsigned char>(length >> 16),
        static_cast<unsigned char>(length >> 8), static_cast<unsigned char>(length)};
    const std::array<asio::const_buffer, 2> buffers{asio::buffer(header), asio::buffer(bytes)};
    co_await asio::async_write(stream, buffers, use_awaitable);
  }
  Work read_message() override {
    std::array<unsigned char, 4> header;
    co_await asio::async_read(stream, asio::buffer(header), use_awaitable);
    const std::size_t length =
        std::size_t(header[0]) << 24 | std::size_t(header[1]) << 16 | std::size_t(header[2]) << 8 | header[3];
    if (length > 0x7fffffff) throw Error(asio::error::invalid_argument);  // negative, as a signed number
    if (length > max_frame_bytes) {
      finish({false, message_too_long, printable(header)});
      throw Error(asio::error::message_size);
    }
    // In pieces, so that a wrong length costs no memory.
    Bytes bytes;
    while (bytes.size() < length) {
      const std::size_t old_size = bytes.size(), part_size = std::min<std::size_t>(length - old_size, 1 << 16);
      bytes.resize(old_size + part_size);
      co_await asio::async_read(stream, asio::buffer(bytes.data() + old_size, part_size), use_awaitable);
    }
    on_data(std::move(bytes));
  }
};

struct Plain final : Tcp {
  using Tcp::Tcp;
  Work write(const Bytes& bytes) override { co_await asio::async_write(stream, asio::buffer(bytes), use_awaitable); }
  Work read_message() override {
    Bytes bytes(4096, '\0');
    bytes.resize(co_await stream.async_read_some(asio::buffer(bytes), use_awaitable));
    on_data(std::move(bytes));
  }
};

template <class Kind, class... A>
Link open_link(std::string host, int port, Ms timeout, WhileMinimised while_minimised, A... options) {
  if (is_in_process()) return connect_in_process(host, port);
  Link link;
  auto end = std::make_shared<Kind>(link.on, beast::tcp_stream(io()), options...);
  end->while_minimised = while_minimised;
  link.transport = transport_to(end);
  spawn([end, host = std::move(host), port, timeout]() -> Work {
    try {
      co_await connect(end->stream, host, port, Clock::now() + timeout, &end->is_closing);
      keep_alive(end->stream.socket());
    } catch (const Error& error) { co_return end->fail(error); }
    co_await end->read();
  });
  return link;
}

template <class Kind, class... A>
std::unique_ptr<Listener> serve_tcp(const std::string& address, int port, Accept accept, FirstSpeaker first_speaker,
                                    A... options) {
  if (is_in_process()) return listen_in_process(address, port, std::move(accept));
  const auto serve_connection = [accept = std::move(accept), options...](beast::tcp_stream stream) -> Work {
    auto link = accepted_link(stream);
    auto end = std::make_shared<Kind>(link->on, std::move(stream), options...);
    link->transport = transport_to(end);
    rt::post([accept, link] { accept(std::move(*link)); });
    link.reset();
    co_await end->read();
  };
  return listen(address, port, serve_connection, first_speaker);
}

}  // namespace

Link framed_tcp(std::string host, int port, Ms timeout, std::size_t max_frame_bytes, WhileMinimised while_minimised) {
  return open_link<Framed>(std::move(host), port, timeout, while_minimised, max_frame_bytes);
}
Link plain_tcp(std::string host, int port, Ms timeout) {
  return open_link<Plain>(std::move(host), port, timeout, WhileMinimised::delay_events);
}

std::unique_ptr<Listener> serve_framed_tcp(const std::string& address, int port, Accept accept,
                                           std::size_t max_frame_bytes, FirstSpeaker first_speaker) {
  return serve_tcp<Framed>(address, port, std::move(accept), first_speaker, max_frame_bytes);
}
std::unique_ptr<Listener> serve_plain_tcp(const std::string& address, int port, Accept accept) {
  return serve_tcp<Plain>(address, port, std::move(accept), FirstSpeaker::either);
}

}  // namespace net
