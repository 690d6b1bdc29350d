// The striker's clips: 720 strokes for body and bat, in the order of ShotClip::index, and the clips for victory and
// defeat.
#pragma once
#include "engine/animation/clip.hpp"

namespace game {

struct BatsmanAnimHolder {
  ClipPtr GetBatsmanShotAnimations(int index) const;
  ClipPtr GetBatShotAnimations(int index) const;
  ClipPtr GetBatsmanVictoryAnim() const;
  ClipPtr GetBatsmanDefeatAnim() const;
  ClipPtr GetBatVictoryAnim() const;
  ClipPtr GetBatDefeatAnim() const;
};

}  // namespace game
