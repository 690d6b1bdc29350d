// The player's league fixture: the cups of both teams, the player's own cups of today, the days and the remaining time.
// The dashboard shows a small version without character and days.
#pragma once
#include <array>

#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class CharCardGeneric_C;

class DailyStatus_C : public Component {  // the mark of a day
 public:
  Ref<Label> header;
  Ref<Picture> statusImage;
  int currentDayNumber = 0;  // number written on the mark; 3: match day
  bool completionStatus = false;
  void ShowDailyStatus(int currentDayNumber, bool completionStatus);
  void HideDailyStatus() { node().activate(false); }
  SCENE_CLASS(DailyStatus_C)
};

class DailyProgress_C : public Component {
 public:
  static Ref<DailyProgress_C>& instance;
  Ref<Picture> homeTeamLogo, awayTeamLogo, homeScoreFillbar, awayScoreFillbar;
  Ref<Picture> front;  // the boundary between both bars
  Ref<Label> homeScore, awayScore, dailyStatusCupCountText, timeTillEndText;
  Ref<CharCardGeneric_C> charCardGeneric_C;  // the character to be won
  Ref<Bar> dailyCupContributionProgressBar;
  std::vector<Ref<DailyStatus_C>> dailyStatus;
  Ref<Node> cupDestination;
  float cupTravelDuration = 0.8f;

  void ShowDailyProgress();
  void CloseDailyProgress();
  void Init() {}
  void PerformCupAnimAndGoToCity();
  void SendUpdatedCups() const;          // only logs what would be sent
  static int GetDailyCupsContributed();  // -1: no day is running
  static float CalculationForTeamFillBar(int homeTeamCups, int awayTeamCups);
  static float CalculationForDailyCupContributionForProgressBar(int cupContibution);
  void AddCupToDailyStatus();
  SCENE_CLASS(DailyProgress_C)

 protected:
  void created() override { instance = this; }
  void disabled() override { cancel_calls(this); }

 private:
  Routine fly_cups(int cups);
  void UpdateDailyStatusProgressBar();
  void UpdateDailyStatusObjects();
  void UpdateEndTimeText();
  void update_time_left();
  int currentDayCupsCollected = -1;
  double timeTillEnd = 0;
  bool is_day_running_ = false;  // a day of the fixture is running
};

}  // namespace game
