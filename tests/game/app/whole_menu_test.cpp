// The menu inside the whole program.
#include <gmock/gmock.h>

#include "engine/audio/audio.hpp"
#include "engine/script/script.hpp"
#include "engine/ui/views.hpp"
#include "game/app/harness/auto_player.hpp"
#include "game/club/account/device_sign_in.hpp"
#include "game/club/money/coins_and_gems.hpp"
#include "game/club/reports/generic_ad_manager.hpp"
#include "game/club/servers/maintenance.hpp"
#include "game/club/servers/server_clock.hpp"
#include "game/core/device_facts.hpp"
#include "game/match/flow/game_over_m.hpp"
#include "game/menu/pop_ups/review_earned_reward.hpp"
#include "game/menu/pop_ups/settings_holder_c.hpp"
#include "tests/game/menu/menu.hpp"

namespace game {

// Starts the menu fixture from InitScene, so the tests built on it go through the menu, matches,
// sign-in and adverts of one running program.
struct Program : Menu {
  Program() : Menu("InitScene") {}
};

// The pop-up is opened once and the scene mode changes underneath it, so the button has to follow
// the mode while the pop-up is showing, not just when it opens.
TEST_F(Menu, ALostConnectionOffersTheMenuOnlyInAMatch) {
  PalvenorSceneManager::currentSceneMode = DevarurADU_Scene;
  open_pop_up("ForceRestart");
  run(20ms);
  EXPECT_TRUE(is_shown("BackToMenu"));
  PalvenorSceneManager::currentSceneMode = MainMenu_Scene;  // the pop-up stays open on the way to the menu
  run(20ms);
  EXPECT_FALSE(is_shown("BackToMenu"));
}

// Plays four matches in a row without reloading anything between them. Rounds 0 and 2 are left
// early, rounds 1 and 3 run to their end, so both ways back to the menu are taken twice.
TEST_F(Program, TheDashboardIsTheSameAfterEveryMatch) {
  set_player("500", "1000");
  AutoPlayer::start_playing();
  auto wait_for_menu = [&](bool in_menu) {
    // The menu counts as reached only when the match is over and its scene is gone. The cap is
    // 36,000 frames of 16 ms, which is 576 seconds of game time.
    for (int frame = 0; frame < 60 * 600 && (!in_match() && !is_scene_loaded("DevarurADU")) != in_menu; ++frame)
      run(16ms);
    ASSERT_EQ(!in_match(), in_menu);
  };
  // Made up front so that the count taken in round 1 includes it. Otherwise an advert first shown
  // in a later round would look like a leftover.
  interface_layer(Layer::blockers);  // created by the first advert, and kept
  std::size_t objects = 0;
  for (int round = 0; round < 4; ++round) {
    const bool is_played_to_end = round % 2;
    run_step("match offline");
    wait_for_menu(false);
    if (!is_played_to_end) {  // leaves during the practice game
      run(5s);
      GameOver_M::instance->GoToMainMenu();
    }
    // Goes frame by frame, because the menu may appear while the match still counts as running,
    // and in each such frame the MatchMaking view has to cover it.
    for (int frame = 0; frame < 60 * 600 && is_scene_loaded("DevarurADU"); ++frame) {
      run(16ms);
      if (in_match() && is_shown("MainMenuUI")) ASSERT_TRUE(is_view_shown("MatchMaking")) << "the menu isn't ready";
    }
    wait_for_menu(true);
    run(16s);  // up to four badges are announced, one after the other
    EXPECT_EQ(current_screen(), ScreenNames::Dashboard);
    EXPECT_FALSE(is_view_shown("MatchMaking"));
    EXPECT_TRUE(is_shown("DashboardPanel/Content"));
    EXPECT_EQ(text("Coins/Count"), PlayerDataInfo::GetUserCoins());
    EXPECT_EQ(text("Trophies/Count"), PlayerDataInfo::GetUserTrophies());
    // Two samples taken 400 ms apart must differ, which shows that the animation runs again after
    // the match.
    const auto play = find_element("PlayButton");
    const float size = play->local.scale.x;
    run(400ms);
    EXPECT_NE(play->local.scale.x, size) << "the play button no longer pulses";
    // By now both kinds of ending have happened once, so whatever is made once and kept is in the
    // count. Rounds 2 and 3 may not exceed it.
    if (round == 1) objects = every_node().size();
    if (round > 1) EXPECT_LE(every_node().size(), objects) << "objects were left behind";
  }
}

TEST_F(Program, SettingsApplyAtOnce) {
  set_player("500", "1000");
  auto& settings = *SettingsHolder_C::instance;
  // Sound starts switched on, so the first press must give 0 and the second 1.
  for (const int volume : {0, 1}) {
    settings.OnClickToggleSound();
    EXPECT_EQ(audio::effective_volume(), float(volume));
  }

  MaintainenceHandler::maintienceStatusServerInfo.isMaintainenceOn = "0";
  MinimiseTimer::instance->UpdateCurrentServerTime("1700000000");
  using testing::HasSubstr, testing::Not;
  // Checked before the switch as well, so that the missing gift afterwards is due to the switch.
  // The other reminder has to survive it.
  EXPECT_THAT(planned_reminders(), HasSubstr("A gift for you"));
  settings.OnClickRewardNotification();
  EXPECT_THAT(planned_reminders(), AllOf(Not(HasSubstr("A gift for you")), HasSubstr("Your first win is near")));
}

TEST_F(Program, SigningOutNeedsAConfirmation) {
  set_player("500", "1000");
  auto& account = Palvenor::PalvenorAuthentication::startupSignInIinformation;
  account.Init();
  account.SetSignInStatus(Palvenor::SignInAuth::Signin);
  account.SetSignInMode(Palvenor::SignInAuth::GoogleSigninMode);
  int restarts = 0;
  // A counter takes the place of the restart, so the test can go on after the answer Leave.
  transitions().restart = [&](bool) { ++restarts; };
  for (auto* answer : {"Stay", "Leave"}) {
    NavigationManager::instance->GoToSettings();
    SettingsHolder_C::instance->OnClickGoogleLoginButton();
    run(500ms);
    // In the second pass this also proves that Stay, pressed 500 ms earlier, restarted nothing.
    EXPECT_EQ(restarts, 0);
    find_element(std::string("SignIn/Question/") + answer)->get<Button>()->press();
    run(500ms);
  }
  EXPECT_EQ(restarts, 1);
}

TEST_F(Program, OnlyACompleteAdvertPaysItsReward) {
  // The second value is the number of coins, which the checks for 59 rely on.
  set_player("700", "59");
  const double before = now().game;
  const auto show_advert = [] { GenericAdManager::ShowDashboardAd(); };
  const auto coins = [] { return int(ResourceChecker_C::GetCoinCount()); };
  show_advert();
  show_advert();  // an impatient double tap
  run(60s);
  EXPECT_LT(now().game - before, 0.1) << "the game is paused during the advert";
  // Even after its full length the advert pays nothing until its sheet is closed. A single press
  // must then be enough despite the double tap, with time running at normal speed again.
  EXPECT_EQ(coins(), 59);
  find_element("Sheet/Way")->get<Button>()->press();
  run(500ms);
  EXPECT_GT(coins(), 59);
  EXPECT_EQ(time_scale(), 1);

  const int coins_before = coins();
  show_advert();
  run(2s);
  find_element("Sheet/Way")->get<Button>()->press();  // adverts can be closed from the start
  run(500ms);
  EXPECT_EQ(coins(), coins_before);
  EXPECT_EQ(time_scale(), 1);

  // An advert without a reward can be closed, too, and is shown rarely.
  run(30min);
  GenericAdManager::ShowInterstitialAd();
  run(100ms);
  EXPECT_EQ(text("Way/Hint"), "Close");
  // Set by hand while the advert is open, so that the 1 expected below can only come from closing
  // it.
  time_scale(0.5);
  find_element("Sheet/Way")->get<Button>()->press();
  run(100ms);
  EXPECT_EQ(time_scale(), 1) << "the game notices its end";
  // Asked for right after the previous one, so no sheet may appear. After ten more minutes one
  // must appear again.
  GenericAdManager::ShowInterstitialAd();
  run(100ms);
  EXPECT_FALSE(find_element("Sheet/Way"));
  run(10min);
  GenericAdManager::ShowInterstitialAd();
  run(100ms);
  find_element("Sheet/Way")->get<Button>()->press();
  run(100ms);

  Dashboard_C::instance->StartGame();
  ReviewEarnedReward::instance->showAd();
  run(60s);
  // The same rule holds for the review: it is earned on closing the finished advert, not while the
  // advert plays.
  EXPECT_EQ(PalvGlobalVariables::Review_Earned, 0);
  find_element("Sheet/Way")->get<Button>()->press();
  run(500ms);
  EXPECT_EQ(PalvGlobalVariables::Review_Earned, 1);
}

}  // namespace game
