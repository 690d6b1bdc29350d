// Saves a picture of a scene after some seconds: scenes/demonstration 2 picture.png [WIDTH HEIGHT]
#include <iostream>

#include "engine/render/render.hpp"
#include "engine/render/screen.hpp"
#include "engine/storage/files.hpp"

int main(int count, char** words) {
  if (count < 4) return std::cerr << "look FILE SECONDS PICTURE [WIDTH HEIGHT]\n", 2;
  log_from(Level::warning);
  World world;
  Screen screen(world, Screen::hidden, count > 5 ? std::stoi(words[4]) : 540, count > 5 ? std::stoi(words[5]) : 960);
  const auto file = read_whole_file(shipped("data/" + std::string(words[1]) + ".xml"));
  if (!file) return std::cerr << "no such file\n", 1;
  for (auto& problem : world.load(words[1], *file)) std::cerr << problem << "\n";
  world.run(std::chrono::duration_cast<Real>(std::chrono::duration<double>(std::stod(words[2]))));
  take_shot(words[3]);
  world.step(1ms);
  for (auto& error : world.errors) std::cerr << error << "\n";
}
