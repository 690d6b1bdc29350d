// A stadium for scenes that bind these actions. The game's code doesn't call them.
#pragma once
#include <array>

#include "engine/animation/animator.hpp"
#include "engine/engine.hpp"

namespace game {

class StadiumManager : public Component {
 public:
  static Ref<StadiumManager>& instance;
  static constexpr std::array<const char*, 12> codes{"RVR", "HILL", "PORT", "DUNE", "PARK", "LAKE",
                                                     "OLD", "BAY",  "CITY", "PEAK", "FORT", "GP"};

  std::vector<Ref<Node>> stadiums, adsRighty, adsLefty;
  Ref<Animator> flameAnimator;
  std::vector<Ref<Animator>> crowdAnimator;

  void Init();
  void invertBanners(bool isBatsmanRightHanded);
  void rotateStadium();
  Routine startFireworksShow();
  void moveTheCrowd();
  void start_fireworks() { start(startFireworksShow()); }

  SCENE_CLASS(StadiumManager)

 protected:
  void created() override;
};

}  // namespace game
