#include <iostream>

#include "engine/net/net.hpp"
#include "engine/platform/device.hpp"
#include "engine/runtime/reply.hpp"
#include "game/club/servers/local_server.hpp"
#include "game/club/servers/project_setting.hpp"

namespace game {

using namespace rt;

namespace {

// ID of the server at that address; empty if none answers.
Reply<std::string> server_at(const std::string& address, net::Ms patience) {
  Reply<std::string> answer;
  const auto url = "http://" + address + ":" + std::to_string(ProjectSetting::InfoServer.port) + "/server";
  net::http_get(url, patience, [answer](const auto& reply, const auto&) {
    answer.give(reply && reply->status == 200 ? reply->body : std::string());
  });
  return answer;
}

// Returns the server's new address, or an empty text if it isn't among these. Asks only a few at a time, to spare a
// network that others use.
Task<std::string> look_for(std::string id, std::vector<std::string> where) {
  constexpr std::size_t few = 8;
  where.insert(where.begin(), server_host());  // the server may have returned to its old address
  for (std::size_t first = 0; first < where.size(); first += few) {
    std::vector<Reply<std::string>> answers;
    for (std::size_t i = first; i < std::min(first + few, where.size()); ++i)
      answers.push_back(server_at(where[i], net::Ms(500)));
    for (std::size_t i = 0; i < answers.size(); ++i)
      if (co_await answers[i] == id) co_return where[first + i];
  }
  co_return std::string();
}

}  // namespace

Task<> follow_host() {
  constexpr int silent_enough = 2, most_searches = 3;
  static std::string id;
  static int silent = 0;
  const auto& host = server_host();
  const auto before = net::present_address(host);
  if (const auto answer = co_await server_at(host, net::Ms(2500)); !answer.empty()) id = answer, silent = 0;
  else if (const auto near = device::neighbours(host, device::own_addresses());
           !near.empty() && ++silent >= silent_enough && silent < silent_enough + most_searches && !id.empty()) {
    net::moved(host, host);
    const auto now = co_await look_for(id, near);
    net::moved(host, now.empty() ? before : now);
    if (now.empty() || now == before) co_return;
    std::cerr << "Your friend's game is at " << now << " now. The next time you join him with   ./play --server " << now
              << "\n";
  }
}

}  // namespace game
