// What the next match brings nearer, in two lines on the dashboard: the bag for all of today's quests, with the one
// that lacks least, or else the next arena. Who has taken today's gift and turn
// of the wheel also reads whom his team may win, for whom he saves, and when the next gift comes.
#pragma once
#include <optional>
#include <vector>

#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class NextGoal : public Component {
 public:
  Ref<Node> plate, company;  // company: who has friends on other computers reads of them there
  Ref<Label> prize, step, how_far;
  Ref<Picture> sign;
  void lead_there();  // to where he can read more of it
  SCENE_CLASS(NextGoal)

 protected:
  void enabled() override { came_home_ = now().game, counted_in_ = {}; }
  void update() override;

 private:
  void count_news();
  bool show_quests();  // each: false if there is nothing to say
  bool show_upgrade();
  bool show_league();
  bool show_next_gift();
  bool show_near_arena();
  bool show_arena();
  bool tell(const std::string& of, const std::string& what, const std::string& far, const std::string& picture,
            void (*lead)());
  void (*lead_)() = nullptr;
  double came_home_ = 0;  // the first turn lasts longest then
  std::vector<bool (NextGoal::*)()> there_are_;
  std::optional<std::size_t> counted_in_;  // the turn in which these were found
};

}  // namespace game
