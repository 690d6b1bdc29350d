// The stadium's fireworks: one burst all round after a big hit or a wicket, and endless ones after a victory.
#pragma once
#include "engine/engine.hpp"
#include "engine/render/effects.hpp"

namespace game {

class ParticleSystemController : public Component {
 public:
  static Ref<ParticleSystemController>& instance;

  // `fireworks` needs at least 8 entries, and at least as many as `sixEffect`.
  std::vector<Ref<ParticleSystem>> sixEffect, fireworks;
  Ref<Node> sixEffectHolder, fireWorksHolder;

  void PlaySixEffect();
  void PlayFireworks();
  void StopAllParticleEffects();

  SCENE_CLASS(ParticleSystemController)

 protected:
  void created() override { instance = this; }
  void started() override { StopAllParticleEffects(); }

 private:
  static void turn_to_camera(Node& holder);
  Routine burst();
  Routine endless_fireworks();
};

}  // namespace game
