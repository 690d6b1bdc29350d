#include "game/menu/rewards/chest_views.hpp"

namespace game {

SCENE_FIELDS(bagClick, &bagClick::clicked)
SCENE_FIELDS(newBagAnimation, bagAnim, &newBagAnimation::OpneBag, &newBagAnimation::clicked)

static void play_drop(Puppet& bag) {
  bag.play(0, "bag/0-drop");
  bag.play(1, "bag/1-idle", true);
}
void bagClick::started() {
  BagGraphic = node().get<Puppet>();
  play_drop(*BagGraphic);
}
void bagClick::clicked() { ++count == 1 ? BagGraphic->play(2, "bag/2-open") : BagGraphic->play(3, "bag/3-click"); }
void newBagAnimation::OpneBag() { play_drop(*bagAnim); }

}  // namespace game
