// The player's team below the banner at the end of a match. After a victory it carries the best player or piles on top
// of them, after a defeat it comforts them. The match's own figures are hidden by then. It doesn't affect the game.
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

  std::vector<Ref<Node>> men;  // from front to back
  Ref<Camera> camera;
  std::vector<Ref<ParticleSystem>> confetti;

  void get_ready(bool won);  // loads the faces before they are needed
  void play(bool won);
  void fly_off(Ref<Rect> card);   // moves the camera so that the players stay visible above the arriving card
  void stand_on(Ref<Rect> card);  // the same for a card that is already there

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
  float card_ends_ = 0;     // upper edge of the card, which may grow
  float offer_covers_ = 0;  // height above the players that an offer covers
  float half_height_ = 0;   // of what the camera sees at a distance of 1
  double begun_ = 0, leaves_ = 0;
  bool won_ = false, carried_ = false;
};

}  // namespace game
