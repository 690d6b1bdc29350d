// The master server, as seen by a game that sends one request at a time.
#pragma once
#include <gmock/gmock.h>

#include <filesystem>

#include "engine/storage/files.hpp"
#include "records/account.hpp"
#include "records/gateway.hpp"
#include "records/possessions.hpp"
#include "records/progress.hpp"
#include "records/social.hpp"
#include "server/orders.hpp"
#include "server/server.hpp"
#include "tests/own_address.hpp"
#include "tests/real_time.hpp"
#include "tests/world_test.hpp"

using namespace rt;
using namespace records;
using testing::ElementsAre, testing::HasSubstr;

// Runs a server in the test's own process and talks to it through a websocket, as a game would.
// Construction starts the server on a database file and connects; sign_in goes through read, read
// through ask, and ask through send. Answers come back through the phone's data callback into
// responses, which ask empties before sending, so it holds one request's answers at a time.
struct Master : WorldTest {
  const std::string database_file = player_folder() + "/accounts";
  std::unique_ptr<server::Server> server;
  net::Link phone;
  std::vector<GatewayResponse> responses;
  int request_count = 0;

  Master() { start_server(); }
  ~Master() override {
    server.reset();
    // The server is gone by now, so its database is closed; the empty ending names the main file,
    // the others SQLite's side files, and remove accepts a missing one.
    for (auto* ending : {"", "-wal", "-shm"}) std::filesystem::remove(database_file + ending);
  }
  // Calling this again mid-test restarts the server on the same database file and replaces the
  // connection.
  void start_server() {
    server.reset();  // the old server must end first
    server = std::make_unique<server::Server>(own_address(), database_file);
    connect();
  }
  void connect(const std::string& key = "") {  // a game shows a key, other programs of this machine none
    phone = net::websocket(server->address, server::port_of("GatewayServer"), 5s, key);
    phone.on->data = [this](net::Bytes bytes) { responses.push_back(*read_proto<GatewayResponse>(Bytes(bytes))); };
  }
  void step() override {
    step_in_real_time(world);
    server->step();
  }

  void send(int service, int event, int rid, Bytes body) {
    // The counter rises before use, so the first request has the id "1", which ask compares with
    // the answer's RequestId.
    phone.send(
        *write_proto(GatewayRequest{service, event, rid, 0, std::to_string(++request_count), 6, std::move(body)}));
  }
  GatewayResponse ask(int service, int event, int rid = 0, Bytes body = {}) {
    responses.clear();
    send(service, event, rid, std::move(body));
    EXPECT_TRUE(until([&] { return !responses.empty(); })) << service << "/" << event << " has no answer";
    // EXPECT_TRUE lets the test go on after a timeout, and back() on an empty vector would be
    // undefined.
    if (responses.empty()) return {};
    EXPECT_EQ(responses.back().RequestId, std::to_string(request_count));
    return responses.back();
  }
  template <class T, class... A>
  T read(A... arguments) {
    const auto answer = ask(arguments...);
    EXPECT_TRUE(answer.Status) << answer.ErroMessage.value_or("");
    // An undecodable message yields a default T.
    return read_proto<T>(answer.Message).value_or(T());
  }
  // Signs in like the game: the result of the account check goes into the sign-in.
  protoResponseAuth sign_in(const std::string& device, const std::string& player_id = "") {
    // Device "d1" gives "d1|0" in both requests.
    const auto account_check = read<ProtoResponseAccountExist>(
        2, 5, 0, write_proto(ProtoRequestAccountExist{player_id, device, device + "|0", 0}));
    return read<protoResponseAuth>(2, 6, 0,
                                   write_proto(ProtoRequestAuth{account_check.Rid, account_check.PlayerId,
                                                                account_check.Deviceid, device + "|0"}));
  }
};
