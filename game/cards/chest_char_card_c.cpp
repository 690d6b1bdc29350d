/*
 * Runs the cards of a list and the one overlay they share. A tap on a card goes to the tactics
 * screen, which holds the selected position and the current operation; showing the selection fills
 * the overlay with that card's character and lays it over the card. The overlay then upgrades him,
 * starts a substitution or opens the large card. It keeps a reference to the card below it, so
 * that an upgrade can refresh both.
 */
#include "game/cards/chest_char_card_c.hpp"

#include "game/analytics/all_analytics_manager.hpp"
#include "game/characters/player_roster2.hpp"
#include "game/core/palvenor_config.hpp"
#include "game/economy/resource_checker_c.hpp"
#include "game/line_up/tactics_c.hpp"
#include "game/progression/xp_manager.hpp"
#include "game/social/profile_holder_c.hpp"
#include "game/ui/flying_icons.hpp"
#include "game/ui/navigation_manager.hpp"
#include "game/ui/show_toast.hpp"

SCENE_FIELDS(ChestCharCard_C, charCardGeneric_C, &ChestCharCard_C::OnClickCard)
SCENE_FIELDS(ChestCharCardSelected_C, charCardGeneric_C, btnUpgrade, btnInfo, equipButton, highlightImgSmall,
             highlightImgBig, lblRequiredCoinsToUpgrade, UpgradeText, &ChestCharCardSelected_C::OnUpgrade,
             &ChestCharCardSelected_C::OnEquip, &ChestCharCardSelected_C::OnClickCard,
             &ChestCharCardSelected_C::OnClickShowCharCardExpanded)

// ---- a card in a list

void ChestCharCard_C::SetCharacterId(int id, int position, const Ref<ChestCharCardSelected_C>& overlay, bool unlocked,
                                     bool inTeam) {
  charId = id;
  // -1 means that the card keeps the position it has.
  if (position != -1) positionInLineup = position;
  charCardTeamSelected_C = overlay;
  isCharUnlocked = unlocked, isCharInTeam = inTeam;
  UpdateCardView();
  // The card may show somebody else now, so an overlay left open could belong to the wrong
  // character.
  if (overlay) overlay->HideCard();
}
void ChestCharCard_C::UpdateCardView() {
  charCardGeneric_C->UpdateCardView(charId);
  // The generic card's finding replaces the flag, including the one just passed to SetCharacterId.
  isCharUnlocked = charCardGeneric_C->isCharUnlocked;
}
int ChestCharCard_C::GetLevel() const { return PlayerRoster2::instance().GetCurrentUpgradeLevelOfCharacter(charId); }

void ChestCharCard_C::OnClickCard() {
  // A card without an overlay doesn't react here, nor does one of a locked character.
  if (PalvenorConfig::isAnimating || !isCharUnlocked || !charCardTeamSelected_C) return;
  auto& screen = *Tactics_C::instance;
  // Compared by position in the list, not by character.
  const bool again = screen.GetPrevSelectedCardIndex() == positionInLineup;
  // During a substitution a tap on another card selects it, and a second tap on the same one calls
  // the substitution off.
  if (screen.GetTacticsOperation() == TacticsOperation::SUBSTITUTE) {
    if (!again) return screen.SelectCard(positionInLineup);
    screen.ResetClickBlockerViewAndVars();
    screen.SetAllCardStatus(true);
    return screen.EventLineupCancel("Substitute");
  }
  if (again) {
    screen.SetPrevSelectedCardIndex(-1);
    CardSelectionStatus(false);
    return screen.EventBenchCancel("None");
  }
  // Reached by a first tap outside a substitution. The old selection is cleared before the new one
  // is made.
  screen.RemoveViewedCharIdFromRecoveredCharsIds(charId);
  screen.SetPrevSelectedCardIndex(-1);
  screen.SelectCard(positionInLineup);
}
void ChestCharCard_C::CardSelectionStatus(bool on) {
  // The overlay must be set here. As it is shared, this hides it whichever card it lies over.
  if (!on) return charCardTeamSelected_C->HideCard();
  const UpgradeCost cost = UpgradeCost::of(charId);
  charCardTeamSelected_C->ShowSelectedCard(charId, this, cost.enough_cards, cost.enough_coins, isCharUnlocked,
                                           isCharInTeam);
}

void ChestCharCard_C::ShowXpAnimation() {
  auto bar = ResourceChecker_C::instance;
  // The callback holds its own copy of the reference, as the icons arrive after this method has
  // returned.
  fly_icons("XpPool", charCardGeneric_C->node().position(), bar->GetXpTransform(), 10, 0.05, 1,
            [bar] { bar->BumpXpIcon(); });
}

// ---- the overlay

void ChestCharCardSelected_C::ShowSelectedCard(int id, const Ref<ChestCharCard_C>& card, bool upgradable,
                                               bool coinsEnough, bool unlocked, bool inTeam) {
  charId = id, charCardTeam_C = card;
  // Kept for OnClickShowCharCardExpanded and the analytics, which run on a later tap.
  isUpgradable = upgradable, areCoinsSuffientToUpgrade = coinsEnough, isCharUnlocked = unlocked, isInTeam = inTeam;
  charCardGeneric_C->UpdateCardView(id);
  ToggleButtons(upgradable, coinsEnough, false, inTeam);
  lblRequiredCoinsToUpgrade->text = std::to_string(std::max(UpgradeCost::of(id).coins, 0));
  node().activate(true);
  rect_of(&node())->free = true;
  // Climbs exactly three parents from the card, so the nesting of prefab and list must stay as it
  // is.
  const Ref<Node> list = card->node().parent()->parent()->parent();  // scrolls with the cards, in front of all
  node().parent(list, false);
  // Counted after the move, so that the number belongs to the new parent.
  node().index(int(list->child_count()));
  node().position(card->node().position());
  // Set back at each showing, since the last one left the scale at 1.06 and the growth would not
  // be seen again.
  node().local.scale = {0.85f, 0.85f, 1};
  scale_to(Ref<Node>(&node()), 1.06f, 0.22).ease(Ease::out_back).real_time();
}

// Info and upgrade share a place: exactly one of them shows. Missing coins only turn the price red
// and leave the button there. The third argument has no effect.
void ChestCharCardSelected_C::ToggleButtons(bool upgradable, bool coinsEnough, bool, bool inTeam) {
  btnInfo->activate(!upgradable), btnUpgrade->activate(upgradable);
  UpgradeText->color = upgradable && !coinsEnough ? Color::hex(0xff5a5a) : Color{};
  equipButton->activate(!inTeam);
  highlightImgSmall->activate(true), highlightImgBig->activate(!inTeam);
}
void ChestCharCardSelected_C::UpdateView() {
  charCardGeneric_C->UpdateCardView(charId);
  const UpgradeCost cost = UpgradeCost::of(charId);
  ToggleButtons(cost.enough_cards, cost.enough_coins, false, isInTeam);
}

void ChestCharCardSelected_C::OnUpgrade() {
  for (auto& button : {btnInfo, btnUpgrade, equipButton}) button->activate(false);
  // Worked out before the level rises, so that the request below carries the price of the level he
  // leaves.
  const UpgradeCost cost = UpgradeCost::of(charId);
  if (!cost.enough_cards || !ResourceChecker_C::CanTakeResource(ResourceType::COIN, cost.coins, false))
    return ShowToast::ShowToastToUser("NOT ENOUGH! YOU NEED " + std::to_string(cost.coins) + " CASH");
  auto& roster = PlayerRoster2::instance();
  // Read before the roster is changed: the XP reward is reckoned from the old level. At level 2 it
  // is the reward for 2, not for 3.
  const int level = roster.GetCurrentUpgradeLevelOfCharacter(charId);
  const Rarity rarity = CharacterSystem4_Data::GetCharacterRarity(charId);
  // XP and XP level from before the reward, copied into the callback so that it can put them back.
  const int xp = XpManager::currentXp, xp_level = XpManager::currentXpLevelIndex;
  // The roster changes at once, before the request goes out, so the views below already draw the
  // new level.
  roster.UpdateUpgradeLevelOfCharacter(charId, cost.cards);
  PlayerRoster2::RequestUpgradeCharacter(charId, rarity, cost.cards, ResourceType::COIN, cost.coins, [xp, xp_level] {
    XpManager::currentXp = xp, XpManager::currentXpLevelIndex = xp_level;
    Tactics_C::instance->ResetAllListOnCharacterRecovery();
  });
  XpManager::UpdateXPOnCharUpgrade(level, int(rarity));
  // Asks for the cost of the next level and sets the buttons by it.
  UpdateView();
  charCardTeam_C->UpdateCardView();
  punch_scale(Ref<Node>(&charCardTeam_C->node()), {0.18f, 0.18f, 0}, 0.5, 5, 0.7f).real_time();
  charCardTeam_C->ShowXpAnimation();
  if (ProfileHolder_C::instance) ProfileHolder_C::instance->UpdateProfileHolderForDashboard();
  AllAnalyticsManager::user_counted("total_cards_upgrade_events", 1);
  isUpgradable = false;
  // Forgets the selection, because the overlay is about to vanish. Otherwise the next tap on this
  // card would count as the second one and cancel instead of select.
  Tactics_C::instance->SetPrevSelectedCardIndex(-1);
  AllAnalyticsManager::EventPlayerUpgrade(isInTeam ? "upgrade" : "collection");
  HideCard();
}

void ChestCharCardSelected_C::OnEquip() {
  // Only the parts are hidden; the overlay itself stays over the card and can still be tapped.
  for (auto& part : {btnInfo, btnUpgrade, equipButton, highlightImgSmall, highlightImgBig}) part->activate(false);
  auto& screen = *Tactics_C::instance;
  screen.GoToUpgradeTab();
  screen.UpdateTabButtonsInteractibility(false);
  // From here on ChestCharCard_C::OnClickCard takes its substitution branch.
  screen.SetTacticsOperation(TacticsOperation::SUBSTITUTE);
  screen.SetAllCardStatus(false);
  screen.EventBenchEquip();
}
// Takes back what OnEquip switched off: the tab buttons and the cards' status.
void ChestCharCardSelected_C::OnClickCard() {
  Tactics_C::instance->ResetClickBlockerViewAndVars();
  Tactics_C::instance->UpdateTabButtonsInteractibility(true);
  Tactics_C::instance->SetAllCardStatus(true);
}
void ChestCharCardSelected_C::OnClickShowCharCardExpanded() {
  // Passes on the flags from ShowSelectedCard without working them out again.
  NavigationManager::instance->GoToCharCardExpanded(charId, "info", false, Ref<Node>(&node()), isCharUnlocked,
                                                    isUpgradable, areCoinsSuffientToUpgrade);
  AllAnalyticsManager::EventOnPlayerCardClick(isInTeam ? "upgrade" : "collection", "info");
}
