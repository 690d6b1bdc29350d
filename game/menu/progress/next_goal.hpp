// What the next match brings nearer, in two lines on the dashboard: the bag for all of today's quests, with the one
// that lacks least, or else the next arena.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class NextGoal : public Component {
 public:
  Ref<Node> plate, company;  // company: who has friends on other computers reads of them there
  Ref<Label> prize, step, how_far;
  Ref<Picture> sign;
  void lead_there();  // to the quests, or to the road of arenas
  SCENE_CLASS(NextGoal)

 protected:
  void update() override;

 private:
  bool show_quests();
  bool show_arena();
  bool of_quests_ = false;
};

}  // namespace game
