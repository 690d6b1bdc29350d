// The shirt of a figure in a match: the team's kit with the character's own number.
#pragma once
#include "engine/engine.hpp"
#include "engine/render/mesh_renderer.hpp"

namespace game {

class ShirtNumber : public Component {
 public:
  int character = -1;  // none yet

  SCENE_CLASS(ShirtNumber)

 protected:
  void update() override;

 private:
  MaterialPtr kit_;  // shared by the team, whose shirts or shading may change
  TexturePtr shirt_;
  Shading shading_{};
  int shown_character_ = -1;
};

}  // namespace game
