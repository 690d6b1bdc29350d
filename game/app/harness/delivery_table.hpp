// The first generation of deliveries, with the keys of the test rig: release point, bounce point and drift, "1_404_1".
// Matches don't use them. `place DelivDicPopulator` prints them as lines of source code.
#pragma once
#include "engine/engine.hpp"
#include "engine/runtime/scene.hpp"

namespace game {

struct DeliveryLogicAsset1 {
  std::string key;
  int cpLine = 0, cpLength = 0;
  Vector3 keeperPointSpin, keeperPointFast;
  int stumpIndex = 0, isLBW = 0;
  int normalYorkerOrFullToss = 0;                              // 1: yorker, 2: full toss
  int releasePointIndex = 0, bouncePoint = 0, driftValue = 0;  // these three are also parts of the key

  DeliveryLogicAsset1() = default;
  DeliveryLogicAsset1(std::string key, int cpLine, int cpLength, Vector3 keeperPointSpin, Vector3 keeperPointFast,
                      int stumpIndex, int isLBW, int normalYorkerOrFullToss);
  int GetCpNumber() const;
  bool isBallWide(bool isBatsmanRightHanded) const;
  void RecheckForYorkerFullToss();
  std::string source_line() const;  // of a table keyed by `key`

  // ---- promised: the game itself calls none of these
  bool isYorker() const { return normalYorkerOrFullToss == 1; }
  bool isFullToss() const { return normalYorkerOrFullToss == 2; }
};

struct DelivLogicParent {
  std::vector<DeliveryLogicAsset1> delivery;  // 2200 entries, each with the nearest ball of the catalogue
  DelivLogicParent();
};

class DelivDicPopulator : public Component {
 public:
  int startIndex = 0, endIndex = 0;
  SCENE_CLASS(DelivDicPopulator)

 protected:
  void enabled() override;
};

}  // namespace game
