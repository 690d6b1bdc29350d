#include "game/menu/cards/character_page.hpp"

#include "engine/runtime/text.hpp"
#include "engine/ui/views.hpp"
#include "game/club/career/xp_manager.hpp"
#include "game/club/money/coins_and_gems.hpp"
#include "game/club/reports/all_analytics_manager.hpp"
#include "game/club/reports/analytics_manager.hpp"
#include "game/club/roster/player_rating_manager.hpp"
#include "game/club/roster/roster.hpp"
#include "game/core/people/card_pictures.hpp"
#include "game/menu/home/main_menu_c.hpp"
#include "game/menu/home/navigation_manager.hpp"
#include "game/menu/line_up/tactics_c.hpp"

namespace game {

Ref<CharCardExpanded_C>& CharCardExpanded_C::instance = initially();
bool& CharCardExpanded_C::isCharacterPurchasedFromCharCard = each_session(false);
bool& CharCardExpanded_C::isCharacterPurchasedSuccessfully = each_session(false);
bool& CharCardExpanded_C::isCharUnlocked = each_session(false);
bool& CharCardExpanded_C::isRecoveryAvailable = each_session(false);

SCENE_FIELDS(CharCardExpanded_C, chestCharCardGeneric_C, Name, playerRating, playerBattingBowlingStyle, playerRarity,
             playerCost, playerLevel, playerBattingType, playerBowlingType, playerPrimaryRole, xpRewardOnUpgrade,
             lblStrength, lblWeakness, lblCaptain, rests_after, upgradePriceText, lblNextLevel, upgradeButton,
             equipButton, &CharCardExpanded_C::OnClickUpgrade, &CharCardExpanded_C::OnClickEquipButton,
             &CharCardExpanded_C::CloseCharCard)

using Characters = CharacterSystem4_Data;

static AnalyticsParameters with_balance(int character, bool success) {
  return {{"charId", std::to_string(character)},
          {"Success", true_false(success)},
          {"GemsLeft", std::to_string(ResourceChecker_C::GetGemCount())},
          {"CashLeft", std::to_string(ResourceChecker_C::GetCoinCount())}};
}

// ---- contents

void CharCardExpanded_C::PrepareCharCard(int id, const std::string& clicked_on_tab,
                                         const Ref<ChestCharCardSelected_C>& selected, bool unlocked, bool upgradable,
                                         bool coinsEnough) {
  charId = id;
  clickedOn = clicked_on_tab;
  charCardTeamSelected_C = selected;
  isCharUnlocked = unlocked;
  isUpgradable = upgradable;
  areCoinsSuffientToUpgrade = coinsEnough;
  UpdateCard();
  if (MainMenu_C::instance) MainMenu_C::instance->SetBottomNavBarCanvasSortingOrder(false);
  AnalyticsManager::RecordEvent("CharCardExpanded_Open", {{"charId", std::to_string(id)}});
}

std::string CharCardExpanded_C::RpChecker(bool rightHanded, unsigned releasePoint) {
  return rightHanded == (releasePoint <= 1) ? " ( OTW ) " : " ( RTW ) ";
}
static std::string bowling_type(int character) {
  if (Characters::IsCharacterBowlerSpinner(character)) return "Spin";
  const std::string style = Characters::GetCharacterBowlingStyle(character);
  const char* pace = style == "Fast" ? "Fast" : style == "Slow" ? "Slow Bowler" : "Medium Pace";
  return pace + CharCardExpanded_C::RpChecker(Characters::IsCharacterRightHanded(character),
                                              unsigned(Characters::GetRp(character)));
}

static std::string upgrade_gains(int character, int level) {
  const auto change_text = [](const char* label, int from, int to) {
    return label + std::to_string(from) + " <color=#7dff6a>> " + std::to_string(to) + "</color>";
  };
  return change_text("Level ", level + 1, level + 2) +
         change_text("     Rating ", PlayerRatingManager::GetPlayerRating(level, character),
                     PlayerRatingManager::GetPlayerRating(level + 1, character));
}

void CharCardExpanded_C::UpdateCard() {
  const auto& roster = PlayerRoster2::instance();
  const Rarity rarity = Characters::GetCharacterRarity(charId);
  // A character that isn't owned yet begins at the first level of its rarity.
  const int level = roster.GetIsCharacterUnlocked(charId) ? roster.GetCurrentUpgradeLevelOfCharacter(charId)
                                                          : records::DataForGacha::GetLevelNumberByRarity(int(rarity));
  constexpr const char *rarities[]{"Common", "Rare", "Epic", "Legendary"},
      *roles[]{"Batsman", "Bowler", "WK", "All Rounder"};
  const int rating = PlayerRatingManager::GetPlayerRating(level, charId);
  Name->text = Characters::GetCharacterName(charId);
  playerRarity->text = rarities[int(rarity)];
  playerLevel->text = std::to_string(level + 1);
  playerCost->text = std::to_string(XpManager::GetPlayerElixirAmoutBasedOnRarity(int(rarity)));
  playerPrimaryRole->text = roles[int(Characters::GetCharacterRole(charId))];
  playerBattingBowlingStyle->text = Characters::IsCharacterRightHanded(charId) ? "Righty" : "Lefty";
  playerBattingType->text = Characters::GetCharacterBattingStyle(charId);
  playerBowlingType->text = bowling_type(charId);
  playerRating->text = std::to_string(rating);
  const int xp = XpManager::GetXpGainedFromCharacterUpgrade(level, int(rarity));
  xpRewardOnUpgrade->text = "+" + std::to_string(xp) + "XP";
  xpRewardOnUpgrade->node().parent()->activate(level < CharacterClass::max_upgrade_level);
  lblNextLevel->text = isUpgradable ? upgrade_gains(charId, level) : "";

  const bool can_join_side = Tactics_C::is_on_bench(charId);
  equipButton->node().activate(can_join_side);
  upgradeButton->node().activate(isUpgradable);
  upgradePriceText->text = std::to_string(std::max(UpgradeCost::for_character(charId).coins, 0));
  upgradePriceText->color = areCoinsSuffientToUpgrade ? Color{} : Color::hex(0xff6a5a);
  rect_of(&node())->size({980, isUpgradable ? 1480.f : can_join_side ? 1390.f : 1175.f});

  lblStrength->text = Characters::GetCharacterStrengthInfo(charId);
  lblWeakness->text = Characters::GetCharacterWeaknessInfo(charId);
  lblCaptain->text = Characters::GetCaptaincy(charId) == 1 ? "Captain" : "";
  const int matches = roster.GetIsCharacterUnlocked(charId) ? roster.GetCurrentCardCountOfCharacter(charId) : 0;
  rests_after->text = matches > 0   ? "Matches until a rest: " + std::to_string(matches)
                      : matches < 0 ? "Never needs a rest"
                                    : "";
  chestCharCardGeneric_C->UpdateCardView(charId);
  chestCharCardGeneric_C->charImage->picture = character_portrait(charId, true);
}

// ---- actions

void CharCardExpanded_C::OnClickUpgrade() {
  if (!isUpgradable) return;
  const auto selected = charCardTeamSelected_C;
  const bool can_afford = areCoinsSuffientToUpgrade;
  CloseCharCard();
  if (!can_afford) NavigationManager::instance->GoToShop();
  else if (selected) selected->OnUpgrade();
}
void CharCardExpanded_C::OnClickEquipButton() {
  if (!charCardTeamSelected_C) MainMenu_C::instance->show_line_up();  // the page was opened elsewhere in the menu
  Tactics_C::instance->equip(charId);
  AnalyticsManager::RecordEvent("CharCardExpanded_PaidRecovery", with_balance(charId, false));
  AllAnalyticsManager::EventPlayerEquip();
  CloseCharCard();
}
void CharCardExpanded_C::GoToShop() {
  NavigationManager::instance->GoToShop();
  close();
}
void CharCardExpanded_C::OnSuccessfullyUnlockCharacter() {
  if (charCardTeamSelected_C) charCardTeamSelected_C->GetCharCardTeam()->CardSelectionStatus(false);
  close();
}
void CharCardExpanded_C::EventCharCardExpandedUnlock() const {
  AnalyticsManager::RecordEvent("CharCardExpanded_Unlock", with_balance(charId, isCharacterPurchasedSuccessfully));
}

// ---- leaving

void CharCardExpanded_C::CloseCharCard() { close(); }
void CharCardExpanded_C::close() { close_pop_up("CharCardExpanded"); }
void CharCardExpanded_C::destroyed() {
  if (NavigationManager::instance) NavigationManager::instance->update_bar_order();
  AnalyticsManager::RecordEvent("CharCardExpanded_Close", {{"charId", std::to_string(charId)},
                                                           {"IsUnlocked", true_false(isCharUnlocked)},
                                                           {"IsRecoveryAvailable", true_false(isRecoveryAvailable)}});
}

}  // namespace game
