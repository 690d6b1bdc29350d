// Celebrates on the dashboard what a match has earned. The batsman hits the kit bag into its slot and cheers, while
// coins and trophies fly out of the arena's medal. Then a new arena is celebrated, and last come cups for the league.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class Homecoming : public Component {  // sits on the arena's card
 public:
  Ref<Node> medal;
  Ref<Node> rays, paper;  // celebration effects: behind the card, and in front of it
  Ref<Node> bag, empty;   // the flying bag, and the empty slot that it will fill
  Ref<Node> crack, dust;  // effects where the bat hits the bag, and where the bag lands

  void coins();
  void trophies();
  void new_arena();  // after all other animations
  void won_bag(const Ref<Node>& view, const std::string& picture);
  bool cups_follow = false;  // LeaguePlate shows them after all other animations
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
  double done_ = 0;    // real time when all running animations end
  Ref<Node> awaited_;  // the bag's own view in the slot, hidden until the bag lands
};

}  // namespace game
