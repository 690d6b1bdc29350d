#include "game/menu/progress/next_goal.hpp"

#include <algorithm>
#include <array>
#include <cmath>

#include "game/club/account/player_data_info.hpp"
#include "game/club/career/career_tables.hpp"
#include "game/club/career/player_career.hpp"
#include "game/club/roster/roster.hpp"
#include "game/club/servers/server_clock.hpp"
#include "game/core/extensions.hpp"
#include "game/core/game_constants.hpp"
#include "game/core/people/card_pictures.hpp"
#include "game/core/people/characters.hpp"
#include "game/core/small_helpers.hpp"
#include "game/menu/home/dashboard_c.hpp"
#include "game/menu/home/dashboard_stage.hpp"
#include "game/menu/home/navigation_manager.hpp"
#include "game/menu/progress/league/krt.hpp"
#include "game/menu/progress/quest_manager.hpp"
#include "game/menu/rewards/daily_rewards_c.hpp"
#include "game/menu/rewards/spin_wheel_c.hpp"

namespace game {

SCENE_FIELDS(NextGoal, plate, company, prize, step, how_far, sign, &NextGoal::lead_there)

static std::string so_many_more(int count, const char* what) {
  return std::to_string(count) + " more " + what + (count == 1 ? "" : "s");
}

static int wins_to_arena() {  // the next one, if there is one
  constexpr int a_win = 30;   // trophies, about
  const int next = DataManager::Instance->arenas().GetNextArenaTrophyRequired(PlayerDataInfo::GetUserArenalevel());
  return next < 0 ? 0 : (std::max(1, next - PlayerDataInfo::trophies()) + a_win - 1) / a_win;
}

void NextGoal::update() {
  const bool has_played = PlayerStats2::GetPlayerStats().GetTotalMatchesPlayed() > 0;
  const auto tell = [this](Tells what, bool there_is) { return there_is && (tells_ = what, true); };
  constexpr double a_turn = 7;  // seconds
  constexpr int soon = 5;       // victories: a further arena is no goal for tomorrow beside the league's
  const int turns = KRT::HasPlayerSelectedTeam() ? 4 : 3, turn = int(now().game / a_turn) % turns;
  const auto tell_what_is_next = [&] {  // once he has taken today's gift
    if (turn == 0 || hours_to_gift() == 0) return false;
    if (turn == 1) return tell(Tells::gift, show_next_gift());
    const int wins = wins_to_arena();
    const bool arena = turn == turns - 1 && (turns == 3 || (wins > 0 && wins <= soon));
    return arena ? tell(Tells::arena, show_arena()) : tell(Tells::league, show_league());
  };
  const bool shown = has_played && !company->shown() &&
                     (tell_what_is_next() || tell(Tells::quests, show_quests()) || tell(Tells::arena, show_arena()));
  if (plate->shown() != shown) plate->activate(shown);
  const auto& man = DashboardStage::instance;
  const float seen = man && man->cheers() ? 0.15f : 1;  // he leaps up to where it lies
  float& alpha = plate->get<Group>()->alpha;
  alpha = lerp(alpha, seen, std::min(1.f, 10 * float(now().delta)));
}
void NextGoal::lead_there() {
  auto& home = *Dashboard_C::instance;
  tells_ == Tells::quests   ? home.GoToQuestScreen()
  : tells_ == Tells::arena  ? home.GoToExpandedStadium()
  : tells_ == Tells::league ? NavigationManager::instance->open_league()
                            : home.OpenDailyRewards();
}

bool NextGoal::show_quests() {
  using Quests = QuestManager;
  int left = 0, nearest = 0;
  float most = -1;
  for (int slot = 0; slot < Quests::GetTotalQuestCount(); ++slot) {
    if (Quests::GetQuestClaimValue(slot) == 1) continue;
    ++left;
    const float done = float(Quests::GetObjectiveCountProgress(slot)) / float(Quests::GetObjectiveCount(slot));
    if (done > most) nearest = slot, most = done;
  }
  sign->picture = "ui/bag_gold";
  const bool bag_waits = PlayerDataInfo::GetMegaCollectReward() == "1";  // perhaps for the last ones
  if (!left || bag_waits) {
    prize->text = "YOUR GOLD KIT BAG";
    step->text = "All quests are done: collect it!";
    how_far->text = "";
    return bag_waits || (Quests::GetTotalQuestCount() > 0 && !Quests::GetCollectedAllQuest());
  }
  const int target = Quests::GetObjectiveCount(nearest);
  prize->text = most >= 1 ? "QUEST DONE!" : so_many_more(left, "quest") + ": a gold kit bag";
  std::string objective = Quests::GetObjectiveType(nearest);
  constexpr std::string_view next_line = "<br><size=120%>";  // for the name
  if (const auto at = objective.find(next_line); at != objective.npos)
    objective.replace(at, next_line.size(), " <size=100%>");
  step->text = objective;
  how_far->text =
      std::to_string(std::min(Quests::GetObjectiveCountProgress(nearest), target)) + "/" + std::to_string(target);
  return true;
}

int NextGoal::hours_to_gift() {
  const auto time = MinimiseTimer::instance->GetCurrentTime();
  const double gift = DailyRewards_C::dailyRewardUnlockTime - time, wheel = SpinWheel_C::timeToUnlock - time;
  return gift <= 0 || wheel <= 0 ? 0 : int(std::ceil(std::max(gift, wheel) / 3600));
}
static bool brings_somebody_new() {  // each day's gift does, as long as his arenas have somebody
  const auto& his = PlayerRoster2::instance().unlockedCharacters;
  for (int man = 0; man < CharacterSystem4_Data::GetTotalCharCount(); ++man)
    if (!his.owned(man) &&
        CharacterSystem4_Data::GetCharacterUnlockArenaLevel(man) <= std::max(1, PlayerDataInfo::GetUserArenalevel()))
      return true;
  return false;
}
static std::string in_hours(int hours) {
  const DateTime now = DateTime::now();
  if (now.plus_seconds(hours * 3600).date() > now.date()) return "Tomorrow";
  return "In " + std::to_string(hours) + (hours == 1 ? " hour" : " hours");
}
bool NextGoal::show_next_gift() {
  prize->text = in_hours(hours_to_gift());
  step->text = brings_somebody_new() ? "A new man, and a free spin" : "A free kit bag, and a free spin";
  how_far->text = "";
  sign->picture = "ui/gift";
  return true;
}

bool NextGoal::show_league() {
  KRT& league = *KRT::instance;
  const int day = league.GetCurrentDayNumber();
  if (day == -1) return false;
  const std::string cups = std::to_string(PalvenorConfig::MAX_DAILY_CUP_CONTRIBUTION) + " new cups";
  const std::array next{cups, cups, std::string("match day"), std::string("the result")};
  const double left = PalvenorUtils::GetTimeAsDateTime(league.GetCurrentDayEndTime()) - league_now();
  const int man = league.GetRewardCharacterId();
  prize->text = "Win " + CharacterSystem4_Data::GetCharacterName(man);
  step->text = in_hours(std::max(1, int(std::ceil(left / 3600)))) + ": " + next.at(std::size_t(day));
  how_far->text = std::to_string(league.GetPlayerTeamCups()) + ":" + std::to_string(league.GetOpponentTeamCups());
  sign->picture = character_portrait(man);
  return true;
}

bool NextGoal::show_arena() {
  const int arena = PlayerDataInfo::GetUserArenalevel(), wins = wins_to_arena();
  if (!wins) return false;
  int men = 0;
  for (int man = 0; man < CharacterSystem4_Data::GetTotalCharCount(); ++man)
    men += CharacterSystem4_Data::GetCharacterUnlockArenaLevel(man) == arena + 1 &&
           !PlayerRoster2::instance().unlockedCharacters.owned(man);
  prize->text = "Arena " + std::to_string(arena + 1) + ": " + so_many_more(wins, "win");
  step->text = men ? std::to_string(men) + " new men, larger kit bags" : "Larger kit bags";
  how_far->text = "";
  sign->picture = Dashboard_C::GetStadiumSprite(arena + 1);
  return true;
}

}  // namespace game
