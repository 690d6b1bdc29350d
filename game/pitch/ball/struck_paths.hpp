// Ball3Data2: paths of struck balls as tables: 108 profiles by level, timing window and contact length. The game only
// uses their order; the visible flights are clips.
#pragma once
#include <array>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/engine.hpp"
#include "game/pitch/ball/edges.hpp"

namespace game {

struct Ball3Points2 {
  Vector3 pos;  // x sideways, y up, z along the path
  float elapsedPercentage = 0;
};

struct Ball3Data2 {
  struct Path {
    std::string key;  // "0_1_5"
    std::vector<Ball3Points2> points;
  };
  static const std::vector<Path>& ball3AnimationsPoints2();  // sorted by key
  static std::unordered_map<std::string, int>& indexs;

  // Edges to the keeper.
  static int GetForcedBall3AnimIndex(const std::string& key) { return Ball3OeIeData::of(key).GetIndex(); }

  static void Initialize();

  // ---- promised: the game itself calls none of these
  static const std::unordered_map<std::string, Ball3OeIeData>& Ball3OeIeDataDictionary() {
    return Ball3OeIeData::all();
  }
  static const std::array<int, 108>& ball3ValueType();  // 0: flies, 1: stays low, 2: rolls and stops early
  // Only the key is used. Throws KeyNotFound before Initialize, or for an unknown key.
  static int GetBall3AnimIndex(int ball3Level, int timingWindow, int cpLength, const std::string& key);
};

}  // namespace game
