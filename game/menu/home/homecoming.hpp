// What a match has brought comes home, one after the other: coins and trophies out of the medal of the player's arena,
// then a new arena's moment, and last the kit bag, which the player's man knocks into its slot. He is glad, too.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class Homecoming : public Component {  // on the arena's card
 public:
  Ref<Node> medal;
  Ref<Node> purse, feast;  // each shown for its moment: coins thrown up; rays and paper
  Ref<Node> bag, empty;    // in the air, and its slot until then
  Ref<Node> crack, dust;   // sparks where the bat meets it, and where it lands

  void coins();
  void trophies();
  void new_arena();  // when coins and trophies are home
  void won_bag(const Ref<Node>& view, const std::string& picture);
  bool celebrates() const;
  SCENE_CLASS(Homecoming)

 protected:
  void disabled() override;

 private:
  void celebrate();
  Routine knocks_it_home();
  void fall_towards(Vector3 bat);
  void fly_from(Vector3 bat);
  void land();
  void lies_there();
  void lasts(double seconds);
  double done_ = 0;    // when all that has begun is over
  Ref<Node> awaited_;  // the bag as it lies in its slot: seen when it has landed
};

}  // namespace game
