// The field: 24 places, and who of them goes for which ball with what result. A row's places are those for a
// right-handed batsman; for a left-hander the fielding side serves each from its mirror place.
#pragma once
#include <unordered_map>

#include "engine/engine.hpp"

namespace game {

struct FielderAllocationStruct {
  using Nine = std::array<int, 9>;  // by candidate, in order of preference; the last is the keeper or the bowler
  std::string key;      // ball-3 level, timing window and sector: "0_1_9.5"; three more for edges in the air
  Nine posIndex{};      // -1: nobody
  Nine requiredDive{};  // the least dive ability he needs, and which of the clip lists he plays from
  Nine runs{};          // the delivery's result: 0 to 6, or 10 for a catch
  Nine catchPoint{};    // the collect point of the ball's path where he takes it
  Nine dive2Clips{}, dive1Clips{}, dive0Clips{};
  Nine passive{};                        // clips of those who neither take the ball nor go for it
  Nine reactionClips{};                  // of the first other candidate, who goes for it in vain
  Nine catchPointForReaction{};          // ... towards this collect point; 99: he stays
  std::array<int, 18> ball3ClipIndex{};  // the ball's path by contact point: 3 x (line - 1) + class of its length
};

class FielderData {
 public:
  static const std::array<Vector3, 24>& fielderCoordinates();
  static const std::vector<FielderAllocationStruct>& FielderAllocationStructs();                 // 183 rows
  static std::unordered_map<std::string, FielderAllocationStruct>& FielderAllocationDictionary;  // filled at load
  static const FielderAllocationStruct& row(const std::string& key);  // "0_1_0" for a key without a row
  static Vector3 GetFielderPosition(int index);                       // that of place 0 for an index without a place
};

}  // namespace game
