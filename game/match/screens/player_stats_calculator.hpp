// Keeps both sides' figures while a match is played, and sums up the player's side at its end.
#pragma once
#include "game/club/career/match_figures.hpp"
#include "game/core/event_bus.hpp"

namespace game {

struct TempCharacterStats;

class PlayerStatsCalculator : public Component {
 public:
  static inline Ref<PlayerStatsCalculator>& instance = initially();

  int consecutiveDotBallCount = 0, consecutiveSixCount = 0, consecutiveFoursCount = 0, consecutiveBoundariesCount = 0;
  int consecutiveWicketsCount = 0;  // of the whole match; only a dot ball ends the row
  int currentBowlerIndex = 0;       // whose dot balls are being counted
  int actualResult = -1;

  void SetLocalPlayerStats(int winLossStatus);
  LocalPlayerStats GetLocalPlayerStats() const { return summary_; }
  void ResetValues();
  void OnGameCompleteUpdateStats(int winloss);

  void created() override {
    if (!instance) instance = this;
  }
  void enabled() override;
  void started() override { ResetValues(); }
  SCENE_CLASS(PlayerStatsCalculator)

 private:
  void EventOnReceivedDeliverySelected(const Texts& message);
  void EventOnDeliveryOutcomeReceived(const Texts& message);
  void OnSpeedFactorSelected(const Texts& message);
  void CalculateResultOfPlayerBasedOnOutcome(BattingStats& striker, BowlingStats& bowler, bool spinner, bool wide);
  void UpdateConsecutiveDotBallsBowled(BowlingStats& bowler, int character);
  void UpdateBaowlingStatsBasedOnResult(BowlingStats& bowler, bool spinner, bool local);
  LocalPlayerStats summary_;
};

}  // namespace game
