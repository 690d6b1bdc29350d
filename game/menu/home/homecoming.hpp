// What a match has brought comes out of the medal of the player's arena: coins burst from it, and a new arena has its
// moment. The player's man is glad with him.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class Homecoming : public Component {  // on the arena's card
 public:
  Ref<Node> medal;
  Ref<Group> title, sums;  // what has come stands in the place of the arena's name
  Ref<Label> coin_sum, trophy_sum;
  Ref<Node> purse, feast;  // each shown for its moment: coins thrown up; rays and paper

  void coins(int won);
  void trophies(int won);
  void new_arena();  // when coins and trophies are home
  bool celebrates() const;
  SCENE_CLASS(Homecoming)

 protected:
  void disabled() override;

 private:
  void tell(const Ref<Label>& sum, int won);
  void name_the_arena();
  void celebrate();
  void lasts(double seconds);
  double done_ = 0;  // when all that has begun is over
};

}  // namespace game
