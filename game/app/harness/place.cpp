// Harness objects are created on demand: `place NAME` creates templates/harness/NAME, `--place NAME` does so in every
// match.
#include "engine/engine.hpp"
#include "engine/platform/device.hpp"
#include "engine/runtime/scenes.hpp"
#include "engine/runtime/world.hpp"
#include "engine/script/options.hpp"
#include "engine/script/script.hpp"

namespace game {

namespace {

constexpr const char* match_scene = "DevarurADU";
std::vector<std::string>& in_matches = initially();

void place(const std::string& name) {
  Template found;
  if (!read_value("templates/harness/" + name, found)) throw BadArgument(name, "There is no such template");
  make(found, find_node(match_scene));  // destroyed with the match, if one is running
}
Task<> place_now(Words words) {
  if (!device::developer_build()) throw BadArgument("place", "Only with --developer");
  place(words.at(1));
  co_return;
}

struct Placing : Object {
  void scene_came(const std::string& scene) {
    if (scene == match_scene && device::developer_build())
      for (const auto& name : in_matches) place(name);
  }
};

const bool registered =
    World::with_each([](World& world) {
      static Placing placing;
      world.scene_loaded += {&placing, &Placing::scene_came};
    }) &&
    script_step("place", "NAME", "creates an object of the developers' harness (data/templates/harness)", place_now) &&
    option("--place", "NAME", "runs the step `place` in every match scene; needs --developer",
           [](const std::string& name) { in_matches.push_back(name); });

}  // namespace

}  // namespace game
