#include "engine/net/sockets.hpp"

#include <boost/asio/dispatch.hpp>
#include <boost/asio/executor_work_guard.hpp>
#include <boost/asio/packaged_task.hpp>
#include <boost/asio/post.hpp>
#include <future>
#include <thread>

#include "engine/net/epoll_acceptor.hpp"
#include "engine/net/manual_polling.hpp"
#include "engine/runtime/errors.hpp"

namespace net {

static bool is_polled_manually = false;
std::atomic<int> opening_hub_links = 0;

// Never destroyed: a name server that doesn't answer would delay the end of the process by ten seconds.
asio::io_context& io() {
  static auto* context = [] {
    auto* created = new asio::io_context(1);
    if (!is_polled_manually)
      std::thread([created] {
        auto work = asio::make_work_guard(*created);
        created->run();
      }).detach();
    return created;
  }();
  return *context;
}

void poll_manually() { is_polled_manually = true; }
void poll_io() {
  if (!is_polled_manually) return;
  io().restart();
  while (io().poll() > 0) {}
  // Other threads open these links. On a busy machine, the game's fast clock wouldn't leave them enough time.
  if (opening_hub_links > 0) std::this_thread::sleep_for(std::chrono::milliseconds(2));
}

void on_io(std::function<void()> work) {
  const auto done = asio::dispatch(io(), std::packaged_task<void()>(std::move(work)));
  poll_io();
  done.wait();
}

std::string reason(const Error& error) {
  const bool timed_out = error.code() == beast::error::timeout || error.code() == asio::error::host_not_found_try_again;
  return timed_out ? "Connection Timed Out!" : error.code().message();
}

Work connect(beast::tcp_stream& stream, std::string host, int port, Clock::time_point deadline,
             const bool* is_cancelled) {
  // A name lookup can't be interrupted, so this waits on a timer that the answer cancels.
  struct Lookup {
    tcp::resolver resolver;
    asio::steady_timer timer;
    beast::error_code error = asio::error::host_not_found_try_again;  // what a resolver reports if it hears nothing
    tcp::resolver::results_type endpoints{};
  };
  auto lookup = std::make_shared<Lookup>(
      Lookup{tcp::resolver(stream.get_executor()), asio::steady_timer(stream.get_executor(), deadline)});
  const auto resolved = [lookup](beast::error_code error, tcp::resolver::results_type endpoints) {
    lookup->error = error;
    lookup->endpoints = endpoints;
    lookup->timer.cancel();
  };
  host = current_address(host);
  beast::error_code not_an_address, cancelled;
  if (const auto address = asio::ip::make_address(host, not_an_address); not_an_address) {
    lookup->resolver.async_resolve(host, std::to_string(port), resolved);
    co_await lookup->timer.async_wait(asio::redirect_error(use_awaitable, cancelled));
  } else {  // it is an address, so there is nothing to look up
    const tcp::endpoint endpoint(address, static_cast<unsigned short>(port));
    resolved({}, tcp::resolver::results_type::create(endpoint, host, std::to_string(port)));
  }
  if (lookup->error) throw Error(lookup->error);
  if (is_cancelled && *is_cancelled) throw Error(asio::error::operation_aborted);
  stream.expires_at(deadline);
  co_await stream.async_connect(lookup->endpoints, use_awaitable);
  stream.socket().set_option(tcp::no_delay(true));
}

void SocketEnd::on_open() {
  is_open_ = true;
  if (is_closing) return;  // `close` has aborted the connection already
  post_event([](Events& on) {
    if (on.open) on.open();
  });
  flush();
}

void SocketEnd::on_data(Bytes bytes) {
  post_event([bytes = std::move(bytes)](Events& on) mutable {
    if (on.data) on.data(std::move(bytes));
  });
}

void SocketEnd::fail(const Error& error, bool clean) {
  finish(is_closing ? close_request_ : End{clean, 0, reason(error)});
}

void SocketEnd::finish(End end) {
  if (std::exchange(has_ended_, true)) return;
  is_open_ = false;
  post_event([end = std::move(end)](Events& on) {
    if (on.end) on.end(end);
  });
}

void SocketEnd::send(Bytes bytes) {
  if (is_closing || has_ended_) return;
  unsent_.push_back(std::move(bytes));
  if (*unsent > max_unsent_bytes) return abort();  // the reader reports it
  flush();
}

void SocketEnd::close(int code, std::string reason) {
  if (has_ended_ || (std::exchange(is_closing, true) && code != abrupt)) return;
  close_request_ = {code != abrupt, code, std::move(reason)};
  if (is_open_ && code != abrupt) flush();  // and then closes gracefully
  else abort();
}

void SocketEnd::flush() {
  if (!is_open_ || is_writing_) return;
  if (unsent_.empty()) {
    if (is_closing) close_gracefully();
    return;
  }
  is_writing_ = true;
  spawn([self = shared_from_this()]() -> Work {
    try {
      while (!self->unsent_.empty()) {
        co_await self->write(self->unsent_.front());
        *self->unsent -= self->unsent_.front().size();
        self->unsent_.pop_front();
      }
    } catch (const Error&) {
      self->unsent_.clear();  // the reader reports why
    }
    self->is_writing_ = false;
    if (self->is_closing) self->flush();
  });
}

namespace {
struct SocketTransport final : Transport {
  std::weak_ptr<SocketEnd> end;
  std::shared_ptr<std::atomic<std::size_t>> unsent_bytes;
  explicit SocketTransport(const std::shared_ptr<SocketEnd>& end) : end(end), unsent_bytes(end->unsent) {}
  template <class F>
  void run(F work) {
    asio::post(io(), [end = end, work = std::move(work)]() mutable {
      if (auto self = end.lock()) work(*self);
    });
  }
  void send(Bytes bytes) override {
    *unsent_bytes += bytes.size();
    run([bytes = std::move(bytes)](SocketEnd& self) mutable { self.send(std::move(bytes)); });
  }
  void close(int code, std::string reason) override {
    run([code, reason = std::move(reason)](SocketEnd& self) { self.close(code, reason); });
  }
  std::size_t unsent() const override { return *unsent_bytes; }
};

struct SocketListener final : Listener {
  std::shared_ptr<tcp::acceptor> acceptor;
  std::unique_ptr<EpollAcceptor> epoll_acceptor;  // used instead if the caller speaks first
  ~SocketListener() override {
    if (acceptor) on_io([this] { acceptor->close(); });  // so that the port is free for the next listener
  }
};
}  // namespace

std::shared_ptr<Transport> transport_to(const std::shared_ptr<SocketEnd>& end) {
  return std::make_shared<SocketTransport>(end);
}

std::unique_ptr<Listener> listen(const std::string& address, int port, std::function<Work(beast::tcp_stream)> serve,
                                 FirstSpeaker first_speaker) {
  auto listener = std::make_unique<SocketListener>();
  try {
    listener->acceptor = std::make_shared<tcp::acceptor>(
        io(), tcp::endpoint(asio::ip::make_address(address), static_cast<unsigned short>(port)));
  } catch (const Error& error) {
    const auto port_name = "Port " + std::to_string(port) + " of " + address;
    throw rt::RefusedState(error.code() == asio::error::address_in_use ? port_name + " is taken by another program."
                                                                       : port_name + ": " + error.code().message());
  }
  listener->port = listener->acceptor->local_endpoint().port();
  beast::error_code ignored;
  listener->acceptor->set_option(tcp::no_delay(true), ignored);
  keep_alive(*listener->acceptor);  // accepted connections inherit both
  if (first_speaker == FirstSpeaker::caller && !is_polled_manually) {
    const auto protocol = listener->acceptor->local_endpoint().protocol();
    listener->acceptor->native_non_blocking(true);
    const int socket = std::exchange(listener->acceptor, {})->release();
    listener->epoll_acceptor =
        std::make_unique<EpollAcceptor>(socket, [serve = std::move(serve), protocol](int caller) {
          asio::post(io(), [serve, protocol, caller] {
            spawn([serve, stream = std::make_shared<beast::tcp_stream>(tcp::socket(io(), protocol, caller))]() -> Work {
              co_await serve(std::move(*stream));
            });
          });
        });
    return listener;
  }
  spawn([acceptor = listener->acceptor, serve = std::move(serve)]() -> Work {
    while (acceptor->is_open()) {
      beast::error_code error;  // the caller has gone already, or there are too many; the next one may succeed
      tcp::socket socket = co_await acceptor->async_accept(asio::redirect_error(use_awaitable, error));
      if (error) {
        asio::steady_timer pause(io(), Ms(10));
        co_await pause.async_wait(use_awaitable);
        continue;
      }
      spawn([serve, stream = std::make_shared<beast::tcp_stream>(std::move(socket))]() -> Work {
        co_await serve(std::move(*stream));
      });
    }
  });
  return listener;
}

ConnectionLimit::Slot ConnectionLimit::add(std::function<void()> close_connection) {
  constexpr std::size_t max_waiting = 1000;
  if (connections_->size() >= max_waiting) connections_->extract(connections_->begin()).mapped()();
  connections_->emplace(++last_number_, std::move(close_connection));
  return Slot(connections_.get(),
              [connections = connections_, number = last_number_](void*) { connections->erase(number); });
}

std::shared_ptr<Link> accepted_link(const beast::tcp_stream& stream) {
  auto link = std::make_shared<Link>();
  beast::error_code error;
  const auto local = stream.socket().local_endpoint(error);
  if (!error) link->local_address = local.address().to_string();
  const auto peer = stream.socket().remote_endpoint(error);
  if (!error) link->peer = peer.address().to_string();
  link->belongs_to_other_user = [local, peer] { return belongs_to_other_user(local, peer); };
  return link;
}

}  // namespace net
