// The texts of the screens. All values of a screen differ, so that none can take another's place unnoticed.
#include "engine/script/script.hpp"
#include "game/app/start/player_information.hpp"
#include "game/club/roster/roster.hpp"
#include "game/core/game_constants.hpp"
#include "game/match/flow/match_starter.hpp"
#include "game/match/score/game_logic_cricket.hpp"
#include "game/match/screens/game_over_c.hpp"
#include "game/match/screens/game_over_rewards_c.hpp"
#include "game/match/screens/innings_manager_c.hpp"
#include "game/match/screens/innings_start_c.hpp"
#include "game/match/screens/player_info_holder_m.hpp"
#include "game/match/screens/player_selection_c.hpp"
#include "game/match/screens/rematch_c.hpp"
#include "game/match/screens/screen_transition_c.hpp"
#include "game/menu/cards/card_in_list.hpp"
#include "game/menu/cards/upgrade_screen.hpp"
#include "game/menu/home/main_menu_c.hpp"
#include "game/menu/line_up/tactics_c.hpp"
#include "game/menu/progress/quest_manager.hpp"
#include "game/menu/rewards/chest_c.hpp"
#include "game/menu/rewards/chest_slots_c.hpp"
#include "game/menu/rewards/daily_rewards_c.hpp"
#include "game/menu/social/profile_holder_c.hpp"
#include "game/pitch/bowling/present_delivery.hpp"
#include "game/pitch/context/match_context.hpp"
#include "game/pitch/stadium/camera_controller.hpp"
#include "tests/game/menu/served_menu.hpp"
#include "tests/game/visible_content.hpp"

namespace game {

namespace {

// Opens the game's screens one after another and compares all that is visible on each with one
// expected line of words and picture names. Each test first fills the account or the match with
// known values, then walks through a table whose entries open a screen and return its node. The
// loop lets game time pass before it reads the node, and tidies up before the next entry. Entries
// run in table order on one shared game, so in the match test a later entry may rely on what an
// earlier one left behind.
struct Screens : ServedMenu {
  Screens() : ServedMenu("InitScene") {}
  static Ref<Node> open_screen(void (NavigationManager::*open)(), const char* screen) {
    (NavigationManager::instance.get()->*open)();
    return find_element(screen);
  }
  static Ref<Node> card(int character) {
    // The character must be among these cards, because the search result is used without a test
    // for the end of the list.
    auto& cards = CharacterUpgradeManager::instance->allCharChards;
    return &(*std::ranges::find(cards, character, [](auto& card) { return card->charId; }))->node();
  }
  static Ref<Node> page(int character) {
    // Only character 38 gets true for the last but one argument. The table uses 38 as the
    // character that can be upgraded and 2 as the locked one.
    NavigationManager::instance->GoToCharCardExpanded(character, "", true, {}, true, character == 38, true);
    return find_pop_up("CharCardExpanded");
  }
};

// One row of a table: the name printed when a check fails, the action that brings the screen up
// and returns the node to read, and the expected text. In that text, names in square brackets
// stand for pictures and the rest is written on the screen. The action runs only when the loop
// reaches its row, not when the table is built.
struct Screen {
  const char* what;
  std::function<Ref<Node>()> open;
  const char* content;
};

}  // namespace

TEST_F(Screens, ShowTheAccountInTheMenu) {
  sign_in();
  // The second account has to exist before the player's own order below can name it as a friend.
  // It gets ID 2, which the entry "another player" relies on, as the player has ID 1.
  const int other = server->accounts.sign_in("other", "", server->utc());
  server::run_order(*server, "account " + std::to_string(other) + " name=Zara country=NZ level=4");
  run_account_order("name=Anna country=AU trophies=420 coins=1234 gems=56 level=2 friends=" + std::to_string(other));
  // A quest is given as slot, kind, goal and progress: 0,2,9,3 appears as "Hit 9 Sixes 3/9". Quest
  // 1 has 5 of 5 and so offers COLLECT, and as the only finished one it makes the Mega Quest read
  // 1/4. The bag in slot 0 has no timer running, while the one in slot 2 has 7200 s left.
  run_account_order(
      "quest=0,2,9,3 quest=1,8,5,5 quest=2,15,4,1 quest=3,19,6,2 chest=0,GOLD,-1 chest=2,SILVER,7200 daily=4,3600");
  // The numbers lie at or between badge steps, so that both the earned and the next badge are
  // checked. A highest score of 34 has passed 30, which is badge 6, and the next one is badge 7 at
  // 35.
  run_account_order(
      "career=TotalMatchPlayed:21,TotalWins:13,HighestScore:34,TotalRuns:310,TotalWickets:17,WinStreak:5");
  // These two are the characters of the quests set below. Both are outside the line-up, which is
  // why their quests say "On the bench".
  for (const char* bench_character : {"24", "55"})
    PlayerRoster2::instance().UpdateCharacterCardOnChestClaim(bench_character, 0, 5);
  // Levels count from 0 here, so 3 is shown as Level 4. With 190 cards where 20 are needed, the
  // card reads 190/20 and offers the upgrade.
  PlayerRoster2::instance().UpdateCharacterCardOnChestClaim("38", 190, 3);
  PlayerDataInfo::AssignPurchasingItemInfo(
      records::read_proto<records::ProtoInventoryItems>(run_request(2, 9, {}).Message)->purchasingItem);
  // Asked for only after the orders above, so that the answer can carry the values they set into
  // the client.
  distribute_player_information(*run_request(2, 8, {}).Message);
  run(8s);
  // The epoch is long past, so the gift is due at once and the home screen counts GIFT 1. Days
  // count from 0 as well: 4 is the fifth day, and the screen lists Day 6 and Day 7 as still
  // locked.
  DailyRewards_C::SetDailyRewardSuccess(DateTime::epoch(), 4);
  QuestManager::battingCharacterId = 24;
  QuestManager::bowlingCharacterId = 55;
  PlayerDataInfo::SetHasPlayerMatchAfterOnboarding(true);
  ProfileHolder_C::instance->Init();
  ProfileHolder_C::instance->UpdateProfileHolderLocally();
  // The dashboard comes after the account, the quests and the profile are filled in, and then gets
  // 3 s to settle before the first entry reads it.
  Dashboard_C::instance->ShowDashboard();
  run(3s);
  using Navigation = NavigationManager;
  // The clock has moved on during the setup, so the silver bag's 7200 s read 1H 59M rather than
  // two full hours. Opening a bag early costs 6 gems an hour: 48 for the gold bag's 8 hours and 12
  // for the silver one. A longer wait before the first entry can change the times shown.
  const Screen screens[]{
      {"home",
       [] {
         Dashboard_C::instance->SetRankChanges(1);
         return find_element("DashboardPanel/Content");
       },
       "Arena 2 120/300 [tile_gold] [quest_ready] QUESTS 1/4 [tile_gold] GIFT 1 [tile_gold] WHEEL 1 "
       "[bag_trainer] PACK [power_cards] 3H 59M Players stay fit RANKS [rank_2] SUPER OVER [tile_gold] UPGRADE "
       "[upgrade] 2 PRACTICE PLAY PLAY [coin] 60 FRIENDS Your ID : 1 [gem] 48 [bag_gold] 8H0M GOLD WIN A MATCH [gem] "
       "12 [bag_silver] 1H 59M -10M SILVER WIN A MATCH"},
      {"the player", [] { return &ProfileHolder_C::instance->node(); },
       "[xp_badge_2] [emblem_0] [flag_AU] Beginner Anna 0/100 [xp_badge_3] 3 GUEST"},
      {"quests", [] { return open_screen(&Navigation::GoToQuestScreen, "Quests"); },
       "QUESTS End in 19H 59M [role_0] Batting Quest Hit 9 Sixes 3/9 [coin] x22 [role_1] Bowling Quest Take a total of "
       "5 Wickets [coin] x22 COLLECT [card_epic] [portrait_24] [role_0] Lucan Frost 20 On the bench Batsman Quest "
       "Score "
       "4 Runs with Lucan Frost 1/4 [gem] x2 [card_epic] [portrait_55] [role_1] Cyrus Blaine 20 On the bench Bowler "
       "Quest Take 6 Wickets with Cyrus Blaine 2/6 [gem] x2 [bag_gold] Mega Quest Finish all four quests 1/4 "
       "[bag_gold] "
       "GOLD BACK"},
      {"daily reward", [] { return open_screen(&Navigation::GoToDailyRewards, "DailyReward"); },
       "DAILY REWARD A free kit bag every day TAKE IT [bag_free] [coin] Collect Reward COINS [bag_free] Day 6 "
       "CHARACTERS "
       "[lock] [bag_free] [coin] Day 7 COINS [lock] BACK"},
      {"wheel", [] { return open_screen(&Navigation::GoToSpinWheel, "SpinWheel"); },
       "LUCKY WHEEL [gem] 5 [coin] 75 [coin] 100 [coin] 500 [coin] 1000 [coin] 2500 [coin] 5000 [coin] 7500 [gem] 10 "
       "[coin] 25K [coin] 50K [gem] 15 Free! SPIN x2 BACK"},
      {"friends", [] { return open_screen(&Navigation::OpenFriendsListPopUp, "FriendsList"); },
       "FRIENDS YOUR ID : 1 [tab_open] FRIENDS INVITE COMMUNITY Know a friend's ID? 1 [xp_badge_2] [emblem_0] "
       "[flag_NZ] Zara AMATEUR AWAY A friend's ID ADD BACK"},
      {"super over", [] { return open_screen(&Navigation::GoToSuperOverPopup, "SuperOver"); },
       "SUPER OVER Six balls. Every run pays. RUNS X 25 =  [coin] FREE Super Over PAID 5 times the coins [gem] 25 "
       "BACK"},
      {"profile",
       [] {
         NavigationManager::instance->GoToExpandedProfile("");
         return find_element("ProfileExpanded");
       },
       "[xp_badge_2] [emblem_0] [flag_AU] ANNA Beginner [xp_badge_3] 3 0/100 [tab_open] CARD ARENA CAREER "
       "[card_legendary] [xp_badge_2] [emblem_0] [flag_AU] ANNA Beginner [badge_high_score_6] 34 Top score "
       "[badge_total_runs_4] 310 Runs [badge_total_wickets_2] 17 Wickets [badge_win_streak_4] 5 Win streak SHARE Your "
       "next badges ALL [badge_high_score_7] 35 Top score [badge_total_runs_5] 500 Runs [badge_total_wickets_3] 20 "
       "Wickets [badge_win_streak_5] 6 Win streak BACK"},
      {"a bag",
       [] {
         // Slot 0 holds the gold bag without a running timer, so the pop-up still names the full 8
         // hours and the full price of 48 gems.
         ChestSlots_C::chest_in_slot(0)->ShowRewardTypePopup();
         return find_pop_up("ChestRewardType");
       },
       "GOLD Kit [bag_gold] ARENA 2 TAKES  8H [coin] 75 - 80 12 - 14 OPEN NOW [gem] 48 X"},
      {"settings", [] { return open_screen(&Navigation::GoToSettings, "SettingsHolder"); },
       "SETTINGS Name Anna FREE Sound [switch_on] Special effects [switch_on] Language English Picture quality HIGH "
       "Recovery reminders [switch_on] Reward reminders [switch_on] Country, found automatically Current: India Update "
       "Account Signing in restarts the game Sign In Social network Sign In Play the tutorial Start Community Photos "
       "Rate us Privacy Contact us Support Credits Version 1.0.0 Your Player ID : 1 BACK"},
      {"badges", [] { return open_screen(&Navigation::GoToBadgeHolder, "BadgeHolder"); },
       "BADGES [tab_open] [badge_high_score_10] High score [badge_total_runs_10] Runs [badge_total_wickets_10] Wickets "
       "[badge_win_streak_10] Streaks 6/26 [badge_high_score_1] 5 [badge_high_score_2] 10 [badge_high_score_3] 15 "
       "[badge_high_score_4] 20 [badge_high_score_5] 25 [badge_high_score_6] 30 [badge_high_score_7] NEXT: 35 "
       "[badge_high_score_8] 40 [badge_high_score_9] 45 [badge_high_score_10] 50 [badge_high_score_11] 55 "
       "[badge_high_score_12] 60 [badge_high_score_13] 63 [badge_high_score_14] 66 [badge_high_score_15] 70 "
       "[badge_high_score_16] 73 [badge_high_score_17] 76 [badge_high_score_18] 80 [badge_high_score_19] 83 "
       "[badge_high_score_20] 86 [badge_high_score_21] 90 [badge_high_score_22] 93 [badge_high_score_23] 96 "
       "[badge_high_score_24] 100 [badge_high_score_25] 103 [badge_high_score_26] 107 BACK"},
      {"add a friend", [] { return open_screen(&Navigation::GoToAddAFriend, "AddAFriend"); },
       "ADD A FRIEND A friend's ID ADD YOUR OWN ID 1 SHARE IT BACK"},
      {"leave", [] { return open_screen(&Navigation::GoToExitScreen, "ExitPopup"); },
       "LEAVE THE GAME? Your team will be waiting for you. LEAVE STAY"},
      {"news", [] { return open_screen(&Navigation::OpenpatchNotesPopUp, "PatchNotesPopup"); },
       "Version 1.0.0 Update Patch Notes The game speaks Hindi and Chinese.Your name may be written in any "
       "script.Name, sound and picture: see Settings.Questions? The answers are under Help. Players' group "
       "Players' chat X"},
      {"no coins", [] { return open_screen(&Navigation::OpenOutOfCoinsPopup, "OutOfCoinsPopUp"); },
       "NOT ENOUGH COINS Total Team Budget 60/100 [coin] Need 60 Coins\n To Meet Team Budget GET FREE COINS  5 "
       "Ads Available LATER X"},
      {"the top bar", [] { return find_element("TopBar"); },
       "[xp_badge_2] [emblem_0] [flag_AU] Beginner Anna 0/100 [xp_badge_3] 3 GUEST 420 [coin] 1234 [gem] 56"},
      {"another player",
       [] {
         // The ID must be that of the account created at the start. The name, country and emblem
         // are handed over here, while the 5 beside XP fits the level=4 ordered for her, counted
         // from 0.
         NavigationManager::instance->OpenPlayerStatsExpanded("2", "Zara", 1, 1, "NZ", "friend_list");
         return find_pop_up("PlayerStatsExpanded");
       },
       "[xp_badge_2] [emblem_1] [flag_NZ] Zara AMATEUR [tab_open] PLAYER CAREER [card_legendary] [portrait_36] "
       "[xp_badge_5] 5 XP Runs 0 Wickets 0 Wins 0 [badge_high_score_1] [badge_total_runs_1] [badge_total_wickets_1] "
       "[badge_win_streak_1] X"},
      {"the cards",
       [] {
         // The budget can be checked by hand: seven of the eight cards cost 5 and Percy Dune costs
         // 10, which makes 45 of 100.
         MainMenu_C::instance->GoToInventory();
         return find_element("Tactics");
       },
       "Team Lineup Total Team Budget 45/100 a match 1 [portrait_36] Toby Wren [role_0] Grounded R [coin] 5 2 "
       "[portrait_38] Leo Farrow [role_0] Balanced R [coin] 5 3 [portrait_33] Finn Gale [role_0] Grounded L "
       "[coin] 5 4 [portrait_34] Percy Dune [role_0] Grounded R [coin] 10 5 [portrait_77] Gus Pellow (WK) "
       "[role_2] Balanced R [coin] 5 6 [portrait_63] Chief Ollie [role_1] Spin L [coin] 5 7 [portrait_01] Tavi "
       "Brook [role_1] Spin L [coin] 5 8 [portrait_68] Boss Harlan [role_1] Fast R [coin] 5"},
      {"an upgradable character", [] { return page(38); },
       "Leo Farrow Common [card_common] [role_0] Leo Farrow 5 Level 4 190/20 [card_glow] [upgrade] Rating 34 Level 4 "
       "Cost 5 Upgrade +10XP Matches until a rest: 5 Role Batsman Bats Righty Strokes Balanced Bowls Spin Strong in - "
       "Weak in Fast Bowlers Level 4 > 5     Rating 34 > 36 UPGRADE [coin] 150 X"},
      {"a locked character", [] { return page(2); },
       "Kesh Ardane Legendary [card_legendary] [role_0] Kesh Ardane 35 [lock] Arena 7 Rating 78 Level 9 Cost 35 "
       "Upgrade +250XP Role Batsman Bats Lefty Strokes Aerial Bowls Spin Strong in First Over Weak in - X"},
  };
  for (auto& screen : screens) {
    const auto node = screen.open();
    // ASSERT, because the node is dereferenced below. A screen that doesn't open ends the test
    // here and is named in the message.
    ASSERT_TRUE(node) << screen.what;
    // Texts are read only after the screen has had time to open and fill in.
    run(2s);
    EXPECT_EQ(visible_content(*node), screen.content) << screen.what;
    // Closes pop-ups from the top down until none is left, since one screen may have opened
    // several. The short run lets a closing take effect before the next look; without it the same
    // pop-up could be found again.
    while (top_pop_up()) {
      close_pop_up(top_pop_up()->name);
      run(50ms);
    }
    // Every entry after the first starts from the dashboard, whatever the one before it opened.
    NavigationManager::instance->GoToDashboard();
    run(500ms);
  }
  // The home text names the arena but not its picture, so the picture is checked here. The 420
  // trophies are 300 for reaching Arena 2 plus the 120 shown in 120/300.
  EXPECT_EQ(Dashboard_C::instance->arenaImage->picture, "ui/arena_2");
  NavigationManager::instance->OpenCharUpgradeScreen();
  run(1s);
  // The first entry spells out std::pair, and the second one's braces take their type from it. The
  // two cards show both states in the list: one ready for an upgrade, the other locked until Arena
  // 7.
  for (const auto& [character, content] :
       {std::pair{
            38,
            "[card_common] [portrait_38] [role_0] Leo Farrow 5 Level 4 190/20 [card_glow] [upgrade] [card_common?]"},
        {2, "[card_legendary] [portrait_02?] [role_0] Kesh Ardane 35 [lock] Arena 7 [card_common?]"}})
    EXPECT_EQ(visible_content(*card(character)), content);
  Tactics_C::instance->ShowCard(38);
  run(3s);
  // The selected card has to show the same step, Level 4 > 5, and the same price of 150 coins as
  // the character's own page in the table.
  EXPECT_EQ(
      visible_content(find_any<ChestCharCardSelected_C>()->node()),
      "[card_common] [portrait_38] [role_0] Leo Farrow 5 Level 4 190/20 [card_glow] Level 4 > 5 UPGRADE [coin] 150");
}

TEST_F(Screens, ShowPlayersAndScoreInAMatch) {
  set_player("20", "1000");  // the first arena doesn't introduce the opponent
  run_step("match offline");
  // Loading takes an unknown number of frames, so the loop waits for both the game-over screen's
  // object and the pitch scene. The limit of 3000 frames of 16 ms is 48 s of game time, after
  // which the test fails instead of hanging.
  for (int frame = 0; !GameOver_C::instance || !is_scene_loaded("DevarurADU"); ++frame) {
    ASSERT_LT(frame, 3000) << "the match never began";
    run(16ms);
  }
  run(6s);
  PlayerDataInfo::SetUserName("Anna");
  PlayerDataInfo::SetUserCountry("AU");
  // The opponent's name and country are overwritten once the match has begun, so that the expected
  // texts don't depend on which opponent was found.
  PlayerDataInfo::opponentInfo.name = "Zara";
  PlayerDataInfo::opponentInfo.country = "NZ";
  auto& roster = PlayerRoster2::instance();
  // Different emblems for the two sides, 2 and 5, would reveal it if a screen mixed them up.
  roster.customizationSetting.selectedId.at(CustomizationSetting::Emblems) = 2;
  roster.opponentCustomizationSetting.selectedId.at(CustomizationSetting::Emblems) = 5;
  auto& match = the_match();
  match.player_name = "Anna";
  match.opponent_name = "Zara";
  match.innings = 1;
  // The numbers fit together as in a real chase: 32 to reach, 23 made, 9 to go. Each is different,
  // so a swapped field shows up on the board.
  match.score = 23;
  match.wickets = 2;
  match.target = 32;
  match.runs_required = 9;
  match.balls_left = 7;
  auto& selection = *DevarurAduStarter::instance->playerSelection;
  const auto display = find_any<InningsManager_C>();
  // Changes sides, lets the plates take their places and checks them. The text is the same whoever
  // bats, so only the checks in here can tell a wrong placing. It leaves player_bats as it was
  // passed, and later entries have to set it again if they need another value.
  const auto name_plates = [](bool player_bats) {
    the_match().player_bats = player_bats;
    ScreenTransition_C::OnscreenReady(true);
    const auto names = find_any<PlayerInfoHolder_M>();
    const auto distance_to_batter = [&](const auto& plate) {
      return distance(plate->node().position(), names->batsmanIndicator->position());
    };
    // The player's plate must be the nearer one to the batter exactly when the player bats; one
    // comparison covers both directions.
    EXPECT_EQ(distance_to_batter(names->infoHolder_Player) < distance_to_batter(names->infoHolder_Opponent),
              player_bats);
    for (const auto& plate : {names->infoHolder_Player, names->infoHolder_Opponent}) {
      constexpr float half_width = 168;
      // The plate's middle is measured on the canvas and must keep half a plate's width, 168, from
      // either side. A middle at 160 would cut off the left end of the name.
      const float middle = canvas_position(plate->node().position()).x;
      EXPECT_TRUE(middle > half_width && middle < canvas_size().x - half_width) << "the name isn't cut off";
    }
    return &names->node();
  };
  const Screen screens[]{
      {"the board",
       [&] {
         display->UpdateDisplayForNewInnings();
         return display->scoreBoard;
       },
       "ANN 23-2 ZAR Need 9 Balls left 7"},
      {"the next batter",
       [&] {
         selection.ShowBatsmanSelectionUI();
         return find_element("PlayerSelection");
       },
       "Tap to go on NEXT BATSMAN 6 [card_common] [portrait_33] [role_0] Finn Gale Level 1 [card_glow] [tick] "
       "[card_rare] [portrait_26] [role_0] Wes Tamber Level 3 [card_common] [portrait_77] [role_2] Gus Pellow Level 1 "
       "[card_rare] [portrait_62] [role_1] Baz Ilkan Level 3 [card_rare] [portrait_53] [role_1] Hamish Rook Level 3 "
       "[card_rare] [portrait_71] [role_1] Gil Sandor Level 3 Next Batsman : Finn Gale Left Handed Batsman | Grounded "
       "[card_common] [portrait_36] [role_0] Toby Wren Level 1 OUT! No second chance in this match"},
      {"the next bowler",
       [&] {
         // Bowlers are chosen while the opponent bats. The value stays false for the entry "before
         // the chase", which needs it for "Defend 9 Runs".
         the_match().player_bats = false;
         selection.ShowBowlerSelectionUI();
         return find_element("PlayerSelection");
       },
       "Tap to go on NEXT BOWLER 6 [card_rare] [portrait_53] [role_1] Hamish Rook Level 3 [card_glow] [tick] "
       "[card_rare] [portrait_62] [role_1] Baz Ilkan Level 3 [card_rare] [portrait_26] [role_0] Wes Tamber Level 3 "
       "[card_common] [portrait_33] [role_0] Finn Gale Level 1 [card_common] [portrait_38] [role_0] Leo Farrow Level 1 "
       "[card_common] [portrait_36] [role_0] Toby Wren Level 1 Next Bowler : Hamish Rook Right Handed Bowler | Fast"},
      {"another bowler",
       [&] {
         selection.ShowBowlerSelectionUI();
         // Opens the choice again and picks index 1, the second card, as the index counts from 0.
         // The tick has to move from Hamish Rook to Baz Ilkan while the cards keep their order.
         selection.bowlerSelection->OnNextBowlerSelected(1);
         return find_element("PlayerSelection");
       },
       "Tap to go on NEXT BOWLER 6 [card_rare] [portrait_53] [role_1] Hamish Rook Level 3 [card_rare] [portrait_62] "
       "[role_1] Baz Ilkan Level 3 [card_glow] [tick] [card_rare] [portrait_26] [role_0] Wes Tamber Level 3 "
       "[card_common] [portrait_33] [role_0] Finn Gale Level 1 [card_common] [portrait_38] [role_0] Leo Farrow Level 1 "
       "[card_common] [portrait_36] [role_0] Toby Wren Level 1 Next Bowler : Baz Ilkan Right Handed Bowler | Spin"},
      {"before the chase",
       [] {
         // The first innings' total is one less than the runs required: 9 are needed, so the side
         // that batted made 8.
         InningsStart_C::instance->ShowInningsStartUi();
         return InningsStart_C::instance->inningsStatPanel;
       },
       "[xp_badge_0] [emblem_2] [flag_AU] YOU [xp_badge_0] [emblem_5] [flag_NZ] ZARA [role_1] Defend 9 Runs "
       "You made 8. They need 9"},
      {"before the player's chase",
       [] {
         the_match().player_bats = true;
         // Ten wickets or any other limit, the first innings counts as all out once it has lost
         // MAX_WICKETS. That turns the second sentence into "They're all out for 8".
         GameLogicCricket::currentWickets[0] = PalvenorConfig::MAX_WICKETS;
         InningsStart_C::instance->ShowInningsStartUi();
         return InningsStart_C::instance->inningsStatPanel;
       },
       "[xp_badge_0] [emblem_2] [flag_AU] YOU [xp_badge_0] [emblem_5] [flag_NZ] ZARA [role_0] 9 Runs To Win "
       "They're all out for 8"},
      {"who stands where", [&] { return name_plates(true); }, "[flag_AU] Anna [flag_NZ] Zara"},
      {"the other way round", [&] { return name_plates(false); }, "[flag_AU] Anna [flag_NZ] Zara"},
      {"an opponent is found",
       [&] {
         // Returns the parent, because the words "Game starts in" stand outside the timer's own
         // node. The loop runs 500 ms before reading, so a countdown from 12 has reached 11.
         display->EnableCountDownTimer(12);
         return display->countDownTimer->node().parent();
       },
       "Game starts in 11"},
      {"a surprise ball",
       [&] {
         // Needed again, since the entry "the other way round" left the opponent batting.
         the_match().player_bats = true;
         AllDeliveries2::SetRightySelectedDelivery("10_1_1206");
         display->ShowOpponentdeliveryType();
         return display->opponentDeliveryParent;
       },
       "Wrong 'Un Bends a little: trust the ring!"},
      {"a rematch is offered",
       [&] {
         PalvenorConfig::CAN_PLAY_WITH_VIRTUAL_SERVER = false;
         GameOver_C::instance->gameOverRewards_C->ShowUI(false);
         // Together with the loop's 500 ms, 3.5 s pass before the text is read. The "3s" on the
         // button depends on this wait.
         run(3s);
         return &GameOver_C::instance->gameOverRewards_C->node();
       },
       "REMATCH 3s Tap to go on"},
      {"a bot refuses the rematch",
       [&] {
         // Presses the rematch button of the screen that the entry before has opened, so the two
         // must stay in this order. The extra second leaves time for the bot's refusal to appear.
         GameOver_C::instance->gameOverRewards_C->PlayReMatch();
         run(1s);
         return find_element("Rematch");
       },
       "REMATCH? [xp_badge_0] [emblem_2] [flag_AU] YOU [xp_badge_0] [emblem_5] [flag_NZ] ZARA X YOUR OPPONENT DOESN'T "
       "WANT A REMATCH OK"},
      {"asked for a rematch",
       [] {
         Rematch_C::instance->OpenRematchUIForReceiver();
         return find_element("Rematch");
       },
       "REMATCH? [xp_badge_0] [emblem_2] [flag_AU] YOU [xp_badge_0] [emblem_5] [flag_NZ] ZARA ACCEPT REJECT Not now X"},
      {"waits for an answer",
       [] {
         // Uses the same window as the entry before. The expected text has no ACCEPT or REJECT, so
         // it also proves that the receiver's buttons are gone when the player is the one who
         // asks.
         Rematch_C::instance->OpenRematchUIForSender();
         return find_element("Rematch");
       },
       "REMATCH? [xp_badge_0] [emblem_2] [flag_AU] YOU [xp_badge_0] [emblem_5] [flag_NZ] ZARA Waiting for Zara X"},
  };
  for (auto& screen : screens) {
    const auto node = screen.open();
    ASSERT_TRUE(node) << screen.what;
    run(500ms);
    EXPECT_EQ(visible_content(*node), screen.content) << screen.what;
    const auto names = find_any<PlayerInfoHolder_M>();
    // Checked after every entry, because a screen could disturb the plates. A plate may be missing
    // and is then skipped; otherwise its pin must lie within 1 unit of its parent's origin.
    for (const auto& plate : {names->infoHolder_Player, names->infoHolder_Opponent})
      if (plate) EXPECT_LT(length(plate->pin2->local.position), 1) << "it points at the bowler from the name's edge";
    // Ends a choice of batter or bowler that an entry has opened, so that it doesn't run on into
    // the next one.
    selection.call_off();
  }
  Rematch_C::instance->CloseWaitingMatchMakinUI();
  run(500ms);
  // The window's node still exists after closing, so it is the empty text that shows it is hidden.
  EXPECT_EQ(visible_content(*find_element("Rematch")), "");
}

}  // namespace game
