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
#include "tools/fuzz/wire.hpp"
#include "tools/link/link.hpp"

using namespace std::chrono_literals;
using records::ApiEventID;

const bool takes_talks = true;

// In the format of `link`.
static Language& master() {
  static Language it;
  return it;
}
bool language(Language language) { return master() = std::move(language), true; }
Identity& identity() {
  static Identity it;
  return it;
}

namespace {

struct Caller {
  Caller(server::Server& server, std::string_view name)
      : link(**std::ranges::find(server.links, name, [](auto& each) { return std::string_view(each->name); })) {
    link.opened(line);
  }
  ~Caller() { link.ended(line); }
  void says(const net::Bytes& frame) {
    try {
      link.frame(line, frame);
    } catch (const std::exception&) {}  // the server would log it, and other players aren't affected
  }
  server::Link& link;
  const std::shared_ptr<Wire> wire = std::make_shared<Wire>();
  server::Line line{link, [this] {
                      net::Link at_home;
                      at_home.wire = wire, at_home.here = at_home.peer = "127.0.0.1";
                      return at_home;
                    }()};
};

struct Master {
  rt::World world;
  server::Server server{own_address(), ":memory:"};
  server::Database& db = server.accounts.db;
  const rt::Now noon = [this] {
    world.now.utc = std::chrono::sys_days(std::chrono::year(2026) / 7 / 1) + 12h;
    return world.now;
  }();
  std::vector<std::string> tables;
  std::int64_t changes = 0;

  Master() {
    rt::seed_random(1);
    for (auto* device : {"one", "other"}) server.accounts.sign_in(device, "", server.utc());
    db.run("UPDATE accounts SET seen = created");
    for (auto& [table] : db.rows<std::string>(
             "SELECT name FROM sqlite_schema WHERE type = 'table' AND name <> 'room' ORDER BY name <> 'accounts'")) {
      db.run("CREATE TEMP TABLE kept_" + table + " AS SELECT * FROM main." + table);
      tables.push_back(table);
    }
    changes = count();
  }
  std::int64_t count() { return db.one<std::int64_t>("SELECT total_changes()").value(); }
  void begin_anew() {
    world.now = noon;
    rt::seed_random(1);
    server.looked_out.clear(), server.host = 0;
    if (count() == changes) return;
    server::Database::Transaction whole(db);
    for (auto& table : std::views::reverse(tables))
      db.run("DELETE FROM main." + table);  // later tables refer to earlier ones
    for (auto& table : tables) db.run("INSERT INTO main." + table + " SELECT * FROM kept_" + table);
    whole.commit();
    changes = count();
  }
  void hear(const std::vector<Word>& talk) {
    Caller gateway(server, "gateway"), relay(server, "relay");
    for (auto& [who, after, frame] : talk) {
      world.now.utc += after * 15min;
      (who == 1 ? relay : gateway).says(frame);
    }
    if (count() != changes) play_on(gateway);
  }
  void play_on(Caller& gateway) {
    for (const int player : {1, 2})
      for (const auto event : {ApiEventID::AUTH, ApiEventID::PLAYER_INFORMATION, ApiEventID::INVENTORY_ITEMS}) {
        const auto [service, number] = server::address_of(event);
        records::GatewayRequest request{service, number, player};
        if (event == ApiEventID::AUTH)
          request.Message = records::write_proto(records::ProtoRequestAuth{player, {}, player == 1 ? "one" : "other"});
        gateway.says(*records::write_proto(request));
        const auto answer = records::read_proto<records::GatewayResponse>(gateway.wire->sent.back());
        demand(answer.has_value(), "a game can read its answers");
        demand(answer->Status, "who has an account can play on; he hears " + answer->ErroMessage.value_or(""));
      }
  }
};

}  // namespace

void take(const std::string& bytes) {
  static auto& master = *new Master;
  master.begin_anew();
  master.hear(talk(bytes));
}

// A session in the menu, recorded by `./dev server show`.
std::vector<std::string> real_ones() {
  std::vector<std::string> all;
  std::vector<Word> evening;
  identity().rid = 1;
  const std::string script = rt::read_whole_file(rt::shipped("tools/fuzz/evening")).value();
  for (const auto line : rt::split(script, '\n')) {
    const auto blank = std::min(line.find(' '), line.size());
    const std::string name(line.substr(0, blank)), content(line.substr(std::min(blank + 1, line.size())));
    const auto json = content.starts_with('{') ? rt::Json::read(content)
                      : content.empty()        ? rt::Json()
                                               : rt::Json(content);
    evening.push_back({0, 0, master().say(name, json, Side::game)});
    all.push_back(bytes_of({evening.back()}));
  }
  all.push_back(bytes_of(evening));
  all.push_back(
      bytes_of({{1, 0, R"({"message":"hello","device":"0123456789abcdef"})"},
                {1, 0, R"({"message":"post","number":1,"contents":{"en":"0|1|id|7"},"include_player_ids":["id"]})"}}));
  return all;
}
