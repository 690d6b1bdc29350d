// Talks to the game's servers, or to a game in their place, and prints every message; `link help` lists the steps.
#include <iostream>
#include <thread>

#include "engine/engine.hpp"
#include "engine/net/manual_polling.hpp"
#include "engine/runtime/clock_sync.hpp"
#include "engine/runtime/world.hpp"
#include "engine/script/options.hpp"
#include "engine/script/script.hpp"
#include "engine/storage/files.hpp"
#include "tools/link/link.hpp"

using namespace rt;

namespace {

constexpr const char* usage =
    "link FILE [--speed X]           runs a script; prints each message: time, link, direction, bytes, record\n"
    "link STEP ... [--speed X]       runs one step of a script\n"
    "link FILE --in-step FILE        keeps its clock in step with all programs that name the same file\n"
    "link catalogue                  lists the requests that the master server takes\n"
    "link help                       lists the steps of a script\n";

Task<> run_script_or_step(Words words) {
  if (words.size() == 1 && read_whole_file(words[0])) co_await run_script(words[0]);
  else {
    std::string line;
    for (auto& word : words)
      line += word.starts_with('{') || word.find(' ') == word.npos ? word + " " : '"' + word + "\" ";
    try {
      co_await run_step(line);
    } catch (const std::exception& error) {
      std::cerr << error.what() << "\n";
      quit(2);
      co_return;
    }
  }
  quit(exit_status());
}

constexpr RealTime frame = 1ms;  // shorter than the game's, because links are faster

void run_synchronised(World& world, const std::string& file) {
  ClockSync clock(file);
  while (!quitting()) {
    clock.wait_for_all();
    for (RealTime left = RealTime(1s) / 60 * clock.frames_per_round(); left > 0ms && !quitting(); left -= frame)
      world.step(frame);
    net::poll_io();
    clock.end_round();
  }
}

void run(World& world, double speed) {
  auto next = std::chrono::steady_clock::now();
  while (!quitting()) {
    world.step(frame);
    std::this_thread::sleep_until(next += std::chrono::duration_cast<std::chrono::nanoseconds>(frame / speed));
  }
}

}  // namespace

int main(int word_count, char** arguments) {
  Words words(arguments + 1, arguments + word_count);
  double speed = 1;
  std::string clock_file;
  if (words.size() > 2 && words[words.size() - 2] == "--in-step") {
    clock_file = words.back();
    net::poll_manually();
    words.resize(words.size() - 2);
  }
  if (words.size() > 2 && words[words.size() - 2] == "--speed" && read_value(words.back(), speed) && speed > 0)
    words.resize(words.size() - 2);
  if (words.empty()) {
    std::cerr << usage;
    return 2;
  }
  if (words[0] == "catalogue") {
    print_catalogue();
    return 0;
  }
  if (words[0] == "help") {
    std::cout << usage << "\nSteps\n" << steps_help();
    return 0;
  }
  set_log_level(Level::warning);
  World world;
  run_script_or_step(words);
  clock_file.empty() ? run(world, speed) : run_synchronised(world, clock_file);
  return exit_status();
}
