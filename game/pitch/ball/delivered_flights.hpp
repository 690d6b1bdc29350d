// Ball2Data: the flights of delivered balls, by key ("0_1_17": type, release point, contact line and raw length), and
// the bowlers who have their own run-ups. Loaded once from data/tables, then read-only.
#pragma once
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "game/core/table.hpp"

namespace game {

// Between two points the ball moves at constant speed along an arc. A flight has 95 frames, 30 a second at playback
// speed 1.
struct Ball2Flight {
  static constexpr int contact_frame = 40, frame_count = 95;
  static constexpr float frame_rate = 30;

  std::string key;
  int stumps_frame = 0, keeper_frame = 0;  // these two and the contact frame raise events
  std::vector<float> frames;               // frame of each point
  std::vector<Vector3> points;             // hand, bounce, bat, stumps, keeper. A full toss bounces behind the bat
  std::vector<float> arcs;                 // height of each arc above the straight line
  TABLE_ROW(key, stumps_frame, keeper_frame, frames, points, arcs)

  Vector3 at(float frame) const;  // in the world, for a right-hander
  float bounce_frame() const;
};

namespace Palvenor::Data {

struct Ball2Data {
  std::vector<Ball2Flight> flights;
  std::vector<std::string> animList;
  std::unordered_map<std::string, int> animIndex;
  std::vector<int> bowlerCharacterAnimList;                   // bowlers with their own run-ups: the spinners
  std::unordered_map<int, int> bowlerCharacterAnimDictonary;  // position in that list, from 1

  static const Ball2Data& asset();
  void Initialize() const;
  int GetBall2AnimClipIndex(const std::string& key) const;  // throws KeyNotFound
};

}  // namespace Palvenor::Data

using Palvenor::Data::Ball2Data;

}  // namespace game
