// Saves a picture of a scene after some seconds: scenes/demonstration 2 picture.png [WIDTH HEIGHT]
#include <iostream>

#include "engine/render/render.hpp"
#include "engine/render/screen.hpp"
#include "engine/storage/files.hpp"

using namespace rt;

int main(int word_count, char** arguments) {
  if (word_count < 4) {
    std::cerr << "look FILE SECONDS PICTURE [WIDTH HEIGHT]\n";
    return 2;
  }
  set_log_level(Level::warning);
  World world;
  Screen screen(world, Screen::hidden, word_count > 5 ? std::stoi(arguments[4]) : 540,
                word_count > 5 ? std::stoi(arguments[5]) : 960);
  const auto file = read_whole_file(installed_path("data/" + std::string(arguments[1]) + ".xml"));
  if (!file) {
    std::cerr << "no such file\n";
    return 1;
  }
  for (auto& problem : world.load(arguments[1], *file)) std::cerr << problem << "\n";
  world.run(std::chrono::duration_cast<RealTime>(std::chrono::duration<double>(std::stod(arguments[2]))));
  take_screenshot(arguments[3]);
  world.step(1ms);
  for (auto& error : world.errors) std::cerr << error << "\n";
}
