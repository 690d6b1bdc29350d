#include "game/menu/progress/league/league_plate.hpp"

#include <algorithm>

#include "engine/tween/tween.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/core/extensions.hpp"
#include "game/core/people/card_pictures.hpp"
#include "game/core/raised.hpp"
#include "game/core/small_helpers.hpp"
#include "game/menu/home/homecoming.hpp"
#include "game/menu/home/navigation_manager.hpp"
#include "game/menu/progress/league/daily_progress_c.hpp"
#include "game/menu/progress/league/krt.hpp"

namespace game {

SCENE_FIELDS(LeaguePlate, score, day, prize, match_day, ours, brings_cups, &LeaguePlate::open)

static bool plays_at_home() { return KRT::instance->fixture().isMatchHomeGame(KRT::GetPlayerTeam()); }

void LeaguePlate::enabled() {
  every(1, {this, &LeaguePlate::refresh}, 1);
  refresh();
}

// True if the server has counted cups of the last match that the player hasn't seen yet.
static bool new_cups_come() {
  KRT& league = *KRT::instance;
  const int day = league.GetCurrentDayNumber();
  const auto cups = [day](const ResponseCups& reply) { return StringExtensions::ToInt(cups_on(day, reply)); };
  return PlayerDataInfo::playerObjectivesCount > 0 && day != -1 &&
         cups(league.responseCupsUpdated) > cups(league.responseCupsFirstTime);
}

void LeaguePlate::refresh() {
  if (cups_come_) return;
  KRT& league = *KRT::instance;
  if (!KRT::HasPlayerSelectedTeam() || league.HasWmqEndedForTeam()) return score->CloseDailyProgress();
  if (brings_cups && new_cups_come()) return void(start(bring_cups()));
  show();
}
void LeaguePlate::show() {
  KRT& league = *KRT::instance;
  score->ShowDailyProgress();
  const int today = league.GetCurrentDayNumber();
  const double left = PalvenorUtils::GetTimeAsDateTime(league.GetCurrentDayEndTime()) - league_now();
  prize->picture = character_portrait(league.GetRewardCharacterId());
  match_day->activate(today == 3);
  ours.at(0)->activate(plays_at_home()), ours.at(1)->activate(!plays_at_home());
  day->text = today == -1 ? "" : league.day_name() + ": " + time_left(std::max(left, 0.0), true);
}
void LeaguePlate::open() { NavigationManager::instance->open_league(); }

Routine LeaguePlate::bring_cups() {
  constexpr double others_have_begun = 1.3;
  const auto home = find_any<Homecoming>();
  const Raised come(cups_come_);
  KRT& league = *KRT::instance;
  const auto show_as_it_was = [&] {
    const auto counted = std::exchange(league.responseCupsUpdated, league.responseCupsFirstTime);
    show();
    league.responseCupsUpdated = counted;
  };
  show_as_it_was();
  const auto seen = [] { return NavigationManager::instance->currentScreen() == ScreenNames::Dashboard; };
  for (bool their_turn = false; !their_turn;) {
    co_await until(seen);
    show_as_it_was();  // updates the remaining time
    const Raised follow(home->cups_follow);
    co_await real_seconds(others_have_begun);
    co_await until([=] { return !seen() || !home->others_come(); });
    their_turn = seen();
  }
  if (!new_cups_come()) co_return;  // another day has begun; the next refresh shows it
  const Raised follow(home->cups_follow);
  score->PerformCupAnimAndGoToCity();
  co_await seconds(0.4 * (PlayerDataInfo::playerObjectivesCount + 1) + score->cupTravelDuration);
  league.SetResponseCupsFirstTime(league.responseCupsUpdated);
  show();
  punch_scale(&(plays_at_home() ? score->homeScore : score->awayScore)->node(), {0.6f, 0.6f, 0}, 0.5, 3, 0.8f)
      .real_time();
}

}  // namespace game
