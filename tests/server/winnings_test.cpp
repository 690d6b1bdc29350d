// What an account receives: chests, daily rewards and purchases.
#include <map>
#include <numeric>
#include <set>

#include "engine/runtime/random.hpp"
#include "engine/storage/table.hpp"
#include "records/data_for_gacha.hpp"
#include "records/progress.hpp"
#include "server/hub/link.hpp"
#include "server/master/first_side.hpp"
#include "server/matchmaking/link.hpp"
#include "tests/server/master.hpp"

namespace {

struct Winnings : Master {
  const int rid = sign_in("bags").Rid;
  const std::string order_prefix = "account " + std::to_string(rid) + " ";

  template <class T>
  T read_text(int event, Bytes body = {}) {
    const auto answer = ask(5, event, rid, std::move(body));
    EXPECT_TRUE(answer.Status) << answer.ErroMessage.value_or("");
    return rt::read_json<T>(answer.MessageString.value_or("{}"));
  }
  ChestInfo win_match() { return read_text<ChestInfo>(22, write_proto(RequestChestReward{})); }
  GatewayResponse open_chest(int slot, int gems = 0) {
    return ask(5, 24, rid, write_proto(RequestChestOpen{slot, gems}));
  }
  ProtoResources balances() { return read<ProtoResources>(5, 47, rid); }
  std::set<std::string> owned_characters() {
    std::set<std::string> all;
    for (auto& one : read<ProtoInventoryItems>(2, 9, rid).unlockCharacter.unlockedChars) all.insert(*one.cId);
    return all;
  }
  int card_total() {
    int all = 0;
    for (auto& one : read<ProtoInventoryItems>(2, 9, rid).unlockCharacter.unlockedChars)
      all += std::stoi(*one.nOfFreeCard);
    return all;
  }
  void run_account_order(const std::string& order) { server::run_order(*server, order_prefix + order); }
};

TEST_F(Winnings, ChestsFollowTheCycleIntoFreeSlots) {
  EXPECT_THAT(win_match().chestIndexArray, ElementsAre("2", "-1", "-1", "-1"));
  const auto evening = win_match();
  EXPECT_THAT(evening.chestIndexArray, ElementsAre("2", "5", "-1", "-1"));
  EXPECT_THAT(evening.chestOpenTimeArray, ElementsAre("0", "0", "-1", "-1")) << "the first chests are ready";
  EXPECT_TRUE(open_chest(1).Status) << "the first chests open without a wait";
  const auto lesson = win_match();
  EXPECT_THAT(lesson.chestIndexArray, ElementsAre("2", "8", "-1", "-1"));
  EXPECT_EQ(lesson.chestOpenTimeArray[1], "-1") << "the player starts its timer";
  win_match();
  const auto full = win_match();
  EXPECT_THAT(full.chestIndexArray, ElementsAre("2", "8", "2", "1"));
  EXPECT_THAT(full.arenaIndexArray, ElementsAre("1", "1", "1", "1"));
  EXPECT_EQ(win_match().lastChestSeqIndex, "4") << "without a free slot the cycle waits";
  EXPECT_TRUE(open_chest(0).Status);
  run_account_order("cycle=99");
  EXPECT_EQ(win_match().chestIndexArray[0], "6");
}

TEST_F(Winnings, ACompletedCycleDoesNotRepeatTheFirstEvening) {
  win_match();
  run_account_order("chest=0,SILVER,-1 cycle=498");
  for (int i = 0; i < 2; ++i) win_match();
  const auto all = win_match();
  EXPECT_THAT(all.chestIndexArray, ElementsAre("1", "7", "1", "1"));
  EXPECT_THAT(all.chestOpenTimeArray, ElementsAre("-1", "-1", "-1", "-1"));
  EXPECT_EQ(all.lastChestSeqIndex, "1");
}

TEST_F(Winnings, TheDaysFirstVictoryBringsAReadyLargeChest) {
  for (int i = 0; i < 4; ++i) win_match();  // the first evening's chests are fixed
  world.step(std::chrono::hours(23));
  win_match();
  EXPECT_TRUE(open_chest(1).Status) << "this one was large, too";
  const auto first = win_match();
  EXPECT_EQ(first.chestIndexArray[1], "5") << "it waited for a free slot";
  EXPECT_TRUE(open_chest(1).Status) << "at once";
  EXPECT_EQ(win_match().chestIndexArray[1], "1") << "and the cycle goes on";
}

TEST_F(Winnings, TheNextDaysLargeChestComesBeforeTheLessonsChest) {
  win_match();
  win_match();
  world.step(std::chrono::hours(23));
  EXPECT_THAT(win_match().chestIndexArray, ElementsAre("2", "5", "5", "-1"));
  EXPECT_THAT(win_match().chestIndexArray, ElementsAre("2", "5", "5", "8"));
}

TEST_F(Winnings, ChestsOpenInTimeOrForGems) {
  run_account_order("chest=0,SILVER,-1");
  run_account_order("chest=1,GOLD,-1");
  const auto chests = read_text<ChestInfo>(23, write_proto(RequestChestOpenTimer{0}));
  EXPECT_NEAR(std::stod(chests.chestOpenTimeArray[0]), double(server->utc()) + 10800, 3);
  EXPECT_FALSE(ask(5, 23, rid, write_proto(RequestChestOpenTimer{1})).Status) << "one timer at a time";
  for (int gems : {0, 15}) EXPECT_FALSE(open_chest(0, gems).Status) << gems;
  EXPECT_FALSE(open_chest(1, 46).Status);
  EXPECT_TRUE(open_chest(1, 48).Status);
  EXPECT_EQ(balances().Gems, 2);
  EXPECT_EQ(read_text<ChestInfo>(26, write_proto(RequestSpeedUpChestTimer{0, 10795})).chestIndexArray[0], "1");
  EXPECT_TRUE(open_chest(0).Status);
  EXPECT_FALSE(open_chest(0).Status) << "it is empty now";
}

TEST_F(Winnings, ChestsContainWhatTheyPromise) {
  run_account_order("trophies=5000");  // an arena with legendary characters
  for (auto& name : {"SILVER", "GOLD", "MAJESTIC", "CORVEL", "TRAINER"}) {
    for (int i = 0; i < 20; ++i) {
      run_account_order("coins=0 chest=2," + std::string(name) + ",0");
      const auto before = balances();
      const int cards_before = card_total();
      const auto reward = rt::read_json<OpenChestReward>(*open_chest(2).MessageString);
      EXPECT_EQ(balances().Coins - before.Coins, std::stoi(reward.coins));
      const int won = std::accumulate(reward.freeCardCount.begin(), reward.freeCardCount.end(), 0);
      EXPECT_EQ(card_total() - cards_before, won);
      EXPECT_EQ(reward.characterIds.size(), won >= 100 ? 5u : won >= 6 ? 3u : 2u) << name << " " << won;
      EXPECT_EQ(std::set(reward.characterIds.begin(), reward.characterIds.end()).size(), reward.characterIds.size());
      EXPECT_TRUE(std::ranges::is_sorted(reward.freeCardCount)) << "the rarest has the fewest";
    }
  }
}

TEST_F(Winnings, AChestKeepsTheArenaWhereItWasWon) {
  run_account_order("trophies=4000");
  win_match();  // a gold one, ready at once
  run_account_order("trophies=0");
  const int won = std::stoi(rt::read_json<OpenChestReward>(*open_chest(0).MessageString).coins);
  const DataForGacha tables;
  const auto coins = [&](int arena) { return tables.GetChestReward(int(ChestType::GOLD), arena)[0]; };
  ASSERT_GT(coins(12), coins(1) + 5);
  EXPECT_NEAR(won, coins(12), 5) << "despite the trophies lost since";
  for (int i = 0; i < 20; ++i) {
    run_account_order("chest=0,GOLD,0");
    const auto owned_before = owned_characters();
    for (auto& id : rt::read_json<OpenChestReward>(*open_chest(0).MessageString).characterIds)
      EXPECT_TRUE(owned_before.contains(id) || server::characters().at(std::size_t(std::stoi(id))).unlockArena <= 1)
          << "only owned characters, and those that this arena unlocks";
  }
}

TEST_F(Winnings, SpecialChestsComeOnlyWhenTheyAreDue) {
  const auto can_open_special_chest = [&](int type) {
    return ask(5, 25, rid, write_proto(RequestSpecialChestOpen{type, 0})).Status;
  };
  EXPECT_FALSE(can_open_special_chest(0));
  run_account_order("daily=29,0");
  const auto day = read_text<Resp24HourActivity>(87, R"({"IsDailyRewardCollected":"1|coin|0"})");
  EXPECT_EQ(day.DailyRewardToCollect, "0");
  EXPECT_FALSE(can_open_special_chest(2)) << "that one is for the quests";
  EXPECT_TRUE(can_open_special_chest(0));
  EXPECT_FALSE(can_open_special_chest(0));
  EXPECT_EQ(balances().Gems, 51);
  read_text<Resp24HourActivity>(87, R"({"IsSpinWheeled":"1|gem|10"})");
  EXPECT_EQ(balances().Gems, 61);
}

// Only the last of the three characters can be upgraded soon: the coins suffice, and two cards are missing.
TEST_F(Winnings, CardsFavourAffordableUpgrades) {
  std::map<std::string, int> won;
  for (int i = 0; i < 200; ++i) {
    // cards for two characters
    run_account_order("coins=3000 character=36,5,0 character=38,8,0 character=34,4,8 chest=0,SILVER,0");
    const auto reward = rt::read_json<OpenChestReward>(*open_chest(0).MessageString);
    for (auto& man : reward.characterIds) ++won[man];
  }
  EXPECT_GT(won["34"], won["36"]);
  EXPECT_GT(won["36"], 2 * won["38"]) << "this upgrade stays unaffordable for long";
}

TEST_F(Winnings, ABagCompletesAnAffordableUpgrade) {
  for (int character = 0; character < int(server::characters().size()); ++character)
    run_account_order("character=" + std::to_string(character) + ",11,0");
  for (int i = 0; i < 20; ++i) {  // character 34 lacks five cards, and the other two are unaffordable
    run_account_order("coins=3000 character=36,5,0 character=38,8,0 character=34,4,5 chest=0,GOLD,0");
    const auto reward = rt::read_json<OpenChestReward>(*open_chest(0).MessageString);
    const auto index = std::ranges::find(reward.characterIds, "34") - reward.characterIds.begin();
    ASSERT_LT(index, std::ssize(reward.characterIds));
    EXPECT_GE(reward.freeCardCount[std::size_t(index)], 5);
  }
}

TEST_F(Winnings, WithoutCoinsCardsGoToManyCharacters) {
  for (int i = 0; i < 60; ++i) {
    run_account_order("coins=0 chest=0,GOLD,0");
    open_chest(0);
  }
  for (auto& one : read<ProtoInventoryItems>(2, 9, rid).unlockCharacter.unlockedChars)
    EXPECT_LT(std::stoi(*one.nOfFreeCard), card_total() / 4) << *one.cId;
}

TEST_F(Winnings, FullyUpgradedTeamsGetNoCards) {
  for (int character = 0; character < int(server::characters().size()); ++character)
    run_account_order("character=" + std::to_string(character) + ",11,0");
  run_account_order("chest=0,GOLD,0");
  EXPECT_EQ(rt::read_json<OpenChestReward>(*open_chest(0).MessageString).characterIds, std::vector<std::string>());
}

TEST_F(Winnings, DailyGiftsMatchTheCalendarAndAddACharacter) {
  const auto gift = [&](int day) {
    const auto before = owned_characters().size();
    run_account_order("daily=" + std::to_string(day) + ",0");
    read_text<Resp24HourActivity>(87, R"({"IsDailyRewardCollected":"1|coin|0"})");
    const auto won = read_text<OpenChestReward>(25, write_proto(RequestSpecialChestOpen{0, 1}));
    EXPECT_GT(owned_characters().size(), before);
    return std::pair(std::stoi(won.coins), std::accumulate(won.freeCardCount.begin(), won.freeCardCount.end(), 0));
  };
  for (const int day : {0, 28}) {
    const auto coins = gift(day), characters = gift(day + 1);
    EXPECT_GT(coins.first, characters.first);
    EXPECT_GT(characters.second, coins.second);
  }
}

TEST_F(Winnings, RichPlayersGetLegendaryCharacters) {
  rt::seed_random(5);
  const auto new_legendary_characters = [&](const std::string& coins) {
    int count = 0;
    for (int gift = 0; gift < 10; ++gift) {
      run_account_order("trophies=5000 daily=0,0 coins=" + coins);
      const auto owned_before = owned_characters();
      read_text<Resp24HourActivity>(87, R"({"IsDailyRewardCollected":"1|coin|0"})");
      for (auto& id : read_text<OpenChestReward>(25, write_proto(RequestSpecialChestOpen{0, 1})).characterIds)
        count += !owned_before.contains(id) && server::characters().at(std::size_t(std::stoi(id))).rarity == 3;
    }
    return count;
  };
  EXPECT_LT(new_legendary_characters("3000"), 3);
  EXPECT_GT(new_legendary_characters("100000"), 3);
}

TEST_F(Winnings, AClockSetBackDelaysNothingBeyondADay) {
  const auto quests = [&] { return read<ProtoPlayerInformationResponse>(2, 8, rid).QuestInfo; };
  read_text<Resp24HourActivity>(87, write_json(RequestUpdate24HourActivity{"1|coin|0", "1|coin|15", "1"}));
  for (int i = 0; i < 3; ++i) win_match();
  run_account_order("chest=1,LEGENDARY,-1 character=34,0,0 rest=34,36000");
  read_text<ChestInfo>(23, write_proto(RequestChestOpenTimer{1}));
  world.now.utc -= std::chrono::hours(720);
  sign_in("bags");
  const auto period = quests().ResetQuestTime;
  world.step(std::chrono::hours(24));
  const auto day = rt::read_json<Resp24HourActivity>(*ask(5, 54, rid).MessageString);
  for (auto& unlock_time : {day.DailyRewardUnlockTime, day.SpinUnlockTime, day.SuperOverUnlockTime})
    EXPECT_LE(std::stoll(unlock_time), server->utc());
  EXPECT_NE(quests().ResetQuestTime, period) << "there are new quests";
  EXPECT_TRUE(open_chest(1).Status);
  EXPECT_EQ(win_match().chestIndexArray[1], "5") << "the day's first victory";
  EXPECT_LE(server->accounts.db.scalar<std::int64_t>("SELECT max(recovers_at) FROM characters WHERE rid = ?", rid),
            server->utc());
}

struct QuestKind {
  int slot = 0;
  TABLE_ROW(slot)
};
TEST_F(Winnings, QuestsPayOncePerPeriod) {
  const auto quests = [&] { return read<ProtoPlayerInformationResponse>(2, 8, rid); };
  const auto claim = [&](const ClaimQuest& one) { return ask(5, 80, rid, Bytes(write_json(one))).Status; };
  run_account_order("quest=0,7,20,19");
  for (const int runs : {25, 20})  // an older report may come later
    EXPECT_TRUE(ask(5, 79, rid, Bytes(write_json(UpdateQuestInfo{{7, 8}, {runs, 1}}))).Status);
  EXPECT_FALSE(ask(5, 79, rid, Bytes(write_json(UpdateQuestInfo{{6, 8}, {25, 1}}))).Status) << "yesterday's";
  EXPECT_THAT(quests().QuestInfo.ObjectiveCountProgress, ElementsAre(25, 1, 0, 0));
  EXPECT_TRUE(claim({"7", "0", "1"}));
  EXPECT_FALSE(claim({"7", "0", "1"}));
  EXPECT_TRUE(claim({"22", "0", "4"}));
  EXPECT_THAT(quests().QuestInfo.ObjectiveCountProgress, ElementsAre(25, 1, 0, 2))
      << "a collected quest counts as done";
  EXPECT_TRUE(claim({"8", "0", "2"}));
  EXPECT_TRUE(claim({"15", "0", "3"}));
  EXPECT_EQ(balances().Coins, 1030) << "two pay coins";
  EXPECT_EQ(balances().Gems, 54) << "and two gems";
  EXPECT_TRUE(ask(5, 81, rid).Status);
  EXPECT_FALSE(ask(5, 81, rid).Status);
  EXPECT_EQ(quests().MegaQuestCollectReward, "1");
  EXPECT_TRUE(ask(5, 25, rid, write_proto(RequestSpecialChestOpen{2, 1})).Status);
  EXPECT_EQ(quests().MegaQuestCollectReward, "0");
  run_account_order("period=0");
  const auto next = quests().QuestInfo;
  EXPECT_THAT(next.QuestClaimedValue, ElementsAre(0, 0, 0, 0));
  EXPECT_EQ(next.CollectedAll, "0");
  const auto kinds = rt::read_table<QuestKind>("quests");
  for (int slot = 0; slot < 4; ++slot)
    EXPECT_EQ(kinds.at(std::size_t(next.ObjectiveIndex.at(std::size_t(slot)))).slot, slot) << "one of each kind";
  for (int slot = 0; slot < 4; ++slot)
    EXPECT_TRUE(claim({std::to_string(next.ObjectiveIndex.at(std::size_t(slot))), "0", std::to_string(slot + 1)}));
  run_account_order("period=0");
  EXPECT_EQ(quests().MegaQuestCollectReward, "1") << "all quests were done, but the bag wasn't collected that day";
  run_account_order("quest=0,7,20,20 quest=1,8,5,5 quest=2,15,10,10 quest=3,19,2,2 period=0");
  for (auto* expected : {"1", "1", "0"}) {
    EXPECT_EQ(quests().MegaQuestCollectReward, expected) << "the next day's bag waits, too";
    EXPECT_EQ(ask(5, 25, rid, write_proto(RequestSpecialChestOpen{2, 1})).Status, expected == std::string("1"));
  }
}

TEST_F(Winnings, ALateReportStillEarnsTheQuestBag) {
  run_account_order("quest=0,7,20,20 quest=1,8,5,5 quest=2,15,10,10 quest=3,19,2,0");
  run_account_order("period=0");
  EXPECT_EQ(read<ProtoPlayerInformationResponse>(2, 8, rid).MegaQuestCollectReward, "0");
  const auto report_quests = [&](int wickets) {
    const UpdateQuestInfo report{{7, 8, 15, 19}, {20, 5, 12, wickets}};
    return ask(5, 79, rid, Bytes(write_json(report))).Status;
  };
  EXPECT_FALSE(report_quests(1));
  EXPECT_TRUE(report_quests(2));
  EXPECT_FALSE(report_quests(2)) << "once";
  EXPECT_EQ(read<ProtoPlayerInformationResponse>(2, 8, rid).MegaQuestCollectReward, "1");
}

TEST_F(Winnings, NewQuestsPayForUncollectedOnes) {
  struct {
    const char* quest_orders;
    int coins, gems;
    const char* bag;
  } days[]{{"quest=0,7,20,20 quest=1,8,5,5 quest=2,15,10,12 quest=3,19,1,1", 30, 4, "1"},
           {"quest=0,7,20,25 quest=1,8,5,4 quest=2,15,10,0 quest=3,19,1,1", 15, 2, "0"},
           {"quest=0,7,20,0 quest=1,8,5,4 quest=2,15,10,0 quest=3,19,1,0", 0, 0, "0"}};
  auto before = read<ProtoPlayerInformationResponse>(2, 8, rid);
  for (auto& day : days) {
    SCOPED_TRACE(day.quest_orders);
    run_account_order(day.quest_orders);
    world.step(std::chrono::hours(23));
    const auto after = read<ProtoPlayerInformationResponse>(2, 8, rid);
    EXPECT_GT(std::stoll(*after.QuestInfo.ResetQuestTime), server->utc());
    EXPECT_THAT(after.QuestInfo.ObjectiveCountProgress, ElementsAre(0, 0, 0, 0));
    EXPECT_EQ(after.Resources.Coins - before.Resources.Coins, day.coins);
    EXPECT_EQ(after.Resources.Gems - before.Resources.Gems, day.gems);
    EXPECT_EQ(after.MegaQuestCollectReward, day.bag);
    if (after.MegaQuestCollectReward == "1") ask(5, 25, rid, write_proto(RequestSpecialChestOpen{2, 1}));
    before = read<ProtoPlayerInformationResponse>(2, 8, rid);
  }
}

TEST_F(Winnings, AnUpgradeCostsWhatTheTablesSay) {
  const auto upgrade = [&](const char* id) {  // the server ignores the price in the request
    return ask(5, 78, rid, Bytes(write_json(RequestUpgradeCharacter{id, "Common", "0", "COIN", 0}))).Status;
  };
  run_account_order("character=36,0,15");
  EXPECT_TRUE(upgrade("36"));
  EXPECT_TRUE(upgrade("36"));
  EXPECT_FALSE(upgrade("36")) << "ten cards are needed now";
  EXPECT_FALSE(upgrade("2")) << "not owned";
  EXPECT_EQ(balances().Coins, 975);
  EXPECT_EQ(read<ProtoPlayerInformationResponse>(2, 8, rid).PlayerXp.xp, "9");
  EXPECT_TRUE(ask(5, 88, rid, write_proto(RequestAddXp{4})).Status);
  EXPECT_EQ(read<ProtoPlayerInformationResponse>(2, 8, rid).PlayerXp.xp, "13");
  EXPECT_TRUE(ask(5, 88, rid, write_proto(RequestAddXp{10})).Status);
  const auto reached = read<ProtoPlayerInformationResponse>(2, 8, rid).PlayerXp;
  EXPECT_EQ(std::pair(reached.level, reached.xp), std::pair(Text("1"), Text("3"))) << "the first level takes 20";
  EXPECT_THAT(read<ProtoInventoryItems>(2, 9, rid).purchasingItem.Jersey.Id, ElementsAre(3, 15, 16, 18))
      << "the level's gift";
  EXPECT_EQ(card_total(), 9 + 4 * 10) << "and ten cards for each character of the gift, as all were owned";
  run_account_order("character=36,11,5000");
  EXPECT_FALSE(upgrade("36")) << "there is no further level";
  run_account_order("coins=100000 character=2,8,5000");
  EXPECT_TRUE(upgrade("2"));
  const auto after = read<ProtoPlayerInformationResponse>(2, 8, rid).PlayerXp;
  EXPECT_EQ(std::pair(after.level, after.xp), std::pair(Text("2"), Text("203"))) << "250 for a legendary character";
  for (int i = 0; i < 2; ++i) ask(5, 88, rid, write_proto(RequestAddXp{std::numeric_limits<std::int32_t>::max()}));
  EXPECT_GT(std::stoll(*read<ProtoPlayerInformationResponse>(2, 8, rid).PlayerXp.xp), 2'000'000'000);
}

TEST_F(Winnings, OldAccountsGetTheirLevelGiftsAtSignIn) {
  run_account_order("level=3");
  sign_in("bags");
  const auto all = read<ProtoInventoryItems>(2, 9, rid);
  EXPECT_THAT(all.purchasingItem.Jersey.Id, ElementsAre(3, 5, 6, 15, 16, 18));
  EXPECT_THAT(all.purchasingItem.Shoes.Id, ElementsAre(0, 1, 2));
  for (const char* character : {"37", "0", "13", "3", "4"})
    EXPECT_EQ(std::ranges::count(all.unlockCharacter.unlockedChars, character, &ProtoCharacterCard::cId), 1)
        << character;
}

TEST_F(Winnings, NewTeamsNeedNoRestOnTheFirstEvening) {
  for (int match = 0; match < 11; ++match) ask(5, 96, rid, write_proto(ResourceCoinsRequest{0}));
  for (auto& man : read<ProtoUnlockedCharFinalResponse>(5, 77, rid).unlockedChars)
    EXPECT_NE(man.reCards, 0) << *man.cId;
}

TEST_F(Winnings, MatchesTireCharactersAndGemsEndTheRest) {
  const auto card_of = [&](const char* id) {
    for (auto& one : read<ProtoUnlockedCharFinalResponse>(5, 77, rid).unlockedChars)
      if (one.cId == id) return one;
    return ProtoCharacterCard{};
  };
  const auto recover = [&](const char* id, int gems) {
    return ask(5, 95, rid, write_proto(ResourceValidationRequest{1, gems, id})).Status;
  };
  run_account_order("powerups=5,5,-1,-1,5");  // ends the new player's infinite cards
  run_account_order("cards=38,1");
  run_account_order("cards=63,2");
  EXPECT_TRUE(ask(5, 96, rid, write_proto(ResourceCoinsRequest{0})).Status);
  EXPECT_EQ(card_of("36").reCards, -1) << "the substitute never tires";
  EXPECT_EQ(card_of("63").reCards, 1);
  EXPECT_EQ(card_of("38").reCards, 0);
  EXPECT_NEAR(double(card_of("38").rETime), double(server->utc()) + 3 * 3600, 3);
  EXPECT_EQ(card_of("38").noOfUsed, 1);
  const auto profile = read<ProtoResponsePlayerProfile>(4, 94, rid, write_proto(RequestUserProfile{rid}));
  EXPECT_EQ(card_of(profile.MaxUseCharacter.value_or("").c_str()).noOfUsed, 1)
      << "the profile shows a character that has played";

  EXPECT_FALSE(recover("63", 3)) << "the character isn't resting";
  EXPECT_FALSE(recover("38", 2)) << "it costs three";
  EXPECT_TRUE(recover("38", 3));
  EXPECT_EQ(balances().Gems, 47);
  EXPECT_EQ(card_of("38").reCards, 5);
  run_account_order("rest=63,3600");
  EXPECT_FALSE(recover("63", 3)) << "the card is common, but the shop lists the character as epic";
  EXPECT_TRUE(recover("63", 5));
  run_account_order("rest=63,-1");
  EXPECT_NEAR(double(card_of("63").rETime), double(server->utc()), 3) << "the phone sees that the rest is over";
  EXPECT_EQ(card_of("63").reCards, 5);
  run_account_order("rest=63,-1");
  ask(5, 96, rid, write_proto(ResourceCoinsRequest{0}));
  EXPECT_EQ(card_of("63").reCards, 4) << "the rest ended before the match";
  run_account_order("cards=63,1");
  ask(5, 96, rid, write_proto(ResourceCoinsRequest{0}));
  EXPECT_NEAR(double(card_of("63").rETime), double(server->utc()) + 5 * 3600, 3) << "rarer characters rest longer";
}

TEST_F(Winnings, TheShopChargesItsOwnPricesOnce) {
  const auto buy = [&](const char* kind, const char* id, int price) {
    return ask(5, 89, rid, write_proto(RequestBuyPurhasingItem{kind, "1", id, "gem", price})).Status;
  };
  EXPECT_TRUE(buy("Jersey", "3", 0));
  const int left = int(balances().Gems);
  EXPECT_LT(left, 50) << "the price is the catalogue's";
  EXPECT_TRUE(buy("Jersey", "3", 2)) << "a retry, as the first answer may have been lost";
  EXPECT_TRUE(buy("Jersey", "19", 0)) << "a gift";
  EXPECT_EQ(balances().Gems, left);
  EXPECT_TRUE(buy("Jersey", "3", 2));
  EXPECT_EQ(read<ProtoInventoryItems>(2, 9, rid).purchasingItem.Jersey.SelectedId, "3")
      << "a purchase is worn, also after a retry";
  for (auto& [kind, id] : {std::pair{"Jersey", "99"}, {"Jersey", "x"}, {"Car", "1"}, {"Character", "80"}})
    EXPECT_FALSE(buy(kind, id, 0)) << kind << id;
  const auto select = [&](const char* id) {
    return ask(5, 90, rid, write_proto(RequestSelectPurchasingItem{"Jersey", id})).Status;
  };
  EXPECT_TRUE(select("3"));
  EXPECT_FALSE(select("4"));
  for (int i = 0; i < 2; ++i) EXPECT_TRUE(ask(5, 91, rid, Bytes("{}")).Status);
  const auto all = read<ProtoInventoryItems>(2, 9, rid);
  EXPECT_THAT(all.purchasingItem.Jersey.Id, ElementsAre(0, 3, 15, 16, 18, 19));
  EXPECT_EQ(all.purchasingItem.Jersey.SelectedId, "3");
  EXPECT_THAT(all.purchasingItem.Shoes.Id, ElementsAre(0, 9));
  EXPECT_EQ(all.unlockCharacter.unlockedChars.size(), 13u);
  EXPECT_EQ(std::ranges::find(all.unlockCharacter.unlockedChars, "21", &ProtoCharacterCard::cId)->nOfFreeCard, "0")
      << "the pack comes once";
  EXPECT_EQ(balances().Coins, 1000) << "the phone books the pack's coins";
  EXPECT_EQ(read<ProtoPlayerInformationResponse>(2, 8, rid).WelcomePack->Welcomepack, "1");
}

TEST_F(Winnings, AResultSurvivesRestartsUntilItIsBooked) {
  const auto hub = [&]() -> server::Hub& { return server->find<server::HubLink>().hub; };
  const auto open_room = [&](const char* id) -> server::Room& {
    ResponseConnectMatchMakingServer match;
    match.Ms = id;
    server->find<server::MatchmakingLink>().matchmaking.remember(rid, {match, ""});
    return hub().open_room({id, rid}, {"bot", -1, true}, 3);
  };
  const auto begin_match = [&](const char* id) -> server::Room& {
    server::Room& match = open_room(id);
    match.first_join(id);
    match.on_ready(id, {});
    match.advance_to(server->seconds() + 2);
    server->step();
    return match;
  };
  const auto finish_match = [&](const char* id) {
    begin_match(id).on_result_request(id);
    server->step();
  };
  const auto is_match_waiting = [&] { return bool(read<ProtoPlayerInformationResponse>(2, 8, rid).GameResume); };
  const auto pay_fee = [&] {
    ask(5, 96, rid, write_proto(ResourceCoinsRequest{60}));
    return balances().Coins;
  };
  finish_match("one");
  EXPECT_EQ(pay_fee(), 940) << "the payment arrived only after the match";
  for (int starts = 0; starts < 2; ++starts) {
    world.now.utc += std::chrono::hours(1);  // the server's computer was off
    start_server();
    EXPECT_EQ(pay_fee(), 940) << "the device has forgotten the payment";
    EXPECT_TRUE(is_match_waiting()) << "a restart leads to the result";
    ASSERT_TRUE(hub().room_of("one"));
    EXPECT_EQ(hub().room_of("one")->result()->front(), "1");
  }
  open_room("two");
  server->step();
  start_server();
  EXPECT_FALSE(is_match_waiting());

  const auto report_match = [&](std::int64_t ended_at, const char* practice = "0") {
    ReqUpdatePlayerStatsProto match;
    match.rId = std::to_string(rid);
    match.win_Loss = "1";
    match.ended_at = std::to_string(ended_at);
    match.is_Tutorial = practice;
    EXPECT_TRUE(ask(5, 76, rid, write_proto(match)).Status);
  };
  finish_match("three");
  start_server();
  report_match(server->utc() - 90);
  EXPECT_TRUE(is_match_waiting()) << "that was an earlier match";
  report_match(server->utc(), "1");
  EXPECT_TRUE(is_match_waiting()) << "only practice has been played since";
  report_match(server->utc());
  EXPECT_FALSE(is_match_waiting()) << "even if the device has forgotten it";
  start_server();
  EXPECT_FALSE(is_match_waiting());

  finish_match("back");
  world.now.utc -= std::chrono::hours(720);
  start_server();
  EXPECT_TRUE(is_match_waiting());
  report_match(server->utc());
  EXPECT_FALSE(is_match_waiting()) << "the clock was set back meanwhile";

  const auto pay_for_leaving = [&] { ask(5, 53, rid, write_proto(TrophyRequest{691})); };
  for (const bool is_result_seen : {true, false}) {
    SCOPED_TRACE(is_result_seen ? "the player saw the result" : "the player was away too long");
    server::Room& abandoned = begin_match(is_result_seen ? "four" : "five");
    world.step(3s);
    pay_for_leaving();  // for an earlier match: this one is being played
    abandoned.leave(abandoned.id());
    report_match(server->utc() - 90);
    EXPECT_TRUE(is_match_waiting()) << "that was an earlier match";
    is_result_seen ? report_match(server->utc()) : pay_for_leaving();
    EXPECT_FALSE(is_match_waiting()) << "this match is lost, though it still runs";
    abandoned.abort();
    ASSERT_EQ(abandoned.result()->front(), "1");
    server->step();
    EXPECT_FALSE(is_match_waiting());
    start_server();
    EXPECT_FALSE(is_match_waiting());
  }
}

TEST_F(Winnings, ABowlersReportDecidesTheMatchIfTheLastOutcomeIsLost) {
  struct Case {
    std::string name;
    bool has_hit, has_left;
    const char *runs_given, *wickets;
    const char* winner;  // null: none yet
    bool is_batters_report = false;
  };
  const int batter = sign_in("batter").Rid;
  for (auto& [name, has_hit, has_left, runs_given, wickets, winner, is_batters_report] : std::vector<Case>{
           {"a last six", true, true, "11", "0", "1"},
           {"a last wicket", true, true, "5", "1", "0"},
           {"the outcome is still to come", true, false, "5", "1", nullptr},
           {"the batter will return for this ball", false, true, "5", "1", nullptr},
           {"figures of another match", true, true, "40", "0", nullptr},
           {"the batter gives up, and reports the innings in the field", true, true, "6", "3", nullptr, true},
       }) {
    SCOPED_TRACE(name);
    const std::string ids[] = {name + "1", name + "2"};
    auto& room = server->find<server::HubLink>().hub.open_room({ids[0], rid}, {ids[1], batter}, 1);
    for (auto& id : ids) room.first_join(id);
    for (int ball = 0; ball < 12; ++ball) {
      const int batting = ball / 6;
      for (int i : {0, 1}) room.on_ready(ids[i], {.IsPlayerIsBatting = i == batting ? "1" : "0"});
      room.on_delivery(ids[!batting], "");
      if (ball < 11) room.on_outcome(ids[batting], 1, "");
    }
    world.step(1s);
    server->step();
    if (has_hit) room.on_shot(ids[1], "");
    if (has_left) {
      room.leave(ids[1]);
      room.first_join(ids[1]);
    }
    ReqUpdatePlayerStatsProto match;
    const int reporter = is_batters_report ? batter : rid;
    match.rId = std::to_string(reporter);
    match.r_Given = runs_given;
    match.w_Taken = wickets;
    match.ended_at = std::to_string(server->utc());
    EXPECT_TRUE(ask(5, 76, reporter, write_proto(match)).Status);
    EXPECT_EQ(room.result().has_value(), winner != nullptr);
    if (winner && room.result()) EXPECT_EQ(room.result()->front(), winner);
  }
}

TEST_F(Winnings, AMatchWithoutALoserCostsNothing) {
  run_account_order("powerups=5,5,-1,-1,5");  // ends the new player's infinite cards
  const auto pay_fee = [&](int coins = 60) { ask(5, 96, rid, write_proto(ResourceCoinsRequest{coins})); };
  auto& hub = server->find<server::HubLink>().hub;
  const auto open_room = [&](const char* id) -> server::Room& {
    return hub.open_room({id, rid}, {"bot", -1, true}, 3);
  };
  const auto begin_match = [&](server::Room& match) {
    match.first_join(match.id());
    match.on_ready(match.id(), {});
    match.advance_to(server->seconds() + 2);
  };
  const auto uses_and_cards_left = [&] {  // matches played, and cards left
    return server->accounts.db
        .row<int, int>("SELECT used, cards_left FROM characters WHERE rid = ? AND character = 38", rid)
        .value();
  };
  server::Room& cancelled = open_room("one");
  pay_fee();
  pay_fee();
  EXPECT_EQ(balances().Coins, 940) << "once per match, also after a return";
  cancelled.first_join(cancelled.id());
  cancelled.abort();
  server->step();
  EXPECT_EQ(balances().Coins, 1000);
  pay_fee();
  EXPECT_EQ(balances().Coins, 1000) << "a late payment";
  EXPECT_EQ(uses_and_cards_left(), std::tuple(0, 5)) << "nobody has played";
  server::Room& with_friend = open_room("with a friend");
  with_friend.first_join(with_friend.id());
  sign_in("bags");
  EXPECT_TRUE(with_friend.seats()[0].has_restarted) << "its old link may still be open";
  with_friend.abort();
  server->step();
  pay_fee(0);
  EXPECT_EQ(uses_and_cards_left(), std::tuple(0, 5)) << "nor in this match without a fee";

  int matches = 0;
  for (const bool is_server_fault : {false, true}) {
    const char* id = is_server_fault ? "two" : "three";
    server::Room& lost_match = open_room(id);
    pay_fee();
    begin_match(lost_match);
    if (is_server_fault) {
      lost_match.leave(id);
      lost_match.abort();
    } else {
      lost_match.on_result_request(id);
    }
    ASSERT_EQ(lost_match.result()->front(), "1");
    server->step();
    hub.expect_player(id, true);
    pay_fee();  // for the result; the device has forgotten this match
    EXPECT_EQ(balances().Coins, 940) << is_server_fault;
    lost_match.first_join(id);
    lost_match.on_ready(id, {});
    pay_fee();
    EXPECT_EQ(balances().Coins, 940) << "nor if the result arrives before the payment";
    ++matches;
    EXPECT_EQ(uses_and_cards_left(), std::tuple(matches, 5 - matches));
    run_account_order("coins=1000");
  }

  run_account_order("coins=10");  // too few coins, but the match is played anyway
  server::Room& unpaid_match = open_room("poor");
  pay_fee();
  begin_match(unpaid_match);
  server->step();
  pay_fee();
  server->step();
  EXPECT_EQ(uses_and_cards_left(), std::tuple(3, 2)) << "a return doesn't tire the characters twice";
  EXPECT_EQ(balances().Coins, 10);
  run_account_order("coins=1000");

  server::Room& late_match = open_room("late");
  begin_match(late_match);
  late_match.on_result_request("late");
  server->step();
  pay_fee();
  EXPECT_EQ(balances().Coins, 940) << "the payment arrived only after the match";
  EXPECT_EQ(uses_and_cards_left(), std::tuple(4, 1));
  run_account_order("coins=1000");

  open_room("four");
  pay_fee();
  start_server();
  EXPECT_EQ(balances().Coins, 1000) << "the server ended during the match";
  EXPECT_EQ(uses_and_cards_left(), std::tuple(4, 1));
}

TEST_F(Winnings, APlayerIsToldWhetherTheLastMatchIsLost) {
  const int rids[] = {rid, sign_in("other").Rid};
  const auto matches_not_lost = [&] {
    std::vector<std::string> matches;
    for (int each : rids) matches.push_back(read<ProtoPlayerInformationResponse>(2, 8, each).MatchNotLost.value_or(""));
    return matches;
  };
  server::Room& match = server->find<server::HubLink>().hub.open_room({"one", rids[0]}, {"two", rids[1]}, 3);
  const auto begin = [&] {
    for (auto* player : {"one", "two"}) match.first_join(player);
    for (auto* player : {"one", "two"}) match.on_ready(player, {});
    server->step();
  };
  begin();
  EXPECT_THAT(matches_not_lost(), ElementsAre("one", "two"));
  match.leave("two");
  match.advance_to(server->seconds() + 50);
  server->step();
  EXPECT_THAT(matches_not_lost(), ElementsAre("one", "")) << "lost by being away";
  match.first_join("two");
  match.ask_rematch("one");
  match.accept_rematch("two");
  for (auto* player : {"one", "two"}) match.begin_rematch(player);
  begin();
  for (int starts = 0; starts < 2; ++starts) {
    start_server();
    EXPECT_THAT(matches_not_lost(), ElementsAre("one", "two")) << "the server failed during the rematch";
  }
}

TEST_F(Winnings, RanksCountOnlyTrophiesThatMatchesCanHaveBrought) {
  const auto ranked = [&] { return *read<ProtoMiniLeaderboardInfo>(4, 4, rid).MyRank.Trophies; };
  const auto own = [&] {
    const auto all = read<ProtoPlayerInformationResponse>(2, 8, rid);
    return std::pair(all.Trophies, all.HighestTrophy);
  };
  const auto report = [&](int trophies) { ask(5, 53, rid, write_proto(TrophyRequest{trophies})); };
  report(89);
  EXPECT_EQ(ranked(), "89") << "the first victories need no server";
  report(1'000'000);
  EXPECT_EQ(ranked(), "100");
  EXPECT_EQ(own(), std::pair(1'000'000, 1'000'000)) << "a report that we doubt costs the player nothing";

  server::Room& match = server->find<server::HubLink>().hub.open_room({"one", rid}, {"bot", -1, true}, 3);
  match.first_join("one");
  server->step();
  EXPECT_EQ(ranked(), "100") << "no ball has been bowled";
  match.on_ready("one", {});
  match.advance_to(server->seconds() + 2);
  server->step();
  match.on_result_request("one");
  server->step();
  EXPECT_EQ(ranked(), "131");
  ReqUpdatePlayerStatsProto offline;
  offline.rId = std::to_string(rid);
  offline.win_Loss = "1";
  offline.is_Tutorial = "1";
  EXPECT_TRUE(ask(5, 76, rid, write_proto(offline)).Status);
  EXPECT_EQ(ranked(), "162") << "a match that this computer's player won without a server";

  run_account_order("trophies=700 highest_trophies=800");
  EXPECT_EQ(ranked(), "700");
  EXPECT_EQ(own(), std::pair(700, 800)) << "an order corrects everything";
}

// The report may come from a device that was offline while the player won on another one.
TEST_F(Winnings, LeavingAMatchCostsNoMoreThanADefeat) {
  for (const auto& [reported, expected] : {std::pair(80, 469), {470, 470}}) {
    run_account_order("trophies=500");
    ask(5, 53, rid, write_proto(TrophyRequest{reported}));
    EXPECT_EQ(read<ProtoPlayerInformationResponse>(2, 8, rid).Trophies, expected);
  }
}

TEST_F(Winnings, AForgottenMatchIsNotPaidTwice) {
  run_account_order("powerups=5,5,-1,-1,5");
  auto& hub = server->find<server::HubLink>().hub;
  server::Room& match = hub.open_room({"his", rid}, {"other", 77}, 3);
  const auto pay_fee = [&](int coins) {
    ask(5, 96, rid, write_proto(ResourceCoinsRequest{coins}));
    const int used =
        *server->accounts.db.scalar<int>("SELECT used FROM characters WHERE rid = ? AND character = 38", rid);
    return std::pair(int(balances().Coins), used);
  };
  server::Room* current = &match;
  const auto for_both = [&](auto action) {
    (current->*action)("his");
    (current->*action)("other");
  };
  const auto begin_ball = [&] {
    for (const char* one : {"his", "other"}) current->on_ready(one, {});
    server->step();
  };
  for_both(&server::Room::first_join);
  pay_fee(0);  // a friend's match
  begin_ball();
  match.leave("his");
  match.advance_to(match.time_left_away(match.seats()[0]) + server->seconds() + 60);
  server->step();
  ASSERT_EQ(match.result()->front(), "1");
  hub.expect_player("his", true);
  EXPECT_EQ(pay_fee(0), std::pair(1000, 1)) << "a return for the result";

  match.first_join("his");
  match.on_ready("his", {});
  EXPECT_EQ(pay_fee(0), std::pair(1000, 2)) << "the next payment is for a match on the device";
  for_both(&server::Room::ask_rematch);
  for_both(&server::Room::begin_rematch);
  ASSERT_FALSE(match.result());
  begin_ball();
  EXPECT_EQ(pay_fee(60), std::pair(1000, 2)) << "a rematch is free";

  current = &hub.open_room({"his", rid}, {"other", 77}, 3);
  for_both(&server::Room::first_join);
  begin_ball();
  current->leave("other");
  current->advance_to(current->time_left_away(current->seats()[1]) + server->seconds() + 60);
  ASSERT_TRUE(current->result());
  for_both(&server::Room::join);
  for_both(&server::Room::ask_rematch);
  for_both(&server::Room::accept_rematch);
  for_both(&server::Room::begin_rematch);
  ASSERT_FALSE(current->result());
  EXPECT_EQ(pay_fee(60), std::pair(940, 3)) << "the match before it wasn't free, and its payment arrives only now";
  EXPECT_EQ(pay_fee(60), std::pair(940, 3));
}

}  // namespace
