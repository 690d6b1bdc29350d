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
  void start_advert(adverts::Poster advert);
  bool advance(double seconds);  // true when it is over
  adverts::Poster advert_;
  double watched_seconds_ = 0;
  bool is_leaving_ = false;
  bool is_watched() const { return watched_seconds_ >= advert_.seconds; }
};

}  // namespace game
