// When a match has to wait for somebody: what is late, how long he has, and who wins if he doesn't come.
#include <gmock/gmock.h>

#include "game/batting/batting_m.hpp"
#include "game/net/backend/palvenor_network_manager.hpp"
#include "game/net/gameserver/game_cycle_timer.hpp"
#include "game/net/gameserver/palv_game_wrapper_api.hpp"
#include "game/net/gameserver/reconnect_popup.hpp"
#include "tests/game/game_test.hpp"

namespace {

struct WaitingMatch : GameTest {
  Ref<PalvGameWrapperApi> facade = spawn("facade")->add<PalvGameWrapperApi>();
  Ref<PalvenorNetworkManager> links = spawn("links")->add<PalvenorNetworkManager>();
  ReConnectManager& manager = *links->reConnectManager;
  WaitingMatch() {
    load_scene("match/waiting", Over::others);
    world.run(20ms);
    begin();
  }
  void begin() {
    facade->CreateGameClient();
    facade->SetIsGameOver(false);
    manager.ResetMatchStatus();
  }
  ReconnectPopup& popups() { return *ReconnectPopup::Instance; }
};

TEST_F(WaitingMatch, WhoStaysAwayLoses) {
  for (const bool opponent : {false, true}) {
    begin();
    if (opponent)
      popups().EnableReconnectPopupOpponent(manager.opponentdisconnectedMessage, WATING_FOR_OPPONET_RECONNECT);
    else popups().EnableReconnectPopupUser(manager.userdisconnectedMessage, USER_DISCONNECTED);
    EXPECT_EQ(time_scale(), 0);
    manager.reconnect = spawn("Connecting");
    world.run(44s);
    EXPECT_FALSE(manager.IsGameOverByDisconnected);
    world.run(opponent ? 6s : 2s);  // the server is asked first whether he is really away
    EXPECT_TRUE(manager.IsGameOverByDisconnected);
    EXPECT_EQ(manager.IsPlayerWonByDisconnected, opponent);
    EXPECT_EQ(time_scale(), 1);
    EXPECT_FALSE(manager.reconnect->active()) << "nothing lies over the result";
    manager.HandletimeOutComplete(!opponent);
    EXPECT_EQ(manager.IsPlayerWonByDisconnected, opponent) << "a match ends once";
    world.run(4s);
  }
}

TEST_F(WaitingMatch, ABallThatHangsInTheAirWaitsOnForItsShot) {
  auto batting = spawn("Batting")->add<Batting_M>();
  batting->waits_for_shot = true;
  popups().EnableReconnectPopupOpponent(manager.opponentdisconnectedMessage, WATING_FOR_OPPONET_RECONNECT);
  for (const char* when : {"as he is back", "as that is said again"}) {
    popups().DisableReconnectPopupPublic(ReconnectPopupMode::OPPONENT, false);
    EXPECT_EQ(time_scale(), 0) << when;
  }
  popups().EnableReconnectPopupOpponent(manager.opponentdisconnectedMessage, WATING_FOR_OPPONET_RECONNECT);
  manager.CancelAllToken();
  EXPECT_EQ(time_scale(), 1) << "a new ball begins";
}

TEST_F(WaitingMatch, AnAbsenceIsTakenOffTheTimeOfTheWholeMatch) {
  popups().EnableReconnectPopupUser(manager.userdisconnectedMessage, USER_DISCONNECTED);
  world.run(30500ms);
  popups().DisableReconnectPopupPublic(ReconnectPopupMode::USER, false);
  EXPECT_EQ(facade->GetUserRemainingTime(), 15);
  popups().DisableReconnectPopupPublic(ReconnectPopupMode::USER, false);
  EXPECT_EQ(facade->GetUserRemainingTime(), 15) << "as every both-ready message does";

  // He leaves the game for four seconds: they count once.
  popups().EnableReconnectPopupUser(manager.userReconnectingMessage, USER_TRYING_TO_RECONNCT);
  world.signal(World::Signal::paused);
  world.run(4s);
  world.signal(World::Signal::resumed);
  manager.UpdateUserRemainingTime(-4);
  popups().HandletimerEnableOnMaximize(0);
  world.run(20ms);
  popups().DisableReconnectPopupPublic(ReconnectPopupMode::USER, false);
  EXPECT_EQ(facade->GetUserRemainingTime(), 11);
  manager.UpdateUserRemainingTime(4);

  popups().EnableReconnectPopupUser(manager.userdisconnectedMessage, USER_DISCONNECTED);
  world.run(16s);
  EXPECT_TRUE(manager.IsGameOverByDisconnected);
}

TEST_F(WaitingMatch, APauseDoesntShortenTheBall) {
  GameCycleTimer& timer = *GameCycleTimer::instance;
  facade->playerIfnormation.IsOpponentBot = true;
  timer.EnableTimer(0);
  world.run(1300ms + 7500ms);
  EXPECT_EQ(timer.TotalRemainingTime, 33);
  timer.ProcessPauseGameCycle();
  world.run(20s);
  timer.ProcessResumeCycle();
  world.run(2s);
  EXPECT_NEAR(timer.TotalRemainingTime, 31, 2);

  timer.EnableTimer(0);
  timer.ResetData();
  world.run(3s);
  EXPECT_FALSE(GameCycleTimer::isWaitTimeEnable) << "no countdown outlives its match";
}

TEST_F(WaitingMatch, AMinimisedGameStandsStill) {
  const auto frame = now().frame;
  world.signal(World::Signal::paused);
  world.run(10s);
  EXPECT_EQ(now().frame, frame + 1) << "the last one keeps what the game still did";
  world.signal(World::Signal::resumed);
  world.run(10ms);
  EXPECT_EQ(now().frame, frame + 2);
}

}  // namespace
