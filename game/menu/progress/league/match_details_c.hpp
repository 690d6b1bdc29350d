// The player's fixtures, one per page: the days with their dates, and the remaining time of the running day.
#pragma once
#include <array>

#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class CurrentMatchInfo_C : public Component {  // a day
 public:
  Ref<Label> dayNameText, matchDateText;
  Ref<Picture> homeTeamImage, awayTeamImage;
  Ref<Node> currentGameImage;  // marks the running day
  void SetCurrentMatchDatailsWithImage(const std::string& availDate, const std::string& homeTeam,
                                       const std::string& awayTeam);
  void SetCurrentMatchDatailsWithColor(const std::string& availDate, const Color& homeColor, const Color& awayColor);
  SCENE_CLASS(CurrentMatchInfo_C)
};

class MatchDetails_C : public Component {
 public:
  std::vector<Ref<CurrentMatchInfo_C>> currentMatchInfo;  // three days of collecting, then the match day
  Ref<Node> nextButtton, prevButtton, endTimerParent;
  Ref<Group> holderCg;
  Ref<Label> endTimerText;
  static std::string shotWeekName(const std::string& day);  // "Tuesday": "TUE"

  void ShowCurrentMatchDetails();
  void ShowNextMatch() { turn_pages(1); }
  void ShowPreviousMatch() { turn_pages(-1); }
  void CloseMatchDetails();
  SCENE_CLASS(MatchDetails_C)

 protected:
  void disabled() override { cancel_calls(this); }

 private:
  void turn_pages(int pages);
  void MatchIndexScroll();
  void UpdateMatchUI(int index);
  void start_day_countdown(const Ref<CurrentMatchInfo_C>& day);
  void StartEndTimeCountdown();
  int currentMatchNumberIndex = 0, currentDisplayIndex = 0, endMatchIndexNumber = 0, currentDayNumber = 0;
  double timeLeftForEndOfCollection = 0;
  Tween scheduleFadeTweener;
};

}  // namespace game
