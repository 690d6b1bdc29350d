// Whole requests to the master server, from two players with an account. Whatever the requests are, both can go on
// playing.
#include "records/gateway.hpp"

#include <algorithm>
#include <ranges>

#include "engine/runtime/random.hpp"
#include "engine/runtime/world.hpp"
#include "engine/storage/files.hpp"
#include "server/master/answers.hpp"
#include "server/server.hpp"
#include "tests/own_address.hpp"
#include "tools/fuzz/fuzz.hpp"
#include "tools/fuzz/recording_transport.hpp"
#include "tools/link/link.hpp"

using namespace std::chrono_literals;
using records::ApiEventID;

const bool has_client_frames = true;

// In the format of `link`.
static Protocol& master_protocol() {
  static Protocol instance;
  return instance;
}
bool register_protocol(Protocol protocol) {
  master_protocol() = std::move(protocol);
  return true;
}
Identity& identity() {
  static Identity instance;
  return instance;
}

namespace {

struct Client {
  Client(server::Server& server, std::string_view name)
      : link(**std::ranges::find(server.links, name,
                                 [](auto& server_link) { return std::string_view(server_link->name); })) {
    link.on_open(line);
  }
  ~Client() { link.on_close(line); }
  void send(const net::Bytes& frame) {
    try {
      link.on_frame(line, frame);
    } catch (const std::exception&) {}  // the server would log it, and other players aren't affected
  }
  server::Link& link;
  const std::shared_ptr<RecordingTransport> transport = std::make_shared<RecordingTransport>();
  server::Line line{link, [this] {
                      net::Link at_home;
                      at_home.transport = transport;
                      at_home.local_address = at_home.peer = "127.0.0.1";
                      return at_home;
                    }()};
};

struct TestServer {
  rt::World world;
  server::Server server{own_address(), ":memory:"};
  server::Database& db = server.accounts.db;
  const rt::Now start_time = [this] {
    world.now.utc = std::chrono::sys_days(std::chrono::year(2026) / 7 / 1) + 12h;
    return world.now;
  }();
  std::vector<std::string> tables;
  std::int64_t initial_changes = 0;

  TestServer() {
    rt::seed_random(1);
    for (auto* device : {"one", "other"}) server.accounts.sign_in(device, "", server.utc());
    db.run("UPDATE accounts SET seen = created");
    for (auto& [table] : db.rows<std::string>(
             "SELECT name FROM sqlite_schema WHERE type = 'table' AND name <> 'room' ORDER BY name <> 'accounts'")) {
      const auto columns = db.scalar<std::string>("SELECT group_concat(name) FROM pragma_table_info(?)", table).value();
      db.run("CREATE TEMP TABLE kept_" + table + " AS SELECT " + columns + " FROM main." + table);  // no computed ones
      tables.push_back(table);
    }
    initial_changes = change_count();
  }
  std::int64_t change_count() { return db.scalar<std::int64_t>("SELECT total_changes()").value(); }
  void reset() {
    world.now = start_time;
    rt::seed_random(1);
    server.last_menu_report.clear(), server.host_account = 0;
    if (change_count() == initial_changes) return;
    server::Database::Transaction transaction(db);
    for (auto& table : std::views::reverse(tables))
      db.run("DELETE FROM main." + table);  // later tables refer to earlier ones
    for (auto& table : tables) db.run("INSERT INTO main." + table + " SELECT * FROM kept_" + table);
    transaction.commit();
    initial_changes = change_count();
  }
  void receive(const std::vector<ClientFrame>& frames) {
    Client gateway(server, "gateway"), relay(server, "relay");
    for (auto& [client, pause, frame] : frames) {
      world.now.utc += pause * 15min;
      (client == 1 ? relay : gateway).send(frame);
    }
    if (change_count() != initial_changes) expect_playable(gateway);
  }
  void expect_playable(Client& gateway) {
    for (const int player : {1, 2})
      for (const auto event : {ApiEventID::AUTH, ApiEventID::PLAYER_INFORMATION, ApiEventID::INVENTORY_ITEMS}) {
        const auto [service, number] = server::request_of(event);
        records::GatewayRequest request{service, number, player};
        if (event == ApiEventID::AUTH)
          request.Message = records::write_proto(records::ProtoRequestAuth{player, {}, player == 1 ? "one" : "other"});
        gateway.send(*records::write_proto(request));
        const auto answer = records::read_proto<records::GatewayResponse>(gateway.transport->sent.back());
        require(answer.has_value(), "a game can read its answers");
        require(answer->Status, "who has an account can play on; he hears " + answer->ErroMessage.value_or(""));
      }
  }
};

}  // namespace

void run_input(const std::string& bytes) {
  static auto& test_server = *new TestServer;
  test_server.reset();
  test_server.receive(split_frames(bytes));
}

// A session in the menu, recorded by `./dev server show`.
std::vector<std::string> real_inputs() {
  std::vector<std::string> inputs;
  std::vector<ClientFrame> session;
  identity().rid = 1;
  const std::string script = rt::read_whole_file(rt::installed_path("tools/fuzz/evening")).value();
  for (const auto line : rt::split(script, '\n')) {
    const auto blank = std::min(line.find(' '), line.size());
    const std::string name(line.substr(0, blank)), content(line.substr(std::min(blank + 1, line.size())));
    const auto json = content.starts_with('{') ? rt::Json::read(content)
                      : content.empty()        ? rt::Json()
                                               : rt::Json(content);
    session.push_back({0, 0, master_protocol().make_frame(name, json, Side::game)});
    inputs.push_back(join_frames({session.back()}));
  }
  inputs.push_back(join_frames(session));
  inputs.push_back(join_frames(
      {{1, 0, R"({"message":"hello","device":"0123456789abcdef"})"},
       {1, 0, R"({"message":"post","number":1,"contents":{"en":"0|1|id|7"},"include_player_ids":["id"]})"}}));
  return inputs;
}
