// The menu's way into a super over. One a day is free; the paid one is always open.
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
  void UpdateTimerForSuperOver();  // the free one's, by the server's word
  void StartFreeSuperOver();
  void StartPaidSuperOver();
  static void give_back();  // the price of an over that never began
  void CloseSuperOverPopUp();
  void EventSuperOverScreenClose();
  void StopTimer() { cancel_calls(this); }

  SCENE_CLASS(SuperOverButton_C)

 protected:
  void created() override { instance = this; }

 private:
  void count_down();
  void start_match(bool paid);
};

}  // namespace game
