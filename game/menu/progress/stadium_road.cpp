#include "game/menu/progress/stadium_road.hpp"

#include "engine/ui/notch.hpp"
#include "engine/ui/rect.hpp"
#include "engine/ui/touch.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/club/career/xp_manager.hpp"
#include "game/club/roster/custom_category_object.hpp"
#include "game/core/people/card_pictures.hpp"
#include "game/core/sprite_data_manager.hpp"
#include "game/menu/home/navigation_manager.hpp"

namespace game {

Ref<ExpandedStadium_C>& ExpandedStadium_C::instance = initially();

SCENE_FIELDS(LevelStadiumBox, stadiumImage, movingStadiumImage, stadiumLevelText, rewardImages, backgroundImages,
             counterTexts, RaritySprites, lockedCharacterCardSprites, lockedItemSprites, lockedBGSprite, reached, waits,
             is_here, &LevelStadiumBox::PlayScaleAnimation, &LevelStadiumBox::StopScaleAnimation)
SCENE_FIELDS(ExpandedStadium_C, stadiumPrefab, ScrollContent, boxes, way, LevelProgressBarContent,
             levelStadiumScrollView, &ExpandedStadium_C::CloseExpandedStadium)

using enum PurchasableType;

constexpr float stadium_distance = 560;

std::string unlocked_picture(PurchasableType category, int id) {
  return category == Character ? character_portrait(id) : CustomCategoryObject::asset().GetCardImage(int(category), id);
}
Rarity unlocked_rarity(PurchasableType category, int id) {
  return PlayerCustomizationData::instance().list(category).at(std::size_t(id)).rarity;
}

// ---- a stadium

void LevelStadiumBox::SetDataToStadiumBox(int index, const std::string& stadium, const std::vector<int>& characters,
                                          const std::vector<int>& jerseys, const std::vector<int>& shoes) {
  stadiumId = index;
  stadiumImage->picture = movingStadiumImage->picture = stadium;
  stadiumLevelText->text = "LEVEL" + std::to_string(index + 1);
  const int level = XpManager::GetCurrentXpLevel();
  movingStadiumImage->node().activate(index == level);
  stadiumImage->node().activate(index != level);
  reached->activate(index < level);
  waits->activate(index > level);
  is_here->activate(index == level);
  node().get<Picture>()->picture = index == level ? "ui/panel_gold" : "ui/panel_blue";
  if (index < level) show_rewards(characters, jerseys, shoes);
  else show_locked(characters, jerseys, shoes);
  arrange_slots();
}

void LevelStadiumBox::arrange_slots() {  // centres the used slots; if there are few, they are larger
  constexpr float gap = 8, width = 240;
  const int rows = (used_slots_ + 1) / 2;
  const float height = rows > 2 ? 240 : 310;
  for (int i = 0; i < used_slots_; ++i) {
    const auto slot = rect_of(&backgroundImages[std::size_t(i)]->node());
    const bool is_alone_in_row = i == used_slots_ - 1 && i % 2 == 0;
    const float column = is_alone_in_row ? 0 : float(i % 2) - 0.5f, row = float(rows - 1) / 2 - float(i / 2);
    slot->size({width, height});
    slot->at({column * (width + gap), row * (height + gap)});
    const auto& reward = rewardImages[std::size_t(i)];
    if (reward->picture.starts_with("ui/portrait"))  // characters stand on the frame
      reward->rect().y(height > 240 ? -20 : -4);
  }
}

void LevelStadiumBox::enabled() {  // a match may have stopped the tween
  const Ref<Node> swinging_picture = &movingStadiumImage->node();
  kill_tweens(swinging_picture);
  scale_to(swinging_picture, 1.12f, 0.9).ease(Ease::in_out_sine).loops(endless, Loop::ping_pong).real_time();
}

void LevelStadiumBox::fill_slot(std::size_t slot, const std::string& background, const std::string& reward, int count) {
  if (slot >= rewardImages.size()) return;
  used_slots_ = int(slot) + 1;
  backgroundImages[slot]->picture = background;
  rewardImages[slot]->picture = reward;
  backgroundImages[slot]->node().activate(true);
  counterTexts[slot]->node().activate(count);
  counterTexts[slot]->text = "x" + std::to_string(count);
}

void LevelStadiumBox::show_rewards(const std::vector<int>& characters, const std::vector<int>& jerseys,
                                   const std::vector<int>& shoes) {
  std::size_t slot = 0;
  const auto add_items = [&](PurchasableType category, const std::vector<int>& ids) {
    for (int id : ids)
      fill_slot(slot++, RaritySprites.at(std::size_t(unlocked_rarity(category, id))), unlocked_picture(category, id));
  };
  add_items(Character, characters);
  add_items(Jersey, jerseys);
  add_items(Shoes, shoes);
}

// Consecutive characters of the same rarity share a card. All jerseys share one, and so do all shoes.
void LevelStadiumBox::show_locked(const std::vector<int>& characters, const std::vector<int>& jerseys,
                                  const std::vector<int>& shoes) {
  std::size_t slot = 0;
  int same_rarity_count = 0;
  std::optional<Rarity> previous_rarity;
  for (int id : characters) {
    const Rarity rarity = unlocked_rarity(Character, id);
    if (std::exchange(previous_rarity, rarity) == rarity) {
      ++same_rarity_count;
      --slot;
    } else {
      same_rarity_count = 1;
    }
    fill_slot(slot++, lockedBGSprite, lockedCharacterCardSprites.at(std::size_t(rarity)), same_rarity_count);
  }
  const auto add_items = [&](const std::string& picture, std::size_t count) {
    if (!count) return;
    rewardImages.at(slot)->color = Color::hex(0x000000);
    rewardImages[slot]->node().child(0)->activate(true);  // "?"
    fill_slot(slot++, lockedBGSprite, picture, int(count));
  };
  add_items(lockedItemSprites.at(0), jerseys.size());
  add_items(lockedItemSprites.at(1), shoes.size());
}

void LevelStadiumBox::PlayScaleAnimation() {
  tweenAnim.kill();
  tweenAnim = scale_to(&node(), {1.3f, 1.3f, 1}, 0.5).real_time();
}
void LevelStadiumBox::StopScaleAnimation() {
  tweenAnim.kill();
  tweenAnim = scale_to(&node(), 1, 0.5).real_time();
}

// ---- the road

void ExpandedStadium_C::PrepareExpandedStadium() {
  const std::pair current{XpManager::GetCurrentXpLevel(), PlayerDataInfo::GetUserArenalevel()};
  if (std::exchange(built_for, current) != current) PopulateStadiums();
  update_layout();  // the screen may have changed its shape
  UpdateProgressBarTotalSize();
}

// The road is a screen longer than all stadiums, so any stadium can be centred, and league players see its end. On a
// tall phone it is larger.
void ExpandedStadium_C::update_layout() {
  constexpr float height = 1320, other_height = 600;  // height of heading and back button
  const float scale = std::clamp((canvas_size().y - notch_height() - other_height) / height, 1.f, 1.2f);
  const float margin_left = (canvas_size().x - scale * stadium_distance) / 2;
  const auto view = node().get<Rect>();
  view->at({0, -10 - notch_height() / 2});
  view->size({view->size().x, scale * height});
  ScrollContent->size({scale * stadium_distance * float(stadiumBoxList.size()) + canvas_size().x, scale * height});
  levelStadiumScrollView->rests_every = scale * stadium_distance;  // stops with a stadium in the middle
  boxes->local.scale = way->local.scale = {scale, scale, 1};
  rect_of(boxes)->at({margin_left, scale * 50});
  rect_of(way)->at({margin_left, scale * 40});
}

void ExpandedStadium_C::PopulateStadiums() {
  for (const auto& box : stadiumBoxList) box->node().destroy_now();
  stadiumBoxList.clear();
  const auto& stadiums = SpriteDataManager::Instance->spriteData;
  const int count = stadiums.GetStadiumSpriteLength();
  for (int i = 0; i < count; ++i) {
    const Ref<Node> box = instantiate(stadiumPrefab, boxes);
    box->name = "Level" + std::to_string(i + 1);
    rect_of(box)->anchor({{0, 0.5f}, {0, 0.5f}});
    rect_of(box)->at({stadium_distance * (float(i) + 0.5f), 0});
    stadiumBoxList.push_back(box->get<LevelStadiumBox>());
    stadiumBoxList.back()->SetDataToStadiumBox(i, stadiums.GetStadiumSprite(i), XpManager::GetUnlockCharacterList(i),
                                               XpManager::GetUnlockJersyList(i), XpManager::GetUnlockShoesList(i));
  }
}

void ExpandedStadium_C::UpdateProgressBarTotalSize() {
  const int level_count = XpManager::GetTotalXPLevelsCount();
  rect_of(LevelProgressBarContent->node().parent())
      ->size({stadium_distance * float(level_count), 56});  // as long as all levels together
  const float target = float(XpManager::GetTargetXp());
  const float progress = target > 0 ? std::clamp(float(XpManager::GetCurrentXp()) / target, 0.0f, 1.0f) : 0;
  LevelProgressBarContent->value = (float(XpManager::GetCurrentXpLevel()) + progress) / float(level_count);
}

void ExpandedStadium_C::UpdateScrollViewPos() {
  levelStadiumScrollView->position({float(PlayerDataInfo::GetUserArenalevel()) / float(stadiumBoxList.size()), 0});
}
void ExpandedStadium_C::CloseExpandedStadium() {
  NavigationManager::instance->GoToMainMenu();
  NavigationManager::instance->SetCurrectScreen(ScreenNames::Dashboard);
}

}  // namespace game
