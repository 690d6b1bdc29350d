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

constexpr auto patience = std::chrono::seconds(10);

std::uint16_t checksum(const icmphdr& head) {
  std::uint16_t words[sizeof head / 2];
  std::memcpy(words, &head, sizeof head);
  std::uint32_t sum = 0;
  for (auto word : words) sum += word;
  return std::uint16_t(~((sum & 0xffff) + (sum >> 16)));
}

// Ordinary users may ping with datagrams, unless the machine forbids it. An administrator may ping in any case.
struct Socket {
  int handle = -1;
  bool whole_packets = false;  // answers include their IP header, and reach everybody who pings
  Socket() {
    constexpr int flags = SOCK_NONBLOCK | SOCK_CLOEXEC;
    handle = ::socket(AF_INET, SOCK_DGRAM | flags, IPPROTO_ICMP);
    if (handle >= 0) return;
    handle = ::socket(AF_INET, SOCK_RAW | flags, IPPROTO_ICMP);
    whole_packets = true;
  }
  std::optional<icmphdr> read() const {
    unsigned char bytes[256];
    const auto size = ::recv(handle, bytes, sizeof bytes, 0);
    const long start = whole_packets && size > 0 ? (bytes[0] & 15) * 4 : 0;
    icmphdr head;
    if (size < start + long(sizeof head)) return {};
    std::memcpy(&head, bytes + start, sizeof head);
    return head;
  }
};

Work measure(sockaddr_in to, rt::Reply<int> reply) {
  const Socket socket;
  if (socket.handle < 0) co_return reply.give(-1);
  static std::uint16_t last = 0;
  icmphdr question{};
  question.type = ICMP_ECHO;
  question.un.echo.id = htons(std::uint16_t(::getpid()));
  question.un.echo.sequence = htons(++last);
  question.checksum = checksum(question);
  auto answers = std::make_shared<asio::posix::stream_descriptor>(io(), socket.handle);
  asio::steady_timer limit(io(), patience);
  limit.async_wait([answers](beast::error_code cancelled) {
    if (!cancelled) answers->cancel();
  });
  const auto begin = Clock::now();
  int result = -1;
  try {
    if (::connect(socket.handle, reinterpret_cast<sockaddr*>(&to), sizeof to) == 0 &&
        ::send(socket.handle, &question, sizeof question, 0) == sizeof question)
      while (result < 0) {
        co_await answers->async_wait(asio::posix::stream_descriptor::wait_read, use_awaitable);
        const auto answer = socket.read();
        if (answer && answer->type == ICMP_ECHOREPLY && answer->un.echo.sequence == question.un.echo.sequence &&
            (!socket.whole_packets || answer->un.echo.id == question.un.echo.id))
          result = int(std::chrono::round<Ms>(Clock::now() - begin).count());
      }
  } catch (const Error&) {  // no answer
  }
  reply.give(result);
}

std::optional<sockaddr_in> read_address(const std::string& address) {
  sockaddr_in to{};
  to.sin_family = AF_INET;
  if (::inet_pton(AF_INET, present_address(address).c_str(), &to.sin_addr) != 1) return {};
  return to;
}

const ifaddrs* interface_with(in_addr own, const ifaddrs* all) {
  for (auto* one = all; one; one = one->ifa_next)
    if (one->ifa_addr && one->ifa_addr->sa_family == AF_INET &&
        reinterpret_cast<const sockaddr_in*>(one->ifa_addr)->sin_addr.s_addr == own.s_addr)
      return one;
  return nullptr;
}

}  // namespace

rt::Reply<int> ping(const std::string& address) {
  rt::Reply<int> reply;
  if (const auto to = read_address(address)) spawn([to = *to, reply] { return measure(to, reply); });
  else reply.give(-1);
  return reply;
}

namespace {

struct Neighbour {
  Clock::time_point asked, answered;
};
std::map<in_addr_t, Neighbour> watched;
rt::Task<> note_answer(in_addr neighbour) {
  char address[INET_ADDRSTRLEN];
  ::inet_ntop(AF_INET, &neighbour, address, sizeof address);
  const auto took = co_await ping(address).within(patience);
  if (took && *took >= 0) watched[neighbour.s_addr].answered = Clock::now();
}
// The system takes up to a minute to notice that a neighbour no longer answers, so this pings the neighbour itself.
// Silence means something only if the neighbour answered before and has been pinged ever since.
bool has_fallen_silent(in_addr neighbour) {
  constexpr auto asked_often = std::chrono::seconds(4);
  const auto now = Clock::now();
  auto& [asked, answered] = watched[neighbour.s_addr];
  if (now > std::exchange(asked, now) + asked_often) answered = {};
  note_answer(neighbour);
  return answered != Clock::time_point{} && now > answered + asked_often;
}

}  // namespace

// Connecting a datagram socket sends nothing: the system only looks up the route.
Way way_to(const std::string& address) {
  auto to = read_address(address);
  if (!to) return Way::open;  // a name that has been resolved, so there is a way
  to->sin_port = htons(9);
  sockaddr_in own{};
  socklen_t size = sizeof own;
  const int socket = ::socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
  const bool known = ::connect(socket, reinterpret_cast<sockaddr*>(&*to), sizeof *to) == 0 &&
                     ::getsockname(socket, reinterpret_cast<sockaddr*>(&own), &size) == 0;
  ::close(socket);
  if (!known) return Way::lost;
  ifaddrs* all = nullptr;
  if (own.sin_addr.s_addr == to->sin_addr.s_addr || ::getifaddrs(&all) != 0) return Way::open;
  const std::unique_ptr<ifaddrs, decltype(&::freeifaddrs)> interfaces(all, ::freeifaddrs);
  const auto* interface = interface_with(own.sin_addr, all);
  if (!interface || interface->ifa_flags & IFF_LOOPBACK) return Way::open;
  // The system also keeps routes through an interface without a cable.
  if (!(interface->ifa_flags & IFF_RUNNING)) return Way::lost;

  std::ifstream routes("/proc/net/route"), neighbours("/proc/net/arp");
  return way_to(to->sin_addr, interface->ifa_name, routes, neighbours, has_fallen_silent);
}

Way way_to(in_addr address, const std::string& interface, std::istream& routes, std::istream& neighbours,
           const std::function<bool(in_addr)>& has_fallen_silent) {
  constexpr unsigned leads_through_router = 2, has_answered = 2;
  std::map<in_addr_t, bool> answers;  // whether each neighbour has answered
  std::string line, name, ip, skipped;
  unsigned flags = 0;
  while (std::getline(neighbours, line)) {
    in_addr one{};
    if (std::istringstream(line) >> ip >> skipped >> std::hex >> flags >> skipped >> skipped >> name &&
        name == interface && ::inet_pton(AF_INET, ip.c_str(), &one) == 1)
      answers[one.s_addr] = flags & has_answered;
  }
  in_addr_t target = 0, router = 0;
  while (std::getline(routes, line))
    if (std::istringstream(line) >> name >> std::hex >> target >> router >> flags && name == interface && target == 0 &&
        flags & leads_through_router && router != address.s_addr) {
      const auto known = answers.find(router);
      const bool answers_him = known == answers.end() || known->second;
      std::erase_if(answers, [&](auto& one) { return one.first != address.s_addr; });
      answers[router] = answers_him;
      break;
    }
  const std::size_t others = answers.size() - answers.count(address.s_addr);
  bool somebody = false;
  for (auto& [one, as_far_as_known] : answers) somebody |= !has_fallen_silent({one}) && as_far_as_known;
  return somebody ? Way::open : others > 0 ? Way::lost : Way::unsure;
}

}  // namespace net
