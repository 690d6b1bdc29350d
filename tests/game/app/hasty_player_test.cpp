// A player who doesn't wait, and whose game is killed now and then. In each run the player does a few of the actions
// below, and messages get lost or refused, or come late or twice. Then the player tries again whatever the menu
// still offers. In the end, phone and server must agree, and the player must have what a patient one has: nothing is
// paid twice, and nothing is lost.
//
// A new action is one entry of the table. `./dev hasty` plays a thousand runs. If one fails, it prints its seed and its
// steps, and `SEED=48 RUNS=1 ./dev test HastyPlayer` repeats it.
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <memory>
#include <random>
#include <ranges>
#include <set>

#include "engine/net/in_process.hpp"
#include "engine/runtime/random.hpp"
#include "engine/runtime/statics.hpp"
#include "engine/script/options.hpp"
#include "engine/storage/files.hpp"
#include "engine/storage/preferences.hpp"
#include "engine/ui/interface.hpp"
#include "game/app/start/force_restart.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/club/account/player_prefs_keys.hpp"
#include "game/club/career/player_career.hpp"
#include "game/club/career/xp_manager.hpp"
#include "game/club/money/coins_and_gems.hpp"
#include "game/club/reports/generic_ad_manager.hpp"
#include "game/club/roster/roster.hpp"
#include "game/menu/cards/card_in_list.hpp"
#include "game/menu/home/main_menu_c.hpp"
#include "game/menu/line_up/tactics_c.hpp"
#include "game/menu/parts/click_blocker_c.hpp"
#include "game/menu/pop_ups/reward_pack_pop_up_c.hpp"
#include "game/menu/pop_ups/settings_holder_c.hpp"
#include "game/menu/progress/league/krt.hpp"
#include "game/menu/progress/quest_manager.hpp"
#include "game/menu/progress/quests_c.hpp"
#include "game/menu/rewards/chest_c.hpp"
#include "game/menu/rewards/chest_reward_type_c.hpp"
#include "game/menu/rewards/chest_slots_c.hpp"
#include "game/menu/rewards/daily_rewards_c.hpp"
#include "game/menu/rewards/spin_wheel_c.hpp"
#include "game/menu/shop/customization_screen_c.hpp"
#include "game/menu/shop/power_up_tab_c.hpp"
#include "game/menu/shop/wardrobe_item.hpp"
#include "game/menu/social/social_screens.hpp"
#include "server/hub/link.hpp"
#include "server/master/answers.hpp"
#include "server/master/referrals.hpp"
#include "server/orders.hpp"
#include "tests/game/still_picture.hpp"
#include "tests/own_address.hpp"
#include "tools/headless_game.hpp"

namespace game {
namespace {

using enum records::ChestType;

// What the player has at the beginning. It makes each action possible once.
constexpr const char* beginning[]{
    "coins=5000 gems=2000 trophies=700 level=5 powerups=5,5,-1,-1,5 cycle=5 spin=0 daily=3,0 pack=0",
    "quest=0,7,20,20 quest=1,8,5,5 quest=2,15,5,5 quest=3,19,5,5", "character=36,0,500 character=53,0,0 rest=53,90000",
    "chest=0,MEGA,0 chest=1,GOLD,-1 chest=2,SILVER,-1"};
// Both ids tie the actions to the orders above: "character=36" prepares the batter who is
// upgraded, and "character=53" with "rest=53" the one whose rest is ended. Change an id here and
// there together, or the action finds nothing to do.
constexpr int batter = 36, tired_character = 53;

// Declared this early because the table of actions uses them, while their bodies need Session,
// which is defined after the table.
void give_order(const std::string& line);  // to the server
void let_friend_use_code();                // the player's, which brings gems
void find_opponent_who_leaves();           // the match has a fee, which the server returns
void wait(RealTime time);

// ---- the actions. Each does nothing if the menu doesn't offer it, for example because it's done already.

void buy(int tab, PurchasableType kind, int item) {
  // What is already owned is left alone, so a second attempt after a successful purchase buys
  // nothing.
  if (std::ranges::count(CustomizationScreen_C::GetUnlockedCategoryListFromPurchasableType(kind), item)) return;
  MainMenu_C::instance->GoToShop();
  auto& shop = *CustomizationScreen_C::instance;
  shop.ChangeTabs(tab);
  // The list can hold null tiles, hence the first test. Kind and number are both compared, since a
  // number is only unique within its kind: number 2 is a jersey here and a pair of shoes in
  // another action.
  for (auto& tile : shop.PurchasableItemList)
    if (tile && tile->customizationCategoryType == kind && tile->ItemtID == item) tile->OnClick();
  if (shop.PriceButton->node().shown()) shop.OnClickPriceButton();  // hidden for what the player has
}
// The quest is given as a pointer to a member and not as a card, because the screen's instance is
// only looked up once the action runs. Each session has its own instance, so a card mustn't be
// kept from one to the next.
void collect(Ref<QuestObjectiveHolder_C> Quests_C::* quest) {
  NavigationManager::instance->GoToQuestScreen();
  const auto card = (*Quests_C::instance).*quest;
  if (card->claimButton->active()) card->OnClickCollectButton();
}

// An action is marked "never" if doing it again would bring or change something again, such as a
// second match won or the batters swapped back. The others check for themselves whether they are
// done already.
enum class Again { if_offered, never };  // whether the player tries it once more in the end

// The function is a plain pointer, so an action can't capture anything. It finds the game through
// its static instances and through Session::current.
struct Action {
  const char* name;
  void (*act)();
  Again again = Again::if_offered;
};
// The fixture's constructor plays the table in this order in a single session and takes the change
// after each entry as that entry's gain. So an action must still be possible after those above it,
// and its gain must be the same when it is played alone or in another order.
const Action actions[]{
    {"buys a jersey", [] { buy(0, PurchasableType::Jersey, 2); }},
    {"buys a character", [] { buy(6, PurchasableType::Character, 6); }},
    {"buys infinite cards",
     [] {
       MainMenu_C::instance->GoToShop();
       CustomizationScreen_C::instance->ChangeTabs(3);
       CustomizationScreen_C::instance->powerUps->OnClickInfiniteCardsButton();
       CustomizationScreen_C::instance->OnClickPriceButton();
     }},
    {"upgrades a batter",
     [] {
       MainMenu_C::instance->GoToInventory();
       auto& cards = Tactics_C::instance->allCharCards;
       // SelectCard takes a position in the list and not a character's id, so the position is
       // computed from the card that is found.
       Tactics_C::instance->SelectCard(
           int(std::ranges::find(cards, batter, [](auto& card) { return card->GetCharId(); }) - cards.begin()));
       // Without the test for level 0, a second attempt would buy the next level and pay for it.
       if (PlayerRoster2::instance().GetCurrentUpgradeLevelOfCharacter(batter) == 0)
         Tactics_C::instance->chestCharCardSelected_C->OnUpgrade();
     }},
    {"ends a rest",
     [] {
       MainMenu_C::instance->GoToInventory();
       // An end time of -1 means that the character isn't resting, so there is nothing to pay for.
       if (PlayerRoster2::instance().GetUnclockedCharacterClass(tired_character).recoveryEndTime != -1)
         Tactics_C::instance->buy_recovery(tired_character);
     }},
    {"changes the name",
     [] {
       auto& settings = *find_any<SettingsHolder_C>();
       NavigationManager::instance->GoToSettings();
       // The name itself shows whether the change is done. Without this return, the second attempt
       // would ask for another change, and "name changes" would no longer match.
       if (PlayerDataInfo::GetUserName() == "Storm") return;
       // The same button is pressed before and after the new name is written: first to begin, then
       // to confirm.
       settings.OnClickEditName();
       settings.newName->write("Storm");
       settings.OnClickEditName();
     }},
    {"collects the batting quest", [] { collect(&Quests_C::battingQuestHolder); }},
    {"collects the batsman's quest", [] { collect(&Quests_C::batsmanQuestHolder); }},
    {"collects the bag of all quests", [] { collect(&Quests_C::megaQuestHolder); }},
    {"opens a bag",
     [] {
       NavigationManager::instance->GoToDashboard();
       // The kind is checked as well as the slot, because another bag may have taken the slot
       // since. Opening that one would bring more than the expected bag.
       if (const auto bag = ChestSlots_C::chest_in_slot(0); bag && bag->ChestType == MEGA) bag->ClaimReward();
     }},
    {"starts a bag",
     [] {
       NavigationManager::instance->GoToDashboard();
       const auto bag = ChestSlots_C::chest_in_slot(1);
       // While a timer runs, no other bag is started. This also makes the second attempt do
       // nothing if the first one worked.
       if (!bag || ChestSlots_C::isTimerOn) return;
       bag->ShowRewardTypePopup();
       ChestRewardType_C::instance->StartTimer();
     }},
    {"speeds up a bag",
     [] {
       NavigationManager::instance->GoToDashboard();
       const auto bag = ChestSlots_C::chest_in_slot(1);
       if (!bag) return;
       // The action may be chosen without "starts a bag", or before it. Then it starts the timer
       // itself, so that there is something to speed up.
       if (!ChestSlots_C::isTimerOn) {
         bag->ShowRewardTypePopup();
         ChestRewardType_C::instance->StartTimer();
       }
       // Calls what the game has registered for the end of this kind of advert, so no advert has
       // to be shown.
       GenericAdManager::watched[RewardedPlacement::ChestSpeedUpTime]();
     }},
    {"opens a bag for gems",
     [] {
       NavigationManager::instance->GoToDashboard();
       const auto bag = ChestSlots_C::chest_in_slot(2);
       // Tests for the bag of the beginning: after it is opened, the slot is empty or may hold
       // another kind.
       if (!bag || bag->ChestType != SILVER) return;
       bag->ShowRewardTypePopup();
       ChestRewardType_C::instance->SkipTimer();
     }},
    {"takes the daily gift",
     [] {
       NavigationManager::instance->GoToDailyRewards();
       // The day comes from the game's own counter. If that is out of range, at() throws, and the
       // random runs report this as a failure of their seed.
       auto& gift = *DailyRewards_C::days.at(std::size_t(DailyRewards_C::dayToUnlock));
       if (gift.button->usable) gift.OnClick();
     }},
    {"turns the wheel",
     [] {
       seed_random(1);  // for the same prize in each run
       NavigationManager::instance->GoToSpinWheel();
       if (SpinWheel_C::instance->spinButton->usable) SpinWheel_C::instance->OnClickSpinWheel();
     },
     Again::never},
    {"wears other shoes",
     [] {
       MainMenu_C::instance->GoToShop();
       auto& shop = *CustomizationScreen_C::instance;
       shop.ChangeTabs(1);
       for (auto& tile : shop.PurchasableItemList)
         if (tile && tile->customizationCategoryType == PurchasableType::Shoes && tile->ItemtID == 2) tile->OnClick();
       // The button decides whether there is anything to do, so shoes that can't be put on, or
       // needn't be, cause no message.
       if (shop.EquipButton->usable) shop.OnClickEquipButton();
     }},
    {"enters a friend's code", [] { InviteFriend_C::RequestVerifyCodeInDeepLinkStatic(server::referral_code(2)); }},
    {"has invited a friend", let_friend_use_code, Again::never},
    {"finds an opponent who leaves", find_opponent_who_leaves, Again::never},
    {"watches an advert", [] { GenericAdManager::watched[RewardedPlacement::DashBoardAd](); }, Again::never},
    {"wins a bag",
     [] {
       ChestSlots_C::RequestRewardChestOnGameOver("-1");
       preferences::save();  // as after a match
     },
     Again::never},
    {"comes home from a match",
     [] {
       ResourceChecker_C::UpdateResourcesFromServer();
       PlayerRoster2::UpdateCardCounts();
     },
     Again::never},
    {"wins a match",
     [] {
       // The match is given a length before its result is reported. The new trophies are computed
       // from what the phone has at that moment, so this action adds 30 to whatever earlier ones
       // have left.
       wait(10s);
       PlayerDataInfo::TrophiesWonInLastMatch = "30";
       PlayerDataInfo::SetUserTrophies(std::to_string(PlayerDataInfo::trophies() + 30));
       PlayerStats2::ReqUpdatePlayerStats({.winLoss = 1, .runsScored = 10});
       preferences::save();
     },
     Again::never},
    {"is away from a match for too long",
     [] {
       wait(10s);  // no match is shorter
       PlayerDataInfo::SetUserTrophies(std::to_string(PlayerDataInfo::trophies() - 20));
       PlayerPrefsKeys::lost_by_disconnection.set("1");
       PlayerDataInfo::CheckTrophyAndModifyInServer(PlayerDataInfo::trophies(), 0);
       wait(2ms);  // until then, the device has stored nothing of it
     },
     Again::never},
    {"lets another batter begin",
     [] {
       // Swapping twice would restore the old order, which is why this action isn't tried again.
       // The result is visible as "first batter".
       auto& side = PlayerRoster2::instance().teamConfiguration.tmChar;
       std::swap(side.at(0), side.at(1));
       PlayerRoster2::instance().SaveTeamConfigString();
     },
     Again::never},
    {"wins in the league",
     [] {
       // The win is entered directly at the server, as no match is played here. Then the phone has
       // to ask for it, and that exchange is what can be disturbed.
       give_order("account 1 fixture=won");
       KRT::instance->ask();
     },
     Again::never},
    {"claims the welcome pack",
     [] {
       // The phone's own record of the pack tells whether it is claimed already.
       if (CustomizationScreen_C::welcomePackStruct.WelcomePack == "1") return;
       PlayerDataInfo::SetUserPlayerId("asha");
       NavigationManager::instance->OpenRewardPackPopUp(true);
       RewardPackPopUp_C::instance->Claim();
     }},
};

// In the form in which watch_requests() collects them. The random runs never let the server refuse
// these two, whichever action sends them.
constexpr std::string_view add_coins = "5/82", add_gems = "5/83";  // requests

// What happens to one of an action's messages, as an order to the server.
constexpr const char* faults[]{"gateway % drop",       "gateway answer-% drop",   "gateway % cut",
                               "gateway answer-% cut", "gateway answer-% double", "gateway % refuse",
                               "gateway freeze 3"};

// ---- the game and its server, in one process

using Things = std::map<std::string, std::int64_t>;  // "cards of 36": 12

// One start of the game together with its server. What outlives it is what lies in folder() and
// the static clock, so the next session continues from there. Destroying a session without quit()
// is a kill: nothing more is sent or saved. There can be only one at a time, because the game's
// state is static and the folder and the address are shared.
struct Session : HeadlessGame {
  // Lets the actions and the free functions below reach the session, as they have no parameter for
  // it. It is set by the constructor, so those functions may only be called while a session lives.
  static inline Session* current = nullptr;
  static inline std::chrono::sys_seconds clock;  // goes on from one session to the next
  static constexpr int rid = 1;
  // The length of one step. The random runs shorten it to 33 ms around an action, where the moment
  // of a kill matters, and go back to 200 ms, which needs fewer steps for the same time.
  RealTime frame = 200ms;
  std::set<std::string> requests;  // that have arrived, like "5/89"

  static std::string folder() { return player_folder() + "/now"; }
  static std::unique_ptr<Session> start(const std::vector<std::string>& orders = {}) {
    // The old state has to go first: the game keeps it in statics, and a new start may only know
    // what was stored. Preferences and options follow before the session is built, since the
    // constructor already starts the server and signs in.
    reset_statics();
    preferences::open(folder() + "/preferences.json");
    read_options({"--listen", own_address(), "--size", "540,1170"});
    return std::make_unique<Session>(orders);
  }
  explicit Session(const std::vector<std::string>& orders) : HeadlessGame(clock) {
    // Must come before the orders, because give_order() finds the server through it.
    current = this;
    start_server(own_address(), folder());
    // The orders change the account before the player signs in, so the phone sees the changed
    // account from its first answer on.
    for (const auto& line : orders) give_order(line);
    sign_in();
  }
  ~Session() override {  // as if it was killed
    // Each session, killed or not, also has to end without an error reported by the world.
    EXPECT_EQ(world_.errors, std::vector<std::string>());
    // The clock holds whole seconds, so the fraction is cut off: a session that ends at 12:00:09.8
    // is followed by one that begins at 12:00:09.
    clock = std::chrono::floor<std::chrono::seconds>(world_.now.utc);
    read_options({"--listen", "127.0.0.1"});  // for the next test in this process
  }
  // The orderly end, in contrast to a kill: two seconds for messages that are still under way,
  // then the world finishes, and the preferences are written last, so that they include what
  // happened until then.
  void quit() {
    run(2s);
    world_.finish();
    preferences::save();
  }
  void restart() {  // as after a change of the account: the process goes on
    ForceRestart::RestartGame(false);
    run(1s);
    AutoPlayer::start_playing();  // tries again if a message of the start gets lost
    until([] { return at_home(); }, "there is no menu");
    AutoPlayer::stop_playing();
  }
  using HeadlessGame::run, HeadlessGame::server_;

  void step() override {
    // Waits for the helpers before time moves on. Otherwise the frame in which their result
    // arrives would depend on the speed of the computer, and a seed wouldn't repeat the same run.
    for (auto& helper : world_.background_jobs) helper.work.wait();
    world_.step(frame);
    server_->step();
  }
  void watch_requests() {
    server_->switches.watch([this](const std::string& link, const std::string& line) {
      // Takes the word after the arrow. In "a < 5/89 b" the arrow is at 1, the word begins at 4
      // and the next space is at 8, which leaves the four characters "5/89". If no space follows,
      // substr takes the rest of the line.
      const auto arrow = line.find(" < ");
      if (link == "gateway" && arrow != line.npos)
        requests.insert(line.substr(arrow + 3, line.find(' ', arrow + 3) - arrow - 3));
      return true;
    });
  }
  // Makes the phone take the server's balances, with two seconds for the answer, so that a later
  // comparison isn't made before they arrive.
  void compare_balances() {  // as after each match
    ResourceChecker_C::UpdateResourcesFromServer();
    run(2s);
  }
  void go_home() {  // as soon as the game allows it
    // The time passes in the loop's header, so "continue" and a button that isn't usable yet both
    // mean waiting for 100 ms. After 300 tries, which are 30 seconds of the game, the test fails
    // instead of hanging.
    for (int tries = 0; tries < 300; ++tries, run(100ms)) {
      // Pop-ups with a button of their own are tested before the blocker and before the way back,
      // so a reward is collected and a demanded restart is carried out rather than left by the
      // back button.
      if (find_pop_up("ChestRewardClaim")) ChestRewardClaim_C::instance->ClaimReward();
      else if (find_pop_up("XpLevelUp")) PopupXp::instance->OnCollect();
      else if (find_pop_up("ForceRestart")) {
        if (const auto again = find_element("ForceRestart/Panel/Restart")->get<Button>(); again->usable) again->press();
      } else if (ClickBlocker_C::instance->objHolder->active()) continue;
      else if (NavigationManager::instance->is_on_dashboard() && !top_pop_up()) return;
      else NavigationManager::instance->HandleDevicebackButtonAction();
    }
    ADD_FAILURE() << "no way leads home";
  }

  // Read directly from the database, past all messages. The names must be spelled as in
  // phone_things(), because the two are compared by name. A bag counts as its kind plus one: kind
  // 0 would otherwise look like a missing entry, which differences() takes for 0. Of times, only
  // whether one is set is kept.
  Things server_things() {
    Things all;
    for (auto& [name, count] : server_->accounts.db.rows<std::string, std::int64_t>(R"(
        SELECT 'coins', coins FROM balances WHERE rid = ?1
        UNION ALL SELECT 'gems', gems FROM balances WHERE rid = ?1
        UNION ALL SELECT 'trophies', trophies FROM players WHERE rid = ?1
        UNION ALL SELECT 'XP', xp FROM xp WHERE rid = ?1
        UNION ALL SELECT 'XP level', level FROM xp WHERE rid = ?1
        UNION ALL SELECT 'name changes', renamed FROM players WHERE rid = ?1
        UNION ALL SELECT 'cards of ' || character, free_cards FROM characters WHERE rid = ?1
        UNION ALL SELECT 'level of ' || character, level FROM characters WHERE rid = ?1
        UNION ALL SELECT 'rest of ' || character, recovers_at >= 0 FROM characters WHERE rid = ?1
        UNION ALL SELECT 'bag of slot ' || slot, kind + 1 FROM chests WHERE rid = ?1
        UNION ALL SELECT 'timer of slot ' || slot, opens_at >= 0 FROM chests WHERE rid = ?1
        UNION ALL SELECT 'claim of quest ' || slot, claimed FROM quests WHERE rid = ?1
        UNION ALL SELECT category || ' of number ' || item, 1 FROM items WHERE rid = ?1
        UNION ALL SELECT 'worn ' || category, item FROM items_in_use WHERE rid = ?1
        UNION ALL SELECT 'friend of number ' || friend, 1 FROM friends WHERE rid = ?1
        UNION ALL SELECT 'matches', matches FROM statistics WHERE rid = ?1
        UNION ALL SELECT 'runs', runs FROM statistics WHERE rid = ?1
        UNION ALL SELECT 'first batter', character FROM line_up_places WHERE rid = ?1 AND place = 0
        UNION ALL SELECT 'characters', count(*) FROM characters WHERE rid = ?1
        UNION ALL SELECT 'owed bag of kind ' || kind, 1 + more FROM owed_chests WHERE rid = ?1)",
                                                                                    rid))
      all[name] = count;
    return all;
  }
  // The same things as the phone's memory has them, under the names that server_things() uses. A
  // new entry belongs in both functions, or in the list of what the phone can't know.
  static Things phone_things() {
    const auto& roster = PlayerRoster2::instance();
    Things all{{"coins", ResourceChecker_C::GetCoinCount()},
               {"gems", ResourceChecker_C::GetGemCount()},
               {"trophies", PlayerDataInfo::trophies()},
               {"XP", XpManager::GetCurrentXp()},
               {"XP level", XpManager::GetCurrentXpLevelIndex()},
               {"name changes", PlayerDataInfo::GetNumberOfTimeModifiedName()},
               {"matches", PlayerStats2::GetPlayerStats().totalMatchesPlayed},
               {"runs", PlayerStats2::GetPlayerStats().totalRuns},
               {"first batter", roster.teamConfiguration.tmChar.at(0)},
               {"characters", std::ssize(roster.unlockedCharacters.unlockedCharacters)}};
    for (const auto& character : PlayerRoster2::instance().GetUnclockedCharacters()) {
      const auto id = std::to_string(character.charId);
      all["cards of " + id] = character.GetFreeCards();
      all["level of " + id] = roster.GetCurrentUpgradeLevelOfCharacter(character.charId);
      // Only whether the character rests: the end is -1 if not.
      all["rest of " + id] = character.recoveryEndTime != -1;
    }
    // The four slots of bags and the four quests share this loop, as both are numbered from 0 to
    // 3.
    for (int slot = 0; slot < 4; ++slot) {
      const auto number = std::to_string(slot);
      const auto index = std::size_t(slot);
      // The phone stores the kind as text. An empty slot's -1 becomes 0 and so equals a slot for
      // which the server has no row.
      all["bag of slot " + number] = std::stoi(roster.chestInfo.chestIndexArray.at(index)) + 1;
      all["timer of slot " + number] = std::stoll(roster.chestInfo.chestOpenTimeArray.at(index)) >= 0;
      all["claim of quest " + number] = QuestManager::GetQuestClaimValue(slot);
    }
    for (const auto kind : {PurchasableType::Jersey, PurchasableType::Shoes, PurchasableType::Emblems,
                            PurchasableType::Emoji, PurchasableType::Celebration}) {
      // name_of() has to give the same word as the category in the server's tables, or a worn item
      // would be reported twice, once for each spelling.
      all["worn " + name_of(kind)] = CustomizationScreen_C::selected_of(kind);
      for (const int item : CustomizationScreen_C::GetUnlockedCategoryListFromPurchasableType(kind))
        all[name_of(kind) + " of number " + std::to_string(item)] = 1;
    }
    return all;
  }
};

void give_order(const std::string& line) { server::run_order(*Session::current->server_, line); }
void wait(RealTime time) { Session::current->run(time); }
// Happens on the server alone: the newcomer is account 3 and has no phone here, so the handler is
// called directly with an encoded request. No fault can hit that request, only what the player's
// phone then receives. It isn't account 2, whose code the player enters in another action.
void let_friend_use_code() {
  auto& server = *Session::current->server_;
  server::Account newcomer{server.accounts.db, 3, server.utc(), &server};
  const auto& handler = server::request_handlers().at(server::request_of(records::ApiEventID::VERIFY_REFFERRALCODE));
  handler.run(server, newcomer,
              records::write_proto(records::RequestVerifyReferralCode{server::referral_code(Session::rid)}));
}

void find_opponent_who_leaves() {
  auto& hub = Session::current->server_->find<server::HubLink>().hub;
  // The room is opened on the server with the player and account 2, without a search for an
  // opponent.
  auto& match = hub.open_room({"match", Session::rid}, {"opponent", 2}, 3);
  constexpr int fee = 60;
  // The phone pays the fee and remembers it as the fee of this match, as it does when an opponent
  // is found. Then a moment passes before the match is aborted. If the fee comes back exactly
  // once, the balance is the same as before.
  ResourceChecker_C::DeductResourcesOnOpponentFound(ResourceType::COIN, fee, false);
  ResourceChecker_C::SetGameStartDeductCoin(fee);
  Session::current->run(33ms);
  match.abort();
}

// Only the server knows friends, and which bags it owes.
Things known_to_phone(Things things) {
  // Without this, the comparison with the phone would report each of them as 0 instead of the
  // server's count.
  std::erase_if(things,
                [](auto& one) { return one.first.starts_with("friend ") || one.first.starts_with("owed bag "); });
  return things;
}
// Without what depends on the player's other actions: whose cards are in a bag, and whether a bag must be started
// first.
Things totals(const Things& things) {
  // Entries are added up by the words before " of ": "cards of 36" with 12 and "cards of 53" with
  // 5 become "cards" with 17. A name without " of ", such as "coins", stays whole, since substr
  // then takes everything. Levels and timers are left out, so they are only compared between phone
  // and server.
  Things sums;
  for (auto& [name, count] : things)
    if (!name.starts_with("level of ") && !name.starts_with("timer of "))
      sums[name.substr(0, name.find(" of "))] += count;
  return sums;
}
using game::differences;
// Both maps are copies because they are completed here: a name that one side lacks counts as 0
// there. With coins 10 on both sides and gems 5 only in the expected map, the text is "gems: 0
// instead of 5". An empty text means that they are equal.
std::string differences(Things actual, Things expected) {
  std::string text;
  for (auto& [name, ignored] : Things(expected)) actual[name];
  for (auto& [name, count] : actual)
    if (const auto other = expected[name]; count != other)
      text += name + ": " + std::to_string(count) + " instead of " + std::to_string(other) + "\n";
  return text;
}

// Prepares what the tests compare with. The constructor stores a beginning as files, then plays
// each action once, patiently, and notes what it changed and which requests it sent. A test
// returns to the beginning with begin_again(), disturbs some actions and expects the first things
// plus the noted gains.
struct HastyPlayer : testing::Test {
  struct Experience {  // of a patient player
    Things gain;
    // Each request once, in sorted order, as they come from a set. So a seed picks the same one
    // each time.
    std::vector<std::string> requests;
  };
  // The key is the address of the entry in the table, so actions are passed on as pointers or
  // references and not as copies.
  std::map<const Action*, Experience> experiences;
  Things first_things;
  std::string steps;  // of this run
  // The time at which the stored beginning ends. Timers, rests and daily gifts are stored with it
  // in mind, so each new beginning has to return to this time as well as to the files.
  std::chrono::sys_seconds first_clock;
  const std::string first_folder = player_folder() + "/beginning";
  // Copied before the constructor's body wraps the handlers. The destructor puts them back;
  // otherwise the fixture of the next test would wrap the wrapped ones once more.
  const std::map<server::Request, server::RequestHandler> original_handlers = server::request_handlers();

  HastyPlayer() {
    for (auto& [request, handler] : server::request_handlers())
      handler.run = [run = handler.run](auto&&... arguments) {
        // The game and its server share one source of random numbers. A value is drawn first and
        // used as the seed afterwards, so that the fixed seed holds for the handler alone and the
        // rest doesn't repeat the same numbers after each request.
        const auto seed = random_bits();
        seed_random(1);  // so that each run finds the same in its bags
        auto reply = run(arguments...);
        seed_random(seed);
        return reply;
      };
    net::use_in_process_links();
    // A fixed time, so that the result doesn't depend on when the test runs.
    Session::clock = std::chrono::sys_days(std::chrono::year(2027) / 1 / 4) + 12h;
    std::filesystem::create_directories(Session::folder());
    auto session = Session::start();
    PlayerDataInfo::SetHasPlayerMatchAfterOnboarding(true);
    // The other accounts that the actions need: one whose code the player enters and who is the
    // opponent, and one who uses the player's code.
    for (auto* device : {"a friend", "another one"})
      session->server_->accounts.sign_in(device, "", session->server_->utc());
    session->quit();
    // The old session must be gone before the next one starts. In a plain assignment, start()
    // would run first, while the old server still has the folder and the address, and the old
    // destructor would then change the clock and the options of the new session.
    session.reset();
    std::vector<std::string> orders;
    for (auto* part : beginning) orders.push_back(std::string("account 1 ") + part);
    session = Session::start(orders);
    session->quit();
    session.reset();
    // Copied only after the session has ended, so that the files are complete. With its default
    // options, copy takes the files directly in the folder and not those of subfolders. The same
    // holds for the way back in begin_again().
    std::filesystem::copy(Session::folder(), first_folder);
    first_clock = Session::clock;

    session = Session::start();
    session->watch_requests();
    first_things = totals(session->server_things());
    // The counts before the action are kept in "last", which begins with the first things and
    // moves on with each entry.
    for (Things last = first_things; const Action& action : actions) {
      auto& [gain, requests] = experiences[&action];
      // Cleared before the action and read before the balances are compared, so that the list has
      // the requests of this action and not those of the comparison.
      session->requests.clear();
      action.act();
      // Longer than the longest pause of a random run, so that nothing is left half done.
      session->run(9s);
      session->go_home();
      requests.assign(session->requests.begin(), session->requests.end());
      session->compare_balances();
      // Stores the difference and moves "last" on in one step: if coins go from 5000 to 4800, the
      // gain is -200 and the next action is measured from 4800. A thing that is new counts from 0.
      for (auto& [name, count] : totals(session->server_things()))
        gain[name] = count - std::exchange(last[name], count);
    }
  }
  ~HastyPlayer() override {
    net::use_in_process_links(false);
    server::request_handlers() = original_handlers;
  }

  // Puts back files and clock and starts from there. The previous session must have ended, as its
  // folder is deleted here. Orders change the account before the player signs in.
  std::unique_ptr<Session> begin_again(const std::vector<std::string>& orders = {}) {
    preferences::clear_store();  // which may still be writing
    std::filesystem::remove_all(Session::folder());
    std::filesystem::copy(first_folder, Session::folder());
    Session::clock = first_clock;
    return Session::start(orders);
  }

  void play(int seed) {
    auto session = begin_again();
    // Each number drawn below decides about the next ones. So a new draw, a new action or a new
    // fault gives old seeds another meaning.
    std::mt19937 random{unsigned(seed)};  // the game has its own
    const auto pick = [&](const auto& list) -> auto& { return list[random() % std::size(list)]; };

    std::vector<const Action*> chosen;
    // Two, three or four different actions. The count is drawn once, and an action that is chosen
    // already is drawn again, so the table needs at least four entries.
    for (auto count = 2 + random() % 3; chosen.size() < count;) {
      const Action* action = &pick(actions);
      if (!std::ranges::count(chosen, action)) chosen.push_back(action);
    }
    // Kept in the fixture and not in a local variable, because the test prints it if an exception
    // leaves this function.
    steps = "seed " + std::to_string(seed);
    Things expected = first_things;
    for (const Action* action : chosen) {
      const auto& [gain, requests] = experiences[action];
      // The gains are simply added, whatever the order of the actions. That's why things that
      // depend on the order are left out of the totals.
      for (auto& [name, count] : gain) expected[name] += count;
      // Comes before the fault is ordered, so that the fault meets the action's messages and not
      // those of the way home.
      session->go_home();
      steps += std::string("\n  ") + action->name;
      std::string fault = pick(faults);
      const std::string request = requests.empty() ? "" : pick(requests);
      // A refusal is a valid answer to a purchase, which the player can try again. For an action
      // without a second attempt, or a request that adds coins or gems, it would take away what
      // the player is expected to have.
      const bool is_reward = action->again == Again::never || request == add_coins || request == add_gems;
      const bool can_happen = !is_reward || !fault.ends_with("refuse");  // nothing won is refused
      // About two of three possible faults are ordered; the other actions run undisturbed apart
      // from the pause and what follows it.
      if (can_happen && !requests.empty() && random() % 3) {
        // The request replaces the placeholder: "gateway answer-% drop" and "5/82" become "gateway
        // answer-5/82 drop". The fault that freezes the gateway has no placeholder and stays as it
        // is.
        if (const auto place = fault.find('%'); place != fault.npos) fault.replace(place, 1, request);
        give_order(fault);
        steps += ", " + fault;
      }
      session->frame = 33ms;
      action->act();
      constexpr RealTime pauses[]{0ms, 20ms, 60ms, 300ms, 2s, 8s};
      // From no time at all to long enough for most exchanges, so that the next step or the kill
      // comes before, during or after the messages of the action.
      const RealTime pause = pick(pauses);
      session->run(pause);
      steps += ", then " + std::to_string(pause / 1ms) + " ms";
      session->frame = 200ms;
      // One case of eight restarts the game within the process, two kill it together with the
      // server, and in the other five the player just goes on.
      if (const auto chance = random() % 8; chance == 0) {
        session->restart();
        steps += ", restarted";
      } else if (chance <= 2) {
        // No quit() before it, so what the phone hasn't stored yet is lost. The session must be
        // destroyed before the new one starts.
        session.reset();
        session = Session::start();
        steps += ", killed";
      }
    }
    SCOPED_TRACE(steps);
    // Time for messages that are repeated or late. After this the game is closed in an orderly way
    // and started once more, so the check also covers what was stored.
    session->run(20s);
    session->go_home();
    session->quit();
    session.reset();
    session = Session::start();
    // The second attempt, now without faults. It completes what was lost or refused. For what was
    // done already it must change nothing, or the totals below are too high.
    for (const Action* action : chosen)
      if (action->again == Again::if_offered) {
        session->go_home();
        action->act();
        session->run(9s);
      }
    session->go_home();
    session->compare_balances();
    // Two checks: the server has the expected totals, and the phone agrees with the server about
    // each single thing. The first would miss a phone that shows old values, the second a payment
    // that both have made twice.
    EXPECT_EQ(differences(totals(session->server_things()), expected), "") << "a patient player has more or less";
    EXPECT_EQ(differences(Session::phone_things(), known_to_phone(session->server_things())), "") << "on the phone";
  }
};

TEST_F(HastyPlayer, HasWhatAPatientOneHas) {
  const auto setting = [](const char* name, int otherwise) {
    const char* text = std::getenv(name);
    return text ? std::atoi(text) : otherwise;
  };
  // Without settings, seeds 1 to 6 are played. SEED=48 with RUNS=1 plays seed 48 alone.
  const int first = setting("SEED", 1);
  // The loop's body is the try block, so an exception ends one seed and the next is still played.
  for (int seed = first; seed < first + setting("RUNS", 6); ++seed) try {
      play(seed);
    } catch (const std::exception& error) { ADD_FAILURE() << error.what() << "\n" << steps; }
}

// Each change reaches the server once, whatever happens to it on the way.
TEST_F(HastyPlayer, NeedsNoSecondAttempt) {
  // In contrast to the random runs, each action is played with each loss of each of its requests,
  // one at a time, and is never repeated by the player. The game itself has to send again what got
  // lost.
  for (const Action& action : actions) {
    const auto& [gain, requests] = experiences[&action];
    Things expected = first_things;
    for (auto& [name, count] : gain) expected[name] += count;
    // The empty order stands for a case without a fault, in which the game is killed shortly after
    // the action.
    std::vector<std::string> orders{""};
    // Keeps the four faults that lose a request or its answer. An action with three requests thus
    // has 13 cases: 4 times 3, and the kill.
    for (const std::string fault : faults)
      for (const auto& request : requests)
        if (const auto place = fault.find('%'); fault.ends_with("drop") || fault.ends_with("cut"))
          orders.push_back(std::string(fault).replace(place, 1, request));
    for (const auto& order : orders) {
      SCOPED_TRACE(std::string(action.name) + ", " + (order.empty() ? "killed" : order));
      auto session = begin_again();
      session->go_home();
      if (!order.empty()) give_order(order);
      action.act();
      // After 20 ms, the answer may still be missing, so the change has to be stored on the phone
      // by then or have reached the server. With a fault, the game gets 20 seconds to notice the
      // loss and repeat the message before it is killed, too.
      session->run(order.empty() ? 20ms : 20s);
      session.reset();  // kills the game and the server
      session = Session::start();
      // Time for the new start to send what the last one left undone.
      session->run(9s);
      for (auto visit : {&NavigationManager::GoToQuestScreen, &NavigationManager::GoToDailyRewards}) {
        session->go_home();
        (*NavigationManager::instance.*visit)();  // a bag without a slot waits there
        session->run(3s);
      }
      EXPECT_EQ(differences(totals(session->server_things()), expected), "");
      EXPECT_EQ(differences(Session::phone_things(), known_to_phone(session->server_things())), "") << "on the phone";
    }
  }
}

// ---- what the screens show: mostly, two visits that should look the same are compared

struct EachScreen : HastyPlayer {
  using Pictures = std::map<std::string, StillPicture>;  // by the buttons that lead there from the dashboard
  // The names of the buttons to press, in order and separated by ">". A slash belongs to the name
  // of one element. The empty path is the dashboard itself.
  static constexpr const char* paths[]{"",
                                       "QuestButton",
                                       "GiftButton",
                                       "WheelButton",
                                       "SuperOverButton",
                                       "UpgradeButton",
                                       "UpgradeButton>ListCard(Clone)/Card/Touch",
                                       "PackButton",
                                       "Slot1/View/Chest/Start",
                                       "ArenaCard>StadiumDetails/All",
                                       "RankButton",
                                       "RankButton>Panel/All",
                                       "RankButton>Small1/Row/Back",
                                       "TopBar/Profile",
                                       "TopBar/Profile>ProfileExpanded/Tab1",
                                       "TopBar/Profile>ProfileExpanded/Tab2",
                                       "TopBar/Profile>Next/All",
                                       "TopBar/Profile>Next/All>BadgeHolder/TabRuns",
                                       "TopBar/Profile>Next/All>BadgeHolder/TabWickets",
                                       "TopBar/Profile>Next/All>BadgeHolder/TabStreaks",
                                       "MenuButton",
                                       "MenuButton>Rows/Settings",
                                       "MenuButton>Rows/Help",
                                       "MenuButton>Rows/Help>Questions/AccountIssues1",
                                       "MenuButton>Rows/News",
                                       "MenuButton>Rows/Exit",
                                       "MenuButton>Rows/AddFriend",
                                       "MenuButton>Rows/Invite",
                                       "FriendsButton",
                                       "FriendsButton>Tabs/Closed1",
                                       "FriendsButton>Tabs/Closed2",
                                       "Places/CardsButton",
                                       "Places/CardsButton>Row1/Entry/Back",
                                       "Places/CardsButton>CardsTab>ToBowlers",
                                       "Places/CardsButton>CardsTab>Batsmen/TeamBox(Clone)/Card/Touch",
                                       "Places/CardsButton>CardsTab>ToTeam",
                                       "Places/CardsButton>CardsTab>ToTeam>TeamBatsmen/TeamCard(Clone)/Card/Touch",
                                       "Places/CardsButton>CardsTab>Resting",
                                       "Places/CardsButton>FieldTab",
                                       "Places/CardsButton>Tabs/Wardrobe",
                                       "Places/CardsButton>Tabs/Wardrobe>TabRow/ToShoes",
                                       "Places/CardsButton>Tabs/Wardrobe>TabRow/ToEmblems",
                                       "Places/CardsButton>Tabs/Wardrobe>TabRow/ToEmblems>Rhino/Back",
                                       "Places/CardsButton>Tabs/Wardrobe>TabRow/ToPowerUps",
                                       "Places/CardsButton>Tabs/Wardrobe>TabRow/ToPowerUps>DoubleXp/Back",
                                       "Places/CardsButton>Tabs/Wardrobe>TabRow/ToEmojis",
                                       "Places/CardsButton>Tabs/Wardrobe>TabRow/ToCharacters",
                                       "Places/CardsButton>Tabs/Wardrobe>TabRow/ToCelebrations",
                                       "Places/EventsButton",
                                       "Places/SocialButton",
                                       "Places/SocialButton>Hub/Tabs/Closed1",
                                       "Places/SocialButton>Hub/Tabs/Closed2"};

  // Filled by look() for each screen it reaches, and needed to open a screen again by its number.
  // So look_around() has to run before a test asks for a path.
  std::map<ScreenNames, std::string> path_of;  // the shortest one
  // Paths on which a button was absent or out of reach in a careful look. A glance doesn't add to
  // them.
  std::set<std::string> missing_buttons;

  // Goes home, presses the buttons of the path and returns a picture of where that leads. At a
  // glance, it waits for a shorter time and returns an empty picture: such a visit only makes the
  // game show what it shows once, and fills path_of.
  StillPicture look(Session& session, const std::string& path, bool at_a_glance = false) {
    session.go_home();
    session.run(at_a_glance ? 200ms : 1s);
    for (const auto name : split_all(path, '>')) {
      if (name.empty()) continue;
      const auto button = find_element(name);
      if (!button || !is_reachable(*button)) {
        if (!at_a_glance) missing_buttons.insert(path);
        // The rest of the path starts from a screen that wasn't reached, so the picture is taken
        // where the way ends.
        break;
      }
      button->get<Button>()->press();
      session.run(at_a_glance ? 600ms : 2s);
    }
    // Under a pop-up, the current screen is still the one behind it, so such a path would lead to
    // the wrong picture.
    if (!top_pop_up()) {
      // emplace() keeps an entry that exists and returns it either way. The path then replaces it
      // if it has fewer characters.
      auto& shortest = path_of.emplace(NavigationManager::instance->currentScreen(), path).first->second;
      if (path.size() < shortest.size()) shortest = path;
    }
    return at_a_glance ? StillPicture() : still_picture([&](RealTime time) { session.run(time); });
  }
  Pictures look_around(Session& session, bool at_a_glance = false) {
    Pictures pictures;
    for (auto* path : paths) pictures[path] = look(session, path, at_a_glance);
    session.go_home();
    return pictures;
  }
  static void compare(const Pictures& actual, const Pictures& expected, const std::string& what) {
    std::string known;  // what is on many screens is reported once
    for (auto& [path, picture] : expected) {
      const auto changes = differences(actual.at(path), picture);
      // Equal pictures give an empty text, which find() finds in any string, even an empty one. So
      // this test also lets screens without changes pass.
      if (known.find(changes) == known.npos) ADD_FAILURE() << what << ", then " << path << changes;
      known += changes;
    }
  }
};

// Visits all paths forwards and backwards. A screen that keeps something from the one before it
// looks different in the two directions. Then each picture is checked by itself and against the
// others.
TEST_F(EachScreen, HasReadableContentOfItsOwnWhateverWasOpenBefore) {
  auto session = begin_again();
  look_around(*session, true);  // some hints are only shown once
  const auto pictures = look_around(*session);
  Pictures backwards;
  for (auto* path : paths | std::views::reverse) {
    backwards[path] = look(*session, path);
    if (path != std::string("Places/CardsButton>Row1/Entry/Back"))  // a chosen row blocks the others
      EXPECT_EQ(blocked_buttons(), "") << path;
  }
  compare(backwards, pictures, "the last screen first");
  EXPECT_EQ(missing_buttons, std::set<std::string>());
  for (auto& [path, picture] : pictures) {
    EXPECT_EQ(unreadable_texts(picture), "") << path;
    EXPECT_EQ(stacked_entries(picture), "") << path;
    // The row is the name up to its last slash, so tabs with the same parent are counted together.
    std::map<std::string, int> open_tabs;  // by their row
    for (auto& [name, part] : picture) {
      const bool is_open = part.look.starts_with("[ui/tab_open]");
      if (!is_open && !part.look.starts_with("[ui/tab]")) continue;
      // A closed tab adds 0 but still creates the entry for its row. So a row in which no tab is
      // open is found as well as one with two.
      open_tabs[name.substr(0, name.rfind('/'))] += is_open;
      // Compares with the last button of the path, which is the whole path if it has no ">". If
      // that button is a tab, it must be open after the press.
      EXPECT_TRUE(is_open || !name.ends_with(path.substr(path.rfind('>') + 1)))
          << path << ": the pressed tab is closed";
    }
    for (auto& [row, count] : open_tabs) EXPECT_EQ(count, 1) << path << ": open tabs of " << row;
    for (auto& [other_path, other] : pictures) {
      constexpr int marks_of_a_tab = 3;
      // The order of the paths makes each pair come up once and keeps a picture from being
      // compared with itself. Two paths that differ in three lines or fewer count as the same
      // screen: a tab that was marked as open, but whose content didn't change.
      if (path < other_path)
        EXPECT_GT(std::ranges::count(differences(picture, other), '\n'), marks_of_a_tab) << path << " = " << other_path;
    }
  }
}

// Costs fall with time, and a signed-in player is a guest again. Until the next start, new characters are the last of
// their list, and rested ones are news.
constexpr const char* differs_after_start[]{
    "/Chest/Skip/",       "/Chest/Advert", "/RewardPackPopUp/",       "/CardsNews",
    "/Bench/Collection/", "/TeamScreen/",  "/RecoveryCharacterPopup/"};

// Otherwise a screen wasn't updated, or something wasn't stored.
TEST_F(EachScreen, IsTheSameAfterTheNextStart) {
  // Only actions that the player can try again, since these go through the menu and leave a screen
  // open that can be looked at.
  std::vector<const Action*> menu_actions;
  for (const Action& action : actions)
    if (action.again == Again::if_offered) menu_actions.push_back(&action);
  constexpr std::size_t sessions = 4;
  for (std::size_t number = 0; number < sessions; ++number) {
    auto session = begin_again();
    look_around(*session, true);
    std::string names;
    // Deals the actions out to the sessions: the first takes entries 0, 4, 8 and so on, the second
    // 1, 5, 9. This needs far fewer starts than one session for each action, and neighbours in the
    // table, which often concern the same thing, are kept apart.
    for (std::size_t i = number; i < menu_actions.size(); i += sessions) {
      names += std::string(menu_actions[i]->name) + ", ";
      menu_actions[i]->act();
      session->run(9s);
      const auto screen = NavigationManager::instance->currentScreen();
      // The wardrobe is open at another tab, and cards of quests only shrink when the screen opens.
      if (!top_pop_up() && screen != ScreenNames::CharacterCustomization && screen != ScreenNames::Quests) {
        // The screen as the action has left it is compared with the same screen after going home
        // and opening it again. A difference means that it didn't follow the change while it was
        // open.
        const auto open = still_picture([&](RealTime time) { session->run(time); });
        EXPECT_EQ(differences(open, look(*session, path_of.at(screen))), "") << names << "and opens the screen again";
      }
      session->go_home();
      session->run(20s);  // new characters are introduced
      session->go_home();
    }
    auto pictures = look_around(*session);
    session->quit();
    session.reset();
    session = Session::start();
    auto later_pictures = look_around(*session);
    // The excepted parts are removed from both sides, so that they can't appear as missing on one
    // of them.
    for (auto* all : {&pictures, &later_pictures})
      for (auto& [path, picture] : *all)
        std::erase_if(picture, [](auto& part) {
          return std::ranges::any_of(differs_after_start,
                                     [&](auto* name) { return part.first.find(name) != std::string::npos; });
        });
    compare(pictures, later_pictures, names + "and starts the game again");
  }
}

// What a player sees of a change. Other parts may change, too.
TEST_F(EachScreen, ShowsEachPartOfTheAccount) {
  // Each case is an order for the account and the parts it must change, separated by spaces.
  constexpr struct {
    const char *change, *parts;
  } cases[]{
      {"trophies=1500",
       "Trophies/Count ArenaCard/Title ArenaCard/Medal ArenaCard/Progress/Text Arena/Vista Arena/Name Arena/Picture "
       "RankButton/Status Place/Rank"},
      {"level=9", "Level/Number Experience/Text Profile/Tag Price/Text Price/Gems"},
      {"name=Asha", "Profile/Name NameCard/Name ShareCard/Name Shown/Name Who/Name"},
      {"country=AU", "Badge/Flag"},
      {"friends=2", "Normal/Name Normal/State Normal/Dot Badge/Logo Waving/People"},
      {"rest=53,-1",
       "CardsButton/CardsNews CardsNews/Count BowlersTitle/BowlersNews Card/News Resting/HowMany Entry/Collect "
       "Entry/Recover Entry/Time"},
      {"quest=0,7,20,3", "QuestButton/Progress/Text Bar/Text Claim/Glow"},
      {"chest=0,SILVER,-1", "Chest/Bag Chest/Type Chest/Start Chest/Take"},
      {"daily=4,3600", "GiftButton/Free GiftButton/Glow TodaysGift/Free TodaysGift/Glow Day/Collected Day/Locked"},
      {"spin=90000",
       "WheelButton/Free WheelButton/Glow TodaysWheel/Free TodaysWheel/Glow SpinWheel/Time SpinWheel/Advert"},
  };
  std::vector<std::string> orders;
  // All changes are made together, which needs only one further start. The search below therefore
  // can't tell which change has altered a part, so list a part with the change it really belongs
  // to.
  for (auto& one : cases) orders.push_back(std::string("account 1 ") + one.change);
  auto session = begin_again();
  look_around(*session, true);
  const auto original = look_around(*session);
  session->quit();
  session.reset();
  // Begins from the same files and the same time as the first session, so the orders are what
  // makes the pictures differ.
  session = begin_again(orders);
  std::string changes;
  for (auto& [path, picture] : look_around(*session)) changes += differences(picture, original.at(path));
  for (const auto& [change, parts] : cases)
    for (const auto part : split_all(parts, ' '))
      EXPECT_NE(changes.find("/" + std::string(part) + ": "), changes.npos) << change << " doesn't change " << part;
}

}  // namespace
}  // namespace game
