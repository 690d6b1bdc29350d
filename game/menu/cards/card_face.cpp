#include "game/menu/cards/card_face.hpp"

#include "game/club/career/career_tables.hpp"
#include "game/club/career/xp_manager.hpp"
#include "game/club/money/coins_and_gems.hpp"
#include "game/club/roster/roster.hpp"
#include "game/core/people/card_pictures.hpp"

namespace game {

SCENE_FIELDS(ChestCharCardGeneric_C, cardCountHolder, levelholder, arrowObj, lockedImg, role, cardBg, charImage,
             lblCardCount, lblLevelNumber, arenaUnlockNumber, elixirCostText, nameText, cardCountBar)

UpgradeCost UpgradeCost::for_character(int charId) {
  const auto& roster = PlayerRoster2::instance();
  const auto& tables = *DataManager::Instance->dataForGacha;
  const int level = roster.GetCurrentUpgradeLevelOfCharacter(charId);
  if (!roster.GetIsCharacterUnlocked(charId) || level >= CharacterClass::max_upgrade_level) return {};
  const int rarity = int(CharacterSystem4_Data::GetCharacterRarity(charId));
  UpgradeCost cost{tables.GetCardsRequiredForUpgrade(level, rarity), tables.GetCoinsRequiredForUpgrade(level, rarity)};
  cost.enough_cards = cost.cards >= 0 && roster.GetCurrentFreeCardCountOfCharacter(charId) >= cost.cards;
  cost.enough_coins = ResourceChecker_C::GetCoinCount() >= cost.coins;
  return cost;
}

void ChestCharCardGeneric_C::UpdateCardView(int id) {
  const auto& roster = PlayerRoster2::instance();
  charId = id;
  isCharUnlocked = roster.GetIsCharacterUnlocked(id);
  cardBg->picture = rarity_card(GetCharRarity());
  charImage->picture = character_portrait(id);
  charImage->silhouette = !isCharUnlocked;
  charImage->color = isCharUnlocked ? Color{} : not_owned_color;
  nameText->text = CharacterSystem4_Data::GetCharacterName(id);
  lockedImg->activate(!isCharUnlocked);
  role->picture = "ui/role_" + std::to_string(int(GetCharRole()));
  elixirCost = XpManager::GetPlayerElixirAmoutBasedOnRarity(int(GetCharRarity()));
  elixirCostText->text = std::to_string(elixirCost);
  levelholder->activate(isCharUnlocked);
  cardCountHolder->activate(isCharUnlocked);
  const int arena = CharacterSystem4_Data::GetCharacterUnlockArenaLevel(id);
  arenaUnlockNumber->text = isCharUnlocked ? "" : arena < 1 ? "Training Camp" : "Arena " + std::to_string(arena);
  lblLevelNumber->text = lblCardCount->text = "";
  arrowObj->activate(false);
  if (!isCharUnlocked) return;
  const int cards = roster.GetCurrentFreeCardCountOfCharacter(id);
  const UpgradeCost next = UpgradeCost::for_character(id);
  lblLevelNumber->text = "Level " + std::to_string(roster.GetCurrentUpgradeLevelOfCharacter(id) + 1);
  lblCardCount->text =
      next.cards < 0 ? std::to_string(cards) : std::to_string(cards) + "/" + std::to_string(next.cards);
  if (next.cards > 0) cardCountBar->UpdateProgress(cards, next.cards, -1);
  else cardCountBar->UpdateProgress(1, 1, -1);
  arrowObj->activate(next.enough_cards);
}

void ChestCharCardGeneric_C::UpdateArenaUnlockNumber() {
  if (isCharUnlocked) {
    arenaUnlockNumber->text = "";
    return;
  }
  levelholder->activate(false);
  arenaUnlockNumber->text =
      "Unlocks at<br> Arena " + std::to_string(CharacterSystem4_Data::GetCharacterUnlockArenaLevel(charId));
}

}  // namespace game
