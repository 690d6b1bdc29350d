// CharCardTeam_C: a card of the team screen. CharCardTeamSelected_C: the overlay on the chosen card.
#pragma once
#include <functional>

#include "engine/ui/widgets.hpp"
#include "game/club/roster/char_card_generic_c.hpp"
#include "game/core/people/characters.hpp"

namespace game {

class CharCardTeamSelected_C;

class CharCardTeam_C : public Component {
 public:
  Ref<CharCardGeneric_C> charCardGeneric_C;
  Ref<Node> recoveryHolder, recoveryNotficationObj;
  Ref<Label> lblRemainingRecoveryTime;
  Ref<CharCardTeamSelected_C> charCardTeamSelected_C;
  std::function<void(int)> on_chosen;  // called with the index after a tap; if empty, the line-up screen handles it

  void SetCharacterId(int charId, bool inTeam, bool unlocked, int indexForSelection, bool inRecovery,
                      const Ref<CharCardTeamSelected_C>& selected);  // index -1: unchanged
  void OnClickCard();
  void HandleBenchPlayersClick();
  void CardSelectionStatus(bool is_selected);
  void UpdateCardView();
  void UpdateRemainingRecoveryTimeLabel(const std::string& text) { lblRemainingRecoveryTime->text = text; }
  void ToggleRecoveryNotification(bool is_shown) { recoveryNotficationObj->activate(is_shown); }
  void SetIsInRecovery(bool is_recovering);
  bool IsCharInTeam() const { return isCharInTeam; }
  int GetCharId() const { return charId; }
  Role GetRole() const { return CharacterSystem4_Data::GetCharacterRole(charId); }

  // ---- promised: the game itself calls none of these
  void UpdateBenchCardView(int id) {
    charId = id;
    UpdateCardView();
  }
  Ref<Node> GetParentTransform() const { return node().parent(); }

  SCENE_CLASS(CharCardTeam_C)

 private:
  int indexForSelection = -1, charId = 0;
  bool isCharUnlocked = false, isCharInTeam = false, isInRecovery = false;
};

class CharCardTeamSelected_C : public Component {
 public:
  Ref<CharCardGeneric_C> charCardGeneric_C;
  Ref<Node> teamContentHolder, benchContentHolder;  // of the screen
  Ref<Node> selectionbuttonsObj, equipButton, closeButtonObj, btnRecover, btnUpgrade;
  Ref<Label> buttonText, lblRequiredCoinsToRecover, lblRequiredCoinsToUpgrade;
  Vector3 offset;  // from the card's place

  void ShowSelectedCard(int charId, bool unlocked, const Ref<CharCardTeam_C>& card, bool inTeam, bool inRecovery);
  void OnEquipBtnClick();  // the next tapped card makes room for this one
  void OnCancelBtnClick();
  void HideCard();
  void OnRecoverBtnClick();
  void OnUpgradeBtnClick();
  bool CanUpgradeTheCard() const;
  void UpdateView();
  void UpdateCardPostRecovery();
  void OnClickCard() { charCardTeam_C->OnClickCard(); }
  void OnClickShowCharCardExpanded();
  Ref<CharCardTeam_C> GetCharCardTeam() const { return charCardTeam_C; }

  // ---- promised: the game itself calls none of these
  void HideCancelButtonObj() { closeButtonObj->activate(false); }

  SCENE_CLASS(CharCardTeamSelected_C)

 protected:
  void late_update() override;

 private:
  void show_buttons(bool selection_buttons, bool equip_button, bool close_button);
  void UpdateButtonText() { buttonText->text = "UNLOCK"; }
  Ref<CharCardTeam_C> charCardTeam_C;
  int charId = 0;
  bool isCharUnlocked = false;
};

}  // namespace game
