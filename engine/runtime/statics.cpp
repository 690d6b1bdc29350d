#include "engine/runtime/statics.hpp"

#include <vector>

namespace rt {

namespace {
std::vector<Reset>& resets() {
  static auto& all = *new std::vector<Reset>;  // never destroyed, like the variables themselves
  return all;
}
}  // namespace

void register_reset(const Reset& reset) { resets().push_back(reset); }

void reset_statics(Lifetime ended) {
  for (auto& reset : resets())
    if (reset.lifetime >= ended) reset.reset(reset.variable, reset.value);
}

}  // namespace rt
