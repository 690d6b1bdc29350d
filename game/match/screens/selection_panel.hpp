// What the panels have in common in which a player chooses, or waits while the other one does: they slide in over a
// dimmed background, count down, and slide out. A choice ends only with its countdown. Against a bot that flies past
// once there is nothing left to choose: it waits for nobody, and a second tap on a man, or one beside the panel, says
// that he is the one.
#pragma once
#include "engine/engine.hpp"
#include "engine/runtime/scene.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class SelectionPanel : public Component {
 public:
  Ref<Group> bgImage;
  Ref<Label> timerText;
  Ref<Picture> timerImage;

  void StartTimer(bool ticks = true);  // audibly: who chooses has to hurry
  void hurry();
  void PopInFadeInUI();
  void PopDownFadeOutUI();
  void park();  // at once out of sight, without a countdown

  void fields(Fields& bind) override { bind("bgImage, timerText, timerImage", bgImage, timerText, timerImage); }

 protected:
  virtual const Ref<Rect>& panel() const = 0;  // rests out of sight
  static void show_match_display(bool shown);  // not while the player chooses
  virtual void time_is_up() {}                 // half a second after the last tick, when the panel is out of sight
  float startTime = 0;

 private:
  bool hurries_ = false;
  void DecreaseTimer();
  void end();
};

}  // namespace game
