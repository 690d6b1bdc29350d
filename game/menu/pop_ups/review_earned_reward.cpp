/*
 * Switches between the offer of an advert and the reward with its countdown, then starts the
 * match. enabled() chooses the panel by Review_Earned, and a watched advert moves from the first
 * to the second through showReviewPop(). update() counts down only while the reward is visible,
 * and both its end and skip() lead to start_match(). disabled() resets everything for the next
 * opening.
 */
#include "game/menu/pop_ups/review_earned_reward.hpp"

#include "engine/script/calls.hpp"
#include "game/club/reports/all_analytics_manager.hpp"
#include "game/club/reports/generic_ad_manager.hpp"
#include "game/core/device_facts.hpp"
#include "game/menu/home/main_canvas_controller.hpp"
#include "game/menu/home/navigation_manager.hpp"

namespace game {

Ref<ReviewEarnedReward>& ReviewEarnedReward::instance = initially();

SCENE_FIELDS(ReviewEarnedReward, showAdPanel, adRewardPanel, reviewCount, countDownTimertext,
             &ReviewEarnedReward::showAd, &ReviewEarnedReward::skip)
SCRIPT_CALLS(ReviewEarnedReward, &ReviewEarnedReward::showReviewPop, &ReviewEarnedReward::skip)

void ReviewEarnedReward::created() {
  instance = this;
  // Subscribed once at creation and not in enabled(), so reopening the panel doesn't add a second
  // handler.
  GenericAdManager::watched[RewardedPlacement::BatsmanReward] += {this, &ReviewEarnedReward::showReviewPop};
}
void ReviewEarnedReward::enabled() {
  MainCanvasController::isReviewPopUpEnabled = true;
  // A review that is already there makes the offer pointless, so the countdown begins right away.
  if (PalvGlobalVariables::Review_Earned == 1) return RewardPanel();
  showAdPanel->activate(true);
  AllAnalyticsManager::ValueEarnReviewTriggerEvent();
}
void ReviewEarnedReward::disabled() {
  gameCountdown = 3;
  showAdPanel->activate(false);
  adRewardPanel->activate(false);
  MainCanvasController::isReviewPopUpEnabled = false;
}

void ReviewEarnedReward::showAd() {
  AllAnalyticsManager::ValueEarnReviewImpressionEvent();
  // With no advert loaded the offer simply stays open, and the player can still skip it.
  if (GenericAdManager::IsRewardedVideoAdLoadedIronSource()) GenericAdManager::BatsmanRewardedVideo();
}
void ReviewEarnedReward::showReviewPop() {
  PalvGlobalVariables::Review_Earned = 1;
  log(Level::info, "ReviewEarned,showReviewPop, review is 1");
  showAdPanel->activate(false);
  RewardPanel();
  AllAnalyticsManager::ValueEarnReviewConversionEvent();
}
void ReviewEarnedReward::RewardPanel() {
  adRewardPanel->activate(true);
  reviewCount->text = std::to_string(PalvGlobalVariables::Review_Earned);
}

void ReviewEarnedReward::update() {
  if (!adRewardPanel->active()) return;
  gameCountdown -= now().delta;
  // Rounds to the nearest second, so 2.6 shows 3 and 2.4 shows 2. The lower limit keeps a long
  // last frame from showing a negative number.
  countDownTimertext->text = std::to_string(std::max(int(std::lround(gameCountdown)), 0));
  if (gameCountdown < 0) start_match();
}
void ReviewEarnedReward::start_match() {
  // Hiding the node first runs disabled(), which resets the countdown and hides the reward panel,
  // so update() can't start the match a second time.
  node().activate(false);
  NavigationManager::instance->StartMatchKrt(true);
}
void ReviewEarnedReward::skip() {
  start_match();
  AllAnalyticsManager::ValueEarnReviewSkipEvent();
}

}  // namespace game
