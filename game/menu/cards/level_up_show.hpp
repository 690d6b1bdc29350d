// LevelUpShow: a card that has become better leaves its list, grows and takes in the cards that this costs. Out leaps
// the man himself, on his new level, and reads what he is better at now; then the card sinks back to its place.
// Everything is booked before it begins: a touch brings him out at once, the next one ends it, and so does whoever
// leaves.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class ChestCharCard_C;
class ChestCharCardGeneric_C;
class LevelUpFigures;
class ManFromCard;

class LevelUpShow : public Component {
 public:
  static Ref<LevelUpShow>& instance;
  Ref<ChestCharCardGeneric_C> face;
  Ref<Node> card, touch;                // the large card; what hears the touch
  std::vector<Ref<Node>> spent;         // cards that fly into it
  Ref<Node> sparks, dust;               // burst when they are shown
  Ref<Picture> veil, rays, halo, wave;  // behind the card
  Ref<Picture> light, flash;            // over the card, and over all
  Ref<Label> level;                     // is stamped on
  Ref<ManFromCard> man;
  Ref<LevelUpFigures> figures;

  bool take(const Ref<ChestCharCard_C>& listed);  // as it is now, before the upgrade; false: nobody would see it
  void touched();
  void hurry();  // back to its place
  SCENE_CLASS(LevelUpShow)

 protected:
  void created() override { instance = this; }
  void enabled() override;
  void disabled() override;

 private:
  Routine show();
  Routine reveal();
  void show_face();
  void rise();
  void take_in_cards();
  void gather_strength();
  void leap_out();
  void land_stamp();
  Routine sink(double length);
  void put_back();
  void give_experience();
  bool owes_experience_ = false;
  Ref<ChestCharCard_C> listed_;
  int rating_ = 0, cards_ = 0;
  Real began_{};
};

}  // namespace game
