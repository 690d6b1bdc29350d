/*
 * Fills the large card of one character and passes its two buttons on. Opening it stores the
 * character, the overlay it was opened from and what the caller found out about the upgrade; all
 * labels are then drawn from the roster and the character data. Upgrading and equipping aren't
 * done here: the card closes and the overlay does the work.
 */
#include "game/cards/char_card_expanded_c.hpp"

#include "engine/ui/views.hpp"
#include "game/analytics/services.hpp"
#include "game/characters/player_rating_manager.hpp"
#include "game/characters/player_roster2.hpp"
#include "game/line_up/tactics_c.hpp"
#include "game/progression/xp_manager.hpp"
#include "game/start/data_manager.hpp"
#include "game/ui/navigation_manager.hpp"

SCENE_FIELDS(CharCardExpanded_C, chestCharCardGeneric_C, Name, playerRating, playerBattingBowlingStyle, playerRarity,
             playerCost, playerLevel, playerBattingType, playerBowlingType, playerPrimaryRole, xpRewardOnUpgrade,
             lblStrength, lblWeakness, lblCaptain, upgradePriceText, upgradeButton, equipButton,
             &CharCardExpanded_C::OnClickUpgrade, &CharCardExpanded_C::OnClickEquip, &CharCardExpanded_C::CloseCharCard)

void CharCardExpanded_C::PrepareCharCard(int id, const std::string&, const Ref<ChestCharCardSelected_C>& selected, bool,
                                         bool upgradable, bool coinsEnough) {
  // Stored before UpdateCard, which takes no arguments and reads these fields. The two flags are
  // the caller's findings and aren't worked out again while the card is open.
  charId = id, charCardTeamSelected_C = selected, isUpgradable = upgradable, areCoinsSuffientToUpgrade = coinsEnough;
  UpdateCard();
  AnalyticsManager::RecordEvent("CharCardExpanded_Open", {{"charId", std::to_string(id)}});
}

std::string CharCardExpanded_C::RpChecker(bool rightHanded, int releasePoint) {
  // OTW when hand and release point agree: right-handed with 1 or less, or left-handed with 2 or
  // more. A left-hander with release point 1 gets RTW.
  return rightHanded == (releasePoint <= 1) ? " ( OTW ) " : " ( RTW ) ";
}

void CharCardExpanded_C::UpdateCard() {
  using Characters = CharacterSystem4_Data;
  const auto& roster = PlayerRoster2::instance();
  const Rarity rarity = Characters::GetCharacterRarity(charId);
  // Who isn't owned yet begins at the first level of his rarity.
  const int level = roster.GetIsCharacterUnlocked(charId) ? roster.GetCurrentUpgradeLevelOfCharacter(charId)
                                                          : records::DataForGacha::GetLevelNumberByRarity(int(rarity));
  // Indexed by the role's number, so the order must match the role enum and a new role needs an
  // entry here.
  constexpr const char* roles[]{"Batsman", "Bowler", "WK", "All Rounder"};
  Name->text = Characters::GetCharacterName(charId);
  playerRarity->text = rarity_name(rarity);
  // Levels count from 0 inside and from 1 on the screen. The rating and XP calls below take the
  // inner one.
  playerLevel->text = std::to_string(level + 1);
  playerCost->text = std::to_string(XpManager::GetPlayerElixirAmoutBasedOnRarity(int(rarity)));
  playerPrimaryRole->text = roles[int(Characters::GetCharacterRole(charId))];
  playerBattingBowlingStyle->text = Characters::IsCharacterRightHanded(charId) ? "Righty" : "Lefty";
  playerBattingType->text = Characters::GetCharacterBattingStyle(charId);
  const std::string style = Characters::GetCharacterBowlingStyle(charId);
  // The side from RpChecker is joined to the pace names only; a spinner reads just "Spin". A style
  // other than "Fast" or "Slow" falls to "Medium Pace".
  playerBowlingType->text = Characters::IsCharacterBowlerSpinner(charId)
                                ? "Spin"
                                : (style == "Fast"   ? "Fast"
                                   : style == "Slow" ? "Slow Bowler"
                                                     : "Medium Pace") +
                                      RpChecker(Characters::IsCharacterRightHanded(charId), Characters::GetRp(charId));
  playerRating->text = std::to_string(PlayerRatingManager::GetPlayerRating(level, charId));
  xpRewardOnUpgrade->text = "+" + std::to_string(XpManager::GetXpGainedFromCharacterUpgrade(level, int(rarity))) + "XP";
  // Equipping needs an overlay to carry it out, a character who is owned, and one who isn't in the
  // team already.
  equipButton->node().activate(charCardTeamSelected_C && roster.GetIsCharacterUnlocked(charId) &&
                               !Tactics_C::in_team(charId));
  upgradeButton->node().activate(isUpgradable);
  // A negative cost is shown as 0.
  upgradePriceText->text = std::to_string(std::max(UpgradeCost::of(charId).coins, 0));
  upgradePriceText->color = areCoinsSuffientToUpgrade ? Color{} : Color::hex(0xff5a5a);
  lblStrength->text = Characters::GetCharacterStrengthInfo(charId);
  lblWeakness->text = Characters::GetCharacterWeaknessInfo(charId);
  lblCaptain->text = Characters::GetCaptaincy(charId) == 1 ? "Captain" : "";
  chestCharCardGeneric_C->UpdateCardView(charId);
}

void CharCardExpanded_C::OnClickUpgrade() {
  if (!isUpgradable) return;
  // Overlay and flag are copied first, so that what follows the closing doesn't depend on this
  // card's fields. Without enough coins the way leads to the shop; otherwise the overlay checks
  // the cost afresh before it takes anything.
  const auto selected = charCardTeamSelected_C;
  const bool enough = areCoinsSuffientToUpgrade;
  CloseCharCard();
  if (!enough) NavigationManager::instance->GoToShop();
  else if (selected) selected->OnUpgrade();
}
void CharCardExpanded_C::OnClickEquip() {
  const auto selected = charCardTeamSelected_C;
  CloseCharCard();
  if (selected) selected->OnEquip();
}
// The way out for both buttons as well as for closing by hand.
void CharCardExpanded_C::CloseCharCard() {
  NavigationManager::instance->SetCloseConditionForCharCardExpanded();
  close_pop_up("CharCardExpanded");
}
