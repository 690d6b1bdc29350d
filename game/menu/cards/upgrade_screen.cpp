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

static void leads_to_his_card(int character) {  // there he can be upgraded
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
      cards.back()->chosen = leads_to_his_card;
    }
  }
  for (auto& card : cards) card->UpdateCardView();
}

void CharacterUpgradeManager::CloseCharUpgradeScreen() {
  hide_view("MainMenu", "PlayerUpgrade");
  NavigationManager::instance->GoToDashboard();
}

SCENE_FIELDS(UpgradesWait, marks, count)

int UpgradesWait::waiting() {
  return int(std::ranges::count_if(PlayerRoster2::instance().GetUnclockedCharacters(), [](auto& owned) {
    const UpgradeCost next = UpgradeCost::of(owned.charId);
    return next.enough_cards && next.enough_coins;
  }));
}
void UpgradesWait::update() {
  const int men = waiting();
  count->text = std::to_string(men);
  for (const auto& mark : marks)
    if (mark->shown() != (men > 0)) mark->activate(men > 0);
}

}  // namespace game
