/*
 * Checks the chest cycle, opening times, costs, rewards and upgrade requirements of DataForGacha
 * against fixed numbers, including negative arguments.
 */
#include "records/data_for_gacha.hpp"

#include "tests/game/game_test.hpp"

namespace game {

using records::ChestType, records::DataForGacha;

// googletest builds a new fixture for each test, so no test sees data that another has used.
struct GachaTest : GameTest {
  DataForGacha data;
};

TEST_F(GachaTest, TheCycleOfChestsStartsAgain) {
  // The last index 499 wraps to 0, and so do -1 and 600, which do not continue from a neighbour.
  for (int last : {499, -1, 600}) EXPECT_EQ(data.GetNextChestIndex(last), 0);
  EXPECT_EQ(data.GetNextChestNumber(498), ChestType::LEGENDARY);
  for (auto [step, chest] : {std::pair{500, ChestType::SILVER},
                             {-3, ChestType::SILVER},
                             {100, ChestType::CORVEL},
                             {11, ChestType::MEGA},
                             {3, ChestType::GOLD}})
    EXPECT_EQ(data.GetCurrentChest(step), chest) << step;
}

TEST_F(GachaTest, PricesAndRewards) {
  EXPECT_EQ(data.GetChestTimeToOpen(12), 8);
  EXPECT_EQ(data.GetChestUnlockCost(-5), 0);
  using Reward = DataForGacha::Reward;
  EXPECT_EQ(data.GetChestReward(int(ChestType::LEGENDARY), 3), (Reward{2754, 0, 306}));
  EXPECT_EQ(data.GetChestReward(int(ChestType::TRAINER), 0), (Reward{36, 0, 8}));
  EXPECT_EQ(data.GetChestReward(int(ChestType::GOLD), 20), (Reward{282, 0, 47}));
  EXPECT_EQ(data.GetChestReward(9, 2), (Reward{30, 1, 4}));
  // The two negative results are distinct: -1 and -2 must not be merged.
  EXPECT_EQ(data.GetCardsRequiredForUpgrade(12, 4), -1);
  EXPECT_EQ(data.GetCardsRequiredForUpgrade(3, 4), -2);
  EXPECT_EQ(data.GetCoinsRequiredForUpgrade(8, 3), 5000);
}

}  // namespace game
