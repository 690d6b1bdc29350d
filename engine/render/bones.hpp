// Passes a figure's pose to the renderer directly, instead of through 29 nodes.
#pragma once
#include <span>

#include "engine/runtime/math.hpp"

namespace rt {

struct BoneSource {  // an additional base of a component on the figure's node
  virtual ~BoneSource() = default;
  // Writes one matrix for each row of data/tables/skeleton.tsv: from the bone to the figure's node.
  virtual void read_bones(std::span<Matrix> bones) = 0;
};

}  // namespace rt
