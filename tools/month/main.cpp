// Simulates a month of a typical player and prints it as a table: [DAYS [SEED [FOLDER for pictures]]]
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <functional>
#include <iostream>
#include <set>

#include "engine/engine.hpp"
#include "engine/net/in_process.hpp"
#include "engine/render/screen.hpp"
#include "engine/runtime/random.hpp"
#include "engine/runtime/statics.hpp"
#include "engine/script/options.hpp"
#include "engine/script/script.hpp"
#include "engine/storage/files.hpp"
#include "engine/storage/preferences.hpp"
#include "engine/ui/views.hpp"
#include "game/app/harness/auto_player.hpp"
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

constexpr int min_gems = 30;  // for bad days

struct Day {
  int number = 0;
  int won = 0, lost = 0, quests = 0;
  std::vector<std::string> news, choices, waiting_for;
  std::string film_folder;  // the folder for its pictures; empty: none of this day
  int picture_count = 0;
};

// What the player has seen so far; everything else is read from the game.
struct Memory {
  std::vector<std::string> opponents;  // one for each match
  std::set<std::string> known_news;
  std::set<int> characters, jerseys;
  std::size_t known_opponents = 0;
  int badges = 0;
  std::string first_week, later;  // the results of their matches: w or l
  int close_matches = 0;          // won in the last over, or lost there by a six at most
};

std::string count_characters(int count, const std::string& adjective) {  // "a new character", "3 tired characters"
  return count == 1 ? "a " + adjective + " character" : std::to_string(count) + " " + adjective + " characters";
}
std::string name_of(int character) { return CharacterSystem4_Data::GetCharacterName(character); }

// One session of the game, from its start to its end, with its server.
class GameSession final : HeadlessGame {
 public:
  GameSession(const std::string& folder, std::chrono::sys_seconds when, Memory& memory, Day& day)
      : HeadlessGame(when), memory_(memory), day_(day) {
    start_server("127.0.0.1", folder);
    sign_in();
    note_progress();
  }
  ~GameSession() override {
    run(6s);  // the last messages arrive
    for (auto& error : world_.errors) std::cerr << error << "\n";
    world_.finish();
    preferences::save();
  }

  void do_menu_tasks() {
    if (DailyRewards_C::isDailyRewardAvailable()) {
      NavigationManager::instance->GoToDailyRewards();
      run(2s);
      DailyRewards_C::days.at(std::size_t(DailyRewards_C::dayToUnlock))->OnClick();
      run(4s);
      settle();
    }
    if (SpinWheel_C::IsSpinWheelAvailable()) {
      NavigationManager::instance->GoToSpinWheel();
      run(2s);
      if (SpinWheel_C::instance->spinButton->usable) SpinWheel_C::instance->OnClickSpinWheel();
      run(12s);
      settle();
    }
    collect_quests();
    open_bags();
    upgrade_characters();
    choose_side();
    wear_new_jersey();
    note_progress();
  }

  void play_match(bool for_country) {
    if (ResourceChecker_C::GetCoinCount() < PlayerDataInfo::GetCurrentTeamElixir()) play_super_over();  // for coins
    const int won = career().GetTotalWins(), lost = career().GetTotalLoses();
    if (for_country && CountryMode_C::instance->button->active()) CountryMode_C::instance->OnClickCountryMode();
    else Dashboard_C::instance->StartGame();
    if (const auto offer = ReviewEarnedReward::instance; offer && offer->node().active()) offer->skip();
    if (!play_to_end()) return;
    const bool victory = career().GetTotalWins() > won, defeat = career().GetTotalLoses() > lost;
    day_.won += victory;
    day_.lost += defeat;
    if (victory || defeat) (day_.number <= 7 ? memory_.first_week : memory_.later) += victory ? 'w' : 'l';
    memory_.opponents.push_back(PlayerDataInfo::opponentInfo.name);
  }
  void play_super_over() {
    NavigationManager::instance->GoToSuperOverPopup();
    run(1s);
    if (!SuperOverButton_C::instance->superOverButton->usable) return settle();
    SuperOverButton_C::instance->StartFreeSuperOver();
    play_to_end();
  }

  // Looks at the other places of the menu.
  void visit_screens() {
    auto& navigation = *NavigationManager::instance;
    auto& home = *Dashboard_C::instance;
    const std::function<void()> screens[]{
        [] {},
        [&] { navigation.GoToQuestScreen(); },
        [&] { navigation.GoToSuperOverPopup(); },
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
    for (auto& open : screens) {
      open();
      run(3s);
      settle();
    }
  }

  // Before leaving, the player reads what appears.
  void print_day() {
    run(5s);
    const std::set known(memory_.opponents.begin(), memory_.opponents.end());
    if (const auto sides = known.size() - std::exchange(memory_.known_opponents, known.size()))
      day_.news.push_back(std::to_string(sides) + (sides == 1 ? " new side" : " new sides"));
    if (ChestSlots_C::isTimerOn) day_.waiting_for.push_back("a bag");
    if (const KRT& league = *KRT::instance; KRT::HasPlayerSelectedTeam())
      day_.waiting_for.push_back(
          "the league's day " + std::to_string((KRT::instance->GetCurrentDayNumber() + 1) % 4 + 1) + " (" +
          std::to_string(league.GetPlayerTeamCups()) + ":" + std::to_string(league.GetOpponentTeamCups()) + ")");
    if (const auto resting = Tactics_C::instance->recoveryPlayers.size())
      day_.waiting_for.push_back(count_characters(int(resting), "tired"));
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
    if (!day_.film_folder.empty() && world_.now.real >= next_picture_) {
      take_screenshot(day_.film_folder + "/" + std::to_string(100'000 + day_.picture_count++) + ".png");
      next_picture_ = world_.now.real + 3s;
    }
    HeadlessGame::step();
  }
  // At first the player lets one ball of three pass and often swipes at the wrong moment, but bowls where the pitch
  // glows, as the coach says. Day by day, they hit more balls as the lessons teach, with ups and downs, and remember in
  // more matches where the pitch has glowed.
  void start_auto_player() const {
    AutoPlayer::start_playing(
        AutoPlayer::BattingMode::two_of_three,
        remembers_glow_ ? AutoPlayer::BowlingMode::at_remembered_glow : AutoPlayer::BowlingMode::at_glow, true,
        batting_skill_);
  }
  bool play_to_end() {
    constexpr int days_to_learn_batting = 28,
                  days_to_learn_bowling =
                      14;  // days; bowling is learnt faster, because each ball is followed by advice
    constexpr float max_skill = 2 / 3.f, form = 0.15f;
    batting_skill_ = max_skill * std::min(1.f, float(day_.number) / days_to_learn_batting) + random_float(-form, form);
    remembers_glow_ = random_int(0, days_to_learn_bowling) < day_.number;
    start_auto_player();
    bool is_running = until([] { return is_scene_loaded("DevarurADU"); }, "the match never began", 3min);
    while (is_running) {  // between practice and match there is no match scene for a moment
      bool is_result_seen = false;
      is_running = until(
          [&] {
            const bool result = GameOver_C::instance && !GameOver_C::instance->node().get<Group>()->covered;
            if (result && !std::exchange(is_result_seen, true)) watch_result();
            return at_home();
          },
          "the match never ended");
      run(1s);
      if (at_home()) break;
    }
    AutoPlayer::stop_playing();
    run(6s);
    settle();
    note_progress();
    return is_running;
  }

  void watch_result() {
    using Score = GameLogicCricket;
    memory_.close_matches +=
        Score::currentOversCompleted[1] == 2 && Score::currentScore[0] - Score::currentScore[1] <= 6;
    AutoPlayer::stop_playing();
    run(8s);
    start_auto_player();
  }

  // ---- between matches

  static bool is_quest_done(int slot) {
    return QuestManager::IsObjectiveCompleted(slot) && QuestManager::GetQuestClaimValue(slot) != 1;
  }
  void collect_quests() {
    const int all = QuestManager::GetTotalQuestCount();
    const bool bag = all && QuestManager::GetCompletedQuestCount() == all && !QuestManager::GetCollectedAllQuest();
    bool has_reward = bag;
    for (int slot = 0; slot < all; ++slot) has_reward |= is_quest_done(slot);
    if (!has_reward) return;
    Dashboard_C::instance->GoToQuestScreen();
    run(2s);
    const auto& screen = Quests_C::instance;
    const Ref<QuestObjectiveHolder_C> cards[]{screen->battingQuestHolder, screen->bowlingQuestHolder,
                                              screen->batsmanQuestHolder, screen->bowlerQuestHolder};
    for (int slot = 0; slot < all; ++slot)
      if (is_quest_done(slot)) {
        cards[slot]->OnClickCollectButton();
        run(3s);
        ++day_.quests;
      }
    if (bag) {
      screen->megaQuestHolder->OnClickCollectButton();
      run(3s);
      add_news("all four quests", true);
    }
    settle();
  }

  void open_bags() {
    for (int slot = 0; slot < 4; ++slot)
      if (const auto bag = ChestSlots_C::chest_in_slot(slot); bag && bag->IsChestReadyToBeClaimed()) {
        add_news(bag->chestTypeText->text + " bag");
        bag->ClaimReward();
        run(2s);
        settle();
      }
    if (ChestSlots_C::isTimerOn) return;
    Ref<Chest_C> next;
    for (int slot = 0; slot < 4; ++slot)
      if (const auto bag = ChestSlots_C::chest_in_slot(slot);
          bag && (!next || bag->ChestTypeIndex > next->ChestTypeIndex))
        next = bag;
    if (!next) return;
    ChestSlots_C::selectedChestId = ChestSlots_C::ActiveTimerChestId = next->ChestID;
    ChestSlots_C::instance->OnStartTimer();
    run(1s);
    // Gems are rare, so only a large bag is worth them.
    const int price = next->GetGemsRequiredForUnlock();
    if (next->ChestTypeIndex < 2 || price + min_gems > ResourceChecker_C::GetGemCount()) return;
    note_choice(next->chestTypeText->text + " bag now for " + std::to_string(price) + " gems");
    ChestSlots_C::selectedChestId = next->ChestID;
    if (ResourceChecker_C::CanTakeResource(ResourceType::GEM, price, false)) ChestSlots_C::instance->SkipTimer();
    run(2s);
    settle();
  }

  // Upgrades characters of the side first, keeps the cost of three matches, and saves if no upgrade is affordable.
  void upgrade_characters() {
    for (;;) {
      std::vector<std::pair<int, int>> offers;  // prices
      const auto coins = ResourceChecker_C::GetCoinCount() - 3 * PlayerDataInfo::GetCurrentTeamElixir();
      int all = 0;
      for (const auto& owned : PlayerRoster2::instance().GetUnclockedCharacters())
        if (const auto cost = UpgradeCost::for_character(owned.charId); cost.enough_cards && cost.coins < 3 * coins) {
          offers.emplace_back(cost.coins, owned.charId);
          all += cost.coins;
        }
      if (offers.empty()) return;
      std::ranges::sort(offers, {}, [&](auto& one) {
        return std::tuple(one.first > coins, !Tactics_C::is_in_team(one.second), -one.first);
      });
      const auto [price, character] = offers.front();
      const std::string what = name_of(character) + " for " + std::to_string(price);
      if (price > coins) return note_choice("saves for " + what);
      if (all > coins) note_choice(what + " or " + name_of(offers.back().second));
      else if (price * 5 > coins) note_choice(what);
      const auto cost = UpgradeCost::for_character(character);
      if (!check_cost(cost)) return;
      upgrade(character, cost);
      run(2s);
      settle();
    }
  }
  void note_choice(const std::string& what) {
    if (!std::ranges::count(day_.choices, what)) day_.choices.push_back(what);
  }

  static int budget() { return XpManager::GetElixerBudgetRequiedForXpLevel(XpManager::GetCurrentXpLevelIndex()); }
  static int rating_of(int character) {
    return std::max(0, PlayerRatingManager::GetPlayerRating(
                           PlayerRoster2::instance().GetCurrentUpgradeLevelOfCharacter(character), character));
  }
  static bool can_replace(int character, int replaced) {
    int cost = Tactics_C::cost_of(character) - Tactics_C::cost_of(replaced);
    for (int one : PlayerRoster2::instance().teamConfiguration.tmChar) cost += Tactics_C::cost_of(one);
    return cost <= budget();
  }

  // Touches the character who comes in, and then the one of the same kind who leaves.
  void select_best_team(Tactics_C& screen) {
    std::vector<Candidate> candidates;
    for (const CharacterClass& owned : PlayerRoster2::instance().GetUnclockedCharacters()) {
      const bool is_in_team = Tactics_C::is_in_team(owned.charId);
      if (is_in_team || (owned.recoveryEndTime == -1 && owned.remainingCards != 0))
        candidates.push_back({owned.charId, CharacterSystem4_Data::GetCharacterRole(owned.charId),
                              Tactics_C::cost_of(owned.charId), rating_of(owned.charId), is_in_team});
    }
    const auto best = best_side(candidates, budget());
    const auto is_kept = [&](int character) { return std::ranges::count(best, character) > 0; };
    const auto role_group = [](int character) {
      const Role role = CharacterSystem4_Data::GetCharacterRole(character);
      return role == Role::ALL_ROUNDER ? Role::BOWLER : role;
    };
    // The side must not cost too much in between either, so some can only come after another has left.
    const auto missing = [&] { return std::ranges::count_if(best, std::not_fn(Tactics_C::is_in_team)); };
    for (auto before = missing() + 1; missing() > 0 && missing() < before;) {
      before = missing();
      for (const int character : best) {
        if (Tactics_C::is_in_team(character)) continue;
        const auto& side = PlayerRoster2::instance().teamConfiguration.tmChar;
        const auto replaced = std::ranges::find_if(side, [&](int out) {
          return !is_kept(out) && role_group(out) == role_group(character) && can_replace(character, out);
        });
        if (replaced == side.end()) continue;
        const int position = int(replaced - side.begin());
        screen.exchange.start_substitution(character);
        screen.SelectCard(position);
        run(1s);
        screen.exchange.cancel();
      }
    }
  }

  // The best side that the player can afford, including characters that a quest asks for.
  void choose_side() {
    auto& screen = *Tactics_C::instance;
    for (int character : std::vector(Tactics_C::recoveredCharIds))
      screen.RemoveViewedCharIdFromRecoveredCharsIds(character);
    for (int character : std::vector(screen.recoveryPlayers)) {
      const int price = Tactics_C::recovery_price(character);
      if (CharacterSystem4_Data::GetCharacterRarity(character) < Rarity::Epic) continue;
      if (price + min_gems > ResourceChecker_C::GetGemCount() || !screen.buy_recovery(character)) continue;
      note_choice(name_of(character) + " is fit for " + std::to_string(price) + " gems");
      run(2s);
    }
    select_best_team(screen);
    for (const int quest : {2, 3}) {
      const int character = quest == 2 ? QuestManager::GetBattingCharacterId() : QuestManager::GetBowlingCharacterId();
      const auto* owned = PlayerRoster2::instance().unlockedCharacters.find_owned(character);
      if (!owned || QuestManager::IsObjectiveCompleted(quest) || Tactics_C::is_in_team(character) ||
          owned->recoveryEndTime != -1)
        continue;
      int position = -1;
      const auto& side = PlayerRoster2::instance().teamConfiguration.tmChar;
      for (int i = 0; i < int(side.size()); ++i)
        if (const int replaced = side[std::size_t(i)];
            CharacterSystem4_Data::GetCharacterRole(replaced) == CharacterSystem4_Data::GetCharacterRole(character) &&
            can_replace(character, replaced) &&
            (position < 0 || rating_of(replaced) <= rating_of(side[std::size_t(position)])))
          position = i;
      if (position < 0) continue;
      screen.exchange.start_substitution(character);
      screen.SelectCard(position);
      run(1s);
      screen.exchange.cancel();
    }
    if (std::exchange(screen.hasPlayerMadeChanges, false)) {
      PlayerRoster2::instance().SaveTeamConfigString();
      run(1s);
    }
  }

  void wear_new_jersey() {
    const bool first = memory_.jerseys.empty();
    int newest = -1;
    for (int jersey : Wardrobe::jerseyUnlockedItemsList)
      if (memory_.jerseys.insert(jersey).second) newest = jersey;
    if (newest < 0 || first) return;
    Dashboard_C::instance->GoToShop();
    run(2s);
    for (auto& tile : CustomizationScreen_C::PurchasableItemList)
      if (tile && tile->customizationCategoryType == PurchasableType::Jersey && tile->ItemtID == newest) {
        tile->OnClick();
        tile->EquipItem();
      }
    run(2s);
    settle();
  }

  // ---- what is new to the player

  void add_news(const std::string& what, bool always = false) {
    if (memory_.known_news.insert(what).second || always) day_.news.push_back(what);
  }
  void note_progress() {
    int new_characters = 0, badges = 0;
    for (const auto& owned : PlayerRoster2::instance().GetUnclockedCharacters())
      if (memory_.characters.insert(owned.charId).second) ++new_characters;
    if (new_characters && memory_.characters.size() > std::size_t(new_characters))
      day_.news.push_back(count_characters(new_characters, "new"));
    for (int track = 0; track < 4; ++track) badges += AchievementManager::level(AchievemnetType(track));
    if (badges > std::exchange(memory_.badges, badges) && !std::ranges::count(day_.news, "a badge"))
      day_.news.push_back("a badge");
    if (const int arena = PlayerDataInfo::GetUserArenalevel()) add_news("arena " + std::to_string(arena));
    if (const int level = XpManager::GetCurrentXpLevel()) add_news("level " + std::to_string(level));
  }

  Memory& memory_;
  Day& day_;
  float batting_skill_ = 0;      // in this match: the share of balls that are hit as the lessons teach
  bool remembers_glow_ = false;  // in this match
  RealTime next_picture_{0};
};

std::string joined(const std::vector<std::string>& all) {  // the first ones
  std::string text;
  for (std::size_t i = 0; i < std::min<std::size_t>(all.size(), 6); ++i) text += (i ? ", " : "") + all[i];
  return text.empty() ? "-" : text;
}

std::string score_of(const std::string& results) {  // "25-3"
  return std::to_string(std::ranges::count(results, 'w')) + "-" + std::to_string(std::ranges::count(results, 'l'));
}
int longest_run(const std::string& results, char result) {
  int longest = 0, run = 0;
  for (const char one : results) longest = std::max(longest, run = one == result ? run + 1 : 0);
  return longest;
}

}  // namespace

int main(int word_count, char** arguments) {
  const int days = word_count > 1 ? std::atoi(arguments[1]) : 30, seed = word_count > 2 ? std::atoi(arguments[2]) : 1;
  if (days < 1) {
    std::cerr << "month [DAYS [SEED [FOLDER for pictures]]]\n";
    return 2;
  }
  net::use_in_process_links();
  const int id = ::getpid();
  const auto folder = (std::filesystem::temp_directory_path() / ("month" + std::to_string(id))).string();
  std::filesystem::remove_all(folder);  // a stopped run may have left one
  ::setenv("XDG_DATA_HOME", folder.c_str(), 1);
  open_profile("player");
  const std::string preferences_file = player_folder() + "/preferences.json";
  set_log_level(Level::error);
  Memory memory;
  std::cout << "| day | won-lost | coins | gems | trophies | level | characters | arena | opponents | new | choices | "
               "waits for |\n"
               "|---|---|---|---|---|---|---|---|---|---|---|---|\n";
  for (int number = 1; number <= days; ++number) {
    const auto date = std::chrono::sys_days(std::chrono::year(2027) / 1 / 3) + std::chrono::days(number);
    Day day{.number = number};
    if (word_count > 3 && std::ranges::count(std::array{2, 7, 14}, number)) {
      day.film_folder = std::string(arguments[3]) + "/day-" + std::to_string(number);
      std::filesystem::remove_all(day.film_folder);
      std::filesystem::create_directories(day.film_folder);
    }
    std::cout << "| " << number;
    for (const bool evening : {false, true}) {
      if (number == 1 && !evening) continue;
      reset_statics();
      preferences::open(preferences_file);
      seed_random(std::uint64_t(seed * 1000 + number * 2 + evening));
      read_options({"--listen", "127.0.0.1", "--size", "540,1170"});
      GameSession session(folder, date + (evening ? 19h : 8h) + std::chrono::minutes(random_int(0, 20)), memory, day);
      if (evening) session.visit_screens();
      const int matches = number == 1 ? 5 : evening ? random_int(2, 5) : 1;
      for (int match = 0; match < matches; ++match) {
        session.do_menu_tasks();
        session.play_match(evening && match == 0 && number % 7 == 0);
      }
      session.do_menu_tasks();
      if (!evening) continue;
      session.play_super_over();
      session.do_menu_tasks();
      session.print_day();
    }
    std::cout << joined(day.news) << " | " << joined(day.choices) << " | " << joined(day.waiting_for) << " |"
              << std::endl;
  }
  const std::string all = memory.first_week + memory.later;
  std::cout << "\nFirst week " << score_of(memory.first_week) << ", later " << score_of(memory.later) << "; at most "
            << longest_run(all, 'w') << " victories and " << longest_run(all, 'l') << " defeats in a row, "
            << memory.close_matches << " close matches\n";
  std::filesystem::remove_all(folder);
}
