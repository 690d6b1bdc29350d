#include "engine/net/ping.hpp"

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <netinet/ip_icmp.h>
#include <sys/socket.h>

#include <algorithm>
#include <fstream>
#include <map>
#include <sstream>
#include <utility>

#include "engine/net/sockets.hpp"
// These need the macro that sockets.hpp defines.
#include <boost/asio/posix/stream_descriptor.hpp>

namespace net {
namespace {

constexpr auto max_answer_time = std::chrono::seconds(10);

std::uint16_t checksum(const icmphdr& header) {
  std::uint16_t words[sizeof header / 2];
  std::memcpy(words, &header, sizeof header);
  std::uint32_t sum = 0;
  for (auto word : words) sum += word;
  return std::uint16_t(~((sum & 0xffff) + (sum >> 16)));
}

// Ordinary users may ping with datagrams, unless the machine forbids it. An administrator may ping in any case.
struct Socket {
  int handle = -1;
  bool has_ip_headers = false;  // answers include their IP header, and reach everybody who pings
  Socket() {
    constexpr int flags = SOCK_NONBLOCK | SOCK_CLOEXEC;
    handle = ::socket(AF_INET, SOCK_DGRAM | flags, IPPROTO_ICMP);
    if (handle >= 0) return;
    handle = ::socket(AF_INET, SOCK_RAW | flags, IPPROTO_ICMP);
    has_ip_headers = true;
  }
  std::optional<icmphdr> read() const {
    unsigned char bytes[256];
    const auto size = ::recv(handle, bytes, sizeof bytes, 0);
    const long start = has_ip_headers && size > 0 ? (bytes[0] & 15) * 4 : 0;
    icmphdr header;
    if (size < start + long(sizeof header)) return {};
    std::memcpy(&header, bytes + start, sizeof header);
    return header;
  }
};

Work measure(sockaddr_in to, rt::Reply<int> reply) {
  const Socket socket;
  if (socket.handle < 0) co_return reply.resolve(-1);
  static std::uint16_t last_sequence = 0;
  icmphdr request{};
  request.type = ICMP_ECHO;
  request.un.echo.id = htons(std::uint16_t(::getpid()));
  request.un.echo.sequence = htons(++last_sequence);
  request.checksum = checksum(request);
  auto incoming = std::make_shared<asio::posix::stream_descriptor>(io(), socket.handle);
  asio::steady_timer timer(io(), max_answer_time);
  timer.async_wait([incoming](beast::error_code cancelled) {
    if (!cancelled) incoming->cancel();
  });
  const auto begin = Clock::now();
  int result = -1;
  try {
    if (::connect(socket.handle, reinterpret_cast<sockaddr*>(&to), sizeof to) == 0 &&
        ::send(socket.handle, &request, sizeof request, 0) == sizeof request)
      while (result < 0) {
        co_await incoming->async_wait(asio::posix::stream_descriptor::wait_read, use_awaitable);
        const auto answer = socket.read();
        if (answer && answer->type == ICMP_ECHOREPLY && answer->un.echo.sequence == request.un.echo.sequence &&
            (!socket.has_ip_headers || answer->un.echo.id == request.un.echo.id))
          result = int(std::chrono::round<Ms>(Clock::now() - begin).count());
      }
  } catch (const Error&) {  // no answer
  }
  reply.resolve(result);
}

std::optional<sockaddr_in> read_address(const std::string& address) {
  sockaddr_in result{};
  result.sin_family = AF_INET;
  if (::inet_pton(AF_INET, current_address(address).c_str(), &result.sin_addr) != 1) return {};
  return result;
}

Work look_up(std::string host, rt::Reply<std::string> reply) {
  std::string address;
  try {
    tcp::resolver resolver(io());
    const auto found = co_await resolver.async_resolve(tcp::v4(), host, "", use_awaitable);
    address = found.begin()->endpoint().address().to_string();
  } catch (const Error&) {  // nobody knows the name
  }
  reply.resolve(address);
}

const ifaddrs* interface_with(in_addr own, const ifaddrs* interfaces) {
  for (auto* entry = interfaces; entry; entry = entry->ifa_next)
    if (entry->ifa_addr && entry->ifa_addr->sa_family == AF_INET &&
        reinterpret_cast<const sockaddr_in*>(entry->ifa_addr)->sin_addr.s_addr == own.s_addr)
      return entry;
  return nullptr;
}

}  // namespace

rt::Reply<int> ping(const std::string& address) {
  rt::Reply<int> reply;
  if (const auto to = read_address(address)) spawn([to = *to, reply] { return measure(to, reply); });
  else reply.resolve(-1);
  return reply;
}

rt::Reply<std::string> find_address(const std::string& host) {
  rt::Reply<std::string> reply;
  if (read_address(host)) reply.resolve(host);
  else spawn([host, reply] { return look_up(host, reply); });
  return reply;
}

namespace {

struct Neighbour {
  Clock::time_point last_ping, last_answer;
};
std::map<in_addr_t, Neighbour> neighbour_pings;
rt::Task<> ping_neighbour(in_addr neighbour) {
  char address[INET_ADDRSTRLEN];
  ::inet_ntop(AF_INET, &neighbour, address, sizeof address);
  const auto round_trip_ms = co_await ping(address).within(max_answer_time);
  if (round_trip_ms && *round_trip_ms >= 0) neighbour_pings[neighbour.s_addr].last_answer = Clock::now();
}
// The system takes up to a minute to notice that a neighbour no longer answers, so this pings the neighbour itself.
// Silence means something only if the neighbour answered before and has been pinged ever since.
bool is_newly_silent(in_addr neighbour) {
  constexpr auto max_ping_gap = std::chrono::seconds(4);
  const auto now = Clock::now();
  auto& [last_ping, last_answer] = neighbour_pings[neighbour.s_addr];
  if (now > std::exchange(last_ping, now) + max_ping_gap) last_answer = {};
  ping_neighbour(neighbour);
  return last_answer != Clock::time_point{} && now > last_answer + max_ping_gap;
}

}  // namespace

// Connecting a datagram socket sends nothing: the system only looks up the route.
RouteState check_route(const std::string& address) {
  auto target = read_address(address);
  if (!target) return RouteState::open;  // a name that has been resolved, so there is a way
  target->sin_port = htons(9);
  sockaddr_in own_socket_address{};
  socklen_t size = sizeof own_socket_address;
  const int socket = ::socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
  const bool has_route = ::connect(socket, reinterpret_cast<sockaddr*>(&*target), sizeof *target) == 0 &&
                         ::getsockname(socket, reinterpret_cast<sockaddr*>(&own_socket_address), &size) == 0;
  ::close(socket);
  if (!has_route) return RouteState::broken;
  ifaddrs* first_interface = nullptr;
  if (own_socket_address.sin_addr.s_addr == target->sin_addr.s_addr || ::getifaddrs(&first_interface) != 0)
    return RouteState::open;
  const std::unique_ptr<ifaddrs, decltype(&::freeifaddrs)> interfaces(first_interface, ::freeifaddrs);
  const auto* interface = interface_with(own_socket_address.sin_addr, first_interface);
  if (!interface || interface->ifa_flags & IFF_LOOPBACK) return RouteState::open;
  // The system also keeps routes through an interface without a cable.
  if (!(interface->ifa_flags & IFF_RUNNING)) return RouteState::broken;

  std::ifstream routes("/proc/net/route"), neighbours("/proc/net/arp");
  return check_route(target->sin_addr, interface->ifa_name, routes, neighbours, is_newly_silent);
}

RouteState check_route(in_addr address, const std::string& interface, std::istream& routes, std::istream& neighbours,
                       const std::function<bool(in_addr)>& has_fallen_silent) {
  constexpr unsigned router_flag = 2, answered_flag = 2;
  std::map<in_addr_t, bool> has_answered;  // by neighbour
  std::string line, name, ip, skipped;
  unsigned flags = 0;
  while (std::getline(neighbours, line)) {
    in_addr neighbour{};
    if (std::istringstream(line) >> ip >> skipped >> std::hex >> flags >> skipped >> skipped >> name &&
        name == interface && ::inet_pton(AF_INET, ip.c_str(), &neighbour) == 1)
      has_answered[neighbour.s_addr] = flags & answered_flag;
  }
  const auto answers = [&](in_addr_t neighbour) {
    const auto found = has_answered.find(neighbour);
    return found != has_answered.end() && !has_fallen_silent({neighbour}) && found->second;
  };
  const bool target_answers = answers(address.s_addr);
  in_addr_t destination = 0, router = 0;
  while (std::getline(routes, line))
    if (std::istringstream(line) >> name >> std::hex >> destination >> router >> flags && name == interface &&
        destination == 0 && flags & router_flag && router != address.s_addr) {
      has_answered.try_emplace(router, true);  // it hasn't been asked yet
      return answers(router) || target_answers ? RouteState::open : RouteState::broken;
    }
  return target_answers ? RouteState::open : RouteState::unsure;
}

}  // namespace net
