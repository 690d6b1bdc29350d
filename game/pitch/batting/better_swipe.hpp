// What the player could have done better with his last swipe, in the words of the lessons. None: hardly anything.
#pragma once
#include "engine/ui/widgets.hpp"

namespace game {

enum class Flaw { none, too_soon, too_late, wrong_way };
Flaw flaw_of_swipe();
std::string better_swipe();

// Whoever swiped the wrong way sees a hand that swipes the right one.
class BetterWay : public Component {
 public:
  Ref<Group> shown;
  Ref<Node> arrow, hand;

  SCENE_CLASS(BetterWay)

 protected:
  void enabled() override;
  void update() override;

 private:
  void ball_is_missed();
  void end();
  Vector2 way_;
};

}  // namespace game
