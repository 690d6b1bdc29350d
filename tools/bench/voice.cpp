// Measures what one game costs while two players talk all the time over the voice service.
#include <filesystem>
#include <thread>

#include "engine/runtime/world.hpp"
#include "engine/storage/files.hpp"
#include "engine/voice/client.hpp"
#include "server/server.hpp"
#include "tools/bench/bench.hpp"

using namespace rt;

void measure_voice_chat(const std::string& host) {
  const auto accounts = (std::filesystem::temp_directory_path() / ("bench-" + host)).string();
  World world;
  server::Server service(host, accounts);
  Microphone::file() = installed_path("assets/sounds/voice/click.wav");
  voice::Client clients[2];
  const std::string service_address = host + ":" + std::to_string(server::port_of("VoiceServer"));
  const voice::Access access{"match-talk", 90s};
  int connected_clients = 0;
  for (auto& client : clients) {
    auto& login = client.session({"bench", &client == clients ? "anna" : "ben", "voice"});
    login.login(service_address, access, [&](const std::string&) {
      login.channel({{}, "bench", "match", "voice"}).connect(true, true, true, access, [&](auto&) {
        ++connected_clients;
      });
    });
  }
  double spent = 0, longest_frame = 0;
  constexpr int frames = 1200;
  for (int frame = 0; frame < frames;) {
    world.step(RealTime(1s) / 60);
    service.step();
    clients[1].dispatch();
    const double before = processor_time();
    clients[0].dispatch();
    const double frame_seconds = processor_time() - before;
    if (connected_clients == 2) {
      spent += frame_seconds;
      longest_frame = std::max(longest_frame, frame_seconds);
      ++frame;
    }
    std::this_thread::sleep_for(2ms);
  }
  print_result("the talk of two players, a frame", spent / frames * 1e3, "ms");
  print_result("  the longest", longest_frame * 1e3, "ms");
  for (auto* ending : {"", "-wal", "-shm"}) std::filesystem::remove(accounts + ending);
}
