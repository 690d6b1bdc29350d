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
  bool start_for_card(const Ref<ChestCharCard_C>& list_card);
  void touched();
  void skip_to_end();  // returns the card at once
  SCENE_CLASS(LevelUpShow)

 protected:
  void created() override { instance = this; }
  void enabled() override;
  void disabled() override;

 private:
  Routine play_animation();
  Routine play_result();
  void show_face();
  void lift_card();
  void absorb_cards();
  void charge_card();
  void reveal_character();
  void show_stamp_impact();
  Routine return_card(double duration);
  void restore_list_card();
  void show_experience_gain();
  bool has_pending_experience_ = false;
  Ref<ChestCharCard_C> list_card_;
  int rating_ = 0, cards_ = 0;
  RealTime started_at_{};
};

}  // namespace game
