#include "game/menu/pop_ups/reward_pack_pop_up_c.hpp"

#include "engine/ui/views.hpp"
#include "game/club/money/coins_and_gems.hpp"
#include "game/club/reports/all_analytics_manager.hpp"
#include "game/club/reports/analytics_manager.hpp"
#include "game/core/widgets/picture_rain.hpp"
#include "game/menu/home/navigation_manager.hpp"
#include "game/menu/shop/customization_screen_c.hpp"

namespace game {

Ref<RewardPackPopUp_C>& RewardPackPopUp_C::instance = initially();
bool& RewardPackPopUp_C::isAutoOpen = each_session(false);
bool& RewardPackPopUp_C::received_ = each_session(false);

SCENE_FIELDS(RewardPackPopUp_C, banners, rewardItems, plusIcons, otherPurchaseHolder, otherPurchaseText, claimButton,
             receivedMark, SignInButton, coinRainEffect, &RewardPackPopUp_C::Claim, &RewardPackPopUp_C::SignIn,
             &RewardPackPopUp_C::ClosePackPopUp)

void RewardPackPopUp_C::PrepareRewardPackPopUp() {
  CustomizationScreen_C::pack_waits = false;
  const bool signed_in = PlayerDataInfo::GetUserPlayerId().size() > 2;
  if (!signed_in) AllAnalyticsManager::EventWelcomPackSignInTrigger();
  received_ = signed_in && CustomizationScreen_C::has_welcome_pack();
  SignInButton->activate(!signed_in);
  claimButton->activate(signed_in && !received_), receivedMark->activate(received_);
  if (auto shop = CustomizationScreen_C::instance; shop && received_)
    shop->rewardPackPurchaseButton->node().activate(false);
}
void RewardPackPopUp_C::started() {
  start(AnimateBanners());
  start(AnimateOtherPurchase());
}
void RewardPackPopUp_C::destroyed() {
  EventWelcomePackClose();
  isAutoOpen = false;
}

// ---- entrance animation

// A line of the heading consists of two words that meet at a fixed point. This offset centres the line, whichever word
// is longer in the current language.
static float to_the_middle(const Rect& first, const Rect& second) {
  const auto length = [](const Rect& word) {
    return std::min(word.node().child(0)->get<Label>()->text_size().x, word.size().x);
  };
  const float begins = first.home().x + first.size().x / 2 - length(first),
              ends = second.home().x - second.size().x / 2 + length(second);
  return -(begins + ends) / 2;
}

Routine RewardPackPopUp_C::AnimateBanners() {
  for (std::size_t line = 0; line + 1 < banners.size(); line += 2) {
    const float aside = to_the_middle(*banners[line], *banners[line + 1]);
    const float from = line ? -60 : 60;  // the lines come from opposite sides, so they never overlap
    for (auto& word : {banners[line], banners[line + 1]}) word->at(word->home() + Vector2{aside, from});
  }
  for (auto& item : rewardItems) item->node().local.scale = {0.85f, 0.85f, 1};  // visible from the start
  for (auto& icon : plusIcons) icon->alpha = 0, icon->node().local.scale = {0, 0, 0};
  co_await real_seconds(0.5);
  for (std::size_t i = 0; i < banners.size(); ++i)
    slide_y(banners[i], banners[i]->home().y, 0.5).ease(Ease::in_out_back).delay(i ? 0.3 : 0).real_time();
  co_await real_seconds(0.8);
  const auto appear = [](std::vector<Ref<Group>>& list, double later) {
    for (std::size_t i = 0; i < list.size(); ++i) {
      scale_to(&list[i]->node(), 1, 0.3).ease(Ease::in_out_back).delay(i ? later : 0).real_time();
      fade_to(list[i], 1, 0.1).delay(i ? later : 0).real_time();
    }
  };
  appear(rewardItems, 0.3);
  co_await real_seconds(0.6);
  appear(plusIcons, 0.2);
}

Routine RewardPackPopUp_C::AnimateOtherPurchase() {
  constexpr const char* names[]{"Mia", "Omar", "Grace", "Arun", "Lena", "Jonas", "Priya", "Ben"};
  for (;;) {
    otherPurchaseText->text = plain(names[random_int(0, 8)]) + " bought this";
    otherPurchaseHolder->alpha = 0;
    fade_to(otherPurchaseHolder, 1, 0.4).real_time();
    co_await real_seconds(2.5);
    fade_to(otherPurchaseHolder, 0, 1).real_time();
    co_await real_seconds(random_int(5, 10));
  }
}

// ---- actions

void RewardPackPopUp_C::Claim() {
  if (received_) return;
  CustomizationScreen_C::UpdateWelcomePackRewardsLocally();
  RewardItemsForWelcomePack();
  CustomizationScreen_C::RequestBundlePack();
}
void RewardPackPopUp_C::RewardItemsForWelcomePack() {
  received_ = true;
  claimButton->activate(false), receivedMark->activate(true), coinRainEffect->activate(true);
  PictureRain::fall(coinRainEffect, "ui/coin");
  punch_scale(receivedMark, {0.3f, 0.3f, 0}, 0.5, 3, 1).real_time();
}
void RewardPackPopUp_C::RewardItemsForValuePack() {
  CustomizationScreen_C::own(PurchasableType::Character, 30);
  CustomizationScreen_C::own(PurchasableType::Shoes, 0);
  CustomizationScreen_C::own(PurchasableType::Jersey, 0);
  ResourceChecker_C::ClaimResource(ResourceType::COIN, 5000);
}
void RewardPackPopUp_C::SignIn() {
  AllAnalyticsManager::EventEventSettingsTrigger("welcome_pack");
  ClosePackPopUp();
  NavigationManager::instance->GoToSettings();
}
void RewardPackPopUp_C::ClosePackPopUp() { close_pop_up("RewardPackPopUp"); }

void RewardPackPopUp_C::EventWelcomePackOpen() { AnalyticsManager::RecordEvent("WelcomePack_Open"); }
void RewardPackPopUp_C::EventWelcomePackAutoOpen() { AnalyticsManager::RecordEvent("WelcomePack_AutoOpen"); }
void RewardPackPopUp_C::EventWelcomePackClose() {
  AnalyticsManager::RecordEvent("WelcomePack_Close", {{"hasPurchased", received_ ? "true" : "false"}});
}

}  // namespace game
