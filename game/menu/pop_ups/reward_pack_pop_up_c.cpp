/*
 * Shows the welcome pack, hands it out and plays its animations. PrepareRewardPackPopUp() chooses
 * between signing in, claiming and already received, while started() launches the entrance and a
 * repeating purchase note as separate routines. Claim() grants the pack locally, changes the
 * display and then sends the request, without waiting for an answer. is_received_ ties these
 * together: it blocks a second claim and is reported when the pop-up goes away.
 */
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
bool& RewardPackPopUp_C::is_received_ = each_session(false);

SCENE_FIELDS(RewardPackPopUp_C, banners, rewardItems, plusIcons, otherPurchaseHolder, otherPurchaseText, claimButton,
             receivedMark, SignInButton, coinRainEffect, &RewardPackPopUp_C::Claim, &RewardPackPopUp_C::SignIn,
             &RewardPackPopUp_C::ClosePackPopUp)

void RewardPackPopUp_C::PrepareRewardPackPopUp() {
  CustomizationScreen_C::is_pack_pending = false;
  // An id of one or two characters counts as signed out, just like an empty one.
  const bool is_signed_in = PlayerDataInfo::GetUserPlayerId().size() > 2;
  if (!is_signed_in) AllAnalyticsManager::EventWelcomPackSignInTrigger();
  // A signed-out player never counts as having received the pack. As a result exactly one of the
  // three nodes below is visible: sign-in button, claim button or received mark.
  is_received_ = is_signed_in && CustomizationScreen_C::has_welcome_pack();
  SignInButton->activate(!is_signed_in);
  claimButton->activate(is_signed_in && !is_received_);
  receivedMark->activate(is_received_);
  // The shop screen may not exist at this moment. If it does, its button for the pack goes away
  // once the pack is owned.
  if (auto shop = CustomizationScreen_C::instance; shop && is_received_)
    shop->rewardPackPurchaseButton->node().activate(false);
}
void RewardPackPopUp_C::started() {
  start(AnimateBanners());
  start(AnimateOtherPurchase());
}
void RewardPackPopUp_C::destroyed() {
  // Recorded on destruction, so the event doesn't depend on which way the pop-up was closed. The
  // flag is cleared afterwards, so the next opening counts as the player's own unless it is set
  // again.
  EventWelcomePackClose();
  isAutoOpen = false;
}

// ---- entrance animation

// A line of the heading consists of two words that meet at a fixed point. This offset centres the line, whichever word
// is longer in the current language.
static float centring_offset(const Rect& first, const Rect& second) {
  const auto text_width = [](const Rect& word) {
    // Text wider than its box counts only as wide as the box.
    return std::min(word.node().child(0)->get<Label>()->text_size().x, word.size().x);
  };
  // The first word ends at the right edge of its box and the second starts at the left edge of its
  // own. With boxes 400 wide at -200 and 200 they meet at 0; texts 100 and 300 wide then reach
  // from -100 to 300. The offset is -100, and the line spans -200 to 200.
  const float left_end = first.initial_position().x + first.size().x / 2 - text_width(first),
              right_end = second.initial_position().x - second.size().x / 2 + text_width(second);
  return -(left_end + right_end) / 2;
}

Routine RewardPackPopUp_C::AnimateBanners() {
  // Banners come in pairs, one pair to a line. The condition also handles an empty list and leaves
  // out a last banner without a partner.
  for (std::size_t line = 0; line + 1 < banners.size(); line += 2) {
    const float offset_x = centring_offset(*banners[line], *banners[line + 1]);
    const float offset_y = line ? -60 : 60;  // the lines come from opposite sides, so they never overlap
    for (auto& word : {banners[line], banners[line + 1]})
      word->at(word->initial_position() + Vector2{offset_x, offset_y});
  }
  for (auto& item : rewardItems) item->node().local.scale = {0.85f, 0.85f, 1};  // visible from the start
  for (auto& icon : plusIcons) {
    icon->alpha = 0;
    icon->node().local.scale = {0, 0, 0};
  }
  co_await real_seconds(0.5);
  // Only y moves back to its initial value, so the centring offset in x stays.
  for (std::size_t i = 0; i < banners.size(); ++i)
    slide_y(banners[i], banners[i]->initial_position().y, 0.5).ease(Ease::in_out_back).delay(i ? 0.3 : 0).real_time();
  // The later words start after 0.3 seconds and move for 0.5, so this wait ends just as they
  // arrive.
  co_await real_seconds(0.8);
  // The first entry starts at once and the others follow together after the delay; they aren't
  // staggered one by one.
  const auto animate_in = [](std::vector<Ref<Group>>& list, double delay_seconds) {
    for (std::size_t i = 0; i < list.size(); ++i) {
      scale_to(&list[i]->node(), 1, 0.3).ease(Ease::in_out_back).delay(i ? delay_seconds : 0).real_time();
      fade_to(list[i], 1, 0.1).delay(i ? delay_seconds : 0).real_time();
    }
  };
  animate_in(rewardItems, 0.3);
  // Again delay plus duration: 0.3 and 0.3 seconds, so the plus icons start when the last item has
  // reached full size.
  co_await real_seconds(0.6);
  animate_in(plusIcons, 0.2);
}

Routine RewardPackPopUp_C::AnimateOtherPurchase() {
  constexpr const char* names[]{"Mia", "Omar", "Grace", "Arun", "Lena", "Jonas", "Priya", "Ben"};
  for (;;) {
    // The name is drawn at random from the list above, not from purchase data. Its indices are 0
    // to 7, so the 8 must follow the length of the list.
    otherPurchaseText->text = escape_tags(names[random_int(0, 8)]) + " bought this";
    otherPurchaseHolder->alpha = 0;
    fade_to(otherPurchaseHolder, 1, 0.4).real_time();
    co_await real_seconds(2.5);
    fade_to(otherPurchaseHolder, 0, 1).real_time();
    // Even the shortest wait outlasts the fade of one second, so the name changes while it is
    // invisible.
    co_await real_seconds(random_int(5, 10));
  }
}

// ---- actions

void RewardPackPopUp_C::Claim() {
  // Stops a second claim from granting the items again, since is_received_ is set before the
  // request goes out.
  if (is_received_) return;
  CustomizationScreen_C::UpdateWelcomePackRewardsLocally();
  RewardItemsForWelcomePack();
  CustomizationScreen_C::RequestBundlePack();
}
void RewardPackPopUp_C::RewardItemsForWelcomePack() {
  is_received_ = true;
  claimButton->activate(false);
  receivedMark->activate(true);
  coinRainEffect->activate(true);
  PictureRain::fall(coinRainEffect, "ui/coin");
  punch_scale(receivedMark, {0.3f, 0.3f, 0}, 0.5, 3, 1).real_time();
}
// Doesn't touch is_received_ or the pop-up's nodes, so it works without an open pop-up and leaves
// the welcome pack claimable.
void RewardPackPopUp_C::RewardItemsForValuePack() {
  CustomizationScreen_C::add_item(PurchasableType::Character, 30);
  CustomizationScreen_C::add_item(PurchasableType::Shoes, 0);
  CustomizationScreen_C::add_item(PurchasableType::Jersey, 0);
  ResourceChecker_C::ClaimResource(ResourceType::COIN, 5000);
}
void RewardPackPopUp_C::SignIn() {
  AllAnalyticsManager::EventEventSettingsTrigger("welcome_pack");
  // Closed before the change of screen, so the pop-up doesn't stay in front of the settings.
  ClosePackPopUp();
  NavigationManager::instance->GoToSettings();
}
void RewardPackPopUp_C::ClosePackPopUp() { close_pop_up("RewardPackPopUp"); }

void RewardPackPopUp_C::EventWelcomePackOpen() { AnalyticsManager::RecordEvent("WelcomePack_Open"); }
void RewardPackPopUp_C::EventWelcomePackAutoOpen() { AnalyticsManager::RecordEvent("WelcomePack_AutoOpen"); }
void RewardPackPopUp_C::EventWelcomePackClose() {
  AnalyticsManager::RecordEvent("WelcomePack_Close", {{"hasPurchased", is_received_ ? "true" : "false"}});
}

}  // namespace game
