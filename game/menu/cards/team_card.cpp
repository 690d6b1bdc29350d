/*
 * Runs the cards of the line-up screen and the overlay that opens on a chosen one. A tap either
 * hands the card's index to on_chosen or goes to the screen's exchange and selection, and
 * CardSelectionStatus shows or hides the overlay. The overlay remembers the card it lies on,
 * follows it, and lets its buttons act on that card's character. ShowSelectedCard must therefore
 * run before the overlay's buttons are used, just as SetCharacterId must run before a tap on the
 * card.
 */
#include "game/menu/cards/team_card.hpp"

#include "game/club/roster/roster.hpp"
#include "game/core/game_constants.hpp"
#include "game/menu/cards/card_face.hpp"
#include "game/menu/cards/card_in_list.hpp"
#include "game/menu/home/navigation_manager.hpp"
#include "game/menu/line_up/tactics_c.hpp"

namespace game {

SCENE_FIELDS(CharCardTeam_C, charCardGeneric_C, recoveryHolder, recoveryNotficationObj, lblRemainingRecoveryTime,
             charCardTeamSelected_C, &CharCardTeam_C::OnClickCard)
SCENE_FIELDS(CharCardTeamSelected_C, charCardGeneric_C, teamContentHolder, benchContentHolder, selectionbuttonsObj,
             equipButton, closeButtonObj, btnRecover, btnUpgrade, buttonText, lblRequiredCoinsToRecover,
             lblRequiredCoinsToUpgrade, offset, &CharCardTeamSelected_C::OnEquipBtnClick,
             &CharCardTeamSelected_C::OnCancelBtnClick, &CharCardTeamSelected_C::OnRecoverBtnClick,
             &CharCardTeamSelected_C::OnUpgradeBtnClick, &CharCardTeamSelected_C::OnClickCard,
             &CharCardTeamSelected_C::OnClickShowCharCardExpanded)

static Tactics_C& line_up_screen() { return *Tactics_C::instance; }

// ---- a card

void CharCardTeam_C::SetCharacterId(int id, bool inTeam, bool unlocked, int index, bool inRecovery,
                                    const Ref<CharCardTeamSelected_C>& selected) {
  charId = id;
  isCharInTeam = inTeam;
  isCharUnlocked = unlocked;
  if (index != -1) indexForSelection = index;
  charCardTeamSelected_C = selected;
  // The overlay may still lie on this card with the former character, so it is closed before the
  // card changes its look.
  if (selected) selected->HideCard();
  // Comes last because it redraws the card from the id and the unlocked flag set above.
  SetIsInRecovery(inRecovery);
}
void CharCardTeam_C::SetIsInRecovery(bool is_recovering) {
  isInRecovery = is_recovering;
  recoveryHolder->activate(is_recovering);
  UpdateCardView();
}
void CharCardTeam_C::UpdateCardView() {
  charCardGeneric_C->UpdateCardView(charId, true, isCharUnlocked, false, isInRecovery);
}

void CharCardTeam_C::OnClickCard() {
  if (PalvenorConfig::isAnimating || !isCharUnlocked || isInRecovery) return;
  line_up_screen().RemoveViewedCharIdFromRecoveredCharsIds(charId);
  // A callback replaces the line-up handling completely: the exchange isn't touched here and no
  // card is selected.
  if (on_chosen) on_chosen(indexForSelection);
  else HandleBenchPlayersClick();
}
// A tap on the character that the exchange already holds takes the choice back and stops there.
// Any other tap selects the card by its index.
void CharCardTeam_C::HandleBenchPlayersClick() {
  Tactics_C& screen = line_up_screen();
  if (screen.exchange.character() == charId) {
    screen.exchange.cancel();
    CardSelectionStatus(false);
    return screen.EventBenchCancel("None");
  }
  ToggleRecoveryNotification(false);
  // Only a mere viewing is cancelled. A substitution begun with the equip button must survive this
  // tap, because the tapped card is to make room for the waiting character.
  if (screen.exchange.is_viewing_card()) screen.exchange.cancel();
  screen.SelectCard(indexForSelection);
}
void CharCardTeam_C::CardSelectionStatus(bool is_selected) {
  if (!charCardTeamSelected_C) return;
  if (is_selected) charCardTeamSelected_C->ShowSelectedCard(charId, isCharUnlocked, this, isCharInTeam, isInRecovery);
  else charCardTeamSelected_C->HideCard();
}

// ---- the overlay

void CharCardTeamSelected_C::ShowSelectedCard(int id, bool unlocked, const Ref<CharCardTeam_C>& card, bool inTeam,
                                              bool inRecovery) {
  charId = id;
  isCharUnlocked = unlocked;
  charCardTeam_C = card;
  charCardGeneric_C->UpdateCardView(id, true, unlocked, false, inRecovery);
  node().parent(inTeam ? teamContentHolder : benchContentHolder, false);
  rect_of(&node())->free = true;
  node().activate(true);
  // A recovering character gets the recover button in place of the equip button, so the two are
  // set from opposite values of inRecovery.
  show_buttons(true, !inRecovery, false);
  btnRecover->activate(inRecovery);
  btnUpgrade->activate(CanUpgradeTheCard());
  UpdateButtonText();
  lblRequiredCoinsToRecover->text = std::to_string(Tactics_C::recovery_price(id));
  lblRequiredCoinsToUpgrade->text = std::to_string(std::max(UpgradeCost::for_character(id).cards, 0));
  // Places the overlay at once, so that it isn't seen first where the previous card was.
  late_update();
}
// There is no card to follow until the first ShowSelectedCard.
void CharCardTeamSelected_C::late_update() {
  if (charCardTeam_C) node().position(charCardTeam_C->node().position() + offset);
}
void CharCardTeamSelected_C::show_buttons(bool selection_buttons, bool equip_button, bool close_button) {
  selectionbuttonsObj->activate(selection_buttons);
  equipButton->activate(equip_button);
  closeButtonObj->activate(close_button);
}
// The three buttons go back to their first state because UpdateView can show the node again
// without setting them. The reference to the card is kept, and OnCancelBtnClick still needs it
// after this call.
void CharCardTeamSelected_C::HideCard() {
  show_buttons(true, true, false);
  node().activate(false);
}

void CharCardTeamSelected_C::OnEquipBtnClick() {
  show_buttons(false, true, true);
  if (!charCardTeam_C->on_chosen) line_up_screen().exchange.start_substitution(charId);
  line_up_screen().EventBenchEquip();
}
void CharCardTeamSelected_C::OnCancelBtnClick() {
  line_up_screen().exchange.cancel();
  HideCard();
  line_up_screen().EventBenchCancel("Equip");
  if (charCardTeam_C->on_chosen) charCardTeam_C->OnClickCard();  // deselects it
}

void CharCardTeamSelected_C::OnRecoverBtnClick() {
  if (!line_up_screen().buy_recovery(charId)) return;
  // Clears the flag on the card as well, since OnClickCard ignores taps while it is set.
  charCardTeam_C->SetIsInRecovery(false);
  UpdateCardPostRecovery();
}
void CharCardTeamSelected_C::UpdateCardPostRecovery() {
  charCardGeneric_C->UpdateCardView(charId, true, isCharUnlocked);
  btnRecover->activate(false);
  equipButton->activate(true);
  UpdateButtonText();
}

// Looks at the cards only. The button can thus appear when coins are short, and the cost is
// checked on the click.
bool CharCardTeamSelected_C::CanUpgradeTheCard() const { return UpgradeCost::for_character(charId).enough_cards; }
void CharCardTeamSelected_C::OnUpgradeBtnClick() {
  const UpgradeCost cost = UpgradeCost::for_character(charId);
  if (!check_cost(cost)) return;
  // By the time this callback runs, the overlay may be hidden or lie on another card. UpdateView
  // activates the node, so without these checks it would reopen a closed overlay.
  upgrade(charId, cost, [self = Ref(this), card = charCardTeam_C] {
    if (card) card->UpdateCardView();
    if (self && self->charCardTeam_C == card && self->node().shown()) self->UpdateView();
  });
  UpdateView();
  charCardTeam_C->UpdateCardView();
}
void CharCardTeamSelected_C::UpdateView() {
  charCardGeneric_C->UpdateCardView(charId, true, isCharUnlocked);
  node().activate(true);
  btnUpgrade->activate(CanUpgradeTheCard());
  lblRequiredCoinsToUpgrade->text = std::to_string(std::max(UpgradeCost::for_character(charId).cards, 0));
  // An index past the last sibling puts the overlay at the end of its holder's children.
  node().index(int(node().parent()->child_count()));
}

void CharCardTeamSelected_C::OnClickShowCharCardExpanded() {
  line_up_screen().IncrementInfoCount();
  NavigationManager::instance->GoToCharCardExpanded(charId, "info", false, {}, isCharUnlocked, false, false);
}

}  // namespace game
