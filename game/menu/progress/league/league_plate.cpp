#include "game/menu/progress/league/league_plate.hpp"

#include <algorithm>

#include "engine/tween/tween.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/core/extensions.hpp"
#include "game/core/people/card_pictures.hpp"
#include "game/core/scoped_flag.hpp"
#include "game/core/small_helpers.hpp"
#include "game/menu/home/homecoming.hpp"
#include "game/menu/home/navigation_manager.hpp"
#include "game/menu/progress/league/daily_progress_c.hpp"
#include "game/menu/progress/league/krt.hpp"
#include "records/league.hpp"

namespace game {

SCENE_FIELDS(LeaguePlate, score, day, prize, match_day, ours, brings_cups, &LeaguePlate::open)

static bool is_home_game() { return KRT::instance->fixture().isMatchHomeGame(KRT::GetPlayerTeam()); }

void LeaguePlate::enabled() {
  every(1, {this, &LeaguePlate::refresh}, 1);
  refresh();
}

// True if the server has counted cups of the last match that the player hasn't seen yet.
static bool has_new_cups() {
  KRT& league = *KRT::instance;
  const int day = league.GetCurrentDayNumber();
  const auto cups = [day](const ResponseCups& reply) { return StringExtensions::ToInt(cups_on(day, reply)); };
  return PlayerDataInfo::playerObjectivesCount > 0 && day != -1 &&
         cups(league.responseCupsUpdated) > cups(league.responseCupsFirstTime);
}

void LeaguePlate::refresh() {
  if (is_cup_animation_playing_) return;
  KRT& league = *KRT::instance;
  if (!KRT::HasPlayerSelectedTeam() || league.HasWmqEndedForTeam()) return score->CloseDailyProgress();
  if (brings_cups && has_new_cups()) {
    start(play_cup_animation());
    return;
  }
  show_league();
}
void LeaguePlate::show_league() {
  KRT& league = *KRT::instance;
  score->ShowDailyProgress();
  const int today = league.GetCurrentDayNumber();
  const double seconds_left = PalvenorUtils::GetTimeAsDateTime(league.GetCurrentDayEndTime()) - league_now();
  prize->picture = character_portrait(league.GetRewardCharacterId());
  match_day->activate(today == records::match_day);
  ours.at(0)->activate(is_home_game());
  ours.at(1)->activate(!is_home_game());
  day->text = today == -1 ? "" : league.day_name() + ": " + time_left_text(std::max(seconds_left, 0.0), true);
}
void LeaguePlate::open() { NavigationManager::instance->open_league(); }

Routine LeaguePlate::play_cup_animation() {
  constexpr double start_delay_seconds = 1.3;
  const auto homecoming = find_any<Homecoming>();
  const ScopedFlag playing_flag(is_cup_animation_playing_);
  KRT& league = *KRT::instance;
  const auto show_old_cups = [&] {
    const auto new_cups = std::exchange(league.responseCupsUpdated, league.responseCupsFirstTime);
    show_league();
    league.responseCupsUpdated = new_cups;
  };
  show_old_cups();
  const auto is_dashboard_open = [] { return NavigationManager::instance->currentScreen() == ScreenNames::Dashboard; };
  for (bool is_ready = false; !is_ready;) {
    co_await until(is_dashboard_open);
    show_old_cups();  // updates the remaining time
    const ScopedFlag pending_flag(homecoming->will_show_cups);
    co_await real_seconds(start_delay_seconds);
    co_await until([=] { return !is_dashboard_open() || !homecoming->is_animating(); });
    is_ready = is_dashboard_open();
  }
  if (!has_new_cups()) co_return;  // another day has begun; the next refresh shows it
  const ScopedFlag pending_flag(homecoming->will_show_cups);
  score->PerformCupAnimAndGoToCity();
  co_await seconds(0.4 * (PlayerDataInfo::playerObjectivesCount + 1) + score->cupTravelDuration);
  league.SetResponseCupsFirstTime(league.responseCupsUpdated);
  show_league();
  punch_scale(&(is_home_game() ? score->homeScore : score->awayScore)->node(), {0.6f, 0.6f, 0}, 0.5, 3, 0.8f)
      .real_time();
}

}  // namespace game
