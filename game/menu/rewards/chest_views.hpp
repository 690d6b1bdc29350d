// Views of a kit bag outside the pop-up that opens it.
#pragma once
#include "engine/engine.hpp"
#include "game/core/widgets/puppet.hpp"

namespace game {

class bagClick : public Component {  // the first touch opens the bag, each further one shakes it
 public:
  void clicked();
  SCENE_CLASS(bagClick)

 protected:
  void started() override;

 private:
  Ref<Puppet> BagGraphic;
  int count = 0;
};

class newBagAnimation : public Component {
 public:
  Ref<Puppet> bagAnim;
  void OpneBag();
  void clicked() { log(Level::info, " clicked"); }
  SCENE_CLASS(newBagAnimation)
};

}  // namespace game
