// LevelUpShow: the animation of an upgrade. The card leaves its list, grows and absorbs the spent cards. The character
// leaps out on the new level, and the improved figures appear. Then the card returns to its place. The upgrade is
// stored before this begins. A touch skips to the character, the next touch ends the animation, and so does leaving the
// screen.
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
  Ref<Node> card, touch;                // the large card, and the node that receives touches
  std::vector<Ref<Node>> spent;         // cards that fly into it
  Ref<Node> sparks, dust;               // particles; they start when activated
  Ref<Picture> veil, rays, halo, wave;  // behind the card
  Ref<Picture> light, flash;            // over the card, and over everything
  Ref<Label> level;                     // stamped over the picture
  Ref<ManFromCard> man;
  Ref<LevelUpFigures> figures;

  // Call this before the upgrade; false if nobody would see the animation.
  bool take(const Ref<ChestCharCard_C>& listed);
  void touched();
  void hurry();  // returns the card at once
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
