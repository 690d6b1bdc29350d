// What the next match brings nearer, in two lines on the dashboard: the bag for all of today's quests, with the one
// that lacks least, or else the next arena. Who has taken today's gift and turn of the wheel reads by turns when he
// finds the next ones, what comes next in the league, and what the next arena will bring.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class NextGoal : public Component {
 public:
  Ref<Node> plate, company;  // company: who has friends on other computers reads of them there
  Ref<Label> prize, step, how_far;
  Ref<Picture> sign;
  void lead_there();  // to the quests, the road of arenas, the league, or the calendar of gifts
  SCENE_CLASS(NextGoal)

 protected:
  void update() override;

 private:
  bool show_quests();
  bool show_league();
  bool show_arena();
  bool show_next_gift();
  static int hours_to_gift();  // and to the wheel; 0: one of them waits for him
  enum class Tells { quests, arena, league, gift } tells_ = Tells::quests;
};

}  // namespace game
