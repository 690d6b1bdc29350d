// The coloured ring on the ground under the bowler or the batter.
#pragma once
#include "engine/engine.hpp"
#include "engine/render/render.hpp"

namespace game {

class PlayerIndicator : public Component {
 public:
  Ref<Node> lowEnergyIndicator, normalIndiactor;  // the two versions
  Ref<MeshRenderer> ring;                         // shows the colour
  Vector3 batsmanPlayerIndicatorOffset{-0.119f, 0, 0}, batsmanPlayerIndicatorScale{1.3f, 1.3f, 1.3f};
  Vector3 bowlerPlayerIndicatorOffset{-0.12f, 0, 0}, bowlerPlayerIndicatorScale{1, 1, 1};
  bool canAnimate = false, alreadykilled = false;

  void ShowPlayerIndicator(const Ref<Node>& parent, bool isBatsman);
  void AssignIndicatorColorOnStart(Color color);
  // Changes to the next colour after each time; the first colour is already shown. Once for each delivery.
  void StartIndicatorAnimation(std::vector<float> timings, std::vector<Color> colors);
  void StopIndicatorAnimation();
  void PrepareForNewDelivery();

  // ---- promised: the game itself calls none of these
  void DeactivatePlayerIndicator() { node().activate(false); }

  SCENE_CLASS(PlayerIndicator)

 protected:
  void started() override { initialRotation = node().rotation(); }
  void late_update() override;  // keeps the ring from turning or moving with the figure

 private:
  Routine step_colors(std::vector<float> timings, std::vector<Color> colors);
  Ref<RunningRoutine> color_routine_;
  Quaternion initialRotation;
  Vector3 adjustedOffset;
};

}  // namespace game
