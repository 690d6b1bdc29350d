// What a match has brought comes home. The player's man knocks the kit bag into its slot, and is glad. Meanwhile coins
// and trophies fly out of the medal of his arena; then a new arena has its moment, and last come cups for the league.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class Homecoming : public Component {  // on the arena's card
 public:
  Ref<Node> medal;
  Ref<Node> rays, paper;  // of a feast: behind the card, and in front of it
  Ref<Node> bag, empty;   // in the air, and its slot until then
  Ref<Node> crack, dust;  // sparks where the bat meets it, and where it lands

  void coins();
  void trophies();
  void new_arena();  // when all else is home
  void won_bag(const Ref<Node>& view, const std::string& picture);
  bool cups_follow = false;  // LeaguePlate brings them when all else is home
  bool celebrates() const { return cups_follow || others_come(); }
  bool others_come() const;
  SCENE_CLASS(Homecoming)

 protected:
  void disabled() override;

 private:
  void celebrate();
  Routine knocks_it_home();
  void fly(Vector3 from, Vector3 to, float high, float near, double seconds);
  void hit(Vector3 bat);
  void land();
  void lies_there();
  void lasts(double seconds);
  double done_ = 0;    // when all that has begun is over
  Ref<Node> awaited_;  // the bag as it lies in its slot: seen when it has landed
};

}  // namespace game
