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
std::vector<std::string>& match_objects = initially();

void create_harness_object(const std::string& name) {
  Template object_template;
  if (!read_value("templates/harness/" + name, object_template)) throw BadArgument(name, "There is no such template");
  instantiate(object_template, find_node(match_scene));  // destroyed with the match, if one is running
}
Task<> place_step(Words words) {
  if (!device::developer_build()) throw BadArgument("place", "Only with --developer");
  create_harness_object(words.at(1));
  co_return;
}

struct SceneListener : Object {
  void on_scene_loaded(const std::string& scene) {
    if (scene == match_scene && device::developer_build())
      for (const auto& name : match_objects) create_harness_object(name);
  }
};

const bool registered =
    World::on_create([](World& world) {
      static SceneListener listener;
      world.scene_loaded += {&listener, &SceneListener::on_scene_loaded};
    }) &&
    script_step("place", "NAME", "creates an object of the developers' harness (data/templates/harness)", place_step) &&
    option("--place", "NAME", "runs the step `place` in every match scene; needs --developer",
           [](const std::string& name) { match_objects.push_back(name); });

}  // namespace

}  // namespace game
