/*
 * Builds the upgrade screen's cards on the first showing and only refreshes and reorders them on
 * later ones. A chosen card closes this screen and opens the same character in the inventory,
 * where the tactics screen shows him.
 */
#include "game/cards/character_upgrade_manager.hpp"

#include "engine/ui/views.hpp"
#include "game/cards/chest_char_card_c.hpp"
#include "game/characters/player_roster2.hpp"
#include "game/line_up/tactics_c.hpp"
#include "game/ui/main_menu_c.hpp"
#include "game/ui/navigation_manager.hpp"

SCENE_FIELDS(CharacterUpgradeManager, cardPrefab, contentHolder, &CharacterUpgradeManager::CloseCharUpgradeScreen)

void CharacterUpgradeManager::ShowCharUpgradeScreen() {
  if (!instance) return;
  auto& cards = instance->allCharChards;
  if (cards.empty()) {
    std::vector<int> order;
    // The owned come first as the roster lists them, then the remaining ids in rising order. The
    // search keeps an owned id from getting a second card.
    for (const auto& owned : PlayerRoster2::instance().GetUnclockedCharacters()) order.push_back(owned.charId);
    for (int id = 0; id < CharacterSystem4_Data::GetTotalCharCount(); ++id)
      if (std::ranges::find(order, id) == order.end()) order.push_back(id);
    for (int id : order) {
      cards.push_back(make(instance->cardPrefab, instance->contentHolder)->find("Card")->get<ChestCharCard_C>());
      cards.back()->charId = id;
      cards.back()->chosen = [id] { instance->GoToCard(id); };
    }
  }
  // Must come before the ranking, which reads the isCharUnlocked that this refreshes.
  for (auto& card : cards) card->UpdateCardView();
  const auto rank = [](auto& card) {
    return card->IsCharCardUpgradable(card->charId) ? 0 : card->isCharUnlocked ? 1 : 2;
  };
  constexpr int last = 1000;  // among siblings
  // Sorts by moving cards to the end, one rank after the other, which keeps the order within a
  // rank. Cards A, B, C, D with ranks 1, 0, 2, 0 end up as B, D, A, C. The parent is moved because
  // the card itself is a node inside its prefab.
  for (int next = 0; next <= 2; ++next)
    for (auto& card : cards)
      if (rank(card) == next) card->node().parent()->index(last);
}

void CharacterUpgradeManager::GoToCard(int character) {
  hide_view("MainMenu", "PlayerUpgrade");
  MainMenu_C::instance->GoToInventory();
  Tactics_C::instance->ShowCardOf(character);
}

void CharacterUpgradeManager::CloseCharUpgradeScreen() {
  hide_view("MainMenu", "PlayerUpgrade");
  NavigationManager::instance->GoToDashboard();
}
