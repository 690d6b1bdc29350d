// Where a ball leaves the hand, meets the bat and bounces, in metres. Contact points are those of a right-hander.
#pragma once
#include <map>

#include "engine/engine.hpp"

namespace game {

struct ReleasePointDetails {
  int index = 0;
  float startingPointX = 0, startingPointY = 0, startingPointZ = 0;  // centimetres
  Vector3 GetReleasePoint() const { return Vector3{startingPointX, startingPointY, startingPointZ} / 100; }

  // ---- promised: the game itself calls none of these
  int GetRpIndex() const { return index; }
  Vector3 GetGroundLevelRp() const { return Vector3{startingPointX, 0, startingPointZ} / 100; }
  float GetCoordinate_X() const { return startingPointX / 100; }
};

struct ContactPoint {
  int index = 0, cpNumber = 0, cpLine = 0, cpLength = 0;
  float cpX = 0, cpY = 0, cpZ = 0;  // centimetres
  Vector3 GetCpCoords() const { return Vector3{cpX, cpY, cpZ} / 100; }
  Vector3 GetCorrectedCpCoordsBasedOnBatsmanType(bool isRighty) const {
    return Vector3{isRighty ? cpX : -cpX, cpY, cpZ} / 100;
  }

  // ---- promised: the game itself calls none of these
  Vector3 GetGroundLevelCpCoords() const { return Vector3{cpX, 0, cpZ} / 100; }
  int GetCpIndex() const { return index; }
};

struct BouncePointDetails {
  int id = 0;
  Vector3 coordinates;  // metres
  Vector3 GetGroundLevelBp() const { return {coordinates.x, 0, coordinates.z}; }
};

struct AllCoordinates {
  static const std::map<int, ReleasePointDetails> releasePointsDictionary;  // 0 to 3
  static const std::map<int, ContactPoint> cpDictionary;                    // line 0 to 10 times 10, plus length 0 to 5
  static const std::map<int, BouncePointDetails> bpDictionary;              // row 0 to 9 times 100, plus column 0 to 10
  static void Initialize();
};

}  // namespace game
