/*
 * Decides after a match whether to ask for a rating, and runs the pop-up that collects it.
 * RatingPopup_M listens for finished matches and opens the pop-up when its conditions hold;
 * RatingPopup_C lights the stars, thanks the player and closes. The two are linked by
 * OnRatingGiven: a fifth star raises it, and RatingPopup_M then stores a mark that stops later
 * requests.
 */
#include "game/menu/pop_ups/rating_popup.hpp"

#include "engine/script/calls.hpp"
#include "engine/storage/preferences.hpp"
#include "engine/ui/views.hpp"
#include "game/club/career/xp_manager.hpp"
#include "game/club/reports/analytics_manager.hpp"
#include "game/club/reports/session_tracker.hpp"
#include "game/core/game_constants.hpp"
#include "game/core/preference.hpp"
#include "game/core/transitions.hpp"
#include "game/core/widgets/web_page.hpp"

namespace game {

Event<>& RatingPopup_C::OnRatingGiven = initially();

SCENE_FIELDS(RatingPopup_M, levelCounter)
SCENE_FIELDS(RatingPopup_C, stars, starsHolder, thankyouHolder, notNowButton, &RatingPopup_C::OnStarsClicked,
             &RatingPopup_C::HideRatingPopup)
SCRIPT_CALLS(RatingPopup_M, &RatingPopup_M::ShowReviewPopup, &RatingPopup_M::ShouldShowReviewPopup)

static const DevicePreference<int> has_rated{"RatingPopup"};

// ---- when to ask

void RatingPopup_M::enabled() {
  transitions().match_completed.while_enabled({this, &RatingPopup_M::on_match_completed});
  RatingPopup_C::OnRatingGiven.while_enabled({this, &RatingPopup_M::OnUserRatingGiven});
}
void RatingPopup_M::on_match_completed(bool has_won) {
  if (!ShouldShowReviewPopup(has_won)) return;
  ShowReviewPopup();
  // The lookup relies on ShowReviewPopup() having opened the pop-up, or found it open, by the time
  // it returns.
  const auto panel = rect_of(find_pop_up("RatingPopup")->find("Panel"));
  // On shorter screens the panel is smaller, to leave room for the winners.
  constexpr float tall_screen_height = 2250, reduced_height = 232;
  if (canvas_size().y < tall_screen_height) panel->size({panel->size().x, reduced_height});
}

bool RatingPopup_M::showReviewPopup() { return has_rated.get() == 0; }
bool RatingPopup_M::CheckForOnlineMatch() { return XpManager::GetCurrentXpLevel() > 1; }
// With levelCounter at 2, sessions 2, 4 and 6 may ask, and 3 and 5 may not. It is a divisor, so
// the scene must not set it to 0.
bool RatingPopup_M::SessionNumberCheck() const { return SessionTracker::SessionNumber % levelCounter == 0; }
bool RatingPopup_M::ShouldShowReviewPopup(bool has_won) const {
  return showReviewPopup() && CheckForOnlineMatch() && has_won && SessionNumberCheck();
}
// Not queued: behind other news it would open only after the return to the menu.
void RatingPopup_M::ShowReviewPopup() {
  if (!find_pop_up("RatingPopup")) open_pop_up("RatingPopup");
}
void RatingPopup_M::OnUserRatingGiven() {
  // A plain mark, not the number of stars. showReviewPopup() asks only while it is 0, and setting
  // it twice changes nothing.
  has_rated.set(1);
  preferences::save();
}

// ---- the pop-up. It runs in real time, because the game clock may still be stopped after a match.

void RatingPopup_C::enabled() {
  ShowThankyouText(false);
  // Puts out every star: with the last index, i <= index is true for each of them and never equals
  // false.
  AssignStars(int(stars.size()) - 1, false);
}
void RatingPopup_C::disabled() {  // the result may close before the store opens
  // Covers a pop-up that disappears during the thanks, before GoToPlayStore() is reached. The
  // event can therefore be raised twice for one rating, which the listener tolerates.
  if (starsGiven == maxStarsToGotoPlayStore) OnRatingGiven();
}
void RatingPopup_C::AssignStars(int index, bool show) {
  // With index 2 and show true, stars 0 to 2 light up and the others go out, so a lower second tap
  // also corrects the display.
  for (int i = 0; i < int(stars.size()); ++i) stars[std::size_t(i)]->activate((i <= index) == show);
}
void RatingPopup_C::ShowThankyouText(bool show) {
  thankyouHolder->activate(show);
  starsHolder->activate(!show);
  notNowButton->activate(!show);
}

void RatingPopup_C::OnStarsClicked(int index) {
  starsGiven = index;
  AssignStars(index, true);
  // Without this, two quick taps would leave two routines running, and both would record a rating
  // and close the pop-up.
  stop_routines();  // only the last tap counts
  start(thank_and_close(index));
}
Routine RatingPopup_C::thank_and_close(int index) {
  co_await wts;
  ShowThankyouText(true);
  // Indices start at 0 but the events count from 1, so the fifth star, index 4, is recorded as
  // Rating_5.
  const auto number = std::to_string(index + 1);
  AnalyticsManager::RecordEvent("Rating_" + number);
  AnalyticsManager::RecordEvent("Rating_Selected", {{"Rating_Selected", number}});
  co_await real_seconds(1.5);
  HideRatingPopup();
  if (index == maxStarsToGotoPlayStore) GoToPlayStore();
}

void RatingPopup_C::HideRatingPopup() {
  if (starsGiven != 4) AnalyticsManager::RecordEvent("Rating_NotNow");
  close_pop_up("RatingPopup");
}
void RatingPopup_C::GoToPlayStore() {
  OnRatingGiven();
  open_web_page(PalvenorConfig::PLAYSTORE_URL);
}

}  // namespace game
