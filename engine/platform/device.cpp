#include "engine/platform/device.hpp"

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <fstream>
#include <thread>

#include "engine/runtime/errors.hpp"
#include "engine/script/options.hpp"
#include "engine/storage/cipher.hpp"
#include "engine/storage/files.hpp"

namespace rt::device {

static bool developer = false;
static const bool registered =
    option("--developer", "", "with the developers' keys and tools", [](const std::string&) { developer = true; });

std::string id() {
  std::string folder = player_folder(), file = folder.substr(0, folder.rfind('/')) + "/device";
  if (auto known = read_whole_file(file); known && known->size() == 32) return *known;
  std::string made;
  for (unsigned char byte : random_bytes(16))
    made += "0123456789abcdef"[byte >> 4], made += "0123456789abcdef"[byte & 15];
  return keep_first(file, made);  // or two first starts at once would sign in as two players
}

std::string processor() {
  std::ifstream facts("/proc/cpuinfo");
  for (std::string line; std::getline(facts, line);)
    if (line.starts_with("model name")) return line.substr(std::min(line.size(), line.find(':') + 2));
  return "unknown";
}
int processors() { return int(std::max(1u, std::thread::hardware_concurrency())); }
int memory_mb() { return int(std::int64_t(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGE_SIZE) / (1024 * 1024)); }
std::string model() {
  utsname name{};
  return uname(&name) == 0 ? std::string(name.sysname) + " " + name.machine : "unknown";
}
std::string app_version() { return "1.0.0"; }
bool developer_build() { return developer; }

template <class F>
static void each_interface(F use) {
  ifaddrs* all = nullptr;
  if (getifaddrs(&all) != 0) return;
  for (auto* one = all; one; one = one->ifa_next)
    if (one->ifa_addr && one->ifa_flags & IFF_UP) use(*one);
  freeifaddrs(all);
}
Network network() {
  auto best = Network::none;
  each_interface([&](const ifaddrs& one) {
    const bool internet = one.ifa_addr->sa_family == AF_INET || one.ifa_addr->sa_family == AF_INET6;
    if (!internet || one.ifa_flags & IFF_LOOPBACK || !(one.ifa_flags & IFF_RUNNING)) return;
    const std::string_view name = one.ifa_name;
    const bool carrier = name.starts_with("ww") || name.starts_with("ppp") || name.starts_with("rmnet");
    if (!carrier) best = Network::local;
    else if (best == Network::none) best = Network::carrier;
  });
  return best;
}
bool own_address(const std::string& address) {
  if (address == "localhost" || address.starts_with("127.")) return true;
  bool own = false;
  each_interface([&](const ifaddrs& one) {
    if (one.ifa_addr->sa_family != AF_INET) return;
    char text[INET_ADDRSTRLEN] = "";
    inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(one.ifa_addr)->sin_addr, text, sizeof text);
    own = own || address == text;
  });
  return own;
}

void open_link(const std::string& address) {
  log("open " + address);
  if (hand_to_system) hand_to_system(address);
}

}  // namespace rt::device
