/*
 * Lays out all characters as cards and adds up what the team costs. Each refresh sorts the ids
 * anew and hands them to the same cards, so a card stands for a position, not for a character. The
 * selected position and the operation are class-wide and are reset when the screen is shown.
 */
#include "game/cards/tactics_c.hpp"

#include "engine/script/calls.hpp"
#include "game/cards/chest_char_card_c.hpp"
#include "game/characters/player_roster2.hpp"
#include "game/player/player_data_info.hpp"
#include "game/progression/xp_manager.hpp"

SCENE_FIELDS(Tactics_C, cardsContent, cardPrefab, overlay, lblCollected)

void Tactics_C::Init() {
  // Starts from 0 each time and replaces the stored sum, so Init can be repeated after a change of
  // team.
  int cost = 0;
  for (int character : PlayerRoster2::instance().teamConfiguration.tmChar)
    cost += XpManager::GetPlayerElixirAmoutBasedOnRarity(int(CharacterSystem4_Data::GetCharacterRarity(character)));
  PlayerDataInfo::SetCurrentTeamElixir(cost);
}

bool Tactics_C::in_team(int character) {
  const auto& team = PlayerRoster2::instance().teamConfiguration.tmChar;
  return std::ranges::find(team, character) != team.end();
}

void Tactics_C::ShowTacticsScreen() { previous = -1, operation = TacticsOperation::NONE; }
void Tactics_C::refresh_cards() {
  // A hidden screen is skipped; enabled() lays it out when it appears.
  if (instance && instance->node().active()) instance->lay_out();
}

// The side first, in batting order, then the bench, then who is still to be won, by the arena that unlocks him. The
// cards are made once and handed out anew each time.
void Tactics_C::lay_out() {
  const auto& roster = PlayerRoster2::instance();
  const int all = CharacterSystem4_Data::GetTotalCharCount();
  while (int(cards_.size()) < all)
    cards_.push_back(make(cardPrefab, cardsContent)->find("Card")->get<ChestCharCard_C>());
  // Starts as a copy of the team, whose order is kept.
  std::vector<int> order = roster.teamConfiguration.tmChar, bench, locked;
  for (int id = 0; id < all; ++id)
    if (!in_team(id)) (roster.GetIsCharacterUnlocked(id) ? bench : locked).push_back(id);
  // With greater, true comes before false: those with enough cards lead. The sort is stable, so
  // ids keep rising within each group.
  std::ranges::stable_sort(bench, std::ranges::greater(), [](int id) { return UpgradeCost::of(id).enough_cards; });
  std::ranges::stable_sort(locked, {}, CharacterSystem4_Data::GetCharacterUnlockArenaLevel);
  // Counted before the bench joins the order, or it would count twice. With 11 in the team, 20 on
  // the bench and 80 in all it reads 31/80.
  lblCollected->text = "Cards collected " + std::to_string(order.size() + bench.size()) + "/" + std::to_string(all);
  order.insert(order.end(), bench.begin(), bench.end());
  order.insert(order.end(), locked.begin(), locked.end());
  // Relies on the three lists together holding an id for each card, so the team must not go beyond
  // the known characters.
  for (int i = 0; i < all; ++i)
    cards_[std::size_t(i)]->SetCharacterId(order[std::size_t(i)], i, overlay,
                                           roster.GetIsCharacterUnlocked(order[std::size_t(i)]),
                                           in_team(order[std::size_t(i)]));
  // The cards have changed hands, so an old position could now mean another character.
  previous = -1;
}
