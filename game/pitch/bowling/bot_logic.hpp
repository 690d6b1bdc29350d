// What a bot on the other side chooses, as the messages that a real opponent would send. Whoever asks for the delivery
// of one ball gets the same answer.
#pragma once
#include "game/core/event_bus.hpp"

namespace game {

class BotLogic : public Component {
 public:
  static Ref<BotLogic>& instance;
  std::string eventKey102, eventKey103, eventKey104;  // delivery, speed factor and shot, as last handed out
  bool is102ValueSelected = false;                    // the delivery of the present ball is drawn

  std::string Get102();
  std::string Get103();
  std::string Get104();
  void On102BeingSelected() { is102ValueSelected = true; }

  static Texts Get102Array();
  static std::string comes_next();    // the delivery of the present ball, before it is bowled
  static std::string& next_delivery;  // of a script: bowled instead of the next one
  static Texts Get104Array();
  static void Refresh();        // an over begins
  static void ResetValue();     // the ball is over
  static int ExpextedResult();  // of the present ball, as the bot plans it

  // ---- promised: the game itself calls none of these
  static Texts Get103Array();

  SCENE_CLASS(BotLogic)

 protected:
  void created() override { instance = this; }
};

}  // namespace game
