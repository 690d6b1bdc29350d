// RevertElixir_C: after a lost match it offers the entry fee back for an advert.
#pragma once
#include "engine/engine.hpp"

namespace game {

class RevertElixir_C : public Component {
 public:
  static Ref<RevertElixir_C>& instance;
  Ref<Node> recoverButtonRect;

  void OnClickWatchAd();
  void AnalyticsCloseEvent();
  static void DestroyPopup();
  static float covered_height();  // units that the offer covers, from the top of the screen; 0 without an offer
  SCENE_CLASS(RevertElixir_C)

 protected:
  void created() override { instance = this; }
  void enabled() override;
};

}  // namespace game
