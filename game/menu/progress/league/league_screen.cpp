#include "game/menu/progress/league/league_screen.hpp"

#include <utility>

#include "engine/tween/tween.hpp"
#include "engine/ui/views.hpp"
#include "game/core/game_constants.hpp"
#include "game/menu/home/navigation_manager.hpp"
#include "game/menu/progress/league/daily_progress_c.hpp"
#include "game/menu/progress/league/krt.hpp"
#include "game/menu/progress/league/league_man.hpp"
#include "game/menu/progress/league/match_details_c.hpp"
#include "records/league.hpp"
#include "records/objectives.hpp"

namespace game {

SCENE_FIELDS(LeagueScreen, progress, fixtures, home, away, man, title, home_name, away_name, adds, more, done, ours,
             running, match_day, &LeagueScreen::show_fixtures, &LeagueScreen::close)

static std::string objective_text(const records::ObjectiveOfMatch& objective) {
  using records::ObjectiveType;
  const std::string count = std::to_string(objective.count);
  switch (objective.kind) {
    case ObjectiveType::WINTHEMATCH:
      return "Win the match";
    case ObjectiveType::BOUNDARIES_COUNT:
      return "Hit " + count + " boundaries";
    case ObjectiveType::SIX_COUNT:
      return "Hit " + count + " sixes";
    case ObjectiveType::WICKETS_COUNT:
      return "Take " + count + " wickets";
    default:
      return "";
  }
}

void LeagueScreen::started() { KRT::instance->on_update += {this, &LeagueScreen::refresh}; }
void LeagueScreen::enabled() {
  fixtures->CloseMatchDetails();
  refresh();
  KRT::instance->ask();  // other players have added cups meanwhile
  // The bars move from the middle to their values.
  for (const auto& bar : {progress->homeScoreFillbar, progress->front}) {
    const float target_fill = std::exchange(bar->fill, 0.5f);
    fill_to(bar, target_fill, 0.7).ease(Ease::out_back).delay(0.2).real_time().then([self = Ref<LeagueScreen>(this)] {
      if (self) self->refresh();
    });
  }
}
void LeagueScreen::refresh() {
  if (!node().active()) return;
  KRT& league = *KRT::instance;
  progress->ShowDailyProgress();
  const std::string own_team = KRT::GetPlayerTeam(), opponent_team = league.GetOpponentTeam();
  const bool is_home_game = league.fixture().isMatchHomeGame(own_team);
  const KrtTeam &home_team = KRT::team(is_home_game ? own_team : opponent_team),
                &away_team = KRT::team(is_home_game ? opponent_team : own_team);
  home->color = home_team.primaryColor;
  away->color = away_team.primaryColor;
  home_name->text = home_team.fullName;
  away_name->text = away_team.fullName;
  ours.at(0)->activate(is_home_game);
  ours.at(1)->activate(!is_home_game);
  for (std::size_t i = 0; i < adds.size(); ++i) {
    adds[i]->text = objective_text(records::objectives_online()[i]);
    adds[i]->node().parent()->activate(!adds[i]->text.empty());
  }
  const bool has_earned_all_cups =
      DailyProgress_C::GetDailyCupsContributed() >= PalvenorConfig::MAX_DAILY_CUP_CONTRIBUTION;
  more->activate(!has_earned_all_cups);
  done->activate(has_earned_all_cups);
  const int today = league.GetCurrentDayNumber();
  for (int day = 0; day < records::fixture_days; ++day) running.at(std::size_t(day))->activate(day == today);
  for (auto& mark : match_day) mark->activate(today == records::match_day);
  title->text = today == records::match_day ? "MATCH DAY" : "LEAGUE";
  man->show_character(league.GetRewardCharacterId(), own_team);
}

void LeagueScreen::show_fixtures() { fixtures->ShowCurrentMatchDetails(); }
void LeagueScreen::close() {
  hide_view("MainMenu", "LeagueScreen");
  if (NavigationManager::instance) NavigationManager::instance->GoToDashboard();
}

}  // namespace game
