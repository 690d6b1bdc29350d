// The menu's pop-up for super overs. One a day is free; the paid one is always available.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class SuperOverButton_C : public Component {
 public:
  static Ref<SuperOverButton_C>& instance;
  Ref<Label> rewardsMultiplyText, price, timer;
  Ref<Button> superOverButton;
  bool isSuperOverAvailable = true, isSuperOverClaimed = false;

  void PrepareSuperOver();
  void UpdateTimerForSuperOver();  // counts down to the next free one, on the server's clock
  void StartFreeSuperOver();
  void StartPaidSuperOver();
  static void refund_unplayed();  // refunds a paid super over that never began
  void CloseSuperOverPopUp();
  void EventSuperOverScreenClose();
  void StopTimer() { cancel_calls(this); }

  SCENE_CLASS(SuperOverButton_C)

 protected:
  void created() override { instance = this; }

 private:
  void update_countdown();
  void start_match(bool is_paid);
};

}  // namespace game
