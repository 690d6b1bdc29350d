#include "engine/runtime/statics.hpp"

#include <vector>

namespace rt {

namespace {
std::vector<Reset>& resets() {
  static auto& all = *new std::vector<Reset>;  // never destroyed, like the variables themselves
  return all;
}
}  // namespace

void remember(const Reset& reset) { resets().push_back(reset); }

void end_of(Life life) {
  for (auto& reset : resets())
    if (reset.life >= life) reset.run(reset.variable, reset.value);
}

}  // namespace rt
