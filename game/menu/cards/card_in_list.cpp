#include "game/menu/cards/card_in_list.hpp"

#include "game/club/career/xp_manager.hpp"
#include "game/club/money/coins_and_gems.hpp"
#include "game/club/money/flying_icons.hpp"
#include "game/club/reports/all_analytics_manager.hpp"
#include "game/club/reports/currency_tracker.hpp"
#include "game/club/reports/user_properties.hpp"
#include "game/club/roster/roster.hpp"
#include "game/core/game_constants.hpp"
#include "game/core/sounds.hpp"
#include "game/core/widgets/show_toast.hpp"
#include "game/menu/cards/level_up_show.hpp"
#include "game/menu/home/navigation_manager.hpp"
#include "game/menu/line_up/tactics_c.hpp"
#include "game/menu/social/profile_holder_c.hpp"

namespace game {

SCENE_FIELDS(ChestCharCard_C, charCardGeneric_C, substituteAnim, light, news, why_not, &ChestCharCard_C::OnClickCard)
SCENE_FIELDS(ChestCharCardSelected_C, charCardGeneric_C, btnUpgrade, btnInfo, equipButton, highlightImgSmall,
             highlightImgBig, lblRequiredCoinsToUpgrade, UpgradeText, lblNextLevel, &ChestCharCardSelected_C::OnUpgrade,
             &ChestCharCardSelected_C::OnEquip, &ChestCharCardSelected_C::OnClickCard,
             &ChestCharCardSelected_C::OnClickShowCharCardExpanded)

// ---- a card in a list

void ChestCharCard_C::SetCharacterId(int id, int position, const Ref<ChestCharCardSelected_C>& overlay, bool unlocked,
                                     bool inTeam) {
  charId = id;
  if (position != -1) positionInLineup = position;
  charCardTeamSelected_C = overlay;
  UpdateCardView();
  isCharUnlocked = unlocked;
  isCharInTeam = inTeam;
  if (overlay) overlay->HideCard();
}
void ChestCharCard_C::UpdateCardView() {
  charCardGeneric_C->UpdateCardView(charId);
  isCharUnlocked = charCardGeneric_C->isCharUnlocked;
}
int ChestCharCard_C::GetLevel() const { return PlayerRoster2::instance().GetCurrentUpgradeLevelOfCharacter(charId); }

void ChestCharCard_C::OnClickCard() {
  if (PalvenorConfig::isAnimating || !isCharUnlocked) return;
  if (on_chosen) return on_chosen(charId);
  if (!charCardTeamSelected_C) return;
  auto& screen = *Tactics_C::instance;
  auto& exchange = screen.exchange;
  const bool is_selected = exchange.character() == charId;
  screen.RemoveViewedCharIdFromRecoveredCharsIds(charId);
  if (exchange.operation() == TacticsOperation::SUBSTITUTE) {
    if (!is_selected) return screen.SelectCard(positionInLineup);
    exchange.cancel();
    return screen.EventLineupCancel("Substitute");
  }
  if (is_selected) screen.EventBenchCancel("None");
  exchange.select_card(charId);
}
void ChestCharCard_C::CardSelectionStatus(bool is_selected) {
  if (!is_selected) return charCardTeamSelected_C->HideCard();
  const UpgradeCost cost = UpgradeCost::for_character(charId);
  charCardTeamSelected_C->ShowSelectedCard(charId, this, cost.enough_cards, cost.enough_coins, isCharUnlocked,
                                           isCharInTeam);
}

void ChestCharCard_C::ShowXpAnimation() { ShowXPGrantAnimation(charCardGeneric_C->node().position(), 10); }
void ChestCharCard_C::ShowXPGrantAnimation(Vector3 from, int icons) {
  auto bar = ResourceChecker_C::instance;
  if (!bar) return;
  fly_icons("XpPool", from, bar->GetXpTransform(), icons, 0.05, 1, [bar, icons] {
    bar->BumpXpIcon();
    if (ProfileHolder_C::instance) ProfileHolder_C::instance->on_experience_landed(icons);
  });
}

void ChestCharCard_C::play_return_effect() {
  punch_scale(&node(), {0.12f, 0.12f, 0}, 0.35, 4, 0.6f).real_time();
  if (light) {
    light->color.a = 0.8f;
    fade_to(light, 0, 0.45).real_time();
  }
}

// ---- the overlay

// The UPGRADE button replaces the arrow, which would stick out beside it.
void ChestCharCardSelected_C::show_face() {
  charCardGeneric_C->UpdateCardView(charId);
  charCardGeneric_C->arrowObj->activate(false);
}
void ChestCharCardSelected_C::HideCard() {
  if (node().active() && charCardTeam_C) charCardTeam_C->UpdateCardView();
  node().activate(false);
}

void ChestCharCardSelected_C::ShowSelectedCard(int id, const Ref<ChestCharCard_C>& card, bool upgradable,
                                               bool coinsEnough, bool unlocked, bool inTeam) {
  if (node().active()) HideCard();
  charId = id;
  charCardTeam_C = card;
  show_face();
  if (card) card->charCardGeneric_C->arrowObj->activate(false);
  ToggleButtons(upgradable, coinsEnough, inTeam);
  isUpgradable = upgradable;
  areCoinsSuffientToUpgrade = coinsEnough;
  isCharUnlocked = unlocked;
  isInTeam = inTeam;
  node().activate(true);
  rect_of(&node())->free = true;
  const auto scroll = card->node().get_above<Scroll>();
  node().parent(scroll ? Ref<Node>(&scroll->content->node()) : card->node().parent()->parent()->parent(), false);
  bring_to_front();  // in front of all cards, and scrolls with them
  node().position(card->node().position());
  constexpr float overlay_scale = 1.08f, row_gap = 14;
  node().local.scale = {overlay_scale, overlay_scale, 1};
  const auto bottom_of = [](const Ref<Rect>& rect) { return rect->point({0, 0}).y; };
  const auto top_of = [](const Ref<Rect>& rect) { return rect->point({0, 1}).y; };
  const float max_offset_x =
                  (rect_of(node().parent())->size().x - rect_of(highlightImgBig)->size().x * overlay_scale) / 2,
              height_above_card =
                  top_of(rect_of(inTeam ? highlightImgSmall : highlightImgBig)) - top_of(rect_of(&card->node()));
  // Keeps the overlay on the screen, also at an edge, and off the text above its row.
  node().local.position.x = std::clamp(node().local.position.x, -max_offset_x, std::max(max_offset_x, -max_offset_x));
  node().local.position.y -= std::max(0.f, height_above_card - row_gap);
  if (scroll && bottom_of(rect_of(highlightImgBig)) < bottom_of(&scroll->rect())) scroll->show(rect_of(&node()), 0.25);
  node().local.scale = {0.85f, 0.85f, 1};
  scale_to(Ref<Node>(&node()), overlay_scale, 0.22).ease(Ease::out_back).real_time();
}
void ChestCharCardSelected_C::bring_to_front() { node().index(int(node().parent()->child_count())); }

void ChestCharCardSelected_C::ToggleButtons(bool upgradable, bool coinsEnough, bool inTeam) {
  const int level = PlayerRoster2::instance().GetCurrentUpgradeLevelOfCharacter(charId) + 1;
  btnInfo->activate(!upgradable);
  btnUpgrade->activate(upgradable);
  lblRequiredCoinsToUpgrade->text = std::to_string(std::max(UpgradeCost::for_character(charId).coins, 0));
  UpgradeText->color = upgradable && !coinsEnough ? Color::hex(0xff6a5a) : Color{};
  lblNextLevel->node().parent()->activate(upgradable);
  lblNextLevel->text = "Level " + std::to_string(level) + " <color=#7dff6a>> " + std::to_string(level + 1) + "</color>";
  equipButton->activate(!inTeam);
  highlightImgSmall->activate(true);
  highlightImgBig->activate(!inTeam);
}
void ChestCharCardSelected_C::UpdateView() {
  show_face();
  node().activate(true);
  const UpgradeCost cost = UpgradeCost::for_character(charId);
  ToggleButtons(cost.enough_cards, cost.enough_coins, isInTeam);
  bring_to_front();
}

void ChestCharCardSelected_C::OnEquip() { Tactics_C::instance->equip(charId); }
void ChestCharCardSelected_C::show_waiting_for_place(int character) {
  charId = character;
  show_face();
  for (auto& part : {btnInfo, btnUpgrade, equipButton, highlightImgSmall, highlightImgBig}) part->activate(false);
  lblNextLevel->node().parent()->activate(false);
  node().activate(true);
}
void ChestCharCardSelected_C::OnClickCard() { Tactics_C::instance->exchange.cancel(); }
void ChestCharCardSelected_C::OnClickShowCharCardExpanded(const std::string& tab) {
  NavigationManager::instance->GoToCharCardExpanded(charId, tab, false, Ref<Node>(&node()), isCharUnlocked,
                                                    isUpgradable, areCoinsSuffientToUpgrade);
  AllAnalyticsManager::EventOnPlayerCardClick(isInTeam ? "upgrade" : "collection", tab);
}

// ---- upgrades

bool check_cost(const UpgradeCost& cost) {
  if (cost.enough_cards && ResourceChecker_C::CanTakeResource(ResourceType::COIN, cost.coins, false)) return true;
  ShowToast::ShowToastToUser("NOT ENOUGH! YOU NEED " + std::to_string(cost.coins) + " CASH");
  return false;
}

// Reads everything before it writes, because XP, cards and coins depend on the old level.
void upgrade(int character, const UpgradeCost& cost, std::function<void()> on_refused) {
  auto& roster = PlayerRoster2::instance();
  const int level = roster.GetCurrentUpgradeLevelOfCharacter(character);
  const Rarity rarity = CharacterSystem4_Data::GetCharacterRarity(character);
  const int xp = XpManager::GetXpGainedFromCharacterUpgrade(level, int(rarity));
  roster.UpdateUpgradeLevelOfCharacter(character, cost.cards);
  PlayerRoster2::RequestUpgradeCharacter(character, rarity, cost.cards, ResourceType::COIN, cost.coins,
                                         [xp, refused = std::move(on_refused)] {
                                           XpManager::undo_add_xp(xp);
                                           if (ProfileHolder_C::instance)
                                             ProfileHolder_C::instance->UpdateProfileHolderLocally(true);
                                           if (const auto screen = Tactics_C::instance) {  // absent during a match
                                             // Also takes back characters that a new XP level had unlocked.
                                             screen->UpdateLockedAndUnlockedCharacterList();
                                             for (auto& card : screen->allCharCards) card->UpdateCardView();
                                           }
                                           if (refused) refused();
                                         });
  XpManager::UpdateXPOnCharUpgrade(level, int(rarity));
  auto& screen = *Tactics_C::instance;
  for (auto& card : screen.allCharCards)
    if (card->GetCharId() == character) card->UpdateCardView();
  if (screen.GetCurrentSortingType() == BenchPlayerSortingTypes::Level) screen.SortBenchPlayersByLevel();
  UserPropertiesAnalyticsManager::IncrementTotalCardsUpgradeEvents();
  PalvenorAnalyticsCurrencyTracker::UpdateCoins("card_upgrade", -cost.coins, true);
  AllAnalyticsManager::EventPlayerUpgrade(Tactics_C::is_in_team(character) ? "upgrade" : "collection");
}

void ChestCharCardSelected_C::OnUpgrade() {
  for (auto& button : {btnInfo, btnUpgrade, equipButton}) button->activate(false);
  const UpgradeCost cost = UpgradeCost::for_character(charId);
  if (!check_cost(cost)) return;
  const bool is_animated = LevelUpShow::instance && LevelUpShow::instance->start_for_card(charCardTeam_C);
  // The experience stars fly there with either animation.
  if (ProfileHolder_C::instance) ProfileHolder_C::instance->defer_experience();
  upgrade(charId, cost);
  UpdateView();
  if (!is_animated) charCardTeam_C->ShowXpAnimation();  // otherwise LevelUpShow does it
  isUpgradable = false;
  Tactics_C::instance->exchange.cancel();
}

}  // namespace game
