#include <iostream>

#include "engine/net/net.hpp"
#include "engine/platform/device.hpp"
#include "engine/runtime/reply.hpp"
#include "game/club/account/account_sign_in.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/club/servers/local_server.hpp"
#include "game/club/servers/project_setting.hpp"
#include "records/server_proof.hpp"

namespace game {

using namespace rt;

namespace {

// ID of the server at that address, or its proof; empty if none answers.
Reply<std::string> ask_server(const std::string& address, net::Ms timeout, const std::string& question = "") {
  Reply<std::string> answer;
  const auto url = "http://" + address + ":" + std::to_string(ProjectSetting::InfoServer.port) + "/server" + question;
  net::http_get(url, timeout, [answer](const auto& reply, const auto&) {
    answer.resolve(reply && reply->status == 200 ? reply->body : std::string());
  });
  return answer;
}

// Returns the server's new address, or an empty text if it isn't among these. Asks only a few at a time, to spare a
// network that others use.
Task<std::string> find_server(std::string id, std::vector<std::string> addresses) {
  constexpr std::size_t batch_size = 8;
  addresses.insert(addresses.begin(), server_host());  // the server may have returned to its old address
  const auto nonce = to_hex(random_bytes(16)), device = AuthManager::sign_in_device_id(),
             question = "/" + std::to_string(PlayerDataInfo::GetRid()) + "/" + nonce;
  for (std::size_t first = 0; first < addresses.size(); first += batch_size) {
    std::vector<Reply<std::string>> replies;
    for (std::size_t i = first; i < std::min(first + batch_size, addresses.size()); ++i)
      replies.push_back(ask_server(addresses[i], net::Ms(500), question));
    for (std::size_t i = 0; i < replies.size(); ++i)
      if (const auto& address = addresses[first + i];
          co_await replies[i] == records::server_proof(device, nonce, id, address))
        co_return address;
  }
  co_return std::string();
}

}  // namespace

Task<> check_host_address() {
  constexpr int min_silent_checks = 2, max_searches = 3;
  static std::string server_id;
  static int silent_checks = 0;
  const auto& host = server_host();
  const auto old_address = net::current_address(host);
  if (const auto answer = co_await ask_server(host, net::Ms(2500)); !answer.empty()) {
    server_id = answer;
    silent_checks = 0;
  } else if (const auto neighbours = device::neighbour_addresses(host, device::own_addresses());
             !neighbours.empty() && ++silent_checks >= min_silent_checks &&
             silent_checks < min_silent_checks + max_searches && !server_id.empty()) {
    net::redirect_host(host, host);
    const auto new_address = co_await find_server(server_id, neighbours);
    net::redirect_host(host, new_address.empty() ? old_address : new_address);
    if (new_address.empty() || new_address == old_address) co_return;
    std::cerr << "Your friend's game is at " << new_address << " now. The next time, join with   ./play --server "
              << new_address << "\n";
  }
}

}  // namespace game
