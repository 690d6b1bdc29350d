// Says that the coins don't cover the line-up.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/views.hpp"

class OutOfCoinsPopUp_C : public Component {
 public:
  static inline Ref<OutOfCoinsPopUp_C>& instance = initially();
  Ref<Label> text, timer;

  void PrepareOutOfCoinsPopUp();
  void UpdateStateOfAdButton(bool available) { timer->node().activate(!available); }
  void UpdateTimerText(const std::string& left) { timer->text = left; }
  void Close() { close_pop_up("OutOfCoinsPopUp"); }
  SCENE_CLASS(OutOfCoinsPopUp_C)

 protected:
  void created() override { instance = this; }
};
