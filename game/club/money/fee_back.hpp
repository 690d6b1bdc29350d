// RevertElixir_C: after a lost match: an advert gives the match's fee back.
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
  static float covers();  // so much of the screen, from its upper edge; 0 without an offer
  SCENE_CLASS(RevertElixir_C)

 protected:
  void created() override { instance = this; }
  void enabled() override;
};

}  // namespace game
