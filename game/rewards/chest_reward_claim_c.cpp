#include "game/rewards/chest_reward_claim_c.hpp"

#include "game/characters/character_system4_data.hpp"
#include "game/characters/player_customization_data.hpp"
#include "game/core/extensions.hpp"
#include "game/core/palv_sound_manager.hpp"
#include "game/rewards/chest_slots_c.hpp"
#include "game/ui/navigation_manager.hpp"

SCENE_FIELDS(ChestRewardClaim_C, chestTypeImage, portrait, portraitBack, rays, halo, rewardCountText, rewardName,
             rewardRarity, cardCount, rewardAnimObj, rewardAnimGroup, rewardDisplayHolder, coinsRewardHolder,
             gemsRewardHolder, secret, countHolder, bagGraphic, &ChestRewardClaim_C::ClaimReward)

void ChestRewardClaim_C::created() {
  instance = this;
  play_sound(PalvSoundManager::KIT_BAG_FALL);
}

void ChestRewardClaim_C::SetRewardData(const records::DataForGacha::Reward& rewards, records::ChestType type,
                                       Cards cards, int coins) {
  chestType = type, CardDictionary = std::move(cards), CoinCount = coins, GemCount = rewards[1];
  rewardCount = rewardShownCount = int(CardDictionary.size()) + 1 + (GemCount > 0);
  rewardCountText->text = std::to_string(rewardCount);
  log(Level::info, "ChestRewardClaim_C, SetRewardData, rewardCount: " + std::to_string(rewardCount));
  const auto& pictures = ChestSlots_C::GetChestSpriteData();
  chestTypeImage->picture = pictures.GetChestFullImage(type);
  bagGraphic->look(pictures.GetChestBagSkeletonGraphic(type));
  bagGraphic->play(0, "bag/0-drop");
  after(0.8, {this, &ChestRewardClaim_C::breathe});
}
void ChestRewardClaim_C::breathe() {
  if (count == 0) bagGraphic->play(0, "bag/1-idle", true);
}

// His own rhythm: nothing goes on without him, and no movement is longer than its wait.
void ChestRewardClaim_C::ClaimReward() {
  if (isAnimOn) return;
  ++count;
  bagGraphic->stop(0);
  if (running_) stop_routines();
  if (count == 1) {
    play_sound(PalvSoundManager::KIT_BAG_OPEN);
    bagGraphic->play(2, "bag/2-open");
    running_ = start(WaitForEffects());
  } else {
    play_sound(PalvSoundManager::KIT_BAG_CLICK);
    bagGraphic->stop(2);
    bagGraphic->play(3, "bag/3-click");
    running_ = start(WaitForShowRewards());
  }
}

Routine ChestRewardClaim_C::WaitForEffects() {
  co_await seconds(1);
  fly_in(2);
  co_await seconds(2);
  reveal();
}
Routine ChestRewardClaim_C::WaitForShowRewards() {
  hide_rewards();
  if (CheckIfRewardAvailable()) {
    close();
    co_return;
  }
  fly_in(0.4);
  co_await seconds(0.4);
  reveal();
}

// Something without a face rises out of the bag. Only up there does it become what it is.
void ChestRewardClaim_C::fly_in(double length) {
  isAnimOn = true;
  secret->activate(true);
  rewardAnimObj->node().local.scale = {0, 0, 0};
  rewardAnimObj->at({0, -500});
  rewardAnimGroup->alpha = 0;
  rewardAnimObj->node().activate(true);
  const Ease ease = length > 1 ? Ease::in_out_cubic : Ease::out_cubic;
  slide_y(rewardAnimObj, 440, length).ease(ease);
  scale_to(Ref<Node>(&rewardAnimObj->node()), 1, length).ease(ease);
  fade_to(rewardAnimGroup, 1, length * 0.5);
}

void ChestRewardClaim_C::hide_rewards() {
  for (const auto& one : {rewardDisplayHolder, coinsRewardHolder, gemsRewardHolder, secret}) one->activate(false);
  for (const auto& one : {rewardName, rewardRarity}) one->node().activate(false);
  rays->node().activate(false), halo->node().activate(false);
}

void ChestRewardClaim_C::reveal() {
  hide_rewards();
  chestTypeImage->node().activate(false);
  int rarity = -1;
  if (rewardShownCount == rewardCount) {
    coinsRewardHolder->activate(true);
    rewardName->text = "Coins", rewardRarity->text = std::to_string(CoinCount) + " Coins";
  } else if (GemCount && rewardShownCount == rewardCount - 1) {
    gemsRewardHolder->activate(true);
    rewardName->text = "Gems", rewardRarity->text = std::to_string(GemCount) + " Gems";
  } else {
    const auto& [id, cards] = CardDictionary.at(std::size_t(rewardShownCount - 1));
    const int character = StringExtensions::ToInt(id);
    rarity = int(CharacterSystem4_Data::GetCharacterRarity(character));
    rewardDisplayHolder->activate(true);
    portrait->picture = "ui/portrait_" + std::string(character < 10 ? "0" : "") + std::to_string(character);
    static constexpr const char* backs[]{"ui/card_common", "ui/card_rare", "ui/card_epic", "ui/card_legendary"};
    portraitBack->picture = backs[rarity];
    cardCount->text = "x" + std::to_string(cards);
    rewardName->text = PlayerCustomizationData::instance().GetPlayerName(character);
    rewardRarity->text = GetRarityStringFromInt(rarity);
  }
  shine(rarity);
  rewardCountText->text = std::to_string(--rewardShownCount);
  punch_scale(countHolder, {0.25f, 0.25f, 0}, 0.25, 3, 0.5f);
  rewardName->node().activate(true), rewardRarity->node().activate(true);
  isAnimOn = false;
  log(Level::info, "ChestRewardClaim_C, ClaimReward, rewardCountShown: " + std::to_string(rewardShownCount) +
                       " |rewardCount: " + std::to_string(rewardCount));
}

// Colour and size of the light tell the rarity before it is read.
void ChestRewardClaim_C::shine(int rarity) {
  struct Light {
    std::uint32_t color;
    float size;
  };
  constexpr Light lights[]{
      {0xffe27a, 0.75f}, {0x7fc4ff, 0.55f}, {0x59ffb0, 0.85f}, {0xd06bff, 1.25f}, {0xffc21f, 2.2f}};
  const Light& light = lights[rarity + 1];
  const Color color = Color::hex(light.color);
  for (const auto& one : {rays, halo}) {
    one->color = {color.r, color.g, color.b, one == rays ? 0.75f : 0.9f};
    one->node().local.scale = {0.2f, 0.2f, 1};
    one->node().activate(true);
    scale_to(Ref<Node>(&one->node()), light.size, 0.35).ease(Ease::out_back).real_time();
  }
  rewardRarity->color = color;
  const Ref<Node> object(&rewardAnimObj->node());
  punch_scale(object, Vector3{0.12f, 0.12f, 0} * (1 + light.size), 0.35, 4, 0.6f);
  if (rarity == 3) shake_move(Ref<Node>(&node()), {14, 14, 0}, 0.5, 18).real_time();
}

void ChestRewardClaim_C::close() {
  NavigationManager::instance->OpenIntroPopUp();
  close_pop_up("ChestRewardClaim");
}

std::string ChestRewardClaim_C::GetRarityStringFromInt(int rarity) {
  return rarity == 1 ? "Rare" : rarity == 2 ? "Epic" : rarity == 3 ? "Legendary" : "Common";
}
