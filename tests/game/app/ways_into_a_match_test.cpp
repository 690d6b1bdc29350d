// Tests each way into a match after each other one: what it costs, and what it earns.
#include <functional>
#include <sstream>
#include <vector>

#include "engine/runtime/scenes.hpp"
#include "engine/script/script.hpp"
#include "game/app/start/play.hpp"
#include "game/app/start/player_information.hpp"
#include "game/club/account/friends.hpp"
#include "game/club/career/career_tables.hpp"
#include "game/club/career/player_career.hpp"
#include "game/club/career/super_over_data.hpp"
#include "game/club/career/xp_manager.hpp"
#include "game/club/reports/user_properties.hpp"
#include "game/core/chosen_match.hpp"
#include "game/core/ways.hpp"
#include "game/match/flow/cricketing_events.hpp"
#include "game/match/flow/game_over_m.hpp"
#include "game/match/flow/last_match.hpp"
#include "game/match/flow/match_starter.hpp"
#include "game/match/flow/super_over_manager_m.hpp"
#include "game/match/link/server_links.hpp"
#include "game/match/recovery/re_connect_manager.hpp"
#include "game/match/screens/match_summary.hpp"
#include "game/menu/home/country_mode_c.hpp"
#include "game/menu/home/dashboard_c.hpp"
#include "game/menu/home/super_over_button_c.hpp"
#include "game/menu/rewards/chest_slots_c.hpp"
#include "game/menu/social/player_links.hpp"
#include "game/menu/social/social_hub_m.hpp"
#include "tests/game/app/earnings.hpp"
#include "tests/game/match/playable_match.hpp"

namespace game {

namespace {

struct Comes {       // for a match that the player wins
  bool fee = false;  // for the team
  int gems = 0;
  bool tires = false;  // uses up a card of each character
  bool waits = false;  // for a player who leaves it
  int coins = 0, trophies = 0, bags = 0;
  bool counts = false;          // as a reported victory
  bool may_be_friends = false;  // offers to add the opponent as a friend

  std::string said() const {
    std::ostringstream all;
    all << (fee ? "costs the fee, " : "costs ") << gems << " gems" << (tires ? ", cards" : "")
        << (waits ? "; waits" : "") << "; brings " << coins << " coins, " << trophies << " trophies, " << bags
        << " bags" << (counts ? ", counts" : "") << (may_be_friends ? ", may be friends" : "");
    return all.str();
  }
};
struct Way {
  const char* what;
  std::function<void()> leads;
  Comes comes;
};

struct WaysIntoAMatch : Earnings {
  static constexpr int game_start = 96;
  int matches = 0;
  Purse before{};
  std::size_t tired = 0;

  std::string id() { return "match" + std::to_string(matches); }
  void from_now_on() { before = phone(), tired = asked.count(game_start); }
  void opponent_is_found() {
    match_stands();
    CricketingEvents::instance->hasRecievedMatchConformation = false;
    auto match = playable_match();
    match.Ms = id();
    CricketingEvents::instance->OnMatchMakingConfomationDoneDone(match);
    PlayerDataInfo::SetOpponentTrophy("700");
    DevarurAduStarter::instance->playLobbyGame = false;  // the practice game is over
  }
  void is_won() {
    if (GameLevelData::instance->IsSuperOver()) {
      PlayerRoster2::instance().characterStats.at(36).pBattingStats.runs = 7;
      SuperOverManager_M::instance->MatchFinished();
      run(3s);
    } else {  // or the client would keep looking for a server, and refund the fee
      PalvenorNetworkManager::instance->reConnectManager->UpdateReconnectingDataAftergameOver();
      GameOver_C::instance->ShowGameOverUI(true);
    }
    run(2s);
  }
  void plays_again() {
    is_won();
    order("trophies=700"), PlayerDataInfo::SetUserTrophies("700");
    from_now_on();
    CricketingEvents::instance->OnConnectedRematchServer({"true"});
    run(2s), match_stands();
  }
  void learns() {
    run_step("lesson 0");
    run(2s);
    EXPECT_TRUE(chosen_match() == ChosenMatch()) << "no lesson depends on a match";
    load_scene("InitScene");
    for (int frame = 0; frame < 600 && PalvenorSceneManager::currentSceneMode != MainMenu_Scene; ++frame) run(16ms);
    run(1s);
  }

  Comes play(const Way& way) {
    ++matches;
    const std::string trophies = way.what == std::string("the first match") ? "0" : "700";
    order("coins=1000 gems=1000 trophies=" + trophies);
    server->accounts.db.run("UPDATE chests SET kind = -1");
    PlayerDataInfo::SetUserCoins("1000"), PlayerDataInfo::SetUserGems("1000");
    PlayerDataInfo::SetUserTrophies(trophies), PlayerDataInfo::SetOpponentTrophy(trophies);
    PlayerDataInfo::SetUserHighestArenaIndex(0), PlayerDataInfo::SetUserDailyWinCount(0);
    ChestSlots_C::RequestChestSlot();
    run(500ms);
    from_now_on();
    const int fee = PlayerDataInfo::GetCurrentTeamElixir();
    way.leads();
    run(1s);
    Comes is;
    if (PalvenorSceneManager::currentSceneMode != DevarurADU_Scene) return is;
    const Purse begun = phone();
    is.fee = before.coins - begun.coins == fee, is.gems = 1000 - ResourceChecker_C::GetGemCount();
    EXPECT_TRUE(is.fee || before.coins == begun.coins);
    is.tires = asked.count(game_start) > tired;
    is.waits = LastMatch::paid_before(id()) && !LastMatch::was_over();
    is.may_be_friends = GameOver_C::instance->matchSummary->AddFriendButtonCheck();
    const int won = UserPropertiesAnalyticsManager::userProperties.total_matches_won;
    is_won();
    const Purse after = phone();
    is.coins = after.coins - begun.coins, is.trophies = after.trophies - begun.trophies;
    is.bags = after.bags - begun.bags;
    is.counts = UserPropertiesAnalyticsManager::userProperties.total_matches_won > won;
    the_ways().to_menu();
    run(3s);
    EXPECT_EQ(held().Coins, phone().coins) << "the server's balance";
    return is;
  }
};

}  // namespace

TEST_F(WaysIntoAMatch, DoNotDependOnTheLastMatch) {
  order("trophies=700");
  sign_in();
  hand_out_player_information(*ask(2, 8, {}).Message);
  run(8s);
  Friends::ask();
  XpManager::currentXpLevelIndex = 1;
  const auto& arenas = DataManager::Instance->arenas();
  const int gems = SuperOverData::price(), first = arenas.GetVictoryCoins(0),
            pays = arenas.GetVictoryCoins(PlayerDataInfo::GetUserArenalevel());
  ASSERT_TRUE(gems > 0 && pays > first);
  constexpr bool yes = true;
  const Comes victory{.waits = yes, .coins = pays, .trophies = 30, .bags = 1, .counts = yes, .may_be_friends = yes};
  auto paid_for = victory;
  paid_for.fee = paid_for.tires = yes;
  const std::vector<Way> all{
      {"PLAY", [&] { run_step("match online"), opponent_is_found(); }, paid_for},
      {"between countries", [&] { CountryMode_C::instance->OnClickCountryMode(), opponent_is_found(); }, paid_for},
      {"a return to the match",
       [&] {
         LastMatch::begins(id(), 45), LastMatch::first_ball();
         go_back_into_match(false), opponent_is_found();
       },
       victory},
      {"a rematch",
       [&] { run_step("match online"), opponent_is_found(), run(1s), plays_again(); },
       {.waits = yes, .trophies = 30, .may_be_friends = yes}},
      {"a friend from the list",
       [&] { SocialHub_M::StartplayWithFriend("77$3"), opponent_is_found(); },
       {.tires = yes, .waits = yes}},
      {"a friend by link",
       [&] { FirebaseDynamicLink_C::instance->OnCheckPlaywithfriend(true), opponent_is_found(); },
       {.tires = yes, .waits = yes, .may_be_friends = yes}},
      {"the first match",
       [&] {
         PlayerStats2::GetPlayerStats() = {}, PlayerDataInfo::SetHasPlayerMatchAfterOnboarding(false);
         Dashboard_C::instance->StartGame(), match_stands();
       },
       {.tires = yes, .coins = first, .trophies = 31, .bags = 1, .counts = yes}},
      {"PRACTICE", [&] { Dashboard_C::instance->HandleOfflineStartGame(), match_stands(); }, {}},
      {"a free super over",
       [&] { SuperOverButton_C::instance->StartFreeSuperOver(), match_stands(); },
       {.coins = 7 * 10}},
      {"a paid super over",
       [&] { SuperOverButton_C::instance->StartPaidSuperOver(), match_stands(); },
       {.gems = gems, .coins = 7 * 50}},
      {"a lesson", [&] { learns(); }, {}},
  };
  const auto is_as_laid_down = [&](const Way& way, const char* before) {
    EXPECT_EQ(play(way).said(), way.comes.said()) << way.what << ", after " << before;
    return way.what;
  };
  const char* last = "the start";
  for (auto one = all.begin(); one != all.end(); ++one) {  // each way follows each other way once
    last = is_as_laid_down(*one, last);
    for (auto other = one + 1; other != all.end(); ++other)
      last = is_as_laid_down(*one, last), last = is_as_laid_down(*other, last);
  }
  is_as_laid_down(all.front(), last);
}

}  // namespace game
