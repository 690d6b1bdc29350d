// Measures what one game costs while two players talk all the time over the voice service.
#include <filesystem>
#include <thread>

#include "engine/runtime/world.hpp"
#include "engine/storage/files.hpp"
#include "engine/voice/client.hpp"
#include "server/server.hpp"
#include "tools/bench/bench.hpp"

using namespace rt;

void talk_of_two(const std::string& host) {
  const auto accounts = (std::filesystem::temp_directory_path() / ("bench-" + host)).string();
  World world;
  server::Server service(host, accounts);
  Microphone::file() = shipped("assets/sounds/voice/click.wav");
  voice::Client clients[2];
  const std::string place = host + ":" + std::to_string(server::ports({"VoiceServer"}).front());
  const voice::Access access{"match-talk", 90s};
  int there = 0;
  for (auto& client : clients) {
    auto& login = client.session({"bench", &client == clients ? "anna" : "ben", "voice"});
    login.login(place, access, [&](const std::string&) {
      login.channel({{}, "bench", "match", "voice"}).connect(true, true, true, access, [&](auto&) { ++there; });
    });
  }
  double spent = 0, longest = 0;
  constexpr int frames = 1200;
  for (int frame = 0; frame < frames;) {
    world.step(Real(1s) / 60);
    service.step();
    clients[1].dispatch();
    const double before = processor_time();
    clients[0].dispatch();
    const double each = processor_time() - before;
    if (there == 2) spent += each, longest = std::max(longest, each), ++frame;
    std::this_thread::sleep_for(2ms);
  }
  show("the talk of two players, a frame", spent / frames * 1e3, "ms");
  show("  the longest", longest * 1e3, "ms");
  for (auto* ending : {"", "-wal", "-shm"}) std::filesystem::remove(accounts + ending);
}
