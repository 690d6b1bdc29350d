// After a defeat: who of the player's side did most, by the figures that the score card will show.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class OurBest : public Component {
 public:
  Ref<Picture> card, face;
  Ref<Label> word, name, figures;

  bool find();  // false: nobody has made a run or taken a wicket, or the match was broken off

  SCENE_CLASS(OurBest)
};

}  // namespace game
