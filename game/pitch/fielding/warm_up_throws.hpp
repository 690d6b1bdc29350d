// Before the first ball the fielders throw balls to each other: from far away one sees that somebody is at home.
#pragma once
#include "engine/engine.hpp"
#include "engine/runtime/scene.hpp"

namespace game {

class WarmUpThrows : public Component {
 public:
  static Ref<WarmUpThrows>& instance;

  void begin();
  void end();

  SCENE_CLASS(WarmUpThrows)

 protected:
  void created() override { instance = this; }
  void enabled() override;
  void started() override;
  void update() override;

 private:
  double began_ = -1;
};

}  // namespace game
