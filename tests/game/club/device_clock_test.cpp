// The server's time and settings, and how the game uses them.
#include "game/club/servers/device_clock.hpp"

#include <gmock/gmock.h>

#include "game/club/servers/link_state.hpp"
#include "game/club/servers/request_callback.hpp"
#include "game/club/servers/server_clock.hpp"
#include "game/club/servers/settings_from_server.hpp"
#include "game/core/game_constants.hpp"
#include "game/core/present_scene.hpp"
#include "game/core/small_helpers.hpp"
#include "game/core/transitions.hpp"
#include "tests/game/game_test.hpp"

namespace game {

namespace {

struct ServerClock : GameTest {
  Ref<MinimiseTimer> timer = spawn("MinimiseTimer")->add<MinimiseTimer>();
  std::vector<std::string> time_request_ids;  // the ids of requests for the time
  ServerClock() {
    ApiConfig::SetOnSendingMessage([this](const Message& message) {
      if (message.EventId == ApiEventID::CURRENT_TIME) time_request_ids.push_back(message.RequestId);
    });
  }
  void minimise_for(RealTime time) {
    world.signal(World::Signal::focus_lost);
    world.signal(World::Signal::paused);
    world.advance_clock(time);
    MinimiseTimer::on_frame_delayed(time);  // doesn't count twice
    world.signal(World::Signal::resumed);
    world.signal(World::Signal::focus_gained);
    world.run(1s);
  }
};

TEST_F(ServerClock, IgnoresTheDevicesClock) {
  EXPECT_EQ(timer->GetCurrentTime().text(), "01/01/0001 00:00:00");
  EXPECT_EQ(server_seconds(), 0) << "or timers that never started would count as running";
  timer->UpdateCurrentServerTime("1700000000");
  world.run(10s);
  world.now.utc += 1h;       // the device's clock is changed
  world.advance_clock(50s);  // the machine sleeps
  EXPECT_EQ(timer->GetUtcTimeInSecond(), 1700000060);
  EXPECT_EQ(timer->GetElapsedDays(1700000060 - 86399), 0);
  EXPECT_EQ(timer->GetElapsedDays(1700000060 - 86400), 1);
}

TEST_F(ServerClock, IsCheckedAfterAnAbsenceInTheMenu) {
  struct Case {
    SceneMode scene;
    bool sharing;
    RealTime away;
    std::size_t requests;
  };
  int restarts = 0;
  const auto restart = std::exchange(transitions().restart, [&](bool) { ++restarts; });
  for (const Case& c : {Case{MainMenu_Scene, false, 599s, 1}, Case{MainMenu_Scene, true, 899s, 0},
                        Case{DevarurADU_Scene, false, 599s, 0}}) {
    SCOPED_TRACE(c.away.count());
    PalvenorSceneManager::currentSceneMode = c.scene;
    LinkState::is_away_on_purpose = c.sharing;
    minimise_for(c.away);
    EXPECT_EQ(std::exchange(time_request_ids, {}).size(), c.requests);
    EXPECT_EQ(timer->currentMinimizeSeconds, std::chrono::duration<double>(c.away).count());
  }
  EXPECT_EQ(timer->minimizedSeconds, 599 + 899 + 599);
  EXPECT_EQ(restarts, 0);

  LinkState::is_away_on_purpose = false;
  PalvenorSceneManager::currentSceneMode = MainMenu_Scene;
  minimise_for(1s);
  const auto time = records::write_proto(records::ProtoCurrentServerTime{1700000000});
  MessageHandler::InvokeMessageReceived(records::write_proto(
      records::GatewayResponse{.RequestId = time_request_ids.back(), .Message = time, .Status = true}));
  EXPECT_EQ(timer->GetUtcTimeInSecond(), 1700000000);

  minimise_for(600s);
  EXPECT_EQ(restarts, 1) << "a long absence restarts the game";
  for (const RealTime slept : {599s, 600s}) MinimiseTimer::on_frame_delayed(slept);
  PalvenorUtils::SetNetworkTypeConnection(-1);
  PalvenorSceneManager::currentSceneMode = DevarurADU_Scene;
  MinimiseTimer::on_frame_delayed(600s);  // in a match
  PalvenorSceneManager::currentSceneMode = MainMenu_Scene;
  MinimiseTimer::on_frame_delayed(600s);
  world.run(5s);
  EXPECT_EQ(restarts, 2) << "nobody played while the machine slept";
  PalvenorUtils::SetNetworkTypeConnection(0);
  world.run(2s);
  EXPECT_EQ(restarts, 3) << "the network is back";
  transitions().restart = restart;
}

TEST_F(ServerClock, KeepsItsOffsetToTheDevice) {
  const int device = ServerTime::GetDeviceUtcTime();
  ServerTime::CalculateDeltatime_GS(device - 5);
  EXPECT_EQ(ServerTime::GetAdjustedTimeUtc_GS(), device - 5);
  for (const char* text : {"2023-11-14T22:13:20Z", "2023-11-15T03:43:20+05:30", "2023-11-14 20:13:20 -02:00"}) {
    ServerTime::ConvertTimeFormatTOUtc(text);
    EXPECT_EQ(ServerTime::gameStartServerTime_MS, 1700000000) << text;
  }
}

TEST_F(ServerClock, DeliversSettingsThatReplaceTheDefaults) {
  using Config = PalvenorConfig;
  PalvenorServerConfig::AssignServerConf({.WMQ_START_DATE = 1700000000,
                                          .ENERGY_SPENT_FOR_STRAIGHT_BALL = (1ll << 32) + 5,
                                          .MAX_OVERS_NORMAL_GAME = 2,
                                          .EXTRA_DATA = R"({"GameRating":"0"})"});
  EXPECT_EQ(Config::MAX_OVERS_NORMAL_GAME, 3);
  world.run(10ms);
  EXPECT_EQ(Config::MAX_OVERS_NORMAL_GAME, 2);
  EXPECT_EQ(Config::ENERGY_SPENT_FOR_STRAIGHT_BALL, 5);
  EXPECT_EQ(Config::WMQ_START_DATE, 1700000000);
  EXPECT_EQ(Config::RECOVERY_COST_GEMS, 0);
  EXPECT_FALSE(Config::ENABLE_RATING);
  PalvenorServerConfig::AssignServerConf({.EXTRA_DATA = R"({"GameRating":"1"})"});
  PalvenorServerConfig::AssignServerConf({});
  world.run(10ms);
  EXPECT_TRUE(Config::ENABLE_RATING) << "without the text it stays as it was";
}

}  // namespace

}  // namespace game
