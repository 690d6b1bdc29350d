// A team's first batter, large on the card of an innings. The figure warms up, challenges the rival, watches the coin
// and shows the team's task. The movements are chosen at random.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"
#include "game/core/people/character_mesh_handler.hpp"
#include "game/core/people/close_up_stage.hpp"

namespace game {

class FirstBatsman : public Component {
 public:
  void show_character(const StageOutfit& outfit, bool is_batting = true);
  void show_coach();                    // a picture instead of the figure
  void show_silhouette();               // a silhouette until show_character() is called again
  void rise_into_view();                // rises from below the edge of this half
  void appear_at_once();                // appears without fading in
  void challenge_rival(bool with_bat);  // challenges the rival before the toss
  void make_room(bool for_cards);       // moves down to make room for cards or text, or back up
  void watch_coin();
  void react_to_toss(bool won, int bowler);            // `bowler` steps forward if the team bowls first
  void show_role(bool is_batting, bool with_gesture);  // swings the bat or throws a ball up
  // The first ball of the innings, on the card. The times, in seconds, match the clips.
  static constexpr double bowl_seconds = 0.6, swing_seconds = 0.64;
  bool has_figure() const { return bool(stage_); }
  void bowl();
  void face_ball();
  void swing(bool is_hit);
  void add_wicket();                // adds stumps behind the batter
  Vector3 wicket_position() const;  // position on the card
  void lose_wicket();
  Vector3 top_of_head() const;  // position on the card
  void flinch();
  void react(bool is_success, bool is_batting);
  Vector3 hand_position() const;  // position on the card
  Vector3 contact_position() const;
  void remove_figure();
  static bool flip_coin();  // a random choice

  SCENE_CLASS(FirstBatsman)

 protected:
  void created() override;
  void update() override;
  void late_update() override;
  void disabled() override { remove_figure(); }

 private:
  void trigger(const std::string& action);
  Routine replace_with_bowler(int bowler);
  void set_face(Face face);
  void jump();
  void preload_faces() const;
  Vector3 card_position(Vector3 stage_position) const;
  bool is_own_team() const;
  StageOutfit outfit_;
  float animation_speed_ = 1;
  Ref<Node> stage_;  // with the figure and a camera, far below all grounds; only while the card is shown
};

}  // namespace game
