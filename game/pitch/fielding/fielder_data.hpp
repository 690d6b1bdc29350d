// The field: 24 positions, and for each ball the candidates to take it and the result. Rows list the positions for a
// right-handed batter. For a left-hander, the fielding side uses the mirrored positions.
#pragma once
#include <unordered_map>

#include "engine/engine.hpp"

namespace game {

struct FielderAllocationStruct {
  using Nine = std::array<int, 9>;  // by candidate, in order of preference; the last one is the keeper or the bowler
  std::string key;      // ball-3 level, timing window and sector: "0_1_9.5"; three more for edges in the air
  Nine posIndex{};      // -1: none
  Nine requiredDive{};  // the lowest dive ability that is enough; also selects the list of clips
  Nine runs{};          // the result of the ball: 0 to 6, or 10 for a catch
  Nine catchPoint{};    // the collect point of the ball's path where the fielder takes it
  Nine dive2Clips{}, dive1Clips{}, dive0Clips{};
  Nine passive{};                        // clips of those who only watch
  Nine reactionClips{};                  // clips of the first other candidate, who runs in vain
  Nine catchPointForReaction{};          // the collect point that this candidate runs to; 99: stays
  std::array<int, 18> ball3ClipIndex{};  // the ball's path by contact point: 3 x (line - 1) + class of its length
};

class FielderData {
 public:
  static const std::array<Vector3, 24>& fielderCoordinates();
  static const std::vector<FielderAllocationStruct>& FielderAllocationStructs();  // 183 rows
  // Filled when the scene loads.
  static std::unordered_map<std::string, FielderAllocationStruct>& FielderAllocationDictionary;
  static const FielderAllocationStruct& row(const std::string& key);  // the row "0_1_0" if the key has none
  static Vector3 GetFielderPosition(int index);                       // position 0 if the index has none
};

}  // namespace game
