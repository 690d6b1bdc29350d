// CharactersBattingData: which shots are right for a ball, and the results of wrong ones. All sectors are a
// right-hander's. For a left-hander, callers convert sector s to 9 - s first.
#pragma once
#include "engine/engine.hpp"

namespace game {

enum class OutType {
  OEKeeper,   // outside edge, taken by the keeper
  IEKeeper,   // inside edge, taken by the keeper
  OEBalloon,  // outside edge in the air, for a fielder to catch
  OESlips,    // outside edge to the slip
  IEBowled,   // inside edge onto the stumps
  Stumping,
  Miss,
  Runs,       // the ball is in play
  IEBalloon,  // inside edge in the air, for a fielder to catch
};
std::string_view names_of(OutType);

struct ShotSectorStruct {  // in whole degrees; endAngle is exclusive
  int SectorNumber = 0, startAngle = 0, endAngle = 0;
  int GetMiddleAngle() const { return startAngle + (endAngle - startAngle) / 2; }
  int GetRandomAngleInBetween() const;
};

struct ShotAllocation {
  int cP = 0, sector = 0, aerial = 0, grounded = 0, block = 0, outsideEdge = 0, insideEdge = 0, balloon = 0, bowled = 0,
      lbw = 0;

  // ---- promised: the game itself calls none of these
  std::string ToString() const;  // the eight counts
};

class CharactersBattingData {
 public:
  static constexpr int cells = 24, sectors = 10;
  struct Tables {
    int btMaster[cells][3][sectors];            // by lateral index: 3 for a right shot, -1 for a wrong one
    int btMasterOut[cells][sectors];            // the OutType of a wrong shot
    int btMasterMissShotIndex[cells][sectors];  // the clip for a miss
  };
  static const Tables& tables();
  // Sector 4 comes last because it contains 0 degrees.
  static const std::array<ShotSectorStruct, 10>& ShotSectorStructs();
  static void Initialize();
};

}  // namespace game
