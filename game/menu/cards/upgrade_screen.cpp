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

static void open_card(int character) {  // the character can be upgraded there
  hide_view("MainMenu", "PlayerUpgrade");
  Tactics_C::instance->ShowCard(character);
}

void CharacterUpgradeManager::ShowCharUpgradeScreen() {
  if (!instance) return;
  auto& cards = instance->allCharChards;
  if (cards.empty()) {
    std::vector<int> order;
    for (const auto& owned : PlayerRoster2::instance().GetUnclockedCharacters()) order.push_back(owned.charId);
    for (int id = 0; id < CharacterSystem4_Data::GetTotalCharCount(); ++id)
      if (std::ranges::find(order, id) == order.end()) order.push_back(id);
    for (int id : order) {
      cards.push_back(make(instance->cardPrefab, instance->contentHolder)->find("Card")->get<ChestCharCard_C>());
      cards.back()->charId = id;
      cards.back()->chosen = open_card;
    }
  }
  for (auto& card : cards) card->UpdateCardView();
}

void CharacterUpgradeManager::CloseCharUpgradeScreen() {
  hide_view("MainMenu", "PlayerUpgrade");
  NavigationManager::instance->GoToDashboard();
}

static bool can_upgrade(int character) {
  const UpgradeCost next = UpgradeCost::of(character);
  return next.enough_cards && next.enough_coins;
}

// The cards can only be arranged now: a hidden grid has no rows and can't scroll.
void CharacterUpgradeManager::enabled() {
  const auto list = contentHolder->get_above<Scroll>();
  if (allCharChards.empty() || !list) return;
  contentHolder->get<Grid>()->arrange();
  const auto first = std::ranges::find_if(allCharChards, [](auto& card) { return can_upgrade(card->charId); });
  list->begin_with(rect_of((first == allCharChards.end() ? allCharChards.front() : *first)->node().parent()));
}

SCENE_FIELDS(UpgradesWait, marks, count)

int UpgradesWait::waiting() {
  return int(std::ranges::count_if(PlayerRoster2::instance().GetUnclockedCharacters(),
                                   [](auto& owned) { return can_upgrade(owned.charId); }));
}
void UpgradesWait::update() {
  const int men = waiting();
  count->text = std::to_string(men);
  for (const auto& mark : marks)
    if (mark->shown() != (men > 0)) mark->activate(men > 0);
}

}  // namespace game
