// Shows what a match has cost: one card from each of the eight players. A player without cards left must rest. The
// screen appears when the server's new counts are known; a touch continues.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class CharCardGeneric_C;
class LogoHolder_C;
struct UnlockedCharacters;

class GameOverPlayerDeduction_C : public Component {
 public:
  Ref<LogoHolder_C> playerLogo;
  std::vector<Ref<CharCardGeneric_C>> lineupCards, deductionCards, recoveryCards;  // eight each
  Ref<Node> charTravelEndPos;                                                      // the row of those who rest now
  Ref<Rect> RecoveryNotifierParent;
  Ref<Label> recoveryNotifierText, backText;
  Ref<Button> continueButton;
  Ref<Node> adRawImage;  // hidden: there is no advert

  static bool has_taken_cards(const UnlockedCharacters& before);  // false while infinite cards are active
  void ShowUI();
  void HideUI() { node().activate(false); }
  void OnClickContinue();
  void OnClickAdButton();
  SCENE_CLASS(GameOverPlayerDeduction_C)

 protected:
  void enabled() override;

 private:
  void PrepareToShow();
  void UpdateLogo();
  Routine StartDeductionAnimation();
  Routine MoveFinishedCardsToRecovery();
  void ShowRecoveryNotifier(int character);
  void HideRecoveryNotifier();
};

}  // namespace game
