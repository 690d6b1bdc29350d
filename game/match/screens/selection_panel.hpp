// Base of the panels in which a player chooses, or waits for the opponent's choice. A choice ends with its countdown.
// Against a bot, it runs fast once nothing is left to choose, or after a tap on the selected player or beside the
// panel.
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

  void StartTimer(bool is_audible = true);  // audible for the player who has to choose
  void hurry();
  void PopInFadeInUI();
  void PopDownFadeOutUI();
  void hide_at_once();  // hides the panel at once, without a countdown

  void fields(Fields& bind) override { bind("bgImage, timerText, timerImage", bgImage, timerText, timerImage); }

 protected:
  virtual const Ref<Rect>& panel() const = 0;  // rests out of sight
  static void show_match_display(bool shown);  // hidden while the player chooses
  float startTime = 0;

 private:
  bool is_hurrying_ = false;
  void DecreaseTimer();
  void finish_countdown();  // half a second after the last tick, when the panel is out of sight
};

}  // namespace game
