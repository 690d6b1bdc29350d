// Ball3OeIeData: the 768 edges that go to the keeper, each with the ball's clip and the point where the keeper catches
// it.
#pragma once
#include <unordered_map>

#include "engine/engine.hpp"

namespace game {

struct Ball3OeIeData {
  std::string key;  // "1_0_2_75": inside edge, spinner, lateral index, contact line and raw length
  int index = 0;    // 0 to 767, in the order of the keeper's clips
  bool isInsideEdge = false, isSpin = false;
  int netLateralMotionIndex = 0, cpLine = 0, rawCpLength = 0;
  Vector3 keeperGroundPosition;  // for a right-handed batter; y is the height of the catch

  int GetIndex() const { return index; }
  Vector3 GetKeeperPoint() const;  // for the striker's hand

  static std::string key_of(bool inside_edge, bool spinner, int lateral, int line, int raw_length);
  static const std::unordered_map<std::string, Ball3OeIeData>& all();
  static const Ball3OeIeData& of(const std::string& key);  // throws KeyNotFound
  static const Ball3OeIeData& at(int index);

  // ---- promised: the game itself calls none of these
  float GetKeeperCatchingHeight() const { return keeperGroundPosition.y; }
};

}  // namespace game
