#include "game/match/screens/last_over.hpp"

#include "game/pitch/bowling/bowlers_memory.hpp"

namespace game {

SCENE_FIELDS(LastOver, on_the_glow, elsewhere)

void LastOver::enabled() {
  if (!BowlersMemory::instance) return;
  for (auto* labels : {&on_the_glow, &elsewhere}) {
    const auto sum = BowlersMemory::instance->last_over(labels == &on_the_glow);
    const int figures[]{sum.balls, sum.runs, sum.wickets};
    for (std::size_t i = 0; i < labels->size(); ++i) (*labels)[i]->text = std::to_string(figures[i]);
  }
}

}  // namespace game
