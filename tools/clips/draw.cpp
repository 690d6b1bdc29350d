// ./dev clips draw FOLDER BANK/NAME...: a strip of every clip, drawn by the game's own renderer, nine moments side by side.
#include <cstdio>
#include "engine/animation/animator.hpp"
#include "engine/render/screen.hpp"
#include "game/clips/clips.hpp"

namespace {

constexpr int moments = 9;
constexpr float apart = -2.2f;  // the camera looks along -z: +x is on its left

std::string figure(int i, bool batter) {
  const std::string number = std::to_string(i), at = std::to_string(float(i) * apart);
  const std::string hand = "Hip_Root/Spine1/Spine2/Clavical_R/Shoulder_JNT_IK_R/Elbow_JNT_IK_R/Wrist_JNT_IK_R";
  std::string xml = "<node name='" + number + "' position='" + at + ", 0, 0'><node name='Figure'><Animator states='" + (batter ? "batsman" : "fielder") +
                    "'/><include file='templates/skeleton'/><node name='Body' template='templates/" + (batter ? "batter_body" : "fielder_body") + "'/></node>";
  if (batter) xml += "<node name='Bat'><Animator states='bat' held_by='Figure/" + hand + "'/><node name='Bat'><MeshRenderer mesh='figure/bat' material='bat'/></node></node>";
  return xml + "</node>";
}

}  // namespace

int draw(const std::string& folder, const std::vector<std::string>& wanted) {
  World world;
  Screen screen(world, Screen::hidden, 1800, 250);
  const float middle = apart * (moments - 1) / 2;
  for (auto& name : wanted) {
    const ClipPtr clip = find_clip(name);
    if (!clip) return std::fprintf(stderr, "there is no clip '%s'\n", name.c_str()), 1;
    const std::string bank = name.substr(0, name.find('/')), bats = bank == "batsman" ? "bat" : bank + " bat";
    const bool batter = !clips::names(bats).empty();
    std::string xml = "<scene><node name='Sun' rotation='38, 200, 0'><Light/></node><node name='Camera' position='" + std::to_string(middle) +
                      ", 3.4, 26'><Camera fov='6'/></node>";
    for (int i = 0; i < moments; ++i) xml += figure(i, batter);
    for (auto& problem : world.load("Clips", xml + "</scene>")) std::fprintf(stderr, "%s\n", problem.c_str());
    find_node("Camera")->look_at({middle, .95f, 0});
    for (int i = 0; i < moments; ++i) {
      const float part = float(i) / (moments - 1);
      auto play = [&](const char* node, const ClipPtr& what, const char* slot, const char* state) {
        auto animator = find_node(std::to_string(i) + "/" + node)->get<Animator>();
        animator->speed = 0;
        animator->clip(slot, what);
        animator->play(state, part);
      };
      play("Figure", clip, batter ? "1_11_0_1" : "1", batter ? "Shot" : "Collect");
      if (batter) play("Bat", find_clip(bats + name.substr(name.find('/'))), "1_11_0_1", "Shot");
      // Whoever runs away is brought back into the picture.
      const auto hips = find_node(std::to_string(i) + "/Figure/Hip_Root")->position();
      find_node(std::to_string(i))->local.position -= Vector3{hips.x - float(i) * apart, 0, hips.z};
    }
    std::string file = name;
    std::ranges::replace(file, '/', '_');
    std::ranges::replace(file, ' ', '_');
    take_shot(folder + "/" + file + ".png");
    world.run(50ms);
    world.unload("Clips");
    world.run(50ms);
  }
  return 0;
}
