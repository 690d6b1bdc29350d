// A side's first batsman, large on the card of an innings: he warms up, dares his rival, waits for the coin and shows
// what his side has to do. Chance chooses how.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"
#include "game/core/people/character_mesh_handler.hpp"
#include "game/core/people/man_on_stage.hpp"

namespace game {

class FirstBatsman : public Component {
 public:
  void come(const Worn& worn, bool bats = true);
  void give_way_to(const std::string& picture);  // of somebody who isn't one of them
  void stay_unknown();                           // a shadow, until he comes again
  void rise();                                   // from below the edge of his half
  void was_here();                               // so he needn't appear
  void dare(bool with_his_bat);                  // the rival, before the toss
  void make_room(bool for_cards);                // over his head or before his knees
  void watch_the_coin();
  void hear_the_toss(bool won, int bowler);  // of his side, who steps forward unless they bat
  void act(bool bats, bool gladly);          // he swings his bat, or throws a ball up; or leaps first, or nods
  // The first ball of the innings, on the card. Seconds go by the clips.
  static constexpr double bowls = 0.6, swings = 0.64;
  bool can_play() const { return bool(stage_); }
  void bowl();
  void face_it();
  void swing(bool hits);
  void guard();             // stumps behind him
  Vector3 guarded() const;  // on the card
  void lose_wicket();
  Vector3 top_of_head() const;  // on the card
  void flinch();
  void react(bool well_done, bool bats);
  Vector3 hand() const;  // on the card
  Vector3 meets_it() const;
  void leave();
  static bool heads();  // or tails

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
  Ref<Node> stage_;  // with him and a camera, far below all grounds; only while the card is shown
};

}  // namespace game
