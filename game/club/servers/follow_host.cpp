#include <algorithm>
#include <iostream>
#include <memory>
#include <ranges>

#include "engine/net/net.hpp"
#include "engine/platform/device.hpp"
#include "engine/runtime/reply.hpp"
#include "game/club/servers/local_server.hpp"
#include "game/club/servers/project_setting.hpp"

namespace game {

using namespace rt;

namespace {

constexpr Real often = 3s, seldom = 30s;

void ask_which(const std::string& address, std::function<void(const std::string& id)> done) {
  const auto url = "http://" + address + ":" + std::to_string(ProjectSetting::InfoServer.port) + "/server";
  net::http_get(url, net::Ms(2500), [done = std::move(done)](const auto& reply, const auto&) {
    done(reply && reply->status == 200 ? reply->body : "");
  });
}

Reply<std::string> server_at(const std::string& address) {
  Reply<std::string> answer;
  ask_which(address, [answer](const auto& id) { answer.give(id); });
  return answer;
}

// A home network has at most 254 addresses. In a VPN's nobody is asked.
std::vector<std::string> neighbours() {
  auto own = device::own_addresses();
  std::erase_if(own, [](auto& one) { return one.tunnel; });
  std::vector<std::string> all;
  for (auto& address : device::for_others(std::move(own), "") | std::views::take(2))  // by cable and radio
    for (int i = 1; i < 255; ++i) all.push_back(address.substr(0, address.rfind('.') + 1) + std::to_string(i));
  return all;
}

// Where it is; nothing: nowhere near.
Reply<std::string> look_for(const std::string& id) {
  Reply<std::string> found;
  auto where = neighbours();
  where.push_back(server_host());
  const auto silent = std::make_shared<std::size_t>(0);
  for (auto& address : where)
    ask_which(address, [=, all = where.size()](const auto& answer) {
      if (answer == id) found.give(address);
      else if (++*silent == all) found.give(std::string());
    });
  return found;
}

}  // namespace

Task<> follow_host() {
  if (!plays_as_guest()) co_return;
  const auto& host = server_host();
  std::string id;
  for (Real pause = often;;) {
    co_await delay(pause);
    if (const auto present = co_await server_at(host); !present.empty() || id.empty()) {
      id = present, pause = often;
      continue;
    }
    const auto before = net::present_address(host);
    net::moved(host, host);  // he may be back there
    const auto now = co_await look_for(id);
    pause = now.empty() ? std::min(2 * pause, seldom) : often;
    if (now.empty() || now == before) continue;
    net::moved(host, now);
    std::cerr << "Your friend's game is at " << now << " now. The next time you join him with   ./play --server " << now
              << "\n";
  }
}

}  // namespace game
