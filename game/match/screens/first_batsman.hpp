// A team's first batter, large on the card of an innings. The figure warms up, challenges the rival, watches the coin
// and shows the team's task. The movements are chosen at random.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"
#include "game/core/people/character_mesh_handler.hpp"
#include "game/core/people/man_on_stage.hpp"

namespace game {

class FirstBatsman : public Component {
 public:
  void come(const Worn& worn, bool bats = true);
  void give_way_to(const std::string& picture);  // shows a picture of a person who isn't a cricketer
  void stay_unknown();                           // a silhouette until come() is called again
  void rise();                                   // rises from below the edge of this half
  void was_here();                               // appears without fading in
  void dare(bool with_his_bat);                  // challenges the rival before the toss
  void make_room(bool for_cards);                // moves down to make room for cards or text, or back up
  void watch_the_coin();
  void hear_the_toss(bool won, int bowler);  // `bowler` steps forward if the team bowls first
  void act(bool bats, bool gladly);          // swings the bat or throws a ball up; gladly: with an extra gesture
  // The first ball of the innings, on the card. The times, in seconds, match the clips.
  static constexpr double bowls = 0.6, swings = 0.64;
  bool can_play() const { return bool(stage_); }
  void bowl();
  void face_it();
  void swing(bool hits);
  void guard();             // adds stumps behind the batter
  Vector3 guarded() const;  // position on the card
  void lose_wicket();
  Vector3 top_of_head() const;  // position on the card
  void flinch();
  void react(bool well_done, bool bats);
  Vector3 hand() const;  // position on the card
  Vector3 meets_it() const;
  void leave();
  static bool heads();  // a random choice

  SCENE_CLASS(FirstBatsman)

 protected:
  void created() override;
  void update() override;
  void late_update() override;
  void disabled() override { leave(); }

 private:
  void trigger(const std::string& what);
  Routine give_way_to(int bowler);
  void look(Face face);
  void hop();
  void read_moods() const;
  Vector3 on_the_card(Vector3 on_the_stage) const;
  bool is_players() const;
  Worn worn_;
  float haste_ = 1;
  Ref<Node> stage_;  // with the figure and a camera, far below all grounds; only while the card is shown
};

}  // namespace game
