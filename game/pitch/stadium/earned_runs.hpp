// A run is made when a batter reaches his crease: dust flies, and if he runs on, the number of runs so far springs up
// there.
// Only for the eye.
#pragma once
#include "engine/render/effects.hpp"

namespace game {

void run_made(int runs_so_far, Vector3 where, bool dives = false);  // 0: it was the last one

class EarnedRuns : public Component {
 public:
  static Ref<EarnedRuns>& instance;

  std::vector<Ref<ParticleSystem>> numbers;  // 1, 2, 3
  Ref<ParticleSystem> dust, shine;

  void show(int runs, Vector3 where, bool dives);
  void clear();

  SCENE_CLASS(EarnedRuns)

 protected:
  void created() override { instance = this; }
  void enabled() override;

 private:
  void raise_dust();
};

}  // namespace game
