// The coins don't cover the line-up: an advert pays them.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class OutOfCoinsPopUp_C : public Component {
 public:
  static Ref<OutOfCoinsPopUp_C>& instance;
  Ref<Button> watchAdButton;
  Ref<Label> ElixirText, messageText, noOfAdsAvailableText, timerText;
  Ref<Node> timerStateObj;  // instead of an advert, until there are new ones

  void PrepareOutOfCoinsPopUp();
  void SetWatchAdButtonState();
  void SetElixirData();
  void SetAdAvailability();
  void UpdateStateOfAdButton(bool available);
  void UpdateTimerText(const std::string& left) { timerText->text = left; }
  void WatchAd();
  void Close();
  SCENE_CLASS(OutOfCoinsPopUp_C)

 protected:
  void created() override { instance = this; }
};

}  // namespace game
