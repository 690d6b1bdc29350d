// A full-screen poster as an advert. The player can leave at any time, and is told that this loses the reward. When the
// ring has run down, the same button brings the reward.
#pragma once
#include "engine/engine.hpp"
#include "engine/platform/adverts.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class AdvertScreen : public Component {
 public:
  Ref<Picture> poster, backdrop, ring;
  Ref<Label> left, hint;
  Ref<Node> cross, tick;
  void Leave();
  SCENE_CLASS(AdvertScreen)

 private:
  friend struct Posters;
  void begin(adverts::Poster what);
  bool step(double seconds);  // true when it is over
  adverts::Poster what_;
  double passed_ = 0;
  bool leaves_ = false;
  bool seen() const { return passed_ >= what_.seconds; }
};

}  // namespace game
