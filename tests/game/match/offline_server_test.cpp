#include "game/match/link/offline_server.hpp"

#include "game/club/career/game_level_data.hpp"
#include "game/match/score/game_logic_cricket.hpp"
#include "tests/game/game_test.hpp"

namespace game {

struct VirtualServer : GameTest {
  Ref<PalvenorVirtualServer> server = spawn("Server")->add<PalvenorVirtualServer>();
  VirtualServer() { spawn("Levels")->add<GameLevelData>(); }
  LevelStruct& level() { return GameLevelData::instance->currenrLevelStruct; }
};

TEST_F(VirtualServer, RejectsIncompleteReadyMessages) {
  EXPECT_TRUE(server->SetReadyDeliveryData("3|1/24/1/7/0:3"));
  EXPECT_EQ(server->ballsfaced, 3);
  EXPECT_EQ(server->currentTeamScore, 24);
  EXPECT_TRUE(server->isPlayerBatting);
  for (auto* broken : {"", "5", "5|", "5|1/2", "x|1/24/1/7/0:3"})
    EXPECT_FALSE(server->SetReadyDeliveryData(broken)) << broken;
  EXPECT_EQ(server->ballsfaced, 3);
}

TEST_F(VirtualServer, ReportsScoreAndTarget) {
  level().levelGameType = LevelGameType::FULL_MATCH;
  GameLogicCricket::currentInnings = 0;
  server->currentOver = 1;
  EXPECT_EQ(server->Get28Data(), "0|0|0|0|-1");
  GameLogicCricket::currentInnings = 1;
  GameLogicCricket::currentScore = {30, 23};
  GameLogicCricket::currentWickets = {0, 1};
  GameLogicCricket::currentTeamBallsFaced = {6, 2};
  server->currentOver = 2;
  EXPECT_EQ(server->Get28Data(), "1|2|23|1|31");
  level().levelGameType = LevelGameType::BATTING;  // in an objective level, the ready message gives the target
  server->SetReadyDeliveryData("0|1/24/1/0/0:0");
  EXPECT_EQ(server->GetTeamWinningScore(), 24);
}

TEST_F(VirtualServer, CountsAtMostThreeOvers) {
  for (int i = 0; i < 5; ++i) server->OnOverStart();
  EXPECT_EQ(server->currentOver, 3);
  auto second = spawn("Second");
  second->add<PalvenorVirtualServer>();
  EXPECT_FALSE(second);
  EXPECT_EQ(PalvenorVirtualServer::instance, server);
}

}  // namespace game
