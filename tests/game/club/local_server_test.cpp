#include "game/club/servers/local_server.hpp"

#include <gmock/gmock.h>

#include <atomic>
#include <chrono>
#include <cstdlib>
#include <future>
#include <list>
#include <optional>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "engine/net/net.hpp"
#include "engine/platform/local_socket.hpp"
#include "engine/script/options.hpp"
#include "engine/storage/files.hpp"
#include "server/server.hpp"
#include "tests/game/game_test.hpp"
#include "tests/own_address.hpp"

namespace game {

// Stands in for a local server's control line, which tells its address.
struct FakeServer {
  std::atomic<bool> busy = false;
  LocalSocketListener listener{server_file_prefix("127.0.0.1") + ".line"};
  std::jthread responder{[this](std::stop_token stop) {
    for (std::list<LocalSocket> games; !stop.stop_requested(); std::this_thread::sleep_for(1ms)) {
      if (busy) continue;
      for (auto& line : listener.accept()) games.push_back(std::move(line));
      for (auto& line : games)
        for (auto& order : line.receive_lines()) line.send_line(order == "address" ? " 127.0.0.1\ndone" : "done");
    }
  }};
};

TEST(LocalServer, AFailedServerIsNotReplacedByAnotherUsers) {
  const char* variable = std::getenv("XDG_DATA_HOME");
  const std::string old_data_home = variable ? variable : "", home = player_folder() + "/home", host = server_host();
  ::setenv("XDG_DATA_HOME", home.c_str(), true);
  {
    World world;
    std::optional<FakeServer> server(std::in_place);
    start_local_server();
    EXPECT_EQ(net::current_address(host), host);
    server.reset();
    world.run(40ms);
    EXPECT_NE(net::current_address(host), host) << "another user's server may have this address by now";
    server.emplace().busy = true;  // another game of this user has restarted it, and it isn't ready
    const auto start = std::chrono::steady_clock::now(), deadline = start + 10s;
    const auto returns = restart_local_server();  // the player presses TRY AGAIN
    world.run(30s);
    EXPECT_LT(std::chrono::steady_clock::now() - start, 3s) << "no frame waits for it";
    EXPECT_FALSE(returns.done());
    server->busy = false;
    while (!returns.done() && std::chrono::steady_clock::now() < deadline) {
      world.run(20ms);
      std::this_thread::sleep_for(1ms);
    }
    EXPECT_EQ(net::current_address(host), host);
  }
  net::redirect_host(host, host);
  old_data_home.empty() ? ::unsetenv("XDG_DATA_HOME") : ::setenv("XDG_DATA_HOME", old_data_home.c_str(), true);
}

TEST(LocalServer, ListensOnAnAddressForLocalhost) {
  read_options({"--listen", "localhost"});
  EXPECT_EQ(listening_address(), "127.0.0.1");
}

TEST(LocalServer, OptionsWinOverTheServerOfTheClub) {
  for (const auto& [options, expected_host] : {std::pair<std::vector<std::string>, std::string>{{}, "192.0.2.1"},
                                               {{"--server", "192.0.2.9"}, "192.0.2.9"},
                                               {{"--listen", "127.0.0.1"}, "127.0.0.1"}}) {
    join_club("192.0.2.1");
    read_options(options);
    EXPECT_EQ(server_host(), expected_host);
    EXPECT_EQ(plays_at_club(), options.empty());
  }
  join_club("127.0.0.1");  // the computer that runs the club's server
  EXPECT_FALSE(plays_as_guest());
}

TEST(LocalServer, TellsWhyAFriendCannotBeReached) {
  const std::string host = own_address();
  const auto error_at = [](const std::string& server) {
    read_options({"--server", server});
    return host_error();
  };
  EXPECT_EQ(error_at(host),
            host + " is there, but no game listens. Your friend starts it with   " + start_command() + " --listen");
  EXPECT_THAT(error_at("nobody.invalid"), testing::StartsWith("No computer called nobody.invalid can be found."));
  const auto only_open_port = net::serve_web(
      host, server::port_of("GatewayServer"), [](const net::HttpRequest&) { return net::HttpReply{}; },
      [](net::Link) {});
  EXPECT_THAT(error_at(host),
              testing::AllOf(testing::StartsWith(host + " is there, but lets nobody in at the TCP ports"),
                             testing::HasSubstr("sudo ufw allow ")));
  read_options({"--listen", "localhost"});
  EXPECT_EQ(host_error(), "");
}

TEST(LocalServer, ABusyServerDoesNotBlockTheGame) {
  const std::string path = player_folder() + "/busy.line";
  LocalSocketListener busy(path);
  const auto calls = std::async(std::launch::async, [&] {
    for (int seconds = 0; seconds < 200; ++seconds) LocalSocket::connect(path);
  });
  EXPECT_EQ(calls.wait_for(5s), std::future_status::ready);
  while (calls.wait_for(1ms) != std::future_status::ready) busy.accept();
}

}  // namespace game
