// Ball3OeIeData: edges that go to the keeper: 768 of them, each with the clip that the ball plays and the point where
// he takes it.
#pragma once
#include <unordered_map>

#include "engine/engine.hpp"

namespace game {

struct Ball3OeIeData {
  std::string key;  // "1_0_2_75": inside edge, spinner, lateral index, contact line and raw length
  int index = 0;    // 0 to 767: the order of the keeper collect clips
  bool isInsideEdge = false, isSpin = false;
  int netLateralMotionIndex = 0, cpLine = 0, rawCpLength = 0;
  Vector3 keeperGroundPosition;  // for a right-handed batsman; y is the catching height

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
