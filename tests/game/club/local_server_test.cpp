#include "game/club/servers/local_server.hpp"

#include <atomic>
#include <chrono>
#include <cstdlib>
#include <future>
#include <list>
#include <optional>
#include <thread>

#include "engine/net/net.hpp"
#include "engine/platform/user_line.hpp"
#include "engine/storage/files.hpp"
#include "tests/game/game_test.hpp"

namespace game {

// Stands in for a local server's control line, which tells its address.
struct OwnServer {
  std::atomic<bool> busy = false;
  UserLineListener listener{server_files("127.0.0.1") + ".line"};
  std::jthread answers{[this](std::stop_token ends) {
    for (std::list<UserLine> games; !ends.stop_requested(); std::this_thread::sleep_for(1ms)) {
      if (busy) continue;
      for (auto& line : listener.accept()) games.push_back(std::move(line));
      for (auto& line : games)
        for (auto& order : line.heard()) line.say(order == "address" ? " 127.0.0.1\ndone" : "done");
    }
  }};
};

TEST(LocalServer, AFailedServerIsNotReplacedByAnotherUsers) {
  const char* given = std::getenv("XDG_DATA_HOME");
  const std::string before = given ? given : "", home = player_folder() + "/home", host = server_host();
  ::setenv("XDG_DATA_HOME", home.c_str(), true);
  {
    World world;
    std::optional<OwnServer> server(std::in_place);
    start_local_server();
    EXPECT_EQ(net::present_address(host), host);
    server.reset();
    world.run(40ms);
    EXPECT_NE(net::present_address(host), host) << "another user's server may have this address by now";
    server.emplace().busy = true;  // another game of this user has restarted it, and it isn't ready
    const auto begun = std::chrono::steady_clock::now(), most = begun + 10s;
    const auto returns = return_local_server();  // the player presses TRY AGAIN
    world.run(30s);
    EXPECT_LT(std::chrono::steady_clock::now() - begun, 3s) << "no frame waits for it";
    EXPECT_FALSE(returns.done());
    server->busy = false;
    while (!returns.done() && std::chrono::steady_clock::now() < most)
      world.run(20ms), std::this_thread::sleep_for(1ms);
    EXPECT_EQ(net::present_address(host), host);
  }
  net::moved(host, host);
  before.empty() ? ::unsetenv("XDG_DATA_HOME") : ::setenv("XDG_DATA_HOME", before.c_str(), true);
}

TEST(LocalServer, ABusyServerDoesNotBlockTheGame) {
  const std::string path = player_folder() + "/busy.line";
  UserLineListener busy(path);
  const auto calls = std::async(std::launch::async, [&] {
    for (int seconds = 0; seconds < 200; ++seconds) UserLine::call(path);
  });
  EXPECT_EQ(calls.wait_for(5s), std::future_status::ready);
  while (calls.wait_for(1ms) != std::future_status::ready) busy.accept();
}

}  // namespace game
