// The banner of an over's last ball is gone before anybody could read it: a six or four is named while it lands.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

class LastBallOutcome : public Component {
 public:
  static inline Ref<LastBallOutcome>& instance = initially();
  Ref<Picture> picture;
  std::string four, six;

  void name(int runs, double seconds);  // after so long
  void hide();

  SCENE_CLASS(LastBallOutcome)

 protected:
  void created() override { instance = this; }
  void started() override { hide(); }

 private:
  void spring();
};

void name_last_ball();  // nothing happens after other balls
