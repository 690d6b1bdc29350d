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
#include "records/objectives.hpp"

namespace game {

SCENE_FIELDS(LeagueScreen, progress, fixtures, home, away, man, title, home_name, away_name, adds, more, done, ours,
             running, match_day, &LeagueScreen::show_fixtures, &LeagueScreen::close)

static std::string in_words(const records::ObjectiveOfMatch& one) {
  using records::ObjectiveType;
  const std::string count = std::to_string(one.count);
  switch (one.kind) {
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

void LeagueScreen::started() { KRT::instance->news += {this, &LeagueScreen::show}; }
void LeagueScreen::enabled() {
  fixtures->CloseMatchDetails();
  show();
  KRT::instance->ask();  // other players have added cups meanwhile
  // The bars move from the middle to their values.
  for (const auto& bar : {progress->homeScoreFillbar, progress->front}) {
    const float stands_at = std::exchange(bar->fill, 0.5f);
    fill_to(bar, stands_at, 0.7).ease(Ease::out_back).delay(0.2).real_time().then([self = Ref<LeagueScreen>(this)] {
      if (self) self->show();
    });
  }
}
void LeagueScreen::show() {
  if (!node().active()) return;
  KRT& league = *KRT::instance;
  progress->ShowDailyProgress();
  const std::string own = KRT::GetPlayerTeam(), other = league.GetOpponentTeam();
  const bool at_home = league.fixture().isMatchHomeGame(own);
  const KrtTeam &left = KRT::team(at_home ? own : other), &right = KRT::team(at_home ? other : own);
  home->color = left.primaryColor, away->color = right.primaryColor;
  home_name->text = left.fullName, away_name->text = right.fullName;
  ours.at(0)->activate(at_home), ours.at(1)->activate(!at_home);
  for (std::size_t i = 0; i < adds.size(); ++i) {
    adds[i]->text = in_words(records::objectives_online()[i]);
    adds[i]->node().parent()->activate(!adds[i]->text.empty());
  }
  const bool all_of_today = DailyProgress_C::GetDailyCupsContributed() >= PalvenorConfig::MAX_DAILY_CUP_CONTRIBUTION;
  more->activate(!all_of_today), done->activate(all_of_today);
  const int today = league.GetCurrentDayNumber();
  for (int day = 0; day < 4; ++day) running.at(std::size_t(day))->activate(day == today);
  for (auto& one : match_day) one->activate(today == 3);
  title->text = today == 3 ? "MATCH DAY" : "LEAGUE";
  man->come(league.GetRewardCharacterId(), own);
}

void LeagueScreen::show_fixtures() { fixtures->ShowCurrentMatchDetails(); }
void LeagueScreen::close() {
  hide_view("MainMenu", "LeagueScreen");
  if (NavigationManager::instance) NavigationManager::instance->GoToDashboard();
}

}  // namespace game
