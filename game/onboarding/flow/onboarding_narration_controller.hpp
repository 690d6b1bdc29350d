// The coach. He says what to do, line by line, waits until it has been tried, and comments on each ball. While he talks
// nobody plays: the first ball comes when he has ended, and each comment delays the next one.
#pragma once
#include "engine/ui/widgets.hpp"
#include "game/onboarding/flow/coach_records.hpp"

class OnboardingNarrationController : public Component {
 public:
  static inline Ref<OnboardingNarrationController>& instance = initially();
  bool couchGaveFeedback = false;  // he stands beside the pitch, with something to read

  void InitBattingIntroNarration();
  void InitBattingTutBeginningNarration();
  void InitBowlingIntroNarration();
  void ContinueToNextDialogue();
  void ShowAllText();
  void ProcessOutcomeForBatting(bool outcome);
  void ProcessOutcomeForBowling(bool outcome);
  void CloseNarrationUI();

  OnboardingSuccessConditions GetCurrentSuccessCondition() const;
  OnboardingBowlingSuccessCondition GetBowlingIntroSuccessCondition() const;
  int GetBowlingIntroTarget() const;
  int GetCurrentDiagIndex() const { return currentDialougeIndex; }
  OnboardingDataTypes2 GetCurrentDialogueType() const { return currentDialogueType; }
  const std::string& GetOnBoardingBattingIntroDialogueText() const;

  SCENE_CLASS(OnboardingNarrationController)

 private:
  CoachLines lines_;
  OnboardingDialogueDataBatting OnboardingIntroBatting;
  int currentDialougeIndex = 0;
  OnboardingDataTypes2 currentDialogueType = OnboardingDataTypes2::None;
};
