// The clips of all sounds, by name: assets/sounds/NAME.ogg.
#pragma once
#include <string>
#include <vector>

#include "engine/storage/json.hpp"

namespace game {

struct SoundHolder {
  std::string buttonClick, coinRewardCollected, coinRewardPopup, gemRewardCollected, gemRewardPopup, progressBarTally,
      popup, poweUpBounceIndicatorActive, powerUpSuperShotActive, powerUpSuperShotDeactive, summeryBoxAppear,
      playerLevelUpAppear, prizeReveal_01, prizeReveal_02, prizeReveal_03, itemBuy, inventoryItemlocked,
      inventoryItemUnlocked, spinWheelSound, cardTearSound, cardTravelSound, kitBagFall, kitBagOpen, kitBagClick,
      runs_1, runs_2, runs_3, runs_4, runs_6, cut, crowdSound1, crowdSound2, onBowlingStart, crowdReactOn6, ballMiss,
      lastBall, stump0, stumps1, stumps2, deliveryPerfect, deliveryWrong, bowlerFast, bowlerSpin, crowdOnRuns,
      catchOut1, airHonk, opponentFound, opponentFoundMultiplayer, ball3EndSound, fireWorksExplode1, fireWorksExplode2,
      fireWorksExplode3, playerWonApplause, playerLoseNegative, onboardingCoachAppearance,
      onboardingCoachPositiveOutcome, onboardingCoachNegativeOutcome, onboardingNextDialogueButtonTap,
      onboardingNextDialogue, onboardinglevelMapPopUp, onboardingObjectiveBoxAppearance, onboardingBatSwoosh,
      onboardingTypewriter, onboardingPositiveUserInput, onboardingnNegativeUserInput, sagaGameOverWin,
      sagaGameOverLoose, sagaButtonLocked, sagaButtonUnLocked, screenTransition, overChanged, scoreBoard,
      selectionCountDown, aimSet, ballAim;
  std::vector<std::string> forcedOutSounds, gameOverFireWorksSounds;  // one of them is chosen at random
  JSON_FIELDS(buttonClick, coinRewardCollected, coinRewardPopup, gemRewardCollected, gemRewardPopup, progressBarTally,
              popup, poweUpBounceIndicatorActive, powerUpSuperShotActive, powerUpSuperShotDeactive, summeryBoxAppear,
              playerLevelUpAppear, prizeReveal_01, prizeReveal_02, prizeReveal_03, itemBuy, inventoryItemlocked,
              inventoryItemUnlocked, spinWheelSound, cardTearSound, cardTravelSound, kitBagFall, kitBagOpen,
              kitBagClick, runs_1, runs_2, runs_3, runs_4, runs_6, cut, crowdSound1, crowdSound2, onBowlingStart,
              crowdReactOn6, ballMiss, lastBall, stump0, stumps1, stumps2, deliveryPerfect, deliveryWrong, bowlerFast,
              bowlerSpin, crowdOnRuns, catchOut1, airHonk, opponentFound, opponentFoundMultiplayer, ball3EndSound,
              fireWorksExplode1, fireWorksExplode2, fireWorksExplode3, playerWonApplause, playerLoseNegative,
              onboardingCoachAppearance, onboardingCoachPositiveOutcome, onboardingCoachNegativeOutcome,
              onboardingNextDialogueButtonTap, onboardingNextDialogue, onboardinglevelMapPopUp,
              onboardingObjectiveBoxAppearance, onboardingBatSwoosh, onboardingTypewriter, onboardingPositiveUserInput,
              onboardingnNegativeUserInput, sagaGameOverWin, sagaGameOverLoose, sagaButtonLocked, sagaButtonUnLocked,
              screenTransition, overChanged, scoreBoard, selectionCountDown, aimSet, ballAim, forcedOutSounds,
              gameOverFireWorksSounds)
};

}  // namespace game
