// What the coach says, as it is written in data/tables/coach: a line a row. Sequences lead from task to task,
// reactions answer single balls.
#pragma once
#include <array>
#include <string>
#include <vector>

#include "engine/storage/table.hpp"

enum class OnboardingDataTypes2 { None, Informative, GameplayInteractive, OutcomeSpecific };
constexpr const char* names_of(OnboardingDataTypes2) { return "None, Informative, GameplayInteractive"; }

enum class OnboardingSuccessConditions {  // where he is to swipe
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
std::vector<float> GetSuccessSectorsAsPerSuccessCondition(OnboardingSuccessConditions asked);

enum class OnboardingBowlingSuccessCondition { None, wicket, fullBall, shortBall, legSide, offSide };
constexpr const char* names_of(OnboardingBowlingSuccessCondition) {
  return "None, wicket, fullBall, shortBall, legSide, offSide";
}

struct OnboardingCoachDialoguesBatting {
  std::string dialouge;
  OnboardingDataTypes2 dialogueType = OnboardingDataTypes2::Informative;
  OnboardingSuccessConditions successCondition = OnboardingSuccessConditions::None;
  int navigationIndexOnSuccess = 0, navigationIndexOnFailure = 0;  // the next line, by what came of the last attempt
};
struct OnboardingCoachDialoguesBowling {
  std::string dialouge;
  OnboardingDataTypes2 dialogueType = OnboardingDataTypes2::Informative;
  OnboardingBowlingSuccessCondition successCondition = OnboardingBowlingSuccessCondition::None;
  int Target = 0;                                                  // so many good balls
  int navigationIndexOnSuccess = 0, navigationIndexOnFailure = 0;  // just past the last line: the lesson is over
};
struct OnboardingDialogueDataBatting {
  std::vector<OnboardingCoachDialoguesBatting> CoachDialogues;
};
struct OnboardingDialogueDataBowling {
  std::vector<OnboardingCoachDialoguesBowling> CoachDialogues;
};

struct Reaction {
  std::vector<std::string> lines;
  bool shouldReact = false;
};
struct CoachDialogues {  // one for each way in which a ball can end
  Reaction perfectExecution, okExecution, okExecutionTW3, earlyMiss, lateMiss, sectorMissMatch, noInput;
};
struct OnboardingShotOutcomeDialogueData {
  std::array<CoachDialogues, 4> GameplayOutcomeDialogues, GameplayOutcomeDialoguesRetry;  // by level
  const CoachDialogues& GetTutorialDialogues(int level) const;
};

struct CoachLines {
  std::vector<OnboardingDialogueDataBatting> battingNarrationData;  // levels 0 to 3
  OnboardingDialogueDataBowling OnboardingIntroBowling;
  OnboardingShotOutcomeDialogueData OnboardingShotOutcomeDialogues;
  CoachDialogues timmingIntroShotOutComeDialogues;
};
CoachLines read_coach_lines(const std::string& folder = "");  // none: the game's own. What is wrong is reported
