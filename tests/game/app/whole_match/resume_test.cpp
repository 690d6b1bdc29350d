// A match goes on after a lost connection or a restart of the game.
#include "engine/script/record.hpp"
#include "engine/ui/views.hpp"
#include "game/app/start/automatic_match.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/club/career/game_level_data.hpp"
#include "game/club/reports/user_properties.hpp"
#include "game/club/roster/roster.hpp"
#include "game/core/transitions.hpp"
#include "game/match/flow/cricketing_events.hpp"
#include "game/match/flow/innings_manager_m.hpp"
#include "game/match/flow/last_match.hpp"
#include "game/match/link/game_server_client.hpp"
#include "game/match/link/server_links.hpp"
#include "game/match/score/match_draw_winner_calculator.hpp"
#include "game/match/screens/game_client_dialogs.hpp"
#include "game/pitch/ball/struck_ball_view.hpp"
#include "game/pitch/batting/batting_m.hpp"
#include "game/pitch/bowling/bounce_ring.hpp"
#include "game/pitch/bowling/bowling_swipe_input_handler.hpp"
#include "game/pitch/bowling/run_up_suspense.hpp"
#include "game/pitch/context/match_events.hpp"
#include "game/pitch/fielding/non_striker_controller.hpp"
#include "server/hub/link.hpp"
#include "server/orders.hpp"
#include "tests/game/app/whole_match/whole_match.hpp"

namespace game {

struct RestartedBall : WholeMatch {
  ~RestartedBall() override { end_record(); }  // the match is left during a ball
  void restart_ball_when(const std::function<bool()>& reached) {
    run_step("match offline");
    ASSERT_TRUE(until(reached));
    restart_ball();
  }
  static void restart_ball() {
    InningsManager_M::instance->OnServerBothReadyDeliveryReceivedForOnlineMatch();
    InningsManager_M::instance->BothClientReadyForNextDelivery();
  }
};

TEST_F(RestartedBall, IgnoresItsFirstFlightAndWicket) {
  restart_ball_when([] {
    const auto ball = find_any<Ball3Controller_C>();
    return ball && !the_match().practice() && the_match().result() != wicket && ball->anim->is_in("Flight") &&
           std::abs(ball->anim->progress() - 0.5f) < 0.1f;
  });
  const auto finished_balls = scorer->match.back().results.size();
  world.run(3s);
  EXPECT_EQ(scorer->match.back().results.size(), finished_balls);

  chosen_match().on_this_phone = false;
  DeliveryResult::instance.localDeliveryResult = wicket;
  InningsManager_M::instance->EndOfDelivery();
  restart_ball();
  world.run(2s);
  EXPECT_FALSE(DevarurAduStarter::instance->playerSelection->isSelectingBatsman);
}

TEST_F(RestartedBall, CancelsTheNextOver) {
  restart_ball_when([] {
    const auto view = find_view("DevarurADU", "OverChange_C");
    return view && view->is_shown();
  });
  world.run(4s);
  EXPECT_FALSE(DevarurAduStarter::instance->playerSelection->isSelectingBowler);
}

TEST_F(RestartedBall, WaitsForTheBowlerAgain) {
  restart_ball_when([] {
    return BattingSwipeInputHandler::instance && BattingSwipeInputHandler::instance->is_awaiting_swipe() &&
           !the_match().practice();
  });
  const auto display = find_any<InningsManager_C>();
  world.run(3s);
  EXPECT_TRUE(display->opponentInputParent->active()) << "the last ball's input no longer counts";
  restart_ball();
  world.run(3s);
  EXPECT_FALSE(display->opponentThinkingHolder->active()) << "the bowler has only had three seconds";
  world.run(3s);
  EXPECT_TRUE(display->opponentThinkingHolder->active());
}

TEST_F(RestartedBall, HidesTheRingOfItsFirstRunUp) {
  const auto is_ring_shown = [] {
    const auto help = find_any<BpLengthIndicator>();
    return help && help->bounceIndicatorRing->active();
  };
  restart_ball_when([&] { return is_ring_shown() && !the_match().practice(); });
  EXPECT_FALSE(is_ring_shown());
  EXPECT_EQ(find_any<RunUpSuspense>()->shown->alpha, 0);
}

// If the start is repeated, the game is told twice that a match waits.
TEST_F(WholeMatch, DoesNotResumeAMatchTwice) {
  for (int starts = 0; starts < 2; ++starts) return_to_match(false);
  ASSERT_TRUE(wait_for_match_scene());
  world.run(2s);
  transitions().load_menu();
  ASSERT_TRUE(wait_until_match_scene_is_gone());
  world.run(10s);
  EXPECT_FALSE(is_scene_loaded("DevarurADU"));
}

TEST_F(WholeMatch, DoesNotResumeAFinishedMatch) {
  LastMatch::start("1", 100);
  run_step("match offline");
  ASSERT_TRUE(wait_for_match_scene());
  return_to_match(false);
  LastMatch::mark_over();
  transitions().load_menu();
  ASSERT_TRUE(wait_until_match_scene_is_gone());
  world.run(10s);
  EXPECT_FALSE(is_scene_loaded("DevarurADU"));
}

TEST_F(WholeMatch, ARestartedGameRestoresSidesAndBowlers) {
  run_step("match offline");
  for (int frame = 0; scorer->match.empty(); ++frame) {
    ASSERT_LT(frame, 60 * 100);
    world.step(RealTime(1s) / 60);
  }
  ASSERT_TRUE(the_match().player_bats());
  PalvenorConfig::CAN_PLAY_WITH_VIRTUAL_SERVER = false;
  PalvGameWrapperApi::Instance->AssignMatchInfo({"", "1", "2", true, false, "1"});
  PalvenorNetworkManager::instance->reConnectManager->UpdateGameCycle(true);
  const auto bowlers = PlayerRoster2::instance().teamConfiguration.GetCompleteBowlingOrder();
  CricketingEvents::instance->OnReceivedBothReadyDelivery(
      {.Over = 2,
       .TargetScore = 11,
       .deliveryOutcomeListOfAOver = {4, 10},
       .BatsManIndex = 1,
       .NonStrikerIndex = 2,
       .BowlerIndex = bowlers[1],
       .Batted = {1, 2, 60},
       .Played = {{1, 20, bowlers[0], 4}, {1, 20, bowlers[0], 10}, {1, 20, bowlers[2], 1}}});
  EXPECT_FALSE(the_match().player_bats());
  EXPECT_EQ(find_any<BowlingSwipeInputHandler>()->currentBallNumber, 2) << "the over's third card";
  std::vector<int> offered;
  for (auto& card : DevarurAduStarter::instance->playerSelection->bowlerSelection->PlayersList)
    if (!card->isAlreadyUsed) offered.push_back(card->GetCharId());
  EXPECT_EQ(offered, std::vector(bowlers.begin() + 3, bowlers.end()));
  const auto& figures = PlayerRoster2::instance().characterStats.at(std::size_t(bowlers[0])).pBowlingStats;
  EXPECT_EQ(std::pair(figures.runsConceded, figures.wickets), std::pair(4, 1)) << "the career counts them";
  EXPECT_TRUE(Teams::instance->has_batted(60)) << "or a batter who is out could bat again";
  for (int copies = 0; copies < 2; ++copies) CricketingEvents::instance->OnreceivedDeliveryOutcome({"6", "1", ""});
  EXPECT_EQ(PlayerRoster2::instance().characterStats.at(std::size_t(bowlers[1])).pBowlingStats.runsConceded, 6)
      << "a returning player may get an outcome twice";
  for (const int bowler : {0, 1}) {  // each bowls from another side of the wicket
    PalvenorNetworkManager::instance->reConnectManager->UpdateGameCycle(true);
    CricketingEvents::instance->OnReceivedBothReadyDelivery({.Over = 2,
                                                             .CurrentBallsCompleted = bowler,
                                                             .TargetScore = 11,
                                                             .BatsManIndex = 1,
                                                             .NonStrikerIndex = 2,
                                                             .BowlerIndex = bowler,
                                                             .Played = {{1, 20, bowlers[0], 6}}});
    EXPECT_EQ(the_match().reported_result(), -1) << "the last ball's outcome isn't this one's";
    EXPECT_EQ(the_match().release_point(), bowler + 1);
    EXPECT_EQ(NonStrikerController::instance->nonStrikerEndPoint.x > 0, bowler == 1)
        << "the batters run past the bowler";
  }
  EXPECT_EQ(MatchDrawWinnerCalculator::teamsixes, (std::array{0, 1})) << "this phone has missed a ball";

  GameLevelData::instance->currenrLevelStruct.gamePlayMode = ONLINE;
  const int& conceded = PlayerRoster2::instance().characterStats.at(1).pBowlingStats.runsConceded;
  const int conceded_before = conceded;
  DeliveryResult::instance.localDeliveryResult = 3;
  CricketingEvents::instance->Reset();
  EXPECT_EQ(conceded, conceded_before + 3) << "the ball's outcome got lost";
  records::ResponseBothReadyDelivery ball{
      .Over = 2, .CurrentBallsCompleted = 2, .CurrentScore = 3, .TargetScore = 11, .BatsManIndex = 1, .BowlerIndex = 1};
  PalvenorNetworkManager::instance->reConnectManager->UpdateGameCycle(true);
  CricketingEvents::instance->OnReceivedBothReadyDelivery(ball);
  CricketingEvents::instance->OnRecivegameResult({"0", "0"});
  ball.CurrentScore = 7;
  ball.CurrentBallsCompleted = 3;
  CricketingEvents::instance->OnReceivedBothReadyDelivery(ball);  // not a new ball, but the final score
  EXPECT_EQ(conceded, conceded_before + 3 + 4) << "this phone has missed the last ball";
  EXPECT_EQ(the_match().score(), 7);
}

TEST_F(WholeMatch, ARestartedGameBatsInTheSecondInnings) {
  constexpr struct {
    int balls_played;
    bool against_bot = true;
  } cases[]{{0}, {3}, {0, false}};
  for (const auto& [balls_played, against_bot] : cases) {
    SCOPED_TRACE(std::to_string(balls_played) + (against_bot ? " balls against a bot" : " balls against a person"));
    scorer->match.clear();
    run_step("match offline first=bowl");
    ASSERT_TRUE(until([this] { return !scorer->match.empty(); }));
    PalvenorConfig::CAN_PLAY_WITH_VIRTUAL_SERVER = false;
    PalvGameWrapperApi::Instance->AssignMatchInfo({"", "1", "2", false, against_bot, "2"});
    PalvenorNetworkManager::instance->reConnectManager->UpdateGameCycle(true);
    CricketingEvents::instance->OnReceivedBothReadyDelivery(
        {.CurrentBallsCompleted = balls_played,
         .TargetScore = 11,
         .deliveryOutcomeListOfAOver = std::vector(std::size_t(balls_played), 1),
         .BatsManIndex = 1,
         .NonStrikerIndex = 2});
    EXPECT_EQ(std::ranges::count_if(find_any<InningsManager_C>()->runsEmpty, [](auto& mark) { return !mark->shown(); }),
              balls_played)
        << "the score board shows this over";
    EXPECT_TRUE(scorer->match.back().player_bats);
    EXPECT_TRUE(the_match().player_bats() && Batting_M::instance->isPlayerBatting);
    EXPECT_EQ(the_match().runs_required(), 11);
    if (against_bot)
      EXPECT_TRUE(until([this] { return !scorer->match.back().strikers.empty(); }, 5s)) << "the bot bowls";
    GameOver_M::instance->GoToMainMenu();
    ASSERT_TRUE(wait_until_match_scene_is_gone());
  }
}

TEST_F(WholeOnlineMatch, ARestartedGameHidesTheScoreUntilItIsKnown) {
  server::run_order(*server, "opponent bot");
  PlayerDataInfo::set_trophies_at_stake("-8");  // before the restart
  run_step("match online");
  ASSERT_TRUE(
      until([] { return CricketingEvents::instance && CricketingEvents::instance->HasRecievedMatchConformation(); }));
  EXPECT_FALSE(PlayerDataInfo::has_left_match()) << "the player is back";
  LastMatch::mark_begun();  // before the restart
  const auto is_score_shown = [](bool expected) {
    const auto display = find_any<InningsManager_C>();
    return display && !display->canStartMatch && display->scoreBoard->get<Group>()->covered != expected;
  };
  ASSERT_TRUE(until([&] { return !the_match().practice() && is_score_shown(false); }));
  EXPECT_TRUE(until([&] { return is_score_shown(true); }));
  EXPECT_EQ(UserPropertiesAnalyticsManager::userProperties.total_matches_started, 0) << "counted before the restart";
}

// The game was killed during the match. While it can't join again, the server books a defeat.
TEST_F(WholeOnlineMatch, AReturningPlayerIsToldTheServersResult) {
  server::run_order(*server, "opponent bot");
  for (const char* fault : {"hub 2 drop always", "hub cut 70"}) {
    SCOPED_TRACE(fault);
    run_step("match online");
    ASSERT_TRUE(
        until([] { return CricketingEvents::instance && CricketingEvents::instance->HasRecievedMatchConformation(); }));
    server::run_order(*server, "hub 1 drop always");  // the game's first attempt to join
    server::run_order(*server, fault);
    auto& room = *server->find<server::HubLink>().hub.rooms().back();
    room.first_join(room.id());
    room.on_ready(room.id(), {});
    ASSERT_TRUE(until([&] { return room.has_begun(); }, 5s));
    room.leave(room.id());
    LastMatch::mark_begun();
    auto& recovery = reconnect_manager();
    recovery._matchStatus->has_left_match = true;
    const auto& dialog = GameClientDisconnected::instance->node();
    ASSERT_TRUE(until([&] { return dialog.active() && room.loser(); }, 65s));
    EXPECT_FALSE(recovery._matchStatus->is_over()) << "only the server knows the result";
    server::run_order(*server, "clear");
    EXPECT_TRUE(until([&] { return recovery._matchStatus->is_over(); }, 60s));
    EXPECT_TRUE(recovery.IsGameOverByDisconnected && !recovery.IsPlayerWonByDisconnected);
    EXPECT_FALSE(dialog.active());
    ASSERT_TRUE(wait_until_match_scene_is_gone());
  }
}

TEST_F(WholeOnlineMatch, GoesOnWhenASilentServerAnswersAgain) {
  server::run_order(*server, "opponent bot");
  run_step("match online");
  const auto has_balls = [this](std::size_t count) {
    return !scorer->match.empty() && scorer->match.front().results.size() == count;
  };
  ASSERT_TRUE(until([&] { return has_balls(2); }));
  server::run_order(*server, "hub freeze 200");
  const auto& dialog = GameClientDisconnected::instance->node();
  EXPECT_TRUE(until([&] { return dialog.active(); }, 190s));
  EXPECT_TRUE(until([&] { return has_balls(6); }, 300s));
  EXPECT_FALSE(dialog.active() || scorer->is_over);
}

TEST_F(WholeMatch, TheBatterMayStepAsideOnceTheOpponentIsBack) {
  ASSERT_TRUE(play_two_balls());
  AutoPlayer::stop_playing();
  the_match().can_step = true;
  const auto& buttons = BattingSwipeInputHandler::instance->buttonsParent;
  ASSERT_TRUE(until([&] { return buttons->active(); }));
  auto& link = *PalvGameWrapperApi::Instance;
  link.CreateGameClient();
  link.GetReconnectmanager()->ShowReconnectingWaitForopponent(WATING_FOR_OPPONET_RECONNECT);
  EXPECT_FALSE(buttons->active());
  link.gameserverClient->OnOpponentJoined({});
  EXPECT_TRUE(buttons->active());
  MatchEvents::match_finished(true);
  EXPECT_FALSE(buttons->active());
}

}  // namespace game
