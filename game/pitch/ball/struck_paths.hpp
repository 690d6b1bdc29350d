// Ball3Data2: paths of struck balls as tables: 108 profiles by level, timing window and contact length. Only their
// order matters to the game; the flights that players see are clips.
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
  static const std::vector<Path>& ball3AnimationsPoints2();  // in the order of their keys
  static std::unordered_map<std::string, int>& indexs;

  // Edges to the keeper.
  static int GetForcedBall3AnimIndex(const std::string& key) { return Ball3OeIeData::of(key).GetIndex(); }

  static void Initialize();

  // ---- promised: the game itself calls none of these
  static const std::unordered_map<std::string, Ball3OeIeData>& Ball3OeIeDataDictionary() {
    return Ball3OeIeData::all();
  }
  static const std::array<int, 108>& ball3ValueType();  // 2: rolls short, 1: stays low, 0: flies
  // Only the key counts. KeyNotFound before Initialize, or for another key.
  static int GetBall3AnimIndex(int ball3Level, int timingWindow, int cpLength, const std::string& key);
};

}  // namespace game
