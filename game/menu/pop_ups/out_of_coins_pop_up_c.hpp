// Opens when the player can't afford the line-up, and offers coins for an advert.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class OutOfCoinsPopUp_C : public Component {
 public:
  static Ref<OutOfCoinsPopUp_C>& instance;
  Ref<Button> watchAdButton;
  Ref<Label> ElixirText, messageText, noOfAdsAvailableText, timerText;
  Ref<Node> timerStateObj;  // countdown that replaces the button while no advert is available

  void PrepareOutOfCoinsPopUp();
  void SetWatchAdButtonState();
  void SetElixirData();
  void SetAdAvailability();
  void UpdateStateOfAdButton(bool available);
  void UpdateTimerText(const std::string& time_left) { timerText->text = time_left; }
  void WatchAd();
  void Close();
  SCENE_CLASS(OutOfCoinsPopUp_C)

 protected:
  void created() override { instance = this; }
};

}  // namespace game
