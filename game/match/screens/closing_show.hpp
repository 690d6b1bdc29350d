// The player's side below the banner that closes a match: it takes on its shoulders who did most, throws itself on him,
// or, beaten, lays a hand on his shoulder. The match's own men are gone by then. Only for the eye.
#pragma once
#include "engine/engine.hpp"
#include "engine/render/camera.hpp"
#include "engine/render/effects.hpp"
#include "engine/ui/rect.hpp"
#include "game/core/people/character_mesh_handler.hpp"

namespace game {

class ClosingShow : public Component {
 public:
  static Ref<ClosingShow>& instance;

  std::vector<Ref<Node>> men;  // from those in front to those behind them
  Ref<Camera> camera;
  std::vector<Ref<ParticleSystem>> confetti;

  void get_ready(bool won);  // reads the faces before they are needed
  void play(bool won);
  void fly_off(Ref<Rect> card);   // it comes: to where one sees them above it
  void stand_on(Ref<Rect> card);  // it is there already

  SCENE_CLASS(ClosingShow)

 protected:
  void created() override;
  void enabled() override;
  void update() override;

 private:
  std::vector<int> cast() const;
  void dress();
  void look(int man, Face face);
  void bare_his_head(int man);
  Routine feast();
  Routine take_heart();
  Routine go_on();
  Placement round_the_hero(float seconds) const;
  Placement before_the_slide(float seconds) const;
  Placement before_the_beaten(float seconds) const;
  Placement circling(const Vector3& from, Vector3 middle) const;
  Placement above_the_card(float seconds) const;
  float wider_above_the_card() const;
  float up_to_the_card() const;

  std::vector<int> cast_;  // characters
  Ref<Rect> card_;
  float card_ends_ = 0;     // follows it when it grows
  float offer_covers_ = 0;  // of the sky above them
  float half_height_ = 0;   // of what the camera sees, a unit away
  double begun_ = 0, leaves_ = 0;
  bool won_ = false, carried_ = false;
};

}  // namespace game
