/*
 * Accepts connections for all ports on one shared thread, which waits in epoll for listening
 * sockets and silent callers alike. A new caller joins its port's list of silent ones and is
 * watched until its first byte arrives; then it leaves the list and its socket goes to on_caller.
 * One mutex guards the maps of the thread and the data of each port, so the Port methods expect it
 * to be held. Constructor and destructor take it themselves.
 */
#include "engine/net/epoll_acceptor.hpp"

#include <netinet/in.h>
#include <sys/epoll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <list>
#include <mutex>
#include <thread>
#include <unordered_map>
#include <utility>

namespace net {

struct EpollAcceptor::Port {
  int listening_socket;
  OnCaller on_caller;
  std::list<int> silent_callers;                          // in order of arrival
  std::unordered_map<in_addr_t, int> callers_by_address;  // callers in this second, by address
  std::chrono::steady_clock::time_point second_start;     // when that second began

  bool is_over_limit(in_addr_t address);
  void accept_callers();
  void check_caller(int caller);
  void close_caller(int caller);
};

namespace {

struct Caller {
  EpollAcceptor::Port* port;
  // Its place in silent_callers, so that it can be removed from the middle without a search. List
  // iterators stay valid while others come and go.
  std::list<int>::iterator position;
  in_addr_t address;
};

struct PollThread {  // data of the thread that serves all ports
  std::mutex mutex;
  int epoll = ::epoll_create1(EPOLL_CLOEXEC);
  std::unordered_map<int, EpollAcceptor::Port*> ports;
  std::unordered_map<int, Caller> callers;

  void watch(int socket) const {
    epoll_event event{.events = EPOLLIN, .data = {.fd = socket}};
    ::epoll_ctl(epoll, EPOLL_CTL_ADD, socket, &event);
  }
  void run() {
    for (;;) {
      epoll_event events[256];
      const int count = ::epoll_wait(epoll, events, std::size(events), -1);
      const std::lock_guard lock(mutex);  // meanwhile a port may have been closed, and its number reused
      for (int i = 0; i < count; ++i) {
        const int socket = events[i].data.fd;
        if (const auto port = ports.find(socket); port != ports.end()) port->second->accept_callers();
        else if (const auto caller = callers.find(socket); caller != callers.end())
          caller->second.port->check_caller(socket);
      }
    }
  }
};
PollThread& poll_thread() {  // never destroyed, because its thread doesn't end
  static auto* thread = [] {
    auto* created = new PollThread;
    std::thread([created] { created->run(); }).detach();
    return created;
  }();
  return *thread;
}

}  // namespace

// Only callers who spoke are counted, in check_caller. After 100 from one address the next is
// refused, until a check more than a second after second_start clears all counts. This machine
// itself has no limit.
bool EpollAcceptor::Port::is_over_limit(in_addr_t address) {
  constexpr int max_per_second = 100;
  const auto now = std::chrono::steady_clock::now();
  if (now > second_start + std::chrono::seconds(1)) {
    second_start = now;
    callers_by_address.clear();
  }
  const auto found = callers_by_address.find(address);
  return found != callers_by_address.end() && found->second >= max_per_second && address != htonl(INADDR_LOOPBACK);
}

void EpollAcceptor::Port::accept_callers() {
  constexpr std::size_t max_silent = 1000;
  // The limit gives other ports a turn; epoll reports the socket again while callers are waiting.
  // The listening socket must be non-blocking, or accept4 would wait here with the mutex held once
  // the queue is empty.
  for (int attempt = 0; attempt < 256; ++attempt) {
    sockaddr_in caller_address{};
    socklen_t size = sizeof caller_address;
    const int caller =
        ::accept4(listening_socket, reinterpret_cast<sockaddr*>(&caller_address), &size, SOCK_NONBLOCK | SOCK_CLOEXEC);
    const bool is_out_of_files = caller < 0 && (errno == EMFILE || errno == ENFILE);
    if (!silent_callers.empty() && (is_out_of_files || silent_callers.size() >= max_silent))
      close_caller(silent_callers.front());
    // The waiting caller keeps the socket readable, so without a pause the thread would spin until
    // a descriptor is free.
    if (is_out_of_files) ::usleep(10'000);
    if (caller < 0) return;
    if (is_over_limit(caller_address.sin_addr.s_addr)) {
      ::close(caller);
      continue;
    }
    poll_thread().callers[caller] = {this, silent_callers.insert(silent_callers.end(), caller),
                                     caller_address.sin_addr.s_addr};
    poll_thread().watch(caller);
  }
}

void EpollAcceptor::Port::check_caller(int caller) {
  char byte;
  // Peeking leaves the byte in the socket for whoever reads the request. A size of 0 means that
  // the caller hung up without a word.
  const auto size = ::recv(caller, &byte, 1, MSG_PEEK);
  if (size < 0 && errno == EAGAIN) return;
  if (size <= 0) return close_caller(caller);
  const in_addr_t address = poll_thread().callers.at(caller).address;
  // Checked again, because others from this address may have spoken since it was accepted.
  if (is_over_limit(address)) return close_caller(caller);
  ++callers_by_address[address];
  ::epoll_ctl(poll_thread().epoll, EPOLL_CTL_DEL, caller, nullptr);
  silent_callers.erase(poll_thread().callers.extract(caller).mapped().position);
  // From here on the receiver must close the socket. This runs on the poll thread with the mutex
  // held, so it has to be quick and must not create or destroy an EpollAcceptor, which would lock
  // the mutex again.
  on_caller(caller);
}

void EpollAcceptor::Port::close_caller(int caller) {
  silent_callers.erase(poll_thread().callers.extract(caller).mapped().position);
  ::close(caller);
}

EpollAcceptor::EpollAcceptor(int listening_socket, OnCaller on_caller)
    : port_(new Port{listening_socket, std::move(on_caller), {}, {}, {}}) {
  const std::lock_guard lock(poll_thread().mutex);
  poll_thread().ports[listening_socket] = port_.get();
  poll_thread().watch(listening_socket);
}
EpollAcceptor::~EpollAcceptor() {
  // Waits until the thread has handled its current events, so on_caller isn't called after the
  // destructor.
  const std::lock_guard lock(poll_thread().mutex);
  while (!port_->silent_callers.empty()) port_->close_caller(port_->silent_callers.front());
  poll_thread().ports.erase(port_->listening_socket);
  ::close(port_->listening_socket);
}

}  // namespace net
