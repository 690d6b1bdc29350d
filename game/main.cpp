#include "engine/engine.hpp"
#include "engine/runtime/world.hpp"

int main() {
  World world;
  world.run(1s);
}
