// Tests each way into a match after each other one: what it costs, and what it earns.
#include <functional>
#include <sstream>
#include <vector>

#include "engine/runtime/scenes.hpp"
#include "engine/script/script.hpp"
#include "game/app/start/automatic_match.hpp"
#include "game/app/start/player_information.hpp"
#include "game/club/account/friends.hpp"
#include "game/club/career/career_tables.hpp"
#include "game/club/career/player_career.hpp"
#include "game/club/career/super_over_data.hpp"
#include "game/club/career/xp_manager.hpp"
#include "game/club/reports/user_properties.hpp"
#include "game/core/chosen_match.hpp"
#include "game/core/transitions.hpp"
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

struct MatchEffects {        // for a match that the player wins
  bool charges_fee = false;  // for the team
  int gem_cost = 0;
  bool uses_cards = false;        // uses up a card of each character
  bool waits_for_player = false;  // for a player who leaves it
  int coins = 0, trophies = 0, bags = 0;
  bool is_reported = false;        // as a reported victory
  bool offers_friendship = false;  // offers to add the opponent as a friend

  std::string text() const {
    std::ostringstream out;
    out << (charges_fee ? "costs the fee, " : "costs ") << gem_cost << " gems" << (uses_cards ? ", cards" : "")
        << (waits_for_player ? "; waits" : "") << "; brings " << coins << " coins, " << trophies << " trophies, "
        << bags << " bags" << (is_reported ? ", counts" : "") << (offers_friendship ? ", may be friends" : "");
    return out.str();
  }
};
struct MatchEntry {
  const char* what;
  std::function<void()> enter;
  MatchEffects effects;
};

struct WaysIntoAMatch : Earnings {
  static constexpr int game_start = 96;
  int matches = 0;
  Balance before{};
  std::size_t card_requests_before = 0;

  std::string id() { return "match" + std::to_string(matches); }
  void save_balance() {
    before = phone_balance();
    card_requests_before = requests.count(game_start);
  }
  void confirm_opponent() {
    wait_for_match();
    CricketingEvents::instance->hasRecievedMatchConformation = false;
    auto match = playable_match();
    match.Ms = id();
    CricketingEvents::instance->OnMatchMakingConfomationDoneDone(match);
    PlayerDataInfo::SetOpponentTrophy("700");
    DevarurAduStarter::instance->playLobbyGame = false;  // the practice game is over
  }
  void win_match() {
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
  void win_and_start_rematch() {
    win_match();
    run_account_order("trophies=700");
    PlayerDataInfo::SetUserTrophies("700");
    save_balance();
    CricketingEvents::instance->OnConnectedRematchServer({"true"});
    run(2s);
    wait_for_match();
  }
  void play_lesson() {
    run_step("lesson 0");
    run(2s);
    EXPECT_TRUE(chosen_match() == ChosenMatch()) << "no lesson depends on a match";
    load_scene("InitScene");
    for (int frame = 0; frame < 600 && PalvenorSceneManager::currentSceneMode != MainMenu_Scene; ++frame) run(16ms);
    run(1s);
  }

  MatchEffects play(const MatchEntry& entry) {
    ++matches;
    const std::string trophies = entry.what == std::string("the first match") ? "0" : "700";
    run_account_order("coins=1000 gems=1000 trophies=" + trophies);
    server->accounts.db.run("UPDATE chests SET kind = -1");
    PlayerDataInfo::SetUserCoins("1000");
    PlayerDataInfo::SetUserGems("1000");
    PlayerDataInfo::SetUserTrophies(trophies);
    PlayerDataInfo::SetOpponentTrophy(trophies);
    PlayerDataInfo::SetUserHighestArenaIndex(0);
    PlayerDataInfo::SetUserDailyWinCount(0);
    ChestSlots_C::RequestChestSlot();
    run(500ms);
    save_balance();
    const int fee = PlayerDataInfo::GetCurrentTeamElixir();
    entry.enter();
    run(1s);
    MatchEffects effects;
    if (PalvenorSceneManager::currentSceneMode != DevarurADU_Scene) return effects;
    const Balance balance_at_start = phone_balance();
    effects.charges_fee = before.coins - balance_at_start.coins == fee;
    effects.gem_cost = 1000 - ResourceChecker_C::GetGemCount();
    EXPECT_TRUE(effects.charges_fee || before.coins == balance_at_start.coins);
    effects.uses_cards = requests.count(game_start) > card_requests_before;
    effects.waits_for_player = LastMatch::is(id()) && !LastMatch::was_over();
    effects.offers_friendship = GameOver_C::instance->matchSummary->AddFriendButtonCheck();
    const int victories_before = UserPropertiesAnalyticsManager::userProperties.total_matches_won;
    win_match();
    const Balance after = phone_balance();
    effects.coins = after.coins - balance_at_start.coins;
    effects.trophies = after.trophies - balance_at_start.trophies;
    effects.bags = after.bags - balance_at_start.bags;
    effects.is_reported = UserPropertiesAnalyticsManager::userProperties.total_matches_won > victories_before;
    transitions().load_menu();
    run(3s);
    EXPECT_EQ(server_resources().Coins, phone_balance().coins) << "the server's balance";
    return effects;
  }
};

}  // namespace

TEST_F(WaysIntoAMatch, DoNotDependOnTheLastMatch) {
  run_account_order("trophies=700");
  sign_in();
  distribute_player_information(*run_request(2, 8, {}).Message);
  run(8s);
  Friends::request_list();
  XpManager::currentXpLevelIndex = 1;
  const auto& arenas = DataManager::Instance->arenas();
  const int gems = SuperOverData::price(), first_arena_coins = arenas.GetVictoryCoins(0),
            victory_coins = arenas.GetVictoryCoins(PlayerDataInfo::GetUserArenalevel());
  ASSERT_TRUE(gems > 0 && victory_coins > first_arena_coins);
  constexpr bool yes = true;
  const MatchEffects victory{.waits_for_player = yes,
                             .coins = victory_coins,
                             .trophies = 30,
                             .bags = 1,
                             .is_reported = yes,
                             .offers_friendship = yes};
  auto paid_victory = victory;
  paid_victory.charges_fee = paid_victory.uses_cards = yes;
  const std::vector<MatchEntry> entries{
      {"PLAY",
       [&] {
         run_step("match online");
         confirm_opponent();
       },
       paid_victory},
      {"between countries",
       [&] {
         CountryMode_C::instance->OnClickCountryMode();
         confirm_opponent();
       },
       paid_victory},
      {"a return to the match",
       [&] {
         LastMatch::start(id(), PlayerDataInfo::GetCurrentTeamElixir());
         LastMatch::mark_begun();
         return_to_match(false);
         confirm_opponent();
       },
       victory},
      {"a rematch",
       [&] {
         run_step("match online");
         confirm_opponent();
         run(1s);
         win_and_start_rematch();
       },
       {.waits_for_player = yes, .trophies = 30, .offers_friendship = yes}},
      {"a friend from the list",
       [&] {
         SocialHub_M::StartplayWithFriend("77$3");
         confirm_opponent();
       },
       {.uses_cards = yes, .waits_for_player = yes}},
      {"a friend by link",
       [&] {
         FirebaseDynamicLink_C::instance->OnCheckPlaywithfriend(true);
         confirm_opponent();
       },
       {.uses_cards = yes, .waits_for_player = yes, .offers_friendship = yes}},
      {"the first match",
       [&] {
         PlayerStats2::GetPlayerStats() = {};
         PlayerDataInfo::SetHasPlayerMatchAfterOnboarding(false);
         Dashboard_C::instance->StartGame();
         wait_for_match();
       },
       {.uses_cards = yes, .coins = first_arena_coins, .trophies = 31, .bags = 1, .is_reported = yes}},
      {"PRACTICE",
       [&] {
         Dashboard_C::instance->HandleOfflineStartGame();
         wait_for_match();
       },
       {}},
      {"a free super over",
       [&] {
         SuperOverButton_C::instance->StartFreeSuperOver();
         wait_for_match();
       },
       {.coins = 7 * 10}},
      {"a paid super over",
       [&] {
         SuperOverButton_C::instance->StartPaidSuperOver();
         wait_for_match();
       },
       {.gem_cost = gems, .coins = 7 * 50}},
      {"a lesson", [&] { play_lesson(); }, {}},
  };
  const auto expect_effects = [&](const MatchEntry& entry, const char* before) {
    EXPECT_EQ(play(entry).text(), entry.effects.text()) << entry.what << ", after " << before;
    return entry.what;
  };
  const char* last = "the start";
  for (auto one = entries.begin(); one != entries.end(); ++one) {  // each way follows each other way once
    last = expect_effects(*one, last);
    for (auto other = one + 1; other != entries.end(); ++other) {
      last = expect_effects(*one, last);
      last = expect_effects(*other, last);
    }
  }
  expect_effects(entries.front(), last);
}

}  // namespace game
