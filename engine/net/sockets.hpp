// What the socket links share. Only for files of this folder that use Asio.
#pragma once
#include <utility>  // missing in Asio 1.74
#ifndef BOOST_ASIO_HAS_CO_AWAIT
#define BOOST_ASIO_HAS_CO_AWAIT 1  // Asio 1.74 doesn't know that this compiler has coroutines
#endif
#include <atomic>
#include <boost/asio/awaitable.hpp>
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core/tcp_stream.hpp>
#include <deque>
#include <map>

#include "engine/net/net.hpp"
#include "engine/runtime/task.hpp"

namespace net {
namespace asio = boost::asio;
namespace beast = boost::beast;
using asio::use_awaitable;
using asio::ip::tcp;
using Work = asio::awaitable<void>;
using Error = boost::system::system_error;
using Clock = std::chrono::steady_clock;

asio::io_context& io();                     // run by one thread, from the first use to the end of the process
extern std::atomic<int> opening_hub_links;  // opened by other threads
template <class F>
void spawn(F work) {
  asio::co_spawn(io(), std::move(work), asio::detached);
}

std::string reason(const Error& error);  // "Connection Timed Out!", or what the system says

// Resolves the name and connects before the deadline, unless `is_cancelled` becomes true.
Work connect(beast::tcp_stream& stream, std::string host, int port, Clock::time_point deadline,
             const bool* is_cancelled = nullptr);

// A machine that was switched off says nothing, and without keep-alive its links would stay forever. Not for a socket
// with TCP_USER_TIMEOUT: that would then end a silent link after one lost probe.
template <class Socket>
void keep_alive(Socket& socket) {
  using IdleTime = asio::detail::socket_option::integer<IPPROTO_TCP, TCP_KEEPIDLE>;
  using Interval = asio::detail::socket_option::integer<IPPROTO_TCP, TCP_KEEPINTVL>;
  beast::error_code ignored;
  socket.set_option(asio::socket_base::keep_alive(true), ignored);
  socket.set_option(IdleTime(30), ignored);
  socket.set_option(Interval(10), ignored);
}

// Event delivery and the outgoing queue. It lives on the I/O thread, kept alive by its own pending operations.
class SocketEnd : public std::enable_shared_from_this<SocketEnd> {
 public:
  explicit SocketEnd(std::weak_ptr<Events> on) : on_(std::move(on)) {}
  virtual ~SocketEnd() = default;
  void send(Bytes bytes);
  void close(int code, std::string reason);
  void finish(End end);
  void fail(const Error& error, bool clean = false);  // while connecting, or reading
  bool is_closing = false;                            // this side wants to close
  WhileMinimised while_minimised = WhileMinimised::delay_events;
  const std::shared_ptr<std::atomic<std::size_t>> unsent = std::make_shared<std::atomic<std::size_t>>(0);  // bytes

 protected:
  virtual Work write(const Bytes& bytes) = 0;
  virtual void abort() = 0;             // at once
  virtual void close_gracefully() = 0;  // called when everything was sent
  void on_open();
  void on_data(Bytes bytes);
  End close_request_;  // why this side closed

 private:
  template <class F>
  void post_event(F event) {
    auto work = [on = on_, event = std::move(event)]() mutable {
      if (auto events = on.lock()) event(*events);
    };
    if (while_minimised == WhileMinimised::deliver_events) rt::post_even_minimised(std::move(work));
    else rt::post(std::move(work));
  }
  void flush();
  std::weak_ptr<Events> on_;
  std::deque<Bytes> unsent_;
  bool is_open_ = false, is_writing_ = false, has_ended_ = false;
};

// What a Link holds. It owns nothing of the I/O side, so either may be destroyed first.
std::shared_ptr<Transport> transport_to(const std::shared_ptr<SocketEnd>& end);

void on_io(std::function<void()> work);  // runs it on the I/O thread, and returns when it is done

// Listens until it is destroyed, and runs `serve` for each connection.
std::unique_ptr<Listener> listen(const std::string& address, int port, std::function<Work(beast::tcp_stream)> serve,
                                 FirstSpeaker first_speaker);

// Connections that haven't said yet what they want. Each costs memory and a file descriptor, so if there are too many,
// the oldest one is closed.
class ConnectionLimit {
 public:
  using Slot = std::shared_ptr<void>;
  Slot add(std::function<void()> close_connection);  // the connection counts as long as the slot is kept

 private:
  using Connections = std::map<std::uint64_t, std::function<void()>>;  // in order of arrival
  std::shared_ptr<Connections> connections_ = std::make_shared<Connections>();
  std::uint64_t last_number_ = 0;
};

// A client that greets a web server like this wants the hub at the same address. `received`: what it has sent so far.
constexpr std::string_view hub_greeting = "PRI * HTTP/2.0\r\n\r\nSM\r\n\r\n";
Work forward_to_hub(beast::tcp_stream caller, Bytes received);

std::uint64_t received_bytes(int socket);  // in total, including what nobody has read yet

// Whether a connection between these ends belongs to a program of another user of this machine.
bool belongs_to_other_user(const tcp::endpoint& local, const tcp::endpoint& peer);

// A link for an accepted connection, with the addresses of both sides.
std::shared_ptr<Link> accepted_link(const beast::tcp_stream& stream);

}  // namespace net
