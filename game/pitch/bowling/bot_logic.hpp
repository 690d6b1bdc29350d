// The choices of a bot opponent, as the messages that a human opponent would send. Within one ball, every caller gets
// the same delivery.
#pragma once
#include "game/core/event_bus.hpp"

namespace game {

class BotLogic : public Component {
 public:
  static Ref<BotLogic>& instance;
  std::string eventKey102, eventKey103, eventKey104;  // delivery, speed factor and shot, as last returned
  bool is102ValueSelected = false;                    // the delivery for the present ball is drawn

  // The numbers are those of the messages that the bot replaces.
  std::string Get102();  // the delivery
  std::string Get103();  // the speed factor
  std::string Get104();  // the shot
  void On102BeingSelected() { is102ValueSelected = true; }

  static Texts Get102Array();
  static std::string upcoming_delivery();  // the delivery for the present ball, before it is bowled
  static std::string& next_delivery;       // set by scripts: replaces the next delivery
  static Texts Get104Array();
  static void Refresh();        // call it when an over begins
  static void ResetValue();     // call it when the ball has ended
  static int ExpextedResult();  // of the present ball, as planned by the bot

  // ---- promised: the game itself calls none of these
  static Texts Get103Array();

  SCENE_CLASS(BotLogic)

 protected:
  void created() override { instance = this; }
};

}  // namespace game
