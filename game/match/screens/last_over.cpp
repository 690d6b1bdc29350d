#include "game/match/screens/last_over.hpp"

#include "engine/tween/tween.hpp"
#include "game/pitch/bowling/bowlers_memory.hpp"

namespace game {

SCENE_FIELDS(LastOver, on_the_glow, elsewhere)

void LastOver::enabled() {
  const auto& memory = BowlersMemory::instance;
  const bool known = memory && memory->knows_an_over();
  node().local.scale = known ? Vector3{1, 1, 1} : Vector3();
  if (!known) return;
  for (const bool glow : {true, false}) {
    const auto sum = memory->last_over(glow);
    const auto& labels = glow ? on_the_glow : elsewhere;
    const int figures[]{sum.balls, sum.runs, sum.wickets};
    for (std::size_t i = 0; i < labels.size(); ++i) labels[i]->text = std::to_string(figures[i]);
  }
  node().local.scale = {0, 0, 1};
  scale_to(&node(), 1, 0.3).ease(Ease::out_back).delay(0.5);
}

}  // namespace game
