// Shows which characters are resting and which have recovered. Gems end a rest at once.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class CharCardGeneric_C;

class RecoveryCardPrefab_C : public Component {  // a character
 public:
  Ref<CharCardGeneric_C> charCardGeneric_C;
  Ref<Label> lblRequiredCoinsToRecover, timeLeft;
  Ref<Node> availableToCollect;
  Ref<Button> collectButton, purchaseButton;

  void UpdateView(int index, int character, bool is_resting);
  void EnabelCollectButton();
  void TogglePurchaseButton(bool is_shown);
  void OnCollectButtonClick();
  void OnRecoverBtnClick();
  SCENE_CLASS(RecoveryCardPrefab_C)

 protected:
  void disabled() override;

 private:
  void update_time_left();
  void on_recovered();
  int cardIndex = 0;
};

class RecoveryCharacterPopup_C : public Component {
 public:
  static Ref<RecoveryCharacterPopup_C>& instance;
  Ref<Node> scrollContent;
  Template recoveryCardPrefab_C;
  Ref<CharCardGeneric_C> AnimObject;  // flies to the bench
  Ref<Node> targetAnimPos;
  Ref<Node> nobody;  // the text for an empty list

  void PrepareToShowRecoveryCharacterPopup(std::vector<int> recovered, std::vector<int> resting);
  void PopulateRecoveredCharCards(const std::vector<int>& characters);
  void PopulateUnRecoveredCharCards(const std::vector<int>& characters);
  void OnCardSelected(int index);  // the character flies to the bench
  void UpdateAnimObject(const RecoveryCardPrefab_C& card);
  void CloseRecoveryCharacterPopup();
  SCENE_CLASS(RecoveryCharacterPopup_C)

 protected:
  void created() override { instance = this; }
  void late_update() override;

 private:
  void add_card(int character, bool is_resting);
  std::vector<Ref<RecoveryCardPrefab_C>> populatedPrefabs;
  Tween shake_tween_;
};

}  // namespace game
