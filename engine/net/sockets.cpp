#include "engine/net/sockets.hpp"

#include <boost/asio/dispatch.hpp>
#include <boost/asio/executor_work_guard.hpp>
#include <boost/asio/packaged_task.hpp>
#include <boost/asio/post.hpp>
#include <future>
#include <thread>

#include "engine/net/in_step.hpp"
#include "engine/net/porter.hpp"
#include "engine/runtime/errors.hpp"

namespace net {

static bool by_hand = false;

// Never destroyed: a name server that doesn't answer would delay the end of the process by ten seconds.
asio::io_context& io() {
  static auto* context = [] {
    auto* made = new asio::io_context(1);
    if (!by_hand)
      std::thread([made] {
        auto work = asio::make_work_guard(*made);
        made->run();
      }).detach();
    return made;
  }();
  return *context;
}

void in_step() { by_hand = true; }
void move_words() {
  if (!by_hand) return;
  io().restart();
  while (io().poll() > 0) {}
}

void on_io(std::function<void()> work) {
  const auto done = asio::dispatch(io(), std::packaged_task<void()>(std::move(work)));
  move_words();
  done.wait();
}

std::string reason(const Error& error) {
  const bool silence = error.code() == beast::error::timeout || error.code() == asio::error::host_not_found_try_again;
  return silence ? "Connection Timed Out!" : error.code().message();
}

Work connect(beast::tcp_stream& stream, std::string host, int port, Clock::time_point until, const bool* given_up) {
  // A name lookup can't be interrupted, so this waits on a timer that the answer cancels.
  struct Answer {
    tcp::resolver resolver;
    asio::steady_timer timer;
    beast::error_code error = asio::error::host_not_found_try_again;  // what a resolver reports if it hears nothing
    tcp::resolver::results_type where{};
  };
  auto answer = std::make_shared<Answer>(
      Answer{tcp::resolver(stream.get_executor()), asio::steady_timer(stream.get_executor(), until)});
  const auto resolved = [answer](beast::error_code error, tcp::resolver::results_type where) {
    answer->error = error;
    answer->where = where;
    answer->timer.cancel();
  };
  host = present_address(host);
  beast::error_code is_a_name, cut_short;
  if (const auto address = asio::ip::make_address(host, is_a_name); is_a_name) {
    answer->resolver.async_resolve(host, std::to_string(port), resolved);
    co_await answer->timer.async_wait(asio::redirect_error(use_awaitable, cut_short));
  } else {  // it is an address, so there is nothing to look up
    const tcp::endpoint there(address, static_cast<unsigned short>(port));
    resolved({}, tcp::resolver::results_type::create(there, host, std::to_string(port)));
  }
  if (answer->error) throw Error(answer->error);
  if (given_up && *given_up) throw Error(asio::error::operation_aborted);
  stream.expires_at(until);
  co_await stream.async_connect(answer->where, use_awaitable);
  stream.socket().set_option(tcp::no_delay(true));
}

void SocketEnd::opened() {
  up_ = true;
  if (closing) return;  // and has aborted the connection
  tell([](Events& on) {
    if (on.open) on.open();
  });
  flush();
}

void SocketEnd::received(Bytes bytes) {
  tell([bytes = std::move(bytes)](Events& on) mutable {
    if (on.data) on.data(std::move(bytes));
  });
}

void SocketEnd::failed(const Error& error, bool clean) { finish(closing ? asked_ : End{clean, 0, reason(error)}); }

void SocketEnd::finish(End end) {
  if (std::exchange(ended_, true)) return;
  up_ = false;
  tell([end = std::move(end)](Events& on) {
    if (on.end) on.end(end);
  });
}

void SocketEnd::send(Bytes bytes) {
  if (closing || ended_) return;
  out_.push_back(std::move(bytes));
  if (*unsent > most_unsent) return abort();  // the reader reports it
  flush();
}

void SocketEnd::close(int code, std::string reason) {
  if (ended_ || (std::exchange(closing, true) && code != cut)) return;
  asked_ = {code != cut, code, std::move(reason)};
  up_&& code != cut ? flush() : abort();
}

void SocketEnd::flush() {
  if (!up_ || writing_) return;
  if (out_.empty()) {
    if (closing) goodbye();
    return;
  }
  writing_ = true;
  spawn([self = shared_from_this()]() -> Work {
    try {
      while (!self->out_.empty()) {
        co_await self->write(self->out_.front());
        *self->unsent -= self->out_.front().size();
        self->out_.pop_front();
      }
    } catch (const Error&) {
      self->out_.clear();  // the reader reports why
    }
    self->writing_ = false;
    if (self->closing) self->flush();
  });
}

namespace {
struct Remote final : Wire {
  std::weak_ptr<SocketEnd> end;
  std::shared_ptr<std::atomic<std::size_t>> waits;
  explicit Remote(const std::shared_ptr<SocketEnd>& end) : end(end), waits(end->unsent) {}
  template <class F>
  void run(F work) {
    asio::post(io(), [end = end, work = std::move(work)]() mutable {
      if (auto self = end.lock()) work(*self);
    });
  }
  void send(Bytes bytes) override {
    *waits += bytes.size();
    run([bytes = std::move(bytes)](SocketEnd& end) mutable { end.send(std::move(bytes)); });
  }
  void close(int code, std::string reason) override {
    run([code, reason = std::move(reason)](SocketEnd& end) { end.close(code, reason); });
  }
  std::size_t unsent() const override { return *waits; }
};

struct Listening final : Listener {
  std::shared_ptr<tcp::acceptor> acceptor;
  std::unique_ptr<Porter> porter;  // used instead if the caller speaks first
  ~Listening() override {
    if (acceptor) on_io([this] { acceptor->close(); });  // so that the port is free for the next listener
  }
};
}  // namespace

std::shared_ptr<Wire> wire_to(const std::shared_ptr<SocketEnd>& end) { return std::make_shared<Remote>(end); }

// Accepted connections inherit this. A machine that was switched off says nothing, and without keep-alive its links
// would stay forever.
static void prepare(tcp::acceptor& socket) {
  using Silence = asio::detail::socket_option::integer<IPPROTO_TCP, TCP_KEEPIDLE>;
  using Interval = asio::detail::socket_option::integer<IPPROTO_TCP, TCP_KEEPINTVL>;
  beast::error_code ignored;
  socket.set_option(tcp::no_delay(true), ignored);
  socket.set_option(asio::socket_base::keep_alive(true), ignored);
  socket.set_option(Silence(30), ignored);
  socket.set_option(Interval(10), ignored);
}

std::unique_ptr<Listener> listen(const std::string& address, int port, std::function<Work(beast::tcp_stream)> serve,
                                 First speaks) {
  auto listening = std::make_unique<Listening>();
  try {
    listening->acceptor = std::make_shared<tcp::acceptor>(
        io(), tcp::endpoint(asio::ip::make_address(address), static_cast<unsigned short>(port)));
  } catch (const Error& error) {
    const auto which = "Port " + std::to_string(port) + " of " + address;
    throw rt::RefusedState(error.code() == asio::error::address_in_use ? which + " is taken by another program."
                                                                       : which + ": " + error.code().message());
  }
  listening->port = listening->acceptor->local_endpoint().port();
  prepare(*listening->acceptor);
  if (speaks == First::caller && !by_hand) {
    const auto kind = listening->acceptor->local_endpoint().protocol();
    listening->acceptor->native_non_blocking(true);
    const int socket = std::exchange(listening->acceptor, {})->release();
    listening->porter = std::make_unique<Porter>(socket, [serve = std::move(serve), kind](int caller) {
      asio::post(io(), [serve, kind, caller] {
        spawn([serve, stream = std::make_shared<beast::tcp_stream>(tcp::socket(io(), kind, caller))]() -> Work {
          co_await serve(std::move(*stream));
        });
      });
    });
    return listening;
  }
  spawn([acceptor = listening->acceptor, serve = std::move(serve)]() -> Work {
    while (acceptor->is_open()) {
      beast::error_code refused;  // the caller has gone already, or there are too many; the next one may succeed
      tcp::socket socket = co_await acceptor->async_accept(asio::redirect_error(use_awaitable, refused));
      if (refused) {
        asio::steady_timer pause(io(), Ms(10));
        co_await pause.async_wait(use_awaitable);
        continue;
      }
      spawn([serve, stream = std::make_shared<beast::tcp_stream>(std::move(socket))]() -> Work {
        co_await serve(std::move(*stream));
      });
    }
  });
  return listening;
}

Door::Place Door::enter(std::function<void()> go) {
  constexpr std::size_t most = 1000;
  if (places_->size() >= most) places_->extract(places_->begin()).mapped()();
  places_->emplace(++last_, std::move(go));
  return Place(places_.get(), [places = places_, mine = last_](void*) { places->erase(mine); });
}

std::shared_ptr<Link> accepted(const beast::tcp_stream& stream) {
  auto link = std::make_shared<Link>();
  beast::error_code gone;
  const auto here = stream.socket().local_endpoint(gone);
  if (!gone) link->here = here.address().to_string();
  const auto peer = stream.socket().remote_endpoint(gone);
  if (!gone) link->peer = peer.address().to_string();
  link->is_another_users = [here, peer] { return is_another_users(here, peer); };
  return link;
}

}  // namespace net
