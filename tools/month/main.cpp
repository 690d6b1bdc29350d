// Simulates a month of a typical player and prints it as a table: [DAYS [SEED [FOLDER for pictures]]]
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <functional>
#include <iostream>
#include <set>

#include "engine/engine.hpp"
#include "engine/net/indoors.hpp"
#include "engine/render/screen.hpp"
#include "engine/runtime/random.hpp"
#include "engine/runtime/statics.hpp"
#include "engine/script/options.hpp"
#include "engine/script/script.hpp"
#include "engine/storage/files.hpp"
#include "engine/storage/preferences.hpp"
#include "engine/ui/views.hpp"
#include "game/app/harness/hands.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/club/career/achievement_manager.hpp"
#include "game/club/career/player_career.hpp"
#include "game/club/career/xp_manager.hpp"
#include "game/club/money/coins_and_gems.hpp"
#include "game/club/roster/player_rating_manager.hpp"
#include "game/club/roster/roster.hpp"
#include "game/club/servers/request_callback.hpp"
#include "game/core/people/characters.hpp"
#include "game/core/present_scene.hpp"
#include "game/match/score/game_logic_cricket.hpp"
#include "game/match/screens/game_over_c.hpp"
#include "game/menu/cards/card_in_list.hpp"
#include "game/menu/home/country_mode_c.hpp"
#include "game/menu/home/dashboard_c.hpp"
#include "game/menu/home/main_menu_c.hpp"
#include "game/menu/home/navigation_manager.hpp"
#include "game/menu/home/super_over_button_c.hpp"
#include "game/menu/line_up/tactics_c.hpp"
#include "game/menu/pop_ups/review_earned_reward.hpp"
#include "game/menu/progress/league/krt.hpp"
#include "game/menu/progress/league/league_plate.hpp"
#include "game/menu/progress/quest_manager.hpp"
#include "game/menu/progress/quests_c.hpp"
#include "game/menu/rewards/chest_c.hpp"
#include "game/menu/rewards/chest_slots_c.hpp"
#include "game/menu/rewards/daily_rewards_c.hpp"
#include "game/menu/rewards/spin_wheel_c.hpp"
#include "game/menu/shop/customization_screen_c.hpp"
#include "game/menu/shop/wardrobe_item.hpp"
#include "tools/headless_game.hpp"
#include "tools/month/best_side.hpp"

using namespace game;

namespace {

constexpr int gems_kept = 30;  // for bad days

struct Day {
  int number = 0;
  int won = 0, lost = 0, quests = 0;
  std::vector<std::string> news, choices, waited;
  std::string film;  // the folder for its pictures; empty: none of this day
  int taken = 0;
};

// What the player has seen so far; everything else is read from the game.
struct Memory {
  std::vector<std::string> opponents;  // one for each match
  std::set<std::string> seen;
  std::set<int> men, shirts;
  std::size_t sides = 0;
  int badges = 0;
  int won = 0, lost = 0, defeats_in_a_row = 0, most_in_a_row = 0;
  int close = 0;  // won in the last over, or lost there by a six at most
};

std::string so_many(int count, const std::string& m) {
  return count == 1 ? "a " + m + "an" : std::to_string(count) + " " + m + "en";
}
std::string name_of(int man) { return CharacterSystem4_Data::GetCharacterName(man); }

// One session of the game, from its start to its end, with its server.
class Visit final : HeadlessGame {
 public:
  Visit(const std::string& folder, std::chrono::sys_seconds when, Memory& memory, Day& day)
      : HeadlessGame(when), memory_(memory), day_(day) {
    start_server("127.0.0.1", folder);
    sign_in();
    notice();
  }
  ~Visit() override {
    run(6s);  // the last messages arrive
    for (auto& error : world_.errors) std::cerr << error << "\n";
    world_.finish();
    preferences::save();
  }

  void look_after_everything() {
    if (DailyRewards_C::isDailyRewardAvailable()) {
      NavigationManager::instance->GoToDailyRewards();
      run(2s);
      DailyRewards_C::days.at(std::size_t(DailyRewards_C::dayToUnlock))->OnClick();
      run(4s), settle();
    }
    if (SpinWheel_C::IsSpinWheelAvailable()) {
      NavigationManager::instance->GoToSpinWheel();
      run(2s);
      if (SpinWheel_C::instance->spinButton->usable) SpinWheel_C::instance->OnClickSpinWheel();
      run(12s), settle();
    }
    collect_quests();
    open_bags();
    make_men_better();
    choose_side();
    put_on_new_shirt();
    notice();
  }

  void play_match(bool for_his_country) {
    if (ResourceChecker_C::GetCoinCount() < PlayerDataInfo::GetCurrentTeamElixir()) play_super_over();  // for coins
    const int won = career().GetTotalWins(), lost = career().GetTotalLoses();
    if (for_his_country && CountryMode_C::instance->button->active()) CountryMode_C::instance->OnClickCountryMode();
    else Dashboard_C::instance->StartGame();
    if (const auto offer = ReviewEarnedReward::instance; offer && offer->node().active()) offer->skip();
    if (!plays_to_the_end()) return;
    const bool victory = career().GetTotalWins() > won, defeat = career().GetTotalLoses() > lost;
    day_.won += victory, day_.lost += defeat, memory_.won += victory, memory_.lost += defeat;
    memory_.defeats_in_a_row = defeat ? memory_.defeats_in_a_row + 1 : 0;
    memory_.most_in_a_row = std::max(memory_.most_in_a_row, memory_.defeats_in_a_row);
    memory_.opponents.push_back(PlayerDataInfo::opponentInfo.name);
  }
  void play_super_over() {
    NavigationManager::instance->GoToSuperOverPopup();
    run(1s);
    if (!SuperOverButton_C::instance->superOverButton->usable) return settle();
    SuperOverButton_C::instance->StartFreeSuperOver();
    plays_to_the_end();
  }

  // Looks at the other places of the menu.
  void look_around() {
    auto& ways = *NavigationManager::instance;
    auto& home = *Dashboard_C::instance;
    const std::function<void()> places[]{
        [] {},
        [&] { ways.GoToQuestScreen(); },
        [&] { ways.GoToSuperOverPopup(); },
        [&] { home.OpenMiniLeaderboard(); },
        [] {
          if (KRT::HasPlayerSelectedTeam()) find_any<LeaguePlate>()->open();
        },
        [&] { home.OpenCharUpgradeScreen(); },
        [&] { home.GoToTacticsScreen(); },
        [&] { home.GoToShop(); },
        [] { MainMenu_C::instance->GoToLeaderboard(); },
        [] { MainMenu_C::instance->GoToEvents(); },
    };
    for (auto& open : places) open(), run(3s), settle();
  }

  // Before leaving, the player reads what appears.
  void sum_up() {
    run(5s);
    const std::set known(memory_.opponents.begin(), memory_.opponents.end());
    if (const auto sides = known.size() - std::exchange(memory_.sides, known.size()))
      day_.news.push_back(std::to_string(sides) + (sides == 1 ? " new side" : " new sides"));
    if (ChestSlots_C::isTimerOn) day_.waited.push_back("a bag");
    if (const KRT& league = *KRT::instance; KRT::HasPlayerSelectedTeam())
      day_.waited.push_back("the league's day " + std::to_string((KRT::instance->GetCurrentDayNumber() + 1) % 4 + 1) +
                            " (" + std::to_string(league.GetPlayerTeamCups()) + ":" +
                            std::to_string(league.GetOpponentTeamCups()) + ")");
    if (const auto resting = Tactics_C::instance->recoveryPlayers.size())
      day_.waited.push_back(so_many(int(resting), "tired m"));
    const std::int64_t coins = ResourceChecker_C::GetCoinCount();
    std::cout << " | " << day_.won << "-" << day_.lost << " | " << coins << " | " << ResourceChecker_C::GetGemCount()
              << " | " << PlayerDataInfo::GetUserTrophies() << " | " << XpManager::GetCurrentXpLevel() << " | "
              << PlayerRoster2::instance().GetUnclockedCharacters().size() << " | "
              << PlayerDataInfo::GetUserArenalevel() << " | " << known.size() << " of " << memory_.opponents.size()
              << " | ";
  }

 private:
  static const PlayerResponceStats& career() { return PlayerStats2::GetPlayerStats(); }

  void step() override {
    if (!day_.film.empty() && world_.now.real >= next_picture_) {
      take_shot(day_.film + "/" + std::to_string(100'000 + day_.taken++) + ".png");
      next_picture_ = world_.now.real + 3s;
    }
    HeadlessGame::step();
  }
  // At first the player lets one ball of three pass and often swipes at the wrong moment, but bowls where the pitch
  // glows, as the coach says. Day by day, they hit more balls as the lessons teach, with ups and downs, and remember in
  // more matches where the pitch has glowed.
  void play() const {
    Hands::take_over(Hands::Bats::two_of_three,
                     bowls_well_ ? Hands::Bowls::where_it_glowed : Hands::Bowls::where_it_glows, true, practised_);
  }
  bool plays_to_the_end() {
    constexpr int learns_to_bat = 28,
                  learns_to_bowl = 14;  // days; bowling is learnt faster, because each ball is followed by advice
    constexpr float learned = 2 / 3.f, form = 0.15f;
    practised_ = learned * std::min(1.f, float(day_.number) / learns_to_bat) + random_float(-form, form);
    bowls_well_ = random_int(0, learns_to_bowl) < day_.number;
    play();
    bool over = until([] { return scene_loaded("DevarurADU"); }, "the match never began", 3min);
    while (over) {  // between practice and match there is no match scene for a moment
      bool seen = false;
      over = until(
          [&] {
            const bool result = GameOver_C::instance && !GameOver_C::instance->node().get<Group>()->covered;
            if (result && !std::exchange(seen, true)) see_result();
            return at_home();
          },
          "the match never ended");
      run(1s);
      if (at_home()) break;
    }
    Hands::let_go();
    run(6s), settle(), notice();
    return over;
  }

  void see_result() {
    using Score = GameLogicCricket;
    memory_.close += Score::currentOversCompleted[1] == 2 && Score::currentScore[0] - Score::currentScore[1] <= 6;
    Hands::let_go();
    run(8s);
    play();
  }

  // ---- between matches

  static bool done(int slot) {
    return QuestManager::IsObjectiveCompleted(slot) && QuestManager::GetQuestClaimValue(slot) != 1;
  }
  void collect_quests() {
    const int all = QuestManager::GetTotalQuestCount();
    const bool bag = all && QuestManager::GetCompletedQuestCount() == all && !QuestManager::GetCollectedAllQuest();
    bool pays = bag;
    for (int slot = 0; slot < all; ++slot) pays |= done(slot);
    if (!pays) return;
    Dashboard_C::instance->GoToQuestScreen();
    run(2s);
    const auto& screen = Quests_C::instance;
    const Ref<QuestObjectiveHolder_C> cards[]{screen->battingQuestHolder, screen->bowlingQuestHolder,
                                              screen->batsmanQuestHolder, screen->bowlerQuestHolder};
    for (int slot = 0; slot < all; ++slot)
      if (done(slot)) cards[slot]->OnClickCollectButton(), run(3s), ++day_.quests;
    if (bag) screen->megaQuestHolder->OnClickCollectButton(), run(3s), news("all four quests", true);
    settle();
  }

  void open_bags() {
    for (int slot = 0; slot < 4; ++slot)
      if (const auto bag = ChestSlots_C::chest_in(slot); bag && bag->IsChestReadyToBeClaimed()) {
        news(bag->chestTypeText->text + " bag");
        bag->ClaimReward();
        run(2s), settle();
      }
    if (ChestSlots_C::isTimerOn) return;
    Ref<Chest_C> next;
    for (int slot = 0; slot < 4; ++slot)
      if (const auto bag = ChestSlots_C::chest_in(slot); bag && (!next || bag->ChestTypeIndex > next->ChestTypeIndex))
        next = bag;
    if (!next) return;
    ChestSlots_C::selectedChestId = ChestSlots_C::ActiveTimerChestId = next->ChestID;
    ChestSlots_C::instance->OnStartTimer();
    run(1s);
    // Gems are rare, so only a large bag is worth them.
    const int price = next->GetGemsRequiredForUnlock();
    if (next->ChestTypeIndex < 2 || price + gems_kept > ResourceChecker_C::GetGemCount()) return;
    choice(next->chestTypeText->text + " bag now for " + std::to_string(price) + " gems");
    ChestSlots_C::selectedChestId = next->ChestID;
    if (ResourceChecker_C::CanTakeResource(ResourceType::GEM, price, false)) ChestSlots_C::instance->SkipTimer();
    run(2s), settle();
  }

  // Upgrades characters of the side first, keeps the cost of three matches, and saves if no upgrade is affordable.
  void make_men_better() {
    for (;;) {
      std::vector<std::pair<int, int>> offers;  // prices
      const auto coins = ResourceChecker_C::GetCoinCount() - 3 * PlayerDataInfo::GetCurrentTeamElixir();
      int all = 0;
      for (const auto& owned : PlayerRoster2::instance().GetUnclockedCharacters())
        if (const auto cost = UpgradeCost::of(owned.charId); cost.enough_cards && cost.coins < 3 * coins)
          offers.emplace_back(cost.coins, owned.charId), all += cost.coins;
      if (offers.empty()) return;
      std::ranges::sort(offers, {}, [&](auto& one) {
        return std::tuple(one.first > coins, !Tactics_C::in_team(one.second), -one.first);
      });
      const auto [price, man] = offers.front();
      const std::string what = name_of(man) + " for " + std::to_string(price);
      if (price > coins) return choice("saves for " + what);
      if (all > coins) choice(what + " or " + name_of(offers.back().second));
      else if (price * 5 > coins) choice(what);
      const auto cost = UpgradeCost::of(man);
      if (!paid(cost)) return;
      upgrade(man, cost);
      run(2s), settle();
    }
  }
  void choice(const std::string& what) {
    if (!std::ranges::count(day_.choices, what)) day_.choices.push_back(what);
  }

  static int budget() { return XpManager::GetElixerBudgetRequiedForXpLevel(XpManager::GetCurrentXpLevelIndex()); }
  static int rating_of(int man) {
    return std::max(
        0, PlayerRatingManager::GetPlayerRating(PlayerRoster2::instance().GetCurrentUpgradeLevelOfCharacter(man), man));
  }
  static bool may_replace(int man, int out) {
    int cost = Tactics_C::cost_of(man) - Tactics_C::cost_of(out);
    for (int one : PlayerRoster2::instance().teamConfiguration.tmChar) cost += Tactics_C::cost_of(one);
    return cost <= budget();
  }

  // Touches the character who comes in, and then the one of the same kind who leaves.
  void send_out_the_best(Tactics_C& screen) {
    std::vector<Candidate> fit;
    for (const CharacterClass& he : PlayerRoster2::instance().GetUnclockedCharacters()) {
      const bool plays = Tactics_C::in_team(he.charId);
      if (plays || (he.recoveryEndTime == -1 && he.remainingCards != 0))
        fit.push_back({he.charId, CharacterSystem4_Data::GetCharacterRole(he.charId), Tactics_C::cost_of(he.charId),
                       rating_of(he.charId), plays});
    }
    const auto best = best_side(fit, budget());
    const auto stays = [&](int man) { return std::ranges::count(best, man) > 0; };
    const auto kind = [](int man) {
      const Role role = CharacterSystem4_Data::GetCharacterRole(man);
      return role == Role::ALL_ROUNDER ? Role::BOWLER : role;
    };
    // The side must not cost too much in between either, so some can only come after another has left.
    const auto missing = [&] { return std::ranges::count_if(best, std::not_fn(Tactics_C::in_team)); };
    for (auto before = missing() + 1; missing() > 0 && missing() < before;) {
      before = missing();
      for (const int man : best) {
        if (Tactics_C::in_team(man)) continue;
        const auto& side = PlayerRoster2::instance().teamConfiguration.tmChar;
        const auto goes = std::ranges::find_if(
            side, [&](int out) { return !stays(out) && kind(out) == kind(man) && may_replace(man, out); });
        if (goes == side.end()) continue;
        const int place = int(goes - side.begin());
        screen.exchange.substitute(man);
        screen.SelectCard(place);
        run(1s);
        screen.exchange.cancel();
      }
    }
  }

  // The best side that the player can afford, including characters that a quest asks for.
  void choose_side() {
    auto& screen = *Tactics_C::instance;
    for (int man : std::vector(Tactics_C::recoveredCharIds)) screen.RemoveViewedCharIdFromRecoveredCharsIds(man);
    for (int man : std::vector(screen.recoveryPlayers)) {
      const int price = Tactics_C::price_of_rest(man);
      if (CharacterSystem4_Data::GetCharacterRarity(man) < Rarity::Epic) continue;
      if (price + gems_kept > ResourceChecker_C::GetGemCount() || !screen.end_rest_for_gems(man)) continue;
      choice(name_of(man) + " is fit for " + std::to_string(price) + " gems");
      run(2s);
    }
    send_out_the_best(screen);
    for (const int quest : {2, 3}) {
      const int man = quest == 2 ? QuestManager::GetBattingCharacterId() : QuestManager::GetBowlingCharacterId();
      const auto* he = PlayerRoster2::instance().unlockedCharacters.owned(man);
      if (!he || QuestManager::IsObjectiveCompleted(quest) || Tactics_C::in_team(man) || he->recoveryEndTime != -1)
        continue;
      int place = -1;
      const auto& side = PlayerRoster2::instance().teamConfiguration.tmChar;
      for (int i = 0; i < int(side.size()); ++i)
        if (const int out = side[std::size_t(i)];
            CharacterSystem4_Data::GetCharacterRole(out) == CharacterSystem4_Data::GetCharacterRole(man) &&
            may_replace(man, out) && (place < 0 || rating_of(out) <= rating_of(side[std::size_t(place)])))
          place = i;
      if (place < 0) continue;
      screen.exchange.substitute(man);
      screen.SelectCard(place);
      run(1s);
      screen.exchange.cancel();
    }
    if (std::exchange(screen.hasPlayerMadeChanges, false)) PlayerRoster2::instance().SaveTeamConfigString(), run(1s);
  }

  void put_on_new_shirt() {
    const bool first = memory_.shirts.empty();
    int newest = -1;
    for (int shirt : Wardrobe::jerseyUnlockedItemsList)
      if (memory_.shirts.insert(shirt).second) newest = shirt;
    if (newest < 0 || first) return;
    Dashboard_C::instance->GoToShop();
    run(2s);
    for (auto& tile : CustomizationScreen_C::PurchasableItemList)
      if (tile && tile->customizationCategoryType == PurchasableType::Jersey && tile->ItemtID == newest)
        tile->OnClick(), tile->EquipItem();
    run(2s), settle();
  }

  // ---- what is new to the player

  void news(const std::string& what, bool always = false) {
    if (memory_.seen.insert(what).second || always) day_.news.push_back(what);
  }
  void notice() {
    int men = 0, badges = 0;
    for (const auto& owned : PlayerRoster2::instance().GetUnclockedCharacters())
      if (memory_.men.insert(owned.charId).second) ++men;
    if (men && memory_.men.size() > std::size_t(men)) day_.news.push_back(so_many(men, "new m"));
    for (int track = 0; track < 4; ++track) badges += AchievementManager::level(AchievemnetType(track));
    if (badges > std::exchange(memory_.badges, badges) && !std::ranges::count(day_.news, "a badge"))
      day_.news.push_back("a badge");
    if (const int arena = PlayerDataInfo::GetUserArenalevel()) news("arena " + std::to_string(arena));
    if (const int level = XpManager::GetCurrentXpLevel()) news("level " + std::to_string(level));
  }

  Memory& memory_;
  Day& day_;
  float practised_ = 0;      // in this match: the share of balls that are hit as the lessons teach
  bool bowls_well_ = false;  // in this match
  Real next_picture_{0};
};

std::string joined(const std::vector<std::string>& all) {  // the first ones
  std::string text;
  for (std::size_t i = 0; i < std::min<std::size_t>(all.size(), 6); ++i) text += (i ? ", " : "") + all[i];
  return text.empty() ? "-" : text;
}

}  // namespace

int main(int count, char** words) {
  const int days = count > 1 ? std::stoi(words[1]) : 30, seed = count > 2 ? std::stoi(words[2]) : 1;
  net::stay_indoors();
  const int id = ::getpid();
  const auto folder = (std::filesystem::temp_directory_path() / ("month" + std::to_string(id))).string();
  ::setenv("XDG_DATA_HOME", folder.c_str(), 1);
  open_profile("player");
  const std::string kept = player_folder() + "/preferences.json";
  log_from(Level::error);
  Memory memory;
  std::cout
      << "| day | won-lost | coins | gems | trophies | level | men | arena | opponents | new | choices | waits for |\n"
         "|---|---|---|---|---|---|---|---|---|---|---|---|\n";
  for (int number = 1; number <= days; ++number) {
    const auto date = std::chrono::sys_days(std::chrono::year(2027) / 1 / 3) + std::chrono::days(number);
    Day day{.number = number};
    if (count > 3 && std::ranges::count(std::array{2, 7, 14}, number)) {
      day.film = std::string(words[3]) + "/day-" + std::to_string(number);
      std::filesystem::remove_all(day.film), std::filesystem::create_directories(day.film);
    }
    std::cout << "| " << number;
    for (const bool evening : {false, true}) {
      if (number == 1 && !evening) continue;
      reset_statics(), preferences::open(kept);
      seed_random(std::uint64_t(seed * 1000 + number * 2 + evening));
      read_options({"--listen", "127.0.0.1", "--size", "540,1170"});
      Visit visit(folder, date + (evening ? 19h : 8h) + std::chrono::minutes(random_int(0, 20)), memory, day);
      if (evening) visit.look_around();
      const int matches = number == 1 ? 5 : evening ? random_int(2, 5) : 1;
      for (int match = 0; match < matches; ++match) {
        visit.look_after_everything();
        visit.play_match(evening && match == 0 && number % 7 == 0);
      }
      visit.look_after_everything();
      if (!evening) continue;
      visit.play_super_over();
      visit.look_after_everything();
      visit.sum_up();
    }
    std::cout << joined(day.news) << " | " << joined(day.choices) << " | " << joined(day.waited) << " |" << std::endl;
  }
  std::cout << "\n"
            << memory.won << " won, " << memory.lost << " lost; at most " << memory.most_in_a_row
            << " defeats in a row, " << memory.close << " close matches\n";
  std::filesystem::remove_all(folder);
}
