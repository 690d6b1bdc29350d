// The menu with the real server's rules. In a storm, requests and answers get lost or are refused, and answers arrive
// late or twice.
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
#include "tests/own_address.hpp"

namespace game {

struct ServedMenu : Menu {
  const std::string file = player_folder() + "/menu";
  std::optional<server::Server> server;
  int rid = 0;
  bool storm = false;
  std::function<bool(int event)> refuses = [](int) { return false; };
  std::set<int> lost, unanswered;      // events that never arrive, and events whose answers don't
  std::set<int> slow;                  // events whose answers are overtaken by others
  std::map<int, std::string> answers;  // the server's last answer to each event
  std::multimap<int, records::Bytes> asked;

  explicit ServedMenu(const char* first_scene = "menu_alone") : Menu(first_scene) {
    server.emplace(own_address(), file);
    PlayerDataInfo::rID = rid = server->accounts.sign_in("player", "", server->utc());
    serve();
  }
  ~ServedMenu() override {
    server.reset();
    for (auto* ending : {"", "-wal", "-shm"}) std::filesystem::remove(file + ending);
  }
  void serve() {  // call this again after a while, because the game's own link replaces it
    ApiConfig::SetOnSendingMessage([this](const Message& message) {
      MessageHandler::WaitForMessageTimeout(message);
      const int lot = storm ? random_int(0, 10) : 9;
      const auto request = records::read_proto<records::GatewayRequest>(message.Mesage).value();
      if (lot == 0 || lost.contains(request.EventID)) return;
      records::GatewayResponse reply{.RequestId = message.RequestId};
      if (lot != 1 && !refuses(request.EventID))
        reply = ask(request.ServiceId, request.EventID, request.Message, message.RequestId);
      if (lot == 2 || unanswered.contains(request.EventID)) return;
      for (int times = lot == 3 ? 2 : 1; times > 0; --times) {  // answers keep their order
        last_answer = std::max(last_answer + 1ms, now().real + (storm ? random_int(1, 900) : 50) * 1ms);
        later(reply, last_answer - now().real + (slow.contains(request.EventID) ? 5s : 0s));
      }
    });
  }
  static Task<> later(records::GatewayResponse reply, Real wait = 50ms) {
    co_await delay(wait);
    MessageHandler::InvokeMessageReceived(records::write_proto(reply));
  }
  records::GatewayResponse ask(int service, int event, const records::Bytes& body, const records::Text& id = {}) {
    records::GatewayResponse reply{.RequestId = id};
    asked.emplace(event, body);
    server::Account account{server->accounts.db, rid, server->utc(), &*server};
    server::Database::Transaction whole(account.db);
    try {
      const auto done = server::answers().at({service, event}).run(*server, account, body);
      whole.commit();
      reply.Message = done.bytes, reply.MessageString = done.text, reply.Status = true;
      answers[event] = done.text.value_or("");
    } catch (const std::exception& refused) { reply.ErroMessage = refused.what(); }
    return reply;
  }
  void sign_in() {  // encrypted preferences are stored by account
    PalvenorUtils::utilityManager = std::make_shared<UtilityManager>();
    PalvenorUtils::utilityManager->SetSecurityForEncription("0123456789abcdef", "0123456789abcdef0123456789abcdef", 128,
                                                            256);
    PlayerDataInfo::rID = rid;
  }
  void order(const std::string& what) { server::obey(*server, "account " + std::to_string(rid) + " " + what); }
  records::ProtoResources held() {
    return records::read_proto<records::ProtoResources>(ask(5, 47, {}).Message).value();
  }

 private:
  Real last_answer{};
};

}  // namespace game
