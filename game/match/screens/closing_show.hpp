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

  void preload_faces(bool won);  // loads the faces before they are needed
  void play(bool won);
  void move_above_card(Ref<Rect> card);   // moves the camera so that the players stay visible above the arriving card
  void place_above_card(Ref<Rect> card);  // the same for a card that is already there

  SCENE_CLASS(ClosingShow)

 protected:
  void created() override;
  void enabled() override;
  void update() override;

 private:
  struct Show;  // what differs between the three shows: a hero who is carried, a pile of players, and comfort
  static const Show& show_for(bool won, bool is_batting);
  std::vector<int> cast() const;
  void dress();
  void set_face(int player, Face face);
  void remove_headgear(int player);
  Routine play_victory_effects(bool is_hero_carried);
  Routine show_comforting();
  Routine repeat_clips();
  Placement camera_around_hero(float seconds) const;
  Placement camera_above_card(float seconds) const;
  float fov_factor_above_card() const;
  float picture_shift_above_card() const;

  const Show* show_ = nullptr;
  std::vector<int> cast_;  // characters
  Ref<Rect> card_;
  float card_top_ = 0;      // upper edge of the card, which may grow
  float offer_height_ = 0;  // height above the players that an offer covers
  float half_height_ = 0;   // of what the camera sees at a distance of 1
  double started_at_ = 0, leaves_at_ = 0;
};

}  // namespace game
