// Kit bags and the lucky wheel in the menu, against a master server made of answers.
#include "game/characters/character_system4_data.hpp"
#include "game/characters/player_customization_data.hpp"
#include "game/characters/player_roster2.hpp"
#include "game/economy/resource_checker_c.hpp"
#include "game/net/backend/request_callback.hpp"
#include "game/rewards/chest_c.hpp"
#include "game/rewards/chest_reward_claim_c.hpp"
#include "game/rewards/chest_slots_c.hpp"
#include "game/rewards/spin_wheel_c.hpp"
#include "game/start/data_manager.hpp"
#include "tests/game/ui/menu.hpp"

namespace {

struct Rewards : Menu {
  records::OpenChestReward next;
  void serve() {
    ApiConfig::SetOnSendingMessage([this](const Message& message) {
      const auto request = records::read_proto<records::GatewayRequest>(message.Mesage).value();
      if (request.EventID == 25)
        later({.RequestId = message.RequestId, .MessageString = write_json(next), .Status = true});
    });
  }
  Task<> later(records::GatewayResponse reply) {
    co_await delay(50ms);
    MessageHandler::InvokeMessageReceived(records::write_proto(reply));
  }
  // The rarest stands first, as the server sends them.
  void fill(int type, int arena) {
    const auto& reward = DataManager::Instance->dataForGacha->GetChestReward(type, arena);
    next = {std::to_string(reward[0]), std::to_string(reward[1]), {}, {}};
    for (int rarity : {3, 1, 0}) {
      int id = random_int(0, 80);
      while (int(CharacterSystem4_Data::GetCharacterRarity(id)) != rarity) id = (id + 1) % 80;
      next.characterIds.push_back(std::to_string(id)), next.freeCardCount.push_back(random_int(1, 9));
    }
  }
};

TEST_F(Rewards, ABagShowsWhatTheAccountHasWonTheBestLast) {
  player("700", "1000");
  auto& roster = PlayerRoster2::instance();
  for (int i = 0; i < 27; ++i) {
    const int type = i % 9;
    fill(type, 3);
    const auto coins = ResourceChecker_C::GetCoinCount();
    const int gems = ResourceChecker_C::GetGemCount();
    serve();
    ChestSlots_C::RequestSpecialChestOpen(std::to_string(type));
    run(200ms);
    ASSERT_TRUE(pop_up("ChestRewardClaim"));
    EXPECT_EQ(ResourceChecker_C::GetCoinCount() - coins, std::stoi(next.coins));
    EXPECT_EQ(ResourceChecker_C::GetGemCount() - gems, std::stoi(next.gems));

    std::vector<std::string> seen;
    std::string left;
    for (int taps = 0; taps < 300 && pop_up("ChestRewardClaim"); ++taps) {
      ChestRewardClaim_C::instance->ClaimReward();
      run(std::chrono::milliseconds(random_int(10, 1500)));
      if (!pop_up("ChestRewardClaim")) break;
      auto& bag = *ChestRewardClaim_C::instance;
      if (bag.rewardName->node().active() && (seen.empty() || seen.back() != bag.rewardName->text))
        seen.push_back(bag.rewardName->text);
      left = bag.rewardCountText->text;
    }
    EXPECT_EQ(left, "0");
    ASSERT_EQ(seen.size(), next.characterIds.size() + 1 + (next.gems != "0")) << "chest " << i;
    EXPECT_EQ(seen.front(), "Coins");
    const int best = std::stoi(next.characterIds.front());
    EXPECT_EQ(seen.back(), PlayerCustomizationData::instance().GetPlayerName(best));
    for (auto& id : next.characterIds) EXPECT_TRUE(roster.GetIsCharacterUnlocked(std::stoi(id)));
  }
}

// A server with four slots that leaves requests unanswered, or answers that get lost on their way.
struct Slots : Rewards {
  records::ChestInfo slots{"-1", {"-1", "-1", "-1", "-1"}, {"-1", "-1", "-1", "-1"}, {"-1", "-1", "-1", "-1"}};
  std::multiset<int> unheard, unanswered;  // events
  void put(int slot, int type, const std::string& opens_at) {
    const auto at = std::size_t(slot);
    slots.chestIndexArray[at] = std::to_string(type), slots.chestOpenTimeArray[at] = opens_at;
    slots.arenaIndexArray[at] = type < 0 ? "-1" : "1";
  }
  void serve() {
    ApiConfig::SetOnSendingMessage([this](const Message& message) {
      MessageHandler::WaitForMessageTimeout(message);
      const int event = records::read_proto<records::GatewayRequest>(message.Mesage).value().EventID;
      if (event < 21 || event > 24 || unheard.extract(event)) return;
      const auto first = std::ranges::find(slots.chestIndexArray, event == 22 ? "-1" : "8");
      if (event == 22) put(int(first - slots.chestIndexArray.begin()), 1, "-1");
      if (event == 24) put(int(first - slots.chestIndexArray.begin()), -1, "-1");
      if (!unanswered.extract(event))
        later({.RequestId = message.RequestId, .MessageString = write_json(slots), .Status = true});
    });
  }
};

TEST_F(Slots, AVictoryWhoseAnswerGetsLostBringsOneChest) {
  player("700", "1000");
  serve();
  ChestSlots_C::RequestChestSlot();
  run(1s);
  int chests = 0;
  for (auto* lost : {&unheard, &unanswered}) {
    lost->insert(22);
    ChestSlots_C::RequestRewardChestOnGameOver("-1");
    run(20s);
    EXPECT_EQ(ChestSlots_C::Chests.size(), ++chests) << "seen without leaving the dashboard";
    EXPECT_EQ(std::ranges::count(slots.chestIndexArray, "1"), chests);
  }
}

TEST_F(Slots, ALostAnswerToTheFirstOpeningFreesTheMenu) {
  player("20", "1000");
  put(0, 8, "0");
  serve();
  ChestSlots_C::RequestChestSlot();
  run(1s);
  const auto blocker = ChestSlots_C::instance->chestClickBlocker;
  ASSERT_TRUE(blocker->shown());
  unanswered.insert(24);
  ChestSlots_C::Chests.front()->ClaimReward();
  run(12s);
  EXPECT_TRUE(ChestSlots_C::Chests.empty());
  EXPECT_FALSE(blocker->shown());
}

TEST_F(Rewards, TheWheelOfABeginnerBringsSmallPrizes) {
  player("100", "1000");
  auto& wheel = *SpinWheel_C::instance;
  wheel.GetFortuneWheelData(0);
  std::map<std::string, int> drawn;
  for (int i = 0; i < 1000; ++i) {
    wheel.CalculateRewardAndStopAngleFromProbablity();
    const auto slice = std::size_t(wheel.slice());
    ++drawn[std::to_string(wheel.rewardAmounts[slice]) + (wheel.rewardType[slice] ? " gems" : " coins")];
  }
  EXPECT_NEAR(drawn["75 coins"], 400, 60);
  EXPECT_FALSE(drawn.contains("7500 coins"));
  EXPECT_FALSE(drawn.contains("10 gems"));
}

}  // namespace
