// Shows what a chest may contain, and one large button: start its timer, or open it now for gems.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/views.hpp"
#include "records/data_for_gacha.hpp"

namespace game {

class ChestRewardType_C : public Component {
 public:
  static Ref<ChestRewardType_C>& instance;
  Ref<Node> gemsHolderObj, boostTimerLockedStateObj, fingerAnimTransform;
  Ref<Label> lblGemsAmount, rewardAmountText, characterCardsCount, chestTypeText, arenaLevel, unlockDuration,
      unlockCostText, boostTimerText;
  Ref<Picture> chestTypeImage;
  Ref<Button> StartTimerButton, SkipTimerButton, BoostTimerButton;

  void SetDataForStartTimer(const records::DataForGacha::Reward& rewards, const std::string& chestType, int arena,
                            const std::string& chestTypeSprite, int chestTypeId, int unlockCost);
  void UpdateGemsAmountUi(int gems);
  void SetDurationText(int chestTypeId);
  void ShowFingerAnim();
  void choose_button();  // only one bag's timer runs at a time
  bool ShouldEnableAdButton() const;

  void StartTimer();
  void SkipTimer();
  void BoostTimer();
  void Close() { close_pop_up("ChestRewardType"); }
  SCENE_CLASS(ChestRewardType_C)

 protected:
  void created() override { instance = this; }
  void destroyed() override;

 private:
  Routine SetWatchAdTimerText();
  int chestTypeId = 0, unlockCost = 0;
};

}  // namespace game
