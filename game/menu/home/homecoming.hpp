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

  void celebrate_coins();
  void celebrate_trophies();
  void celebrate_arena();  // after all other animations
  void celebrate_bag(const Ref<Node>& view, const std::string& picture);
  bool will_show_cups = false;  // LeaguePlate shows them after all other animations
  bool is_celebrating() const { return will_show_cups || is_animating(); }
  bool is_animating() const;
  SCENE_CLASS(Homecoming)

 protected:
  void disabled() override;

 private:
  void show_arena_celebration();
  Routine hit_bag_into_slot();
  void animate_bag(Vector3 from, Vector3 to, float height, float max_scale, double seconds);
  void show_hit(Vector3 contact);
  void show_landing();
  void show_bag_in_slot();
  void extend_celebration(double seconds);
  double ends_at_ = 0;  // real time when all running animations end
  Ref<Node> bag_view_;  // the bag's own view in the slot, hidden until the bag lands
};

}  // namespace game
