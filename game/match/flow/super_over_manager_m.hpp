// A super over pays its runs, times a factor that grows with the player's level, in coins.
#pragma once
#include "engine/engine.hpp"
#include "game/core/table.hpp"

class SuperOverManager_C;

struct SuperOverStruct {  // coins a run
  int rewardMultiplierFreeMatch = 0, rewardMultiplierPaidMatch = 0;
  TABLE_ROW(rewardMultiplierFreeMatch, rewardMultiplierPaidMatch)
};
struct SuperOverData {
  static const std::vector<SuperOverStruct>& dict();  // by XP level, 0 to 25
  static int GetRewardMultiplierFreeMatch(int level) { return dict().at(level).rewardMultiplierFreeMatch; }
  static int GetRewardMultiplierPaidMatch(int level) { return dict().at(level).rewardMultiplierPaidMatch; }
};

class SuperOverManager_M : public Component {
 public:
  static inline Ref<SuperOverManager_M>& instance = initially();
  static inline int& superOverRewardCounts = initially(0);    // coins of the last one
  static inline bool& superOverPaidMatch = initially(false);  // the coming or running one
  Ref<SuperOverManager_C> superOverManager_C;

  static int GetRewardsMultiplayerInSuperOver();
  void MatchFinished();
  void SendSuperOverStatusToServer(int runs);

  SCENE_CLASS(SuperOverManager_M)

 protected:
  void created() override {
    if (!instance) instance = this;
  }

 private:
  Routine show_result();
};
