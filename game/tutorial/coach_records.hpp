// The coach's texts, from data/tables/coach. Scripts lead from task to task; reactions comment on single balls.
#pragma once
#include <array>
#include <string>
#include <vector>

#include "engine/storage/table.hpp"

namespace game {

enum class OnboardingDataTypes2 { None, Informative, GameplayInteractive };  // text to read; task to try
constexpr const char* names_of(OnboardingDataTypes2) { return "None, Informative, GameplayInteractive"; }

enum class OnboardingSuccessConditions {  // where to swipe
  None,
  SwipeOffSide,
  SwipeLegSide,
  SwipeFront,
  SwipeBack,
  Sector_01,
  Sector_02,
  Sector_03,
  Sector_04,
  Sector_05,
  Sector_06,
  Sector_07,
  Sector_08
};
constexpr const char* names_of(OnboardingSuccessConditions) {
  return "None, SwipeOffSide, SwipeLegSide, SwipeFront, SwipeBack, Sector_01, Sector_02, Sector_03, Sector_04, "
         "Sector_05, Sector_06, Sector_07, Sector_08";
}
std::vector<float> GetSuccessSectorsAsPerSuccessCondition(OnboardingSuccessConditions condition);

enum class OnboardingBowlingSuccessCondition { None, wicket, fullBall, shortBall, legSide, offSide };
constexpr const char* names_of(OnboardingBowlingSuccessCondition) {
  return "None, wicket, fullBall, shortBall, legSide, offSide";
}

struct OnboardingCoachDialogues {
  std::string dialouge;
  OnboardingDataTypes2 dialogueType = OnboardingDataTypes2::Informative;
  int navigationIndexOnSuccess = 0, navigationIndexOnFailure = 0;  // the next line, depending on the last attempt
  int next_line(bool success) const { return success ? navigationIndexOnSuccess : navigationIndexOnFailure; }
};
struct OnboardingCoachDialoguesBatting : OnboardingCoachDialogues {
  int level = 0;
  OnboardingSuccessConditions successCondition = OnboardingSuccessConditions::None;
  TABLE_ROW(level, dialouge, dialogueType, successCondition, navigationIndexOnSuccess, navigationIndexOnFailure)
};
struct OnboardingCoachDialoguesBowling : OnboardingCoachDialogues {  // an index just past the last line ends the lesson
  OnboardingBowlingSuccessCondition successCondition = OnboardingBowlingSuccessCondition::None;
  int Target = 0;  // number of good balls
  TABLE_ROW(dialouge, dialogueType, successCondition, Target, navigationIndexOnSuccess, navigationIndexOnFailure)
};
using OnboardingDialogueDataBatting = std::vector<OnboardingCoachDialoguesBatting>;
using OnboardingDialogueDataBowling = std::vector<OnboardingCoachDialoguesBowling>;

struct CoachDialogues {  // a list for each way in which a ball can end; if it is empty, the coach says nothing
  using Lines = std::vector<std::string>;
  Lines perfectExecution, okExecution, okExecutionTW3, earlyMiss, lateMiss, sectorMissMatch, noInput;
  Lines before_ball;  // before the ball: swipe left, down, right, or along an arrow
};
struct OnboardingShotOutcomeDialogueData {
  std::array<CoachDialogues, 4> GameplayOutcomeDialogues, GameplayOutcomeDialoguesRetry;  // by level
  const CoachDialogues& GetTutorialDialogues(int level) const;
};

struct CoachLines {
  std::array<OnboardingDialogueDataBatting, 4> battingNarrationData;  // levels 0 to 3
  OnboardingDialogueDataBowling OnboardingIntroBowling;
  OnboardingShotOutcomeDialogueData OnboardingShotOutcomeDialogues;
  CoachDialogues timmingIntroShotOutComeDialogues;
  // `sectorMissMatch`: past the stumps on the left, on the right, over them. `noInput`: the time ran out, and the ball
  // missed them, or hit them without the player's help.
  CoachDialogues bowling;
  CoachDialogues turning;  // the same for a ball that turns
};
// Reports and corrects lines after which the player would wait forever.
CoachLines read_coach_lines(const std::string& folder = "data/tables/coach");

}  // namespace game
