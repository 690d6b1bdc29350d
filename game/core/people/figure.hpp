// How visible a player's figure is. The player's components keep running, and still end their balls.
#pragma once
#include <algorithm>

#include "engine/engine.hpp"
#include "engine/render/mesh_renderer.hpp"

namespace game {

// Shows or hides a player's body, shadow and bat.
inline void show_figure(const Node& player, bool shown) {
  for (const char* part : {"Figure/Body", "Shadow", "Bat/Bat"})
    if (const auto part_node = player.find(part)) part_node->activate(shown);
}

// A figure that turns translucent while it hides something important. Its shadow stays.
class FadingFigure {
 public:
  void fade_to(const Node& player, float opacity, float max_change) {  // `max_change`: largest change in this call
    if (opacity == opacity_) return;
    opacity_ = std::clamp(opacity, opacity_ - max_change, opacity_ + max_change);
    for (auto& part : player.get_all<SkinnedMesh>()) part->opacity = opacity_;
    if (const auto bat = player.find("Bat/Bat")) bat->get<MeshRenderer>()->opacity = opacity_;
  }

 private:
  float opacity_ = 1;
};

}  // namespace game
