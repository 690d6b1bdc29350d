// LevelUpShow: a card that has become better leaves its list, grows, has its new level stamped on, and sinks back to
// its place. Everything is booked before it begins: a touch ends it, and so does whoever leaves.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class ChestCharCard_C;
class ChestCharCardGeneric_C;

class LevelUpShow : public Component {
 public:
  static Ref<LevelUpShow>& instance;
  Ref<ChestCharCardGeneric_C> face;
  Ref<Node> card, touch;                // the large card; what hears the touch
  Ref<Node> sparks, dust;               // burst when they are shown
  Ref<Picture> veil, rays, halo, wave;  // behind the card
  Ref<Picture> light, flash;            // over the card, and over all
  Ref<Label> level, rating, gain;       // the first: what is stamped on

  bool take(const Ref<ChestCharCard_C>& listed);  // as it is now, before the upgrade; false: nobody would see it
  void hurry();
  SCENE_CLASS(LevelUpShow)

 protected:
  void created() override { instance = this; }
  void enabled() override;
  void disabled() override;

 private:
  Routine show();
  void show_face();
  void rise();
  void stamp();
  void land_stamp();
  Routine sink(double length);
  void put_back();
  Ref<ChestCharCard_C> listed_;
  int rating_ = 0;
};

}  // namespace game
