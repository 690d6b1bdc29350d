// What the coming ball is about, while nobody has anything to do yet: how many runs the other side will need, or this
// one still needs, and who is ahead after as many balls. Who bats reads it on the pitch, where he looks anyway; who
// bowls aims there, so he reads it below the small field.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class Stake : public Component {
 public:
  Ref<Group> on_pitch, below_field;
  Ref<Label> what, runs, how_it_stands;  // on the pitch
  Ref<Label> in_short;                   // below the small field

  SCENE_CLASS(Stake)

 private:
  void enabled() override;
  void ball_begins();
  void tell();
  void count_on();
  void hide();
  void bowler_runs();
  void make_way();
  void tell_who_is_ahead();

  std::vector<int> first_innings_;  // the score before each of its balls
  int told_ = 0, now_ = 0;          // runs
};

}  // namespace game
