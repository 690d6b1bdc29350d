/*
 * Builds the list of upgrade cards and counts the characters that can be upgraded now.
 * ShowCharUpgradeScreen creates the cards on the first call and later only redraws them, while
 * enabled lays them out and scrolls once the screen is visible. The scroll target and the count
 * both rest on can_upgrade, which wants enough cards and enough coins.
 */
#include "game/menu/cards/upgrade_screen.hpp"

#include "engine/ui/views.hpp"
#include "game/club/roster/roster.hpp"
#include "game/menu/cards/card_face.hpp"
#include "game/menu/cards/card_in_list.hpp"
#include "game/menu/home/navigation_manager.hpp"
#include "game/menu/line_up/tactics_c.hpp"

namespace game {

Ref<CharacterUpgradeManager>& CharacterUpgradeManager::instance = initially();

SCENE_FIELDS(CharacterUpgradeManager, cardPrefab, contentHolder, &CharacterUpgradeManager::CloseCharUpgradeScreen)

static void show_card_in_line_up(int character) {  // the character can be upgraded there
  hide_view("MainMenu", "PlayerUpgrade");
  Tactics_C::instance->ShowCard(character);
}

void CharacterUpgradeManager::ShowCharUpgradeScreen() {
  if (!instance) return;
  auto& cards = instance->allCharChards;
  // The cards are created once, so their order stays as it was at the first opening even if the
  // player gains characters later.
  if (cards.empty()) {
    std::vector<int> order;
    for (const auto& owned : PlayerRoster2::instance().GetUnclockedCharacters()) order.push_back(owned.charId);
    // Appends the ids not yet listed. If the player owns 4 and 1 out of six characters, the order
    // is 4, 1, 0, 2, 3, 5.
    for (int id = 0; id < CharacterSystem4_Data::GetTotalCharCount(); ++id)
      if (std::ranges::find(order, id) == order.end()) order.push_back(id);
    for (int id : order) {
      cards.push_back(instantiate(instance->cardPrefab, instance->contentHolder)->find("Card")->get<ChestCharCard_C>());
      cards.back()->charId = id;
      cards.back()->on_chosen = show_card_in_line_up;
    }
  }
  for (auto& card : cards) card->UpdateCardView();
}

void CharacterUpgradeManager::CloseCharUpgradeScreen() {
  hide_view("MainMenu", "PlayerUpgrade");
  NavigationManager::instance->GoToDashboard();
}

static bool can_upgrade(int character) {
  const UpgradeCost cost = UpgradeCost::for_character(character);
  return cost.enough_cards && cost.enough_coins;
}

// The cards can only be arranged now: a hidden grid has no rows and can't scroll.
void CharacterUpgradeManager::enabled() {
  const auto scroll = contentHolder->get_above<Scroll>();
  // The screen can be enabled before its cards exist, and then there is nothing to scroll to.
  if (allCharChards.empty() || !scroll) return;
  contentHolder->get<Grid>()->arrange();
  const auto first = std::ranges::find_if(allCharChards, [](auto& card) { return can_upgrade(card->charId); });
  // Scrolls to the card's parent, because the card component sits on the node "Card" inside the
  // prefab. If no character can be upgraded, the list starts at its first card.
  scroll->show_at_top(rect_of((first == allCharChards.end() ? allCharChards.front() : *first)->node().parent()));
}

SCENE_FIELDS(UpgradesWait, marks, count)

int UpgradesWait::upgradable_count() {
  // Each character is checked against the full purse. With 100 coins and two upgrades at 80 each,
  // both count, although only one can be paid.
  return int(std::ranges::count_if(PlayerRoster2::instance().GetUnclockedCharacters(),
                                   [](auto& owned) { return can_upgrade(owned.charId); }));
}
void UpgradesWait::update() {
  const int characters = upgradable_count();
  count->text = std::to_string(characters);
  // This runs every frame, so a mark is switched only when its state differs.
  for (const auto& mark : marks)
    if (mark->shown() != (characters > 0)) mark->activate(characters > 0);
}

}  // namespace game
