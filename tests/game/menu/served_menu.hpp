// The menu with the real server's rules. While `unreliable` is set, requests and answers get lost or are refused, and
// answers arrive late or twice.
#pragma once
#include <filesystem>
#include <functional>
#include <map>
#include <optional>
#include <set>

#include "engine/storage/files.hpp"
#include "game/club/servers/request_callback.hpp"
#include "game/core/guarded_storage.hpp"
#include "game/core/small_helpers.hpp"
#include "records/possessions.hpp"
#include "server/master/answers.hpp"
#include "server/orders.hpp"
#include "server/server.hpp"
#include "tests/game/menu/menu.hpp"
#include "tests/game/secrets.hpp"
#include "tests/own_address.hpp"

namespace game {

struct ServedMenu : Menu {
  const std::string database_file = player_folder() + "/menu";
  std::optional<server::Server> server;
  int rid = 0;
  bool unreliable = false;
  std::function<bool(int event)> is_refused = [](int) { return false; };
  std::set<int> lost_requests, lost_answers;  // events that never arrive, and events whose answers don't
  std::set<int> delayed_answers;              // events whose answers are overtaken by others
  std::map<int, std::string> last_answers;    // the server's last answer to each event
  std::multimap<int, records::Bytes> requests;

  explicit ServedMenu(const char* first_scene = "menu_alone") : Menu(first_scene) {
    server.emplace(own_address(), database_file);
    PlayerDataInfo::rID = rid = server->accounts.sign_in("player", "", server->utc());
    serve();
  }
  ~ServedMenu() override {
    server.reset();
    for (auto* ending : {"", "-wal", "-shm"}) std::filesystem::remove(database_file + ending);
  }
  void serve() {  // call this again after a while, because the game's own link replaces it
    ApiConfig::SetOnSendingMessage([this](const Message& message) {
      MessageHandler::WaitForMessageTimeout(message);
      const int chance = unreliable ? random_int(0, 10) : 9;
      const auto request = records::read_proto<records::GatewayRequest>(message.Mesage).value();
      if (chance == 0 || lost_requests.contains(request.EventID)) return;
      records::GatewayResponse reply{.RequestId = message.RequestId};
      // What was accepted once isn't refused later.
      if ((chance != 1 && !is_refused(request.EventID)) || accepted_changes_.contains(request.ChangeId))
        reply = run_request(request);
      if (chance == 2 || lost_answers.contains(request.EventID)) return;
      for (int copies = chance == 3 ? 2 : 1; copies > 0; --copies) {  // answers keep their order
        last_answer_time_ =
            std::max(last_answer_time_ + 1ms, now().real + (unreliable ? random_int(1, 900) : 50) * 1ms);
        send_later(reply, last_answer_time_ - now().real + (delayed_answers.contains(request.EventID) ? 5s : 0s));
      }
    });
  }
  static Task<> send_later(records::GatewayResponse reply, RealTime wait = 50ms) {
    co_await delay(wait);
    MessageHandler::InvokeMessageReceived(records::write_proto(reply));
  }
  records::GatewayResponse run_request(const records::GatewayRequest& request) {
    requests.emplace(request.EventID, request.Message);
    const auto reply = server::answer_request(*server, request, rid);
    if (!reply.Status) return reply;
    last_answers[request.EventID] = reply.MessageString.value_or("");
    if (request.ChangeId) accepted_changes_.insert(request.ChangeId);
    return reply;
  }
  records::GatewayResponse run_request(int service, int event, const records::Bytes& body,
                                       const records::Text& id = {}) {
    return run_request({.ServiceId = service, .EventID = event, .RequestId = id, .Message = body});
  }
  void sign_in() {  // encrypted preferences are stored by account
    store_secrets();
    PlayerDataInfo::rID = rid;
  }
  void run_account_order(const std::string& order) {
    server::run_order(*server, "account " + std::to_string(rid) + " " + order);
  }
  records::ProtoResources server_resources() {
    return records::read_proto<records::ProtoResources>(run_request(5, 47, {}).Message).value();
  }

 private:
  RealTime last_answer_time_{};
  std::set<std::int64_t> accepted_changes_;
};

}  // namespace game
