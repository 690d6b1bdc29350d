#include "engine/net/porter.hpp"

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

struct Porter::Hall {
  int listening;
  Speaks speaks;
  std::list<int> silent;                        // in order of arrival
  std::unordered_map<in_addr_t, int> spoke;     // callers in this second, by address
  std::chrono::steady_clock::time_point since;  // when that second began

  bool has_spoken_enough(in_addr_t from);
  void take_in();
  void look_after(int caller);
  void show_out(int caller);
};

namespace {

struct Caller {
  Porter::Hall* hall;
  std::list<int>::iterator place;
  in_addr_t from;
};

struct Desk {  // data of the thread that serves all ports
  std::mutex mutex;
  int events = ::epoll_create1(EPOLL_CLOEXEC);
  std::unordered_map<int, Porter::Hall*> halls;
  std::unordered_map<int, Caller> callers;

  void watch(int socket) const {
    epoll_event event{.events = EPOLLIN, .data = {.fd = socket}};
    ::epoll_ctl(events, EPOLL_CTL_ADD, socket, &event);
  }
  void work() {
    for (;;) {
      epoll_event happened[256];
      const int count = ::epoll_wait(events, happened, std::size(happened), -1);
      const std::lock_guard lock(mutex);  // meanwhile a port may have been closed, and its number reused
      for (int i = 0; i < count; ++i) {
        const int socket = happened[i].data.fd;
        if (const auto hall = halls.find(socket); hall != halls.end()) hall->second->take_in();
        else if (const auto caller = callers.find(socket); caller != callers.end())
          caller->second.hall->look_after(socket);
      }
    }
  }
};
Desk& desk() {  // never destroyed, because its thread doesn't end
  static auto* one = [] {
    auto* made = new Desk;
    std::thread([made] { made->work(); }).detach();
    return made;
  }();
  return *one;
}

}  // namespace

bool Porter::Hall::has_spoken_enough(in_addr_t from) {
  constexpr int most = 100;
  const auto now = std::chrono::steady_clock::now();
  if (now > since + std::chrono::seconds(1)) since = now, spoke.clear();
  const auto known = spoke.find(from);
  return known != spoke.end() && known->second >= most && from != htonl(INADDR_LOOPBACK);
}

void Porter::Hall::take_in() {
  constexpr std::size_t most_silent = 1000;
  for (int turn = 0; turn < 256; ++turn) {
    sockaddr_in from{};
    socklen_t size = sizeof from;
    const int caller = ::accept4(listening, reinterpret_cast<sockaddr*>(&from), &size, SOCK_NONBLOCK | SOCK_CLOEXEC);
    const bool no_file_left = caller < 0 && (errno == EMFILE || errno == ENFILE);
    if (!silent.empty() && (no_file_left || silent.size() >= most_silent)) show_out(silent.front());
    if (no_file_left) ::usleep(10'000);
    if (caller < 0) return;
    if (has_spoken_enough(from.sin_addr.s_addr)) {
      ::close(caller);
      continue;
    }
    desk().callers[caller] = {this, silent.insert(silent.end(), caller), from.sin_addr.s_addr};
    desk().watch(caller);
  }
}

void Porter::Hall::look_after(int caller) {
  char word;
  const auto said = ::recv(caller, &word, 1, MSG_PEEK);
  if (said < 0 && errno == EAGAIN) return;
  if (said <= 0) return show_out(caller);
  const in_addr_t from = desk().callers.at(caller).from;
  if (has_spoken_enough(from)) return show_out(caller);
  ++spoke[from];
  ::epoll_ctl(desk().events, EPOLL_CTL_DEL, caller, nullptr);
  silent.erase(desk().callers.extract(caller).mapped().place);
  speaks(caller);
}

void Porter::Hall::show_out(int caller) {
  silent.erase(desk().callers.extract(caller).mapped().place);
  ::close(caller);
}

Porter::Porter(int listening, Speaks speaks) : hall_(new Hall{listening, std::move(speaks), {}, {}, {}}) {
  const std::lock_guard lock(desk().mutex);
  desk().halls[listening] = hall_.get();
  desk().watch(listening);
}
Porter::~Porter() {
  const std::lock_guard lock(desk().mutex);
  while (!hall_->silent.empty()) hall_->show_out(hall_->silent.front());
  desk().halls.erase(hall_->listening);
  ::close(hall_->listening);
}

}  // namespace net
