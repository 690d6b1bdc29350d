#include "game/menu/progress/next_goal.hpp"

#include <algorithm>
#include <array>
#include <cmath>
#include <vector>

#include "game/club/account/player_data_info.hpp"
#include "game/club/career/career_tables.hpp"
#include "game/club/career/player_career.hpp"
#include "game/club/money/coins_and_gems.hpp"
#include "game/club/roster/roster.hpp"
#include "game/club/servers/server_clock.hpp"
#include "game/core/extensions.hpp"
#include "game/core/game_constants.hpp"
#include "game/core/people/card_pictures.hpp"
#include "game/core/people/characters.hpp"
#include "game/core/small_helpers.hpp"
#include "game/menu/cards/card_face.hpp"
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
  if (next < 0) return 0;
  return std::max(0, next - PlayerDataInfo::trophies()) / a_win + 1;  // with `next` he is still in his own
}

static double time_to_gift() {  // and to the wheel, in seconds; 0: one of them waits for him
  const auto time = MinimiseTimer::instance->GetCurrentTime();
  const double gift = DailyRewards_C::dailyRewardUnlockTime - time, wheel = SpinWheel_C::timeToUnlock - time;
  return gift <= 0 || wheel <= 0 ? 0 : std::max(gift, wheel);
}

void NextGoal::count_news() {
  std::array by_turns{&NextGoal::show_near_arena, &NextGoal::show_quests, &NextGoal::show_league,
                      &NextGoal::show_upgrade, &NextGoal::show_next_gift};
  constexpr int match_day = 3;
  if (KRT::instance->GetCurrentDayNumber() == match_day)
    std::rotate(by_turns.begin(), by_turns.begin() + 2, by_turns.begin() + 3);  // tomorrow he knows whose the man is
  there_are_.clear();
  for (const auto show : by_turns)
    if ((this->*show)()) there_are_.push_back(show);
}

void NextGoal::update() {
  const auto tell_one = [this] {
    constexpr double a_turn = 7, other_news = 14;  // seconds: these lie over it when he comes home
    const auto turn = std::size_t(std::max(0.0, now().game - came_home_ - other_news) / a_turn);
    if (time_to_gift() == 0) return show_quests() || show_arena();
    if (counted_in_ != turn) count_news(), counted_in_ = turn;
    // After each of the others the first one comes again. There is always one: the next gift.
    const std::size_t others = there_are_.size() - 1;
    const bool told = (this->*there_are_[turn % 2 == 0 || !others ? 0 : 1 + turn / 2 % others])();
    if (!told) counted_in_ = {};
    return told;
  };
  const bool has_played = PlayerStats2::GetPlayerStats().GetTotalMatchesPlayed() > 0;
  const bool has_room = !company->shown() && !Dashboard_C::instance->stadiumDetailsPopUp->shown();
  const bool shown = has_played && has_room && tell_one();
  if (plate->shown() != shown) plate->activate(shown);
  const auto& man = DashboardStage::instance;
  const bool gives_way = man && man->cheers();  // he leaps up to where it lies
  const auto group = plate->get<Group>();
  group->touchable = !gives_way;
  group->alpha = lerp(group->alpha, gives_way ? 0.f : 1.f, std::min(1.f, 10 * float(now().delta)));
}
void NextGoal::lead_there() { lead_(); }

static void to_quests() { Dashboard_C::instance->GoToQuestScreen(); }
static void to_gifts() { Dashboard_C::instance->OpenDailyRewards(); }
static void to_arenas() { Dashboard_C::instance->GoToExpandedStadium(); }
static void to_league() { NavigationManager::instance->open_league(); }
static void to_upgrades() { NavigationManager::instance->OpenCharUpgradeScreen(); }

bool NextGoal::tell(const std::string& of, const std::string& what, const std::string& far, const std::string& picture,
                    void (*lead)()) {
  prize->text = of, step->text = what, how_far->text = far, sign->picture = picture, lead_ = lead;
  step->node().get<Rect>()->size({far.empty() ? 520.f : 410.f, 44});
  return true;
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
  constexpr auto sign = "ui/bag_gold";
  const bool bag_waits = PlayerDataInfo::GetMegaCollectReward() == "1";  // perhaps for the last ones
  if (!left || bag_waits)
    return (bag_waits || (Quests::GetTotalQuestCount() > 0 && !Quests::GetCollectedAllQuest())) &&
           tell("YOUR GOLD KIT BAG", "All quests are done: collect it!", "", sign, to_quests);
  const int target = Quests::GetObjectiveCount(nearest);
  std::string objective = Quests::GetObjectiveType(nearest);
  constexpr std::string_view next_line = "<br><size=120%>";  // for the name
  if (const auto at = objective.find(next_line); at != objective.npos)
    objective.replace(at, next_line.size(), " <size=100%>");
  return tell(
      most >= 1 ? "QUEST DONE!" : so_many_more(left, "quest") + ": a gold kit bag", objective,
      std::to_string(std::min(Quests::GetObjectiveCountProgress(nearest), target)) + "/" + std::to_string(target), sign,
      to_quests);
}

// Whom he has the cards for, and most of the coins.
bool NextGoal::show_upgrade() {
  int man = -1;
  UpgradeCost next;
  for (const auto& his : PlayerRoster2::instance().GetUnclockedCharacters())
    if (const auto cost = UpgradeCost::of(his.charId); cost.enough_cards && !cost.enough_coins)
      if (man < 0 || cost.coins < next.coins) man = his.charId, next = cost;
  const auto coins = ResourceChecker_C::GetCoinCount();
  if (man < 0 || next.coins > 2 * coins) return false;  // what is far away is no goal for tomorrow
  return tell(CharacterSystem4_Data::GetCharacterName(man) + " gets better",
              "for " + so_many_more(int(next.coins - coins), "coin"), std::to_string(100 * coins / next.coins) + "%",
              character_portrait(man), to_upgrades);
}

static bool brings_somebody_new() {  // each day's gift does, as long as his arenas have somebody
  const auto& his = PlayerRoster2::instance().unlockedCharacters;
  for (int man = 0; man < CharacterSystem4_Data::GetTotalCharCount(); ++man)
    if (!his.owned(man) &&
        CharacterSystem4_Data::GetCharacterUnlockArenaLevel(man) <= std::max(1, PlayerDataInfo::GetUserArenalevel()))
      return true;
  return false;
}
static std::string in_words(double left) {  // seconds
  const DateTime now = league_now().to_local();
  const int nights = int((now.plus_seconds(left).date() - now.date()) / (24 * 3600));
  if (nights == 1) return "Tomorrow";
  const int hours = std::max(1, int(std::ceil(left / 3600)));
  return "In " +
         (nights ? std::to_string(nights) + " days" : std::to_string(hours) + (hours == 1 ? " hour" : " hours"));
}
bool NextGoal::show_next_gift() {
  return tell(in_words(time_to_gift()),
              brings_somebody_new() ? "A new man, and a free spin" : "A free kit bag, and a free spin", "", "ui/gift",
              to_gifts);
}

// Whom his team may win, and when he knows.
bool NextGoal::show_league() {
  constexpr const char* rarities[]{"", "Rare ", "Epic ", "Legendary "};
  KRT& league = *KRT::instance;
  const int prize_man = league.GetRewardCharacterId();
  const bool there_is = prize_man >= 0 && prize_man < CharacterSystem4_Data::GetTotalCharCount();
  if (!KRT::HasPlayerSelectedTeam() || league.GetCurrentDayNumber() == -1 || !there_is) return false;
  const auto& man = CharacterSystem4_Data::character(prize_man);
  const double left = PalvenorUtils::GetTimeAsDateTime(league.GetMatchDayEndTime()) - league_now();
  return tell(rarities[int(man.rarity)] + man.name, in_words(left) + ": is he yours?",
              std::to_string(league.GetPlayerTeamCups()) + ":" + std::to_string(league.GetOpponentTeamCups()),
              character_portrait(man.charId), to_league);
}

bool NextGoal::show_near_arena() {
  constexpr int near = 5;  // victories
  return wins_to_arena() <= near && show_arena();
}
bool NextGoal::show_arena() {
  const int next = PlayerDataInfo::GetUserArenalevel() + 1, wins = wins_to_arena();
  if (!wins) return false;
  int men = 0;
  for (int man = 0; man < CharacterSystem4_Data::GetTotalCharCount(); ++man)
    men += CharacterSystem4_Data::GetCharacterUnlockArenaLevel(man) == next &&
           !PlayerRoster2::instance().unlockedCharacters.owned(man);
  return tell(
      "Arena " + std::to_string(next) + ": " + so_many_more(wins, "win"),
      men ? std::to_string(men) + (men == 1 ? " new man" : " new men") + ", larger kit bags" : "Larger kit bags", "",
      Dashboard_C::GetStadiumSprite(next), to_arenas);
}

}  // namespace game
