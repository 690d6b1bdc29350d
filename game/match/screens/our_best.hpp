// Who of the player's side did most, by the figures that the score card will show.
#pragma once
#include <optional>

#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class OurBest : public Component {
 public:
  Ref<Picture> card, face;
  Ref<Label> word, name, figures;

  static std::optional<int> character();  // nobody: no run, no wicket
  bool find(bool won);                    // false: there is nobody, or the match was broken off

  SCENE_CLASS(OurBest)
};

}  // namespace game
