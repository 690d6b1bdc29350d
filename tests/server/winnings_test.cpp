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
  const std::string account = "account " + std::to_string(rid) + " ";

  template <class T>
  T text(int event, Bytes body = {}) {
    const auto answer = ask(5, event, rid, std::move(body));
    EXPECT_TRUE(answer.Status) << answer.ErroMessage.value_or("");
    return rt::read_json<T>(answer.MessageString.value_or("{}"));
  }
  ChestInfo win() { return text<ChestInfo>(22, write_proto(RequestChestReward{})); }
  GatewayResponse open(int slot, int gems = 0) { return ask(5, 24, rid, write_proto(RequestChestOpen{slot, gems})); }
  ProtoResources balances() { return read<ProtoResources>(5, 47, rid); }
  std::set<std::string> men() {
    std::set<std::string> all;
    for (auto& one : read<ProtoInventoryItems>(2, 9, rid).unlockCharacter.unlockedChars) all.insert(*one.cId);
    return all;
  }
  int cards() {
    int all = 0;
    for (auto& one : read<ProtoInventoryItems>(2, 9, rid).unlockCharacter.unlockedChars)
      all += std::stoi(*one.nOfFreeCard);
    return all;
  }
  void order(const std::string& what) { server::obey(*server, account + what); }
};

TEST_F(Winnings, ChestsFollowTheCycleIntoFreeSlots) {
  EXPECT_THAT(win().chestIndexArray, ElementsAre("2", "-1", "-1", "-1"));
  EXPECT_THAT(win().chestIndexArray, ElementsAre("2", "5", "-1", "-1"));
  EXPECT_TRUE(open(1).Status) << "the first chests open without a wait";
  const auto lesson = win();
  EXPECT_THAT(lesson.chestIndexArray, ElementsAre("2", "8", "-1", "-1"));
  EXPECT_EQ(lesson.chestOpenTimeArray[1], "-1") << "the player starts its timer";
  win();
  const auto full = win();
  EXPECT_THAT(full.chestIndexArray, ElementsAre("2", "8", "2", "1"));
  EXPECT_THAT(full.arenaIndexArray, ElementsAre("1", "1", "1", "1"));
  EXPECT_EQ(win().lastChestSeqIndex, "4") << "without a free slot the cycle waits";
  EXPECT_TRUE(open(0).Status);
  order("cycle=99");
  EXPECT_EQ(win().chestIndexArray[0], "6");
}

TEST_F(Winnings, ACompletedCycleDoesNotRepeatTheFirstEvening) {
  win(), order("chest=0,SILVER,-1 cycle=498");
  for (int i = 0; i < 2; ++i) win();
  const auto all = win();
  EXPECT_THAT(all.chestIndexArray, ElementsAre("1", "7", "1", "1"));
  EXPECT_THAT(all.chestOpenTimeArray, ElementsAre("-1", "-1", "-1", "-1"));
  EXPECT_EQ(all.lastChestSeqIndex, "1");
}

TEST_F(Winnings, TheDaysFirstVictoryBringsAReadyLargeChest) {
  for (int i = 0; i < 4; ++i) win();  // the first evening's chests are fixed
  world.step(std::chrono::hours(23));
  win();
  EXPECT_TRUE(open(1).Status) << "this one was large, too";
  const auto first = win();
  EXPECT_EQ(first.chestIndexArray[1], "5") << "it waited for a free slot";
  EXPECT_TRUE(open(1).Status) << "at once";
  EXPECT_EQ(win().chestIndexArray[1], "1") << "and the cycle goes on";
}

TEST_F(Winnings, TheNextDaysLargeChestComesBeforeTheLessonsChest) {
  win(), win();
  world.step(std::chrono::hours(23));
  EXPECT_THAT(win().chestIndexArray, ElementsAre("2", "5", "5", "-1"));
  EXPECT_THAT(win().chestIndexArray, ElementsAre("2", "5", "5", "8"));
}

TEST_F(Winnings, ChestsOpenInTimeOrForGems) {
  order("chest=0,SILVER,-1");
  order("chest=1,GOLD,-1");
  const auto began = text<ChestInfo>(23, write_proto(RequestChestOpenTimer{0}));
  EXPECT_NEAR(std::stod(began.chestOpenTimeArray[0]), double(server->utc()) + 10800, 3);
  EXPECT_FALSE(ask(5, 23, rid, write_proto(RequestChestOpenTimer{1})).Status) << "one timer at a time";
  for (int gems : {0, 15}) EXPECT_FALSE(open(0, gems).Status) << gems;
  EXPECT_FALSE(open(1, 46).Status);
  EXPECT_TRUE(open(1, 48).Status);
  EXPECT_EQ(balances().Gems, 2);
  EXPECT_EQ(text<ChestInfo>(26, write_proto(RequestSpeedUpChestTimer{0, 10795})).chestIndexArray[0], "1");
  EXPECT_TRUE(open(0).Status);
  EXPECT_FALSE(open(0).Status) << "it is empty now";
}

TEST_F(Winnings, ChestsContainWhatTheyPromise) {
  order("trophies=5000");  // an arena with legendary characters
  for (auto& name : {"SILVER", "GOLD", "MAJESTIC", "CORVEL", "TRAINER"}) {
    for (int i = 0; i < 20; ++i) {
      order("coins=0 chest=2," + std::string(name) + ",0");
      const auto before = balances();
      const int had = cards();
      const auto reward = rt::read_json<OpenChestReward>(*open(2).MessageString);
      EXPECT_EQ(balances().Coins - before.Coins, std::stoi(reward.coins));
      const int won = std::accumulate(reward.freeCardCount.begin(), reward.freeCardCount.end(), 0);
      EXPECT_EQ(cards() - had, won);
      EXPECT_EQ(reward.characterIds.size(), won >= 100 ? 5u : won >= 6 ? 3u : 2u) << name << " " << won;
      EXPECT_EQ(std::set(reward.characterIds.begin(), reward.characterIds.end()).size(), reward.characterIds.size());
      EXPECT_TRUE(std::ranges::is_sorted(reward.freeCardCount)) << "the rarest has the fewest";
    }
  }
}

TEST_F(Winnings, AChestKeepsTheArenaWhereItWasWon) {
  order("trophies=4000");
  win();  // a gold one, ready at once
  order("trophies=0");
  const int won = std::stoi(rt::read_json<OpenChestReward>(*open(0).MessageString).coins);
  const DataForGacha tables;
  const auto coins = [&](int arena) { return tables.GetChestReward(int(ChestType::GOLD), arena)[0]; };
  ASSERT_GT(coins(12), coins(1) + 5);
  EXPECT_NEAR(won, coins(12), 5) << "despite the trophies lost since";
  for (int i = 0; i < 20; ++i) {
    order("chest=0,GOLD,0");
    const auto his = men();
    for (auto& id : rt::read_json<OpenChestReward>(*open(0).MessageString).characterIds)
      EXPECT_TRUE(his.contains(id) || server::characters().at(std::size_t(std::stoi(id))).unlockArena <= 1)
          << "only owned characters, and those that this arena unlocks";
  }
}

TEST_F(Winnings, SpecialChestsComeOnlyWhenTheyAreDue) {
  const auto ask_for = [&](int type) { return ask(5, 25, rid, write_proto(RequestSpecialChestOpen{type, 0})).Status; };
  EXPECT_FALSE(ask_for(0));
  order("daily=29,0");
  const auto day = text<Resp24HourActivity>(87, R"({"IsDailyRewardCollected":"1|coin|0"})");
  EXPECT_EQ(day.DailyRewardToCollect, "0");
  EXPECT_FALSE(ask_for(2)) << "that one is for the quests";
  EXPECT_TRUE(ask_for(0));
  EXPECT_FALSE(ask_for(0));
  EXPECT_EQ(balances().Gems, 51);
  text<Resp24HourActivity>(87, R"({"IsSpinWheeled":"1|gem|10"})");
  EXPECT_EQ(balances().Gems, 61);
}

// Only the last of the three characters can be upgraded soon: the coins suffice, and two cards are missing.
TEST_F(Winnings, CardsFavourAffordableUpgrades) {
  std::map<std::string, int> won;
  for (int i = 0; i < 200; ++i) {
    // cards for two characters
    order("coins=3000 character=36,5,0 character=38,8,0 character=34,4,8 chest=0,SILVER,0");
    const auto bag = rt::read_json<OpenChestReward>(*open(0).MessageString);
    for (auto& man : bag.characterIds) ++won[man];
  }
  EXPECT_GT(won["34"], won["36"]);
  EXPECT_GT(won["36"], 2 * won["38"]) << "this upgrade stays unaffordable for long";
}

TEST_F(Winnings, ABagCompletesAnAffordableUpgrade) {
  for (int man = 0; man < int(server::characters().size()); ++man) order("character=" + std::to_string(man) + ",11,0");
  for (int i = 0; i < 20; ++i) {  // character 34 lacks five cards, and the other two are unaffordable
    order("coins=3000 character=36,5,0 character=38,8,0 character=34,4,5 chest=0,GOLD,0");
    const auto bag = rt::read_json<OpenChestReward>(*open(0).MessageString);
    const auto man = std::ranges::find(bag.characterIds, "34") - bag.characterIds.begin();
    ASSERT_LT(man, std::ssize(bag.characterIds));
    EXPECT_GE(bag.freeCardCount[std::size_t(man)], 5);
  }
}

TEST_F(Winnings, WithoutCoinsCardsGoToManyCharacters) {
  for (int i = 0; i < 60; ++i) order("coins=0 chest=0,GOLD,0"), open(0);
  for (auto& one : read<ProtoInventoryItems>(2, 9, rid).unlockCharacter.unlockedChars)
    EXPECT_LT(std::stoi(*one.nOfFreeCard), cards() / 6) << *one.cId;
}

TEST_F(Winnings, FullyUpgradedTeamsGetNoCards) {
  for (int man = 0; man < int(server::characters().size()); ++man) order("character=" + std::to_string(man) + ",11,0");
  order("chest=0,GOLD,0");
  EXPECT_EQ(rt::read_json<OpenChestReward>(*open(0).MessageString).characterIds, std::vector<std::string>());
}

TEST_F(Winnings, DailyGiftsMatchTheCalendarAndAddACharacter) {
  const auto gift = [&](int day) {
    const auto before = men().size();
    order("daily=" + std::to_string(day) + ",0");
    text<Resp24HourActivity>(87, R"({"IsDailyRewardCollected":"1|coin|0"})");
    const auto won = text<OpenChestReward>(25, write_proto(RequestSpecialChestOpen{0, 1}));
    EXPECT_GT(men().size(), before);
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
  const auto legendary = [&](const std::string& coins) {
    int count = 0;
    for (int gift = 0; gift < 10; ++gift) {
      order("trophies=5000 daily=0,0 coins=" + coins);
      const auto his = men();
      text<Resp24HourActivity>(87, R"({"IsDailyRewardCollected":"1|coin|0"})");
      for (auto& id : text<OpenChestReward>(25, write_proto(RequestSpecialChestOpen{0, 1})).characterIds)
        count += !his.contains(id) && server::characters().at(std::size_t(std::stoi(id))).rarity == 3;
    }
    return count;
  };
  EXPECT_LT(legendary("3000"), 3);
  EXPECT_GT(legendary("100000"), 3);
}

TEST_F(Winnings, AClockSetBackDelaysNothingBeyondADay) {
  const auto quests = [&] { return read<ProtoPlayerInformationResponse>(2, 8, rid).QuestInfo; };
  text<Resp24HourActivity>(87, write_json(RequestUpdate24HourActivity{"1|coin|0", "1|coin|15", "1"}));
  for (int i = 0; i < 3; ++i) win();
  order("chest=1,LEGENDARY,-1 character=34,0,0 rest=34,36000");
  text<ChestInfo>(23, write_proto(RequestChestOpenTimer{1}));
  world.now.utc -= std::chrono::hours(720);
  sign_in("bags");
  const auto period = quests().ResetQuestTime;
  world.step(std::chrono::hours(24));
  const auto day = rt::read_json<Resp24HourActivity>(*ask(5, 54, rid).MessageString);
  for (auto& opens : {day.DailyRewardUnlockTime, day.SpinUnlockTime, day.SuperOverUnlockTime})
    EXPECT_LE(std::stoll(opens), server->utc());
  EXPECT_NE(quests().ResetQuestTime, period) << "there are new quests";
  EXPECT_TRUE(open(1).Status);
  EXPECT_EQ(win().chestIndexArray[1], "5") << "the day's first victory";
  EXPECT_LE(server->accounts.db.one<std::int64_t>("SELECT max(recovers_at) FROM characters WHERE rid = ?", rid),
            server->utc());
}

struct QuestKind {
  int slot = 0;
  TABLE_ROW(slot)
};
TEST_F(Winnings, QuestsPayOncePerPeriod) {
  const auto quests = [&] { return read<ProtoPlayerInformationResponse>(2, 8, rid); };
  const auto claim = [&](const ClaimQuest& one) { return ask(5, 80, rid, Bytes(write_json(one))).Status; };
  order("quest=0,7,20,19");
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
  order("period=0");
  const auto next = quests().QuestInfo;
  EXPECT_THAT(next.QuestClaimedValue, ElementsAre(0, 0, 0, 0));
  EXPECT_EQ(next.CollectedAll, "0");
  const auto kinds = rt::read_table<QuestKind>("quests");
  for (int slot = 0; slot < 4; ++slot)
    EXPECT_EQ(kinds.at(std::size_t(next.ObjectiveIndex.at(std::size_t(slot)))).slot, slot) << "one of each kind";
  for (int slot = 0; slot < 4; ++slot)
    EXPECT_TRUE(claim({std::to_string(next.ObjectiveIndex.at(std::size_t(slot))), "0", std::to_string(slot + 1)}));
  order("period=0");
  EXPECT_EQ(quests().MegaQuestCollectReward, "1") << "all quests were done, but the bag wasn't collected that day";
  order("quest=0,7,20,20 quest=1,8,5,5 quest=2,15,10,10 quest=3,19,2,2 period=0");
  for (auto* waits : {"1", "1", "0"}) {
    EXPECT_EQ(quests().MegaQuestCollectReward, waits) << "the next day's bag waits, too";
    EXPECT_EQ(ask(5, 25, rid, write_proto(RequestSpecialChestOpen{2, 1})).Status, waits == std::string("1"));
  }
}

TEST_F(Winnings, ALateReportStillEarnsTheQuestBag) {
  order("quest=0,7,20,20 quest=1,8,5,5 quest=2,15,10,10 quest=3,19,2,0");
  order("period=0");
  EXPECT_EQ(read<ProtoPlayerInformationResponse>(2, 8, rid).MegaQuestCollectReward, "0");
  const auto tells = [&](int wickets) {
    const UpdateQuestInfo report{{7, 8, 15, 19}, {20, 5, 12, wickets}};
    return ask(5, 79, rid, Bytes(write_json(report))).Status;
  };
  EXPECT_FALSE(tells(1));
  EXPECT_TRUE(tells(2));
  EXPECT_FALSE(tells(2)) << "once";
  EXPECT_EQ(read<ProtoPlayerInformationResponse>(2, 8, rid).MegaQuestCollectReward, "1");
}

TEST_F(Winnings, NewQuestsPayForUncollectedOnes) {
  struct {
    const char* done;
    int coins, gems;
    const char* bag;
  } days[]{{"quest=0,7,20,20 quest=1,8,5,5 quest=2,15,10,12 quest=3,19,1,1", 30, 4, "1"},
           {"quest=0,7,20,25 quest=1,8,5,4 quest=2,15,10,0 quest=3,19,1,1", 15, 2, "0"},
           {"quest=0,7,20,0 quest=1,8,5,4 quest=2,15,10,0 quest=3,19,1,0", 0, 0, "0"}};
  auto before = read<ProtoPlayerInformationResponse>(2, 8, rid);
  for (auto& day : days) {
    SCOPED_TRACE(day.done);
    order(day.done);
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
  order("character=36,0,15");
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
  EXPECT_EQ(cards(), 9 + 4 * 10) << "and ten cards for each character of the gift, as all were owned";
  order("character=36,11,5000");
  EXPECT_FALSE(upgrade("36")) << "there is no further level";
  order("coins=100000 character=2,8,5000");
  EXPECT_TRUE(upgrade("2"));
  const auto after = read<ProtoPlayerInformationResponse>(2, 8, rid).PlayerXp;
  EXPECT_EQ(std::pair(after.level, after.xp), std::pair(Text("2"), Text("203"))) << "250 for a legendary character";
  for (int i = 0; i < 2; ++i) ask(5, 88, rid, write_proto(RequestAddXp{std::numeric_limits<std::int32_t>::max()}));
  EXPECT_GT(std::stoll(*read<ProtoPlayerInformationResponse>(2, 8, rid).PlayerXp.xp), 2'000'000'000);
}

TEST_F(Winnings, OldAccountsGetTheirLevelGiftsAtSignIn) {
  order("level=3");
  sign_in("bags");
  const auto all = read<ProtoInventoryItems>(2, 9, rid);
  EXPECT_THAT(all.purchasingItem.Jersey.Id, ElementsAre(3, 5, 6, 15, 16, 18));
  EXPECT_THAT(all.purchasingItem.Shoes.Id, ElementsAre(0, 1, 2));
  for (const char* man : {"37", "0", "13", "3", "4"})
    EXPECT_EQ(std::ranges::count(all.unlockCharacter.unlockedChars, man, &ProtoCharacterCard::cId), 1) << man;
}

TEST_F(Winnings, NewTeamsNeedNoRestOnTheFirstEvening) {
  for (int match = 0; match < 11; ++match) ask(5, 96, rid, write_proto(ResourceCoinsRequest{40}));
  for (auto& man : read<ProtoUnlockedCharFinalResponse>(5, 77, rid).unlockedChars)
    EXPECT_NE(man.reCards, 0) << *man.cId;
}

TEST_F(Winnings, MatchesTireCharactersAndGemsEndTheRest) {
  const auto man = [&](const char* id) {
    for (auto& one : read<ProtoUnlockedCharFinalResponse>(5, 77, rid).unlockedChars)
      if (one.cId == id) return one;
    return ProtoCharacterCard{};
  };
  const auto recover = [&](const char* id, int gems) {
    return ask(5, 95, rid, write_proto(ResourceValidationRequest{1, gems, id})).Status;
  };
  order("powerups=5,5,-1,-1,5");  // ends the new player's infinite cards
  order("cards=38,1");
  order("cards=63,2");
  EXPECT_TRUE(ask(5, 96, rid, write_proto(ResourceCoinsRequest{40})).Status);
  EXPECT_EQ(man("36").reCards, -1) << "the substitute never tires";
  EXPECT_EQ(man("63").reCards, 1);
  EXPECT_EQ(man("38").reCards, 0);
  EXPECT_NEAR(double(man("38").rETime), double(server->utc()) + 3 * 3600, 3);
  EXPECT_EQ(man("38").noOfUsed, 1);
  const auto profile = read<ProtoResponsePlayerProfile>(4, 94, rid, write_proto(RequestUserProfile{rid}));
  EXPECT_EQ(man(profile.MaxUseCharacter.value_or("").c_str()).noOfUsed, 1)
      << "the profile shows a character that has played";

  EXPECT_FALSE(recover("63", 3)) << "the character isn't resting";
  EXPECT_FALSE(recover("38", 2)) << "it costs three";
  EXPECT_TRUE(recover("38", 3));
  EXPECT_EQ(balances().Gems, 47);
  EXPECT_EQ(man("38").reCards, 5);
  order("rest=63,3600");
  EXPECT_FALSE(recover("63", 3)) << "the card is common, but the shop lists the character as epic";
  EXPECT_TRUE(recover("63", 5));
  order("rest=63,-1");
  EXPECT_LT(man("63").rETime, server->utc()) << "the phone sees that the rest is over";
  EXPECT_EQ(man("63").reCards, 5);
  order("cards=63,1");
  ask(5, 96, rid, write_proto(ResourceCoinsRequest{40}));
  EXPECT_NEAR(double(man("63").rETime), double(server->utc()) + 5 * 3600, 3) << "rarer characters rest longer";
}

TEST_F(Winnings, TheShopChargesItsOwnPricesOnce) {
  const auto buy = [&](const char* kind, const char* id, int offered) {
    return ask(5, 89, rid, write_proto(RequestBuyPurhasingItem{kind, "1", id, "gem", offered})).Status;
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
  const auto open = [&](const char* id) -> server::Room& {
    ResponseConnectMatchMakingServer match;
    match.Ms = id;
    server->find<server::MatchmakingLink>().matchmaking.remember(rid, {match, ""});
    return hub().open_room({id, rid}, {"bot", -1, true}, 3);
  };
  const auto begin = [&](const char* id) -> server::Room& {
    server::Room& match = open(id);
    match.first_join(id);
    for (int i = 0; i < 2; ++i) match.at(server->seconds() + 2 * i), match.ready(id, {});
    server->step();
    return match;
  };
  const auto win = [&](const char* id) {
    begin(id).who_has_won(id);
    server->step();
  };
  const auto awaited = [&] { return bool(read<ProtoPlayerInformationResponse>(2, 8, rid).GameResume); };
  const auto pay = [&] { return ask(5, 96, rid, write_proto(ResourceCoinsRequest{60})), balances().Coins; };
  win("one");
  EXPECT_EQ(pay(), 940) << "the payment arrived only after the match";
  for (int starts = 0; starts < 2; ++starts) {
    start();
    EXPECT_EQ(pay(), 940) << "the device has forgotten the payment";
    EXPECT_TRUE(awaited()) << "a restart leads to the result";
    ASSERT_TRUE(hub().room_of("one"));
    EXPECT_EQ(hub().room_of("one")->result()->front(), "1");
  }
  open("two");
  server->step();
  start();
  EXPECT_FALSE(awaited());

  const auto book = [&](std::int64_t ended_at, const char* practice = "0") {
    ReqUpdatePlayerStatsProto match;
    match.rId = std::to_string(rid), match.win_Loss = "1", match.ended_at = std::to_string(ended_at);
    match.is_Tutorial = practice;
    EXPECT_TRUE(ask(5, 76, rid, write_proto(match)).Status);
  };
  win("three");
  start();
  book(server->utc() - 90);
  EXPECT_TRUE(awaited()) << "that was an earlier match";
  book(server->utc(), "1");
  EXPECT_TRUE(awaited()) << "only practice has been played since";
  book(server->utc());
  EXPECT_FALSE(awaited()) << "even if the device has forgotten it";
  start();
  EXPECT_FALSE(awaited());

  win("back");
  world.now.utc -= std::chrono::hours(720);
  start();
  EXPECT_TRUE(awaited());
  book(server->utc());
  EXPECT_FALSE(awaited()) << "the clock was set back meanwhile";

  const auto pay_for_leaving = [&] { ask(5, 53, rid, write_proto(TrophyRequest{691})); };
  for (const bool reports : {true, false}) {
    SCOPED_TRACE(reports ? "the player saw the result" : "the player was away too long");
    server::Room& left = begin(reports ? "four" : "five");
    world.step(3s);
    pay_for_leaving();  // for an earlier match: this one is being played
    left.leave(left.id());
    book(server->utc() - 90);
    EXPECT_TRUE(awaited()) << "that was an earlier match";
    reports ? book(server->utc()) : pay_for_leaving();
    EXPECT_FALSE(awaited()) << "this match is lost, though it still runs";
    left.call_off();
    ASSERT_EQ(left.result()->front(), "1");
    server->step();
    EXPECT_FALSE(awaited());
    start();
    EXPECT_FALSE(awaited());
  }
}

TEST_F(Winnings, AMatchWithoutALoserCostsNothing) {
  order("powerups=5,5,-1,-1,5");  // ends the new player's infinite cards
  const auto pay = [&](int coins = 60) { ask(5, 96, rid, write_proto(ResourceCoinsRequest{coins})); };
  auto& hub = server->find<server::HubLink>().hub;
  const auto open = [&](const char* id) -> server::Room& { return hub.open_room({id, rid}, {"bot", -1, true}, 3); };
  const auto begin = [&](server::Room& match) {
    match.first_join(match.id());
    for (int i = 0; i < 2; ++i) match.at(server->seconds() + 2 * i), match.ready(match.id(), {});
  };
  const auto used = [&] {  // matches played, and cards left
    return server->accounts.db
        .row<int, int>("SELECT used, cards_left FROM characters WHERE rid = ? AND character = 38", rid)
        .value();
  };
  server::Room& called_off = open("one");
  pay(), pay();
  EXPECT_EQ(balances().Coins, 940) << "once per match, also after a return";
  called_off.first_join(called_off.id());
  called_off.call_off();
  server->step();
  EXPECT_EQ(balances().Coins, 1000);
  pay();
  EXPECT_EQ(balances().Coins, 1000) << "a late payment";
  EXPECT_EQ(used(), std::tuple(0, 5)) << "nobody has played";
  server::Room& with_friend = open("with a friend");
  with_friend.first_join(with_friend.id()), with_friend.call_off();
  server->step(), pay(0);
  EXPECT_EQ(used(), std::tuple(0, 5)) << "nor in this match without a fee";

  int matches = 0;
  for (const bool server_ends : {false, true}) {
    const char* id = server_ends ? "two" : "three";
    server::Room& lost = open(id);
    pay();
    begin(lost);
    if (server_ends) lost.leave(id), lost.call_off();
    else lost.who_has_won(id);
    ASSERT_EQ(lost.result()->front(), "1");
    server->step();
    hub.comes(id, true), pay();  // for the result; the device has forgotten this match
    EXPECT_EQ(balances().Coins, 940) << server_ends;
    lost.first_join(id), lost.ready(id, {}), pay();
    EXPECT_EQ(balances().Coins, 940) << "nor if the result arrives before the payment";
    ++matches;
    EXPECT_EQ(used(), std::tuple(matches, 5 - matches));
    order("coins=1000");
  }

  order("coins=10");  // too few coins, but the match is played anyway
  server::Room& poor = open("poor");
  pay(), begin(poor), server->step(), pay(), server->step();
  EXPECT_EQ(used(), std::tuple(3, 2)) << "a return doesn't tire the characters twice";
  EXPECT_EQ(balances().Coins, 10);
  order("coins=1000");

  server::Room& lost = open("late");
  begin(lost), lost.who_has_won("late"), server->step(), pay();
  EXPECT_EQ(balances().Coins, 940) << "the payment arrived only after the match";
  EXPECT_EQ(used(), std::tuple(4, 1));
  order("coins=1000");

  open("four"), pay();
  start();
  EXPECT_EQ(balances().Coins, 1000) << "the server ended during the match";
  EXPECT_EQ(used(), std::tuple(4, 1));
}

TEST_F(Winnings, AForgottenMatchIsNotPaidTwice) {
  order("powerups=5,5,-1,-1,5");
  auto& hub = server->find<server::HubLink>().hub;
  server::Room& match = hub.open_room({"his", rid}, {"other", 77}, 3);
  const auto pay = [&](int coins) {
    ask(5, 96, rid, write_proto(ResourceCoinsRequest{coins}));
    const int used = *server->accounts.db.one<int>("SELECT used FROM characters WHERE rid = ? AND character = 38", rid);
    return std::pair(int(balances().Coins), used);
  };
  server::Room* plays = &match;
  const auto both = [&](auto does) { (plays->*does)("his"), (plays->*does)("other"); };
  const auto begin = [&] {
    for (const char* one : {"his", "other"}) plays->ready(one, {});
    server->step();
  };
  both(&server::Room::first_join);
  pay(0);  // a friend's match
  begin();
  match.leave("his");
  match.at(match.may_stay_away(match.seats()[0]) + server->seconds() + 60);
  server->step();
  ASSERT_EQ(match.result()->front(), "1");
  hub.comes("his", true);
  EXPECT_EQ(pay(0), std::pair(1000, 1)) << "a return for the result";

  match.first_join("his"), match.ready("his", {});
  EXPECT_EQ(pay(0), std::pair(1000, 2)) << "the next payment is for a match on the device";
  both(&server::Room::ask_rematch), both(&server::Room::begin_rematch);
  ASSERT_FALSE(match.result());
  begin();
  EXPECT_EQ(pay(60), std::pair(1000, 2)) << "a rematch is free";

  plays = &hub.open_room({"his", rid}, {"other", 77}, 3);
  both(&server::Room::first_join), begin();
  plays->leave("other"), plays->at(plays->may_stay_away(plays->seats()[1]) + server->seconds() + 60);
  ASSERT_TRUE(plays->result());
  both(&server::Room::join), both(&server::Room::ask_rematch), both(&server::Room::accept_rematch);
  both(&server::Room::begin_rematch);
  ASSERT_FALSE(plays->result());
  EXPECT_EQ(pay(60), std::pair(940, 3)) << "the match before it wasn't free, and its payment arrives only now";
  EXPECT_EQ(pay(60), std::pair(940, 3));
}

}  // namespace
