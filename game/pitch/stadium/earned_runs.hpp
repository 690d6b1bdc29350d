// Effects when a batter completes a run: dust at the crease and, if there are more runs to come, the number of runs so
// far. Visual only.
#pragma once
#include "engine/render/effects.hpp"

namespace game {

void show_run(int runs_so_far, Vector3 position, bool is_dive = false);  // 0: the last run

class EarnedRuns : public Component {
 public:
  static Ref<EarnedRuns>& instance;

  std::vector<Ref<ParticleSystem>> numbers;  // for 1, 2 and 3 runs
  Ref<ParticleSystem> dust, shine;

  void show(int runs, Vector3 position, bool is_dive);
  void clear();

  SCENE_CLASS(EarnedRuns)

 protected:
  void created() override { instance = this; }
  void enabled() override;

 private:
  void play_dust();
};

}  // namespace game
