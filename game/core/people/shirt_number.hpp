// On the shirt of a figure in a match: his side's kit, with a number of his own.
#pragma once
#include "engine/engine.hpp"
#include "engine/render/mesh_renderer.hpp"

namespace game {

class ShirtNumber : public Component {
 public:
  int character = -1;  // nobody yet

  SCENE_CLASS(ShirtNumber)

 protected:
  void update() override;

 private:
  MaterialPtr kit_;  // shared by the side: it may change its shirts, or their shading
  TexturePtr shirt_;
  Shading shading_{};
  int shown_ = -1;
};

}  // namespace game
