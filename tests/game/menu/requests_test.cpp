// Requests from the menu to the master server. A refused request changes nothing. After a granted one, phone and server
// agree, even if the answer gets lost.
#include <gmock/gmock.h>

#include "engine/storage/files.hpp"
#include "engine/storage/preferences.hpp"
#include "game/club/career/player_career.hpp"
#include "game/club/career/super_over_data.hpp"
#include "game/club/career/xp_manager.hpp"
#include "game/club/money/coins_and_gems.hpp"
#include "game/club/money/powerups.hpp"
#include "game/club/reports/advert_screen.hpp"
#include "game/club/reports/generic_ad_manager.hpp"
#include "game/club/roster/roster.hpp"
#include "game/club/servers/server_clock.hpp"
#include "game/core/chosen_match.hpp"
#include "game/core/present_scene.hpp"
#include "game/menu/cards/card_in_list.hpp"
#include "game/menu/home/main_menu_c.hpp"
#include "game/menu/home/main_menu_starter.hpp"
#include "game/menu/home/super_over_button_c.hpp"
#include "game/menu/line_up/tactics_c.hpp"
#include "game/menu/pop_ups/settings_holder_c.hpp"
#include "game/menu/progress/player_stats_screen.hpp"
#include "game/menu/progress/popup_xp.hpp"
#include "game/menu/progress/quest_manager.hpp"
#include "game/menu/progress/quests_c.hpp"
#include "game/menu/rewards/chest_c.hpp"
#include "game/menu/rewards/chest_reward_type_c.hpp"
#include "game/menu/rewards/chest_slots_c.hpp"
#include "game/menu/rewards/daily_rewards_c.hpp"
#include "game/menu/rewards/spin_wheel_c.hpp"
#include "game/menu/shop/customization_screen_c.hpp"
#include "game/menu/shop/power_up_tab_c.hpp"
#include "game/menu/shop/wardrobe_item.hpp"
#include "game/menu/social/friends_list_pop_up.hpp"
#include "game/menu/social/profile_holder_c.hpp"
#include "game/menu/social/social_screens.hpp"
#include "records/xp_level_data.hpp"
#include "server/master/referrals.hpp"
#include "tests/game/menu/served_menu.hpp"

namespace game {

namespace {

constexpr int batter = 36, tired = 53, level = 5;

struct Requests : ServedMenu {
  Requests() {
    player("700", "5000");
    PlayerDataInfo::SetUserGems("900");
    PlayerDataInfo::SetNumberOfTimeChangedName(1);  // the next name costs gems
    XpManager::currentXpLevelIndex = level;
    order("coins=5000 gems=900 trophies=700 quest=0,7,20,20 level=" + std::to_string(level));
    for (auto* one : {"quest=2,15,5,5", "character=36,0,500", "character=53,0,0", "rest=53,90000", "chest=0,GOLD,-1"})
      order(one);
    ChestSlots_C::RequestChestSlot();
    QuestManager::InitialiseQuestInfo({.QuestClaimedValue = {0, 0, 0, 0},
                                       .ObjectiveIndex = {7, 8, 15, 19},
                                       .ObjectiveCount = {20, 5, 5, 5},
                                       .ObjectiveCountProgress = {20, 0, 5, 0}});
    PlayerRoster2::UpdateCardCounts();
    for (const auto kind : {PurchasableType::Jersey, PurchasableType::Emblems}) CustomizationScreen_C::own(kind, 0);
    run(500ms);
  }
  void opens_calendar() {  // a gift is due
    order("daily=3,0");
    MinimiseTimer::instance->UpdateCurrentServerTime(std::to_string(server->utc()));
    MainMenuStarter::instance->RequestFor24HourCycleActivity();
    run(1s);
    DailyRewards_C::PrepareToShowDailyRewards();
  }
  static std::string has() {  // as shown on the phone
    const auto& roster = PlayerRoster2::instance();
    const auto text = [](auto... values) { return ((std::to_string(values) + " ") + ...); };
    return text(ResourceChecker_C::GetCoinCount(), ResourceChecker_C::GetGemCount(), XpManager::GetCurrentXp(),
                XpManager::GetCurrentXpLevelIndex(), roster.GetCurrentUpgradeLevelOfCharacter(batter),
                roster.GetCurrentFreeCardCountOfCharacter(batter),
                roster.GetUnclockedCharacterClass(tired).recoveryEndTime != -1, QuestManager::GetQuestClaimValue(0),
                CustomizationScreen_C::jerseySelectedID, PowerupManager::GetSuperBallCount()) +
           PlayerDataInfo::GetUserName();
  }
};

void buys_a_jersey() {
  MainMenu_C::instance->GoToShop();
  auto& shop = *CustomizationScreen_C::instance;
  shop.ChangeTabs(0);
  for (auto& tile : shop.PurchasableItemList)
    if (tile && tile->customizationCategoryType == PurchasableType::Jersey && tile->ItemtID == 3) tile->OnClick();
  shop.OnClickPriceButton();
}
void buys_a_super_ball() {
  MainMenu_C::instance->GoToShop();
  auto& shop = *CustomizationScreen_C::instance;
  shop.ChangeTabs(3);
  shop.powerUps->OnClickSuperBallButton();
  shop.OnClickPriceButton();
}
void upgrades_a_batter() {
  MainMenu_C::instance->GoToInventory();
  auto& cards = Tactics_C::instance->allCharCards;
  Tactics_C::instance->SelectCard(
      int(std::ranges::find(cards, batter, [](auto& c) { return c->GetCharId(); }) - cards.begin()));
  Tactics_C::instance->chestCharCardSelected_C->OnUpgrade();
}
void wakes_a_tired_man() {
  MainMenu_C::instance->GoToInventory();
  Tactics_C::instance->end_rest_for_gems(tired);
}
DailyRewardPrefab_C& next_gift() { return *DailyRewards_C::days.at(std::size_t(DailyRewards_C::dayToUnlock)); }
void collects_the_days_gift() { next_gift().OnClick(); }
void changes_his_name_to(const std::string& name) {
  auto& settings = *find_any<SettingsHolder_C>();
  NavigationManager::instance->GoToSettings();
  settings.OnClickEditName();
  settings.newName->write(name);
  settings.OnClickEditName();
}
void changes_his_name() { changes_his_name_to("Storm, 7?"); }  // some characters are filtered out
void collects_a_quest() {
  NavigationManager::instance->GoToQuestScreen();
  Quests_C::instance->battingQuestHolder->OnClickCollectButton();
}
void collects_a_batsmans_quest() {  // gems
  NavigationManager::instance->GoToQuestScreen();
  Quests_C::instance->batsmanQuestHolder->OnClickCollectButton();
}
void opens_a_bag() {
  ChestSlots_C::chest_in(0)->ShowRewardTypePopup();
  ChestRewardType_C::instance->SkipTimer();
}

constexpr struct {
  const char* name;
  void (*act)();
} cases[]{{"buys a jersey", buys_a_jersey},
          {"buys a super ball", buys_a_super_ball},
          {"upgrades a batter", upgrades_a_batter},
          {"ends a rest", wakes_a_tired_man},
          {"changes the name", changes_his_name},
          {"collects a quest", collects_a_quest},
          {"collects a batsman's quest", collects_a_batsmans_quest},
          {"opens a bag", opens_a_bag}};

}  // namespace

TEST_F(Requests, ChangeBothSidesOrNothing) {
  for (auto& one : cases) {
    SCOPED_TRACE(one.name);
    const std::string before = has();
    const auto money = held();
    refuses = [](int) { return true; };
    one.act();
    run(5s);
    EXPECT_EQ(has(), before);
    refuses = [](int) { return false; };
    one.act();
    run(5s);
    EXPECT_NE(has(), before);
    EXPECT_NE(held().Coins + held().Gems, money.Coins + money.Gems);
    EXPECT_EQ(ResourceChecker_C::GetCoinCount(), held().Coins);
    EXPECT_EQ(ResourceChecker_C::GetGemCount(), held().Gems);
  }
  EXPECT_EQ(PlayerRoster2::instance().GetUnclockedCharacterClass(tired).remainingCards, 5)
      << "the character has recovered";
}

// At the next start the larger balance counts, so a price that only the server has booked would be refunded.
TEST_F(Requests, SurviveAnEndOfTheGameDuringTheRequest) {
  const std::string disk = player_folder() + "/preferences";
  sign_in();
  preferences::open(disk);
  const auto ends_in = [&](auto act, auto next_start) {
    preferences::save();
    std::string kept;
    refuses = [&](int) { return kept = read_whole_file(disk).value(), false; };
    act();
    run(50ms);
    refuses = [](int) { return false; };
    ASSERT_NE(kept, "") << "the server never got the request";
    const std::string later = read_whole_file(disk).value();
    replace_file(disk, kept), preferences::open(disk);
    next_start();
    replace_file(disk, later), preferences::open(disk);
    run(5s);
  };
  for (auto& one : cases) {
    SCOPED_TRACE(one.name);
    const auto money = held();
    PlayerDataInfo::SetUserCoins(std::to_string(money.Coins)), PlayerDataInfo::SetUserGems(std::to_string(money.Gems));
    ends_in(one.act, [&] {
      EXPECT_LE(std::stoll(PlayerDataInfo::GetUserCoinsFromPlayerPrefs()), held().Coins);
      EXPECT_LE(std::stoll(PlayerDataInfo::GetUserGemsFromPlayerPrefs()), held().Gems);
    });
  }
  opens_calendar();
  ends_in(collects_the_days_gift, [] { EXPECT_TRUE(DailyRewards_C::owed()) << "the daily gift stays available"; });
  ends_in([] { SuperOverButton_C::instance->StartPaidSuperOver(); },
          [] { EXPECT_EQ(SuperOverData::never_played(), SuperOverData::price()) << "the gems are refunded"; });
}

TEST_F(Requests, LevelGiftsArriveOnBothSidesOrNeither) {
  sign_in();
  const auto gifts = [](int risen_to) {  // on the phone
    int all = 0;
    for (int man : XpManager::GetUnlockCharacterList(risen_to))
      all += PlayerRoster2::instance().GetIsCharacterUnlocked(man);
    for (int jersey : XpManager::GetUnlockJersyList(risen_to))
      all += int(std::ranges::count(CustomizationScreen_C::jerseyUnlockedItemsList, jersey));
    for (int shoes : XpManager::GetUnlockShoesList(risen_to))
      all += int(std::ranges::count(CustomizationScreen_C::shoesUunlockedItemsList, shoes));
    return all;
  };
  constexpr int upgrade = int(records::ApiEventID::UPGRADE_UNLOCKED_CHARACTER);
  struct {
    const char* what;
    std::function<void()> befalls;
    int before;
    bool rises;
  } fates[]{{"refused", [&] { refuses = [](int event) { return event == upgrade; }; }, level, false},
            {"lost on its way", [&] { lost = {upgrade}; }, level, false},
            {"its answer lost", [&] { unanswered = {upgrade}; }, level, true},
            {"granted", [] {}, level + 1, true}};
  for (auto& fate : fates) {
    SCOPED_TRACE(fate.what);
    const int needed = XpManager::GetXpRequiredForLevelUp(fate.before);
    server->accounts.db.run("UPDATE xp SET level = ?, xp = ? WHERE rid = ?", fate.before, needed - 1, rid);
    XpManager::InitPlayerXpDetailsFromServer(
        {std::to_string(fate.before), std::to_string(needed - 1), std::to_string(needed)});
    EXPECT_EQ(gifts(fate.before + 1), 0);
    fate.befalls();
    upgrades_a_batter();
    run(50ms);
    EXPECT_EQ(gifts(fate.before + 1), 5) << "at once";
    run(60s);
    refuses = [](int) { return false; }, lost.clear(), unanswered.clear();
    EXPECT_EQ(XpManager::GetCurrentXpLevelIndex(), fate.before + fate.rises);
    EXPECT_EQ(gifts(fate.before + 1), fate.rises ? 5 : 0);
    EXPECT_TRUE(CustomizationScreen_C::instance->notifications.at(1)->shown()) << "a new jersey";
    const auto kept = records::read_proto<records::ProtoInventoryItems>(ask(2, 9, {}).Message).value();
    EXPECT_EQ(std::ranges::count(kept.purchasingItem.Jersey.Id, XpManager::GetUnlockJersyList(fate.before + 1).at(0)),
              fate.rises);
    if (const auto told = pop_up("XpLevelUp")) PopupXp::instance->OnCollect();
    run(60s);
    if (pop_up("CharCardExpanded")) close_pop_up("CharCardExpanded");
  }
}

TEST_F(Requests, AnOwnedCharacterAsLevelGiftBringsCards) {
  sign_in();
  // The player has owned all characters of the first new level since the first match.
  constexpr int man = 67;
  const auto cards = [&] {
    const auto kept = records::read_proto<records::ProtoInventoryItems>(ask(2, 9, {}).Message).value();
    for (auto& one : kept.unlockCharacter.unlockedChars)
      if (one.cId == std::to_string(man)) return std::stoi(*one.nOfFreeCard);
    return -1;
  };
  const auto on_phone = [] { return PlayerRoster2::instance().GetCurrentFreeCardCountOfCharacter(man); };
  const int before = cards();
  ASSERT_EQ(on_phone(), before);
  for (const bool granted : {false, true}) {
    refuses = [&](int event) { return !granted && event == int(records::ApiEventID::UPGRADE_UNLOCKED_CHARACTER); };
    server->accounts.db.run("UPDATE xp SET level = 0, xp = 19 WHERE rid = ?", rid);
    XpManager::InitPlayerXpDetailsFromServer({"0", "19", "20"});
    upgrades_a_batter();
    EXPECT_EQ(on_phone(), before + 10) << "at once";
    EXPECT_TRUE(XpManager::was_his(man)) << "as the screen says";
    run(5s);
    EXPECT_EQ(on_phone(), before + 10 * granted);
    EXPECT_EQ(cards(), on_phone());
  }
}

TEST_F(Requests, TheLowerOfTwoNewLevelsKnowsOwnedCharacters) {
  sign_in();
  XpManager::InitPlayerXpDetailsFromServer({"0", "19", "20"});
  for (const int needed : {1, XpManager::GetXpRequiredForLevelUp(1)}) XpManager::AddXp(needed);
  ASSERT_EQ(XpManager::level_to_tell(), 1);
  for (const int level : {1, 2})
    for (int man : XpManager::GetUnlockCharacterList(level)) EXPECT_EQ(XpManager::was_his(man), level == 1) << man;
}

// The answer to a balance check may be older than a payment, but arrive after it.
TEST_F(Requests, CountOnceDuringABalanceCheck) {
  for (auto& one : cases) {
    SCOPED_TRACE(one.name);
    const auto money = held();
    for (int i = 0; i < 20; ++i) ResourceChecker_C::UpdateResourcesFromServer(), run(10ms);
    one.act();
    run(5s);
    const auto left = held();
    EXPECT_NE(left.Coins + left.Gems, money.Coins + money.Gems);
    EXPECT_EQ(ResourceChecker_C::GetCoinCount(), left.Coins);
    EXPECT_EQ(ResourceChecker_C::GetGemCount(), left.Gems);
    ResourceChecker_C::UpdateResourcesFromServer();
    run(1s);
    EXPECT_EQ(held().Coins, left.Coins) << "a false surplus was reported";
    EXPECT_EQ(held().Gems, left.Gems);
  }
}

TEST_F(Requests, KeepUpgradesMadeDuringACardCount) {
  for (const Real since : {0ms, 1ms, 20ms, 50ms})  // before the request is sent, or while the answer is on its way
    for (auto act : {upgrades_a_batter, wakes_a_tired_man}) {
      order("rest=53,90000");
      PlayerRoster2::UpdateCardCounts(), run(1s);
      SCOPED_TRACE(since.count());
      std::string had;
      const auto acts = [&]() -> Task<> {
        co_await delay(since);
        act();
        had = has();
      };
      ResourceChecker_C::compare_possessions(), acts();
      run(3s);
      EXPECT_EQ(has(), had);
    }
  PlayerRoster2::UpdateCardCounts();
  run(20ms);
  PalvenorSceneManager::currentSceneMode = DevarurADU_Scene;
  PlayerRoster2::instance().IncrementNumberOftimeusedCard();
  run(3s);
  EXPECT_TRUE(PlayerRoster2::instance().cards_taken) << "or the cost of that match would never be shown";
}

TEST_F(Requests, ALostRequestIsReversedAfterAReconnect) {
  using enum records::ApiEventID;
  const std::string before = has();
  lost = {int(UPGRADE_UNLOCKED_CHARACTER), int(UNLOCKED_CHARACTER), int(GET_RESOURCES)};
  upgrades_a_batter();
  run(60s);
  EXPECT_NE(has(), before);
  lost.clear();
  run(10s);
  EXPECT_EQ(has(), before);
}

TEST_F(Requests, ARefusedNameIsRefunded) {
  const std::string before = has();
  refuses = [](int event) { return event == int(records::ApiEventID::UPDATE_NAME); };
  changes_his_name();
  EXPECT_EQ(ResourceChecker_C::GetGemCount(), 800);
  run(5s);
  EXPECT_EQ(has(), before);
  EXPECT_EQ(held().Gems, 900);
}

TEST_F(Requests, ALostAnswerToANameKeepsItsPrice) {
  unanswered = {int(records::ApiEventID::UPDATE_NAME)};
  changes_his_name();
  run(10s);
  EXPECT_EQ(ResourceChecker_C::GetGemCount(), 800) << "the result is still unknown";
  unanswered.clear();
  run(10s);
  EXPECT_EQ(PlayerDataInfo::GetUserName(), "Storm 7");
  EXPECT_EQ(text_of(ProfileHolder_C::instance->name->node()), "Storm 7");
  EXPECT_EQ(find_any<SettingsHolder_C>()->costForEditName->text, "200") << "the next name costs more";
  EXPECT_EQ(ResourceChecker_C::GetGemCount(), 800);
  EXPECT_EQ(held().Gems, 800);
}

TEST_F(Requests, ARudeNameIsRejected) {
  changes_his_name_to("Oh shit");
  run(1s);
  EXPECT_THAT(text_of(*interface_layer(Above::toasts)), testing::HasSubstr("Invalid Username!"));
  EXPECT_FALSE(find_any<SettingsHolder_C>()->isEditingName);
}

TEST_F(Requests, PowerUpsWorkAtOnceAndAfterARestart) {
  MinimiseTimer::instance->UpdateCurrentServerTime(std::to_string(server->utc()));
  const auto cards = [&] { return server->accounts.db.one<int>("SELECT sum(cards_left) FROM characters").value(); };
  const int before = cards();
  buys_a_super_ball();
  CustomizationScreen_C::instance->powerUps->OnClickDoubleXPButton();
  CustomizationScreen_C::instance->OnClickPriceButton();
  CustomizationScreen_C::instance->powerUps->OnClickInfiniteCardsButton();
  CustomizationScreen_C::instance->OnClickPriceButton();
  upgrades_a_batter();
  EXPECT_EQ(XpManager::GetCurrentXp(), 2 * records::XpLevelData().GetXpGainedFromCharUpgrade(0, 0));
  run(1s);
  const auto start = records::read_proto<records::ProtoPlayerInformationResponse>(
      ask(int(records::ServiceEventID::AUTH), int(records::ApiEventID::PLAYER_INFORMATION), {}).Message);
  EXPECT_EQ(start->PlayerXp.xp, std::to_string(XpManager::GetCurrentXp()));
  EXPECT_EQ(start->Powerups.superBallCount, "6") << "a new player has five";
  EXPECT_EQ(start->Powerups.doubleXpEndTime, PowerupManager::powerups.doubleXpEndTime);
  ResourceChecker_C::SetGameStartDeductCoin(0);
  run(1s);
  EXPECT_EQ(cards(), before);
}

TEST_F(Requests, ATiredCharacterLeavesTheTeamAfterTheMatch) {
  constexpr int man = 38;
  const auto& side = PlayerRoster2::instance().teamConfiguration.tmChar;
  order("powerups=5,5,-1,-1,5 cards=38,1");
  ASSERT_TRUE(std::ranges::count(side, man));
  ResourceChecker_C::SetGameStartDeductCoin(0);
  run(1s);
  PlayerDataInfo::isPlayerComingFromGame = PlayerDataInfo::needToUpdateDataFromGame = true;
  MainMenuStarter::instance->InitializeComingFromGame();
  run(2s);
  EXPECT_FALSE(std::ranges::count(side, man));
}

TEST_F(Requests, PowerUpsWorkUntilTheyRunOut) {
  MinimiseTimer::instance->UpdateCurrentServerTime(std::to_string(server->utc()));
  XpManager::SetCurrentXpValues(3, 2, 3, 1);
  const auto match_brings = [&](int seconds_left) {
    PowerupManager::AssignPowerupValuesFromServer({"0", "2", "0", std::to_string(server->utc() + seconds_left), "-1"});
    return XpManager::GetTotalXp() - XpManager::GetCurrentXpCount();
  };
  EXPECT_EQ(match_brings(-60), 385);
  EXPECT_EQ(match_brings(60), 770);
  for (const int left : {1, 0, 0}) {
    PowerupManager::SetCountBasedOnPowerupType(PowerUpType::SuperShot);
    EXPECT_EQ(PowerupManager::GetCountBasedOnPowerupType(PowerUpType::SuperShot), left);
  }
}

TEST_F(Requests, AnOpenListReportsAMissingAnswerOnce) {
  const auto told = [this] {  // in half a minute
    int times = 0;
    for (int i = 0; i < 300; ++i) {
      const bool before = interface_layer(Above::toasts)->child_count();
      run(100ms);
      times += !before && interface_layer(Above::toasts)->child_count();
    }
    return times;
  };
  for (auto* open : {+[] { NavigationManager::instance->OpenFriendsListPopUp(); },
                     +[] { NavigationManager::instance->OpenLeaderboard(); }}) {
    refuses = [](int) { return true; };
    for (int time = 0; time < 2; ++time) {
      open();
      EXPECT_EQ(told(), 1);
      MainMenu_C::instance->GoToDashboard();
    }
    refuses = [](int) { return false; };
    MainMenu_C::instance->GoToDashboard();
    run(5s);
  }
}

TEST_F(Requests, AReferralCodePaysEvenIfTheAnswerIsLost) {
  const auto code_brings = [&](const char* whose) {
    server->accounts.db.run("DELETE FROM referrals");
    InviteFriend_C::UpdateRefferalCodeStats({}, "");
    const auto before = held().Gems;
    InviteFriend_C::RequestVerifyCodeInDeepLinkStatic(
        server::referral_code(server->accounts.sign_in(whose, "", server->utc())));
    run(20s);
    if (PalvenorSceneManager::currentSceneMode == Init_Scene) load_scene("menu_alone"), run(5s);
    EXPECT_EQ(ResourceChecker_C::GetGemCount(), held().Gems);
    return held().Gems - before;
  };
  EXPECT_EQ(code_brings("one"), 50);
  unanswered = {int(records::ApiEventID::VERIFY_REFFERRALCODE)};
  EXPECT_EQ(code_brings("two"), 50);
  unanswered.clear();
  PalvenorSceneManager::currentSceneMode = Init_Scene;
  EXPECT_EQ(code_brings("three"), 50);
}

TEST_F(Requests, AFriendIsAddedOnceAndRemovedAfterAConfirmation) {
  const int other = server->accounts.sign_in("other", "", server->utc());
  const auto adds = [&](int friends_number) {
    run(5s);  // earlier messages have gone
    auto& screen = *KovSocialHub::Instance->GetAddFriend_C();
    screen.Friend_id->write(std::to_string(friends_number));
    screen.OnClickAddFriend();
    run(500ms);
    return text_of(*interface_layer(Above::toasts));
  };
  using testing::HasSubstr;
  EXPECT_THAT(adds(other + 7), HasSubstr("User ID not Available"));
  EXPECT_THAT(adds(other), testing::Not(HasSubstr("Unable")));
  EXPECT_THAT(adds(other), HasSubstr("Friend Already Exists"));
  for (const bool removes : {false, true}) {
    NavigationManager::instance->OpenFriendsListPopUp();
    run(2s);
    auto& rows = FriendsListPopUp::ElementsPlaceHolder;
    ASSERT_EQ(rows.size(), 1u);
    rows.front()->OnClickFriendBg(), rows.front()->OnRemoveButtonClick();
    run(500ms);
    find_element(removes ? "RemoveFriendPopUp/Panel/Yes" : "RemoveFriendPopUp/Panel/No")->get<Button>()->press();
    run(1s);
    EXPECT_EQ(rows.size(), removes ? 0u : 1u);
  }
  std::string others;
  for (int i = 0; i < 50; ++i)
    others +=
        (i ? "," : "") + std::to_string(server->accounts.sign_in("one more " + std::to_string(i), "", server->utc()));
  order("friends=" + others);
  EXPECT_THAT(adds(other), HasSubstr("Friend List Limit Reached"));
}

TEST_F(Requests, AChosenNameIsNotReplacedByTheAccountsName) {
  PlayerDataInfo::GooglePlayName("Asha Rao");
  const auto name_after_a_start = [&] {
    PlayerDataInfo::playerNameWithSpecialCharacter = PlayerDataInfo::GetUserName();
    PlayerDataInfo::HandlePlayerName();
    run(500ms);
    return PlayerDataInfo::GetUserName();
  };
  PlayerDataInfo::SetUserName("Guest 7");
  EXPECT_EQ(name_after_a_start(), "Asha");
  changes_his_name();
  run(1s);
  EXPECT_EQ(name_after_a_start(), "Storm 7");
}

TEST_F(Requests, ProfilesShowTheCareerOfTheirOwnPlayer) {
  const int other = server->accounts.sign_in("other", "", server->utc());
  server::obey(*server, "account " + std::to_string(other) +
                            " career=TotalRuns:990,TotalMatchPlayed:22,TotalWins:13,TotalLoses:9,WinStreak:6,"
                            "HighestScore:61,Total4s:40,Total6s:30,TotalWickets:17");
  PlayerStats2::GetPlayerStats().totalRuns = 35;
  std::map<std::string, std::string> lines;  // the figure behind each caption
  const auto runs_of = [&](int whose) {
    NavigationManager::instance->OpenPlayerStatsExpanded(std::to_string(whose), "Somebody", 0, 0, "IN", "friend_list");
    run(2s);
    const std::string runs = PlayerStatsScreen::Instance->cardFigures.front()->text;
    lines.clear();
    for (const auto& figure : PlayerStatsScreen::Instance->figures)
      lines[text_of(*figure->node().parent()->find("Name"))] = figure->text;
    PlayerStatsScreen::Instance->DisableObj();
    run(100ms);
    return runs;
  };
  EXPECT_EQ(runs_of(other), "990");
  for (const auto& [caption, figure] : {std::pair{"Highest score", "61"},
                                        {"Runs", "990"},
                                        {"Average", "45"},
                                        {"Fours", "40"},
                                        {"Sixes", "30"},
                                        {"Wickets", "17"},
                                        {"Played", "22"},
                                        {"Won", "13"},
                                        {"Lost", "9"},
                                        {"Best streak", "6"}})
    EXPECT_EQ(lines[caption], figure) << caption;
  EXPECT_EQ(runs_of(rid), "35");
}

TEST_F(Requests, AFinishedQuestGlowsAndPaysItsReward) {
  Dashboard_C::instance->ShowDashboard();
  EXPECT_TRUE(shown("QuestButton/Glow"));
  NavigationManager::instance->GoToQuestScreen();
  const auto has = [] { return ResourceChecker_C::GetCoinCount() + ResourceChecker_C::GetGemCount(); };
  for (const auto& quest : {Quests_C::instance->battingQuestHolder, Quests_C::instance->batsmanQuestHolder}) {
    const auto before = has();
    quest->OnClickCollectButton();
    run(1s);
    EXPECT_EQ("x" + std::to_string(has() - before), quest->QuestRewardText->text);
    EXPECT_EQ(quest->rewardIcon->picture, quest == Quests_C::instance->battingQuestHolder ? "ui/coin" : "ui/gem");
  }
  back();
  EXPECT_FALSE(shown("QuestButton/Glow"));
}

TEST_F(Requests, TheQuestBagWaitsEvenAfterARefusal) {
  NavigationManager::instance->GoToQuestScreen();
  auto& bag = *Quests_C::instance->megaQuestHolder;
  for (const int last : {4, 5}) {
    QuestManager::InitialiseQuestInfo({.QuestClaimedValue = {0, 0, 0, 0},
                                       .ObjectiveIndex = {7, 8, 15, 19},
                                       .ObjectiveCount = {5, 5, 5, 5},
                                       .ObjectiveCountProgress = {5, 5, 5, last}});
    Quests_C::instance->SetUpCards();
    EXPECT_EQ(bag.claimButton->active(), last == 5);
  }
  for (const bool refused : {true, false}) {
    refuses = [=](int) { return refused; };
    bag.OnClickCollectButton();
    EXPECT_FALSE(bag.claimButton->active());
    run(1s);
    EXPECT_EQ(bag.claimButton->active(), refused);
    EXPECT_EQ(bool(pop_up("ChestRewardClaim")), !refused);
  }
}

TEST_F(Requests, ALostBagRequestIsRepeatedOnTheNextVisit) {
  const auto comes_late = [&](auto collect, auto look) {
    lost = {int(records::ApiEventID::SPECIALCHEST_OPEN)};
    collect();
    run(15s);
    EXPECT_FALSE(pop_up("ChestRewardClaim"));
    lost.clear();
    look();
    run(1s);
    EXPECT_TRUE(pop_up("ChestRewardClaim"));
    close_pop_up("ChestRewardClaim");
  };
  NavigationManager::instance->GoToQuestScreen();
  comes_late([] { Quests_C::instance->megaQuestHolder->OnClickCollectButton(); }, Quests_C::PrepareToOpenQuests);

  opens_calendar();
  comes_late(collects_the_days_gift, DailyRewards_C::PrepareToShowDailyRewards);
}

TEST_F(Requests, TheDailyRewardAndTheFreeSpinComeOnceADay) {
  world.now.utc = std::chrono::sys_days(std::chrono::year(2039) / 1 / 5) + 12h;  // more seconds than an int holds
  opens_calendar();
  ASSERT_TRUE(DailyRewards_C::isDailyRewardAvailable());
  EXPECT_TRUE(shown("GiftButton/Free"));
  collects_the_days_gift();
  run(2s);
  EXPECT_FALSE(DailyRewards_C::isDailyRewardAvailable());
  EXPECT_TRUE(pop_up("ChestRewardClaim")) << "the reward is shown";
  close_pop_up("ChestRewardClaim");
  DailyRewards_C::PrepareToShowDailyRewards();
  EXPECT_FALSE(next_gift().button->usable) << "tomorrow's";
  EXPECT_FALSE(shown("GiftButton/Free"));
  MainMenuStarter::instance->RequestFor24HourCycleActivity();  // as after a match
  run(1s);

  SpinWheel_C::PrepareToShowSpinWheel();
  auto& wheel = *SpinWheel_C::instance;
  ASSERT_TRUE(wheel.spinButton->usable);
  EXPECT_TRUE(shown("WheelButton/Free"));
  const auto all = [&] { return held().Coins + held().Gems; };
  EXPECT_EQ(wheel.rewardAmounts.front(), 15) << "the wheel of the player's level; a beginner's has five";
  auto before = all();
  const int prize = wheel.rewardAmounts.at(std::size_t(wheel.slice()));
  wheel.OnClickSpinWheel();
  run(10s);
  EXPECT_EQ(all(), before + prize);
  EXPECT_EQ(ResourceChecker_C::GetCoinCount(), held().Coins);
  EXPECT_EQ(ResourceChecker_C::GetGemCount(), held().Gems);
  EXPECT_FALSE(SpinWheel_C::IsSpinWheelAvailable());
  EXPECT_FALSE(wheel.spinButton->usable || shown("WheelButton/Free"));
  const auto at_the_pointer =
      std::ranges::max(wheel.rewardTexts, {}, [](auto& text) { return text->node().position().y; });
  EXPECT_EQ(at_the_pointer->text, SpinWheel_C::label(prize));
  EXPECT_EQ(wheel.prizeText->text, SpinWheel_C::label(prize));
  for (std::size_t i = 0; i < wheel.rewardType.size(); ++i)
    EXPECT_EQ(wheel.rewardTypeImages[i]->picture, wheel.rewardType[i] == 1 ? "ui/gem" : "ui/coin") << i;
  EXPECT_EQ(wheel.prizeIcon->picture, wheel.rewardTypeImages[std::size_t(wheel.slice())]->picture);

  SpinWheel_C::PrepareToShowSpinWheel();
  before = all();
  const int doubled = 2 * wheel.rewardAmounts.at(std::size_t(wheel.slice()));
  wheel.SpinWheelAfterWatchAd();
  run(10s);
  EXPECT_EQ(all(), before + doubled) << "a spin for an advert pays double";

  MinimiseTimer::instance->UpdateCurrentServerTime(std::to_string(server->utc() + 24 * 3600));
  run(2s);
  EXPECT_TRUE(wheel.spinButton->usable) << "a day later, with the screen still open";
  EXPECT_TRUE(next_gift().button->usable);
}

// The wheel's answer gets lost. The player collects the gift while the server is asked what is free.
TEST_F(Requests, AStaleAnswerDoesNotBlockTheDailyReward) {
  opens_calendar();
  unanswered = {int(records::ApiEventID::UPDATE_DAILY_ACTIVITY)};
  MainMenuStarter::instance->RequestUpdate24HourCycle(false, true, "coin", 15, false);
  unanswered.clear();
  const auto times_asked = [&] { return asked.count(int(records::ApiEventID::DAILY_ACTIVITY)); };
  const auto before = times_asked();
  for (int i = 0; i < 3000 && times_asked() == before; ++i) run(10ms);
  collects_the_days_gift();
  for (int i = 0; i < 200 && DailyRewards_C::clickedDailyReward; ++i) run(10ms);
  EXPECT_TRUE(DailyRewards_C::owed()) << "the game may end before the next answer";
  run(2s);
  EXPECT_TRUE(pop_up("ChestRewardClaim"));
  EXPECT_FALSE(DailyRewards_C::isDailyRewardAvailable());
}

TEST_F(Requests, ASpinForAnAdvertKeepsTheFreeSpin) {
  MinimiseTimer::instance->UpdateCurrentServerTime(std::to_string(server->utc()));
  auto& wheel = *SpinWheel_C::instance;
  const auto free_at_the_next_start = [&] {
    run(15s);
    SpinWheel_C::isSpinWheelRewardClaimed = false;
    SpinWheel_C::timeToUnlock = {};
    MainMenuStarter::instance->RequestFor24HourCycleActivity();
    run(1s);
    SpinWheel_C::PrepareToShowSpinWheel();
    return wheel.spinButton->usable;
  };
  SpinWheel_C::PrepareToShowSpinWheel();
  for (int advert = 0; advert < 2; ++advert) {
    wheel.SpinWheelAfterWatchAd();
    EXPECT_TRUE(free_at_the_next_start());
  }
  wheel.OnClickSpinWheel();
  EXPECT_FALSE(free_at_the_next_start());
}

TEST_F(Requests, OnlyASpinForAnAdvertCanBeLeftEarly) {
  MinimiseTimer::instance->UpdateCurrentServerTime(std::to_string(server->utc()));
  auto& wheel = *SpinWheel_C::instance;
  for (const bool advert : {true, false}) {
    NavigationManager::instance->GoToSpinWheel();
    run(1s);
    const auto all = [] { return ResourceChecker_C::GetCoinCount() + ResourceChecker_C::GetGemCount(); };
    const auto before = all();
    const int prize = wheel.rewardAmounts.at(std::size_t(wheel.slice()));
    if (advert) wheel.SpinWheelAfterWatchAd();
    else wheel.OnClickSpinWheel();
    run(1s);
    EXPECT_FALSE(wheel.backButton->usable);
    back();
    run(1s);
    EXPECT_EQ(showing("SpinWheel"), !advert);
    EXPECT_EQ(all(), before);
    run(8s);
    EXPECT_EQ(all(), before + (advert ? 2 : 1) * prize);
    if (!advert) back();
  }
}

TEST_F(Requests, AnAdvertPaysAtItsEndOrSaysWhyNot) {
  GenericAdManager::Initialize();
  GenericAdManager::instance->OnEnable();
  struct Case {
    const char* step;
    Real watches;
    const char* said;
    bool pays;
  };
  for (const auto& [step, watches, said, pays] :
       {Case{"", 3s, "Ad did not finish"}, Case{"advert none", 0s, "No Ads Available"}, Case{"advert fail", 0s, ""},
        Case{"", 11s, "", true}}) {
    SCOPED_TRACE(said);
    if (*step) run_step(step);
    const auto before = held().Coins;
    GenericAdManager::ShowDashboardAd();
    run(watches);
    if (const auto poster = find_any<AdvertScreen>()) poster->Leave();
    run(500ms);
    std::string toasts;
    for (const auto& toast : interface_layer(Above::toasts)->children()) toasts += text_of(*toast);
    EXPECT_EQ(toasts, said);
    EXPECT_EQ(held().Coins > before, pays);
    EXPECT_EQ(time_scale(), 1);
    run(5s);
  }
}

TEST_F(Requests, AnUnplayedPaidSuperOverIsRefunded) {
  NavigationManager::instance->GoToSuperOverPopup();
  EXPECT_EQ(text("SuperOver/Paid/Price/Gems"), "150") << "20 runs at 750 coins, and 100 coins a gem";
  auto& offer = *SuperOverButton_C::instance;
  const auto gems = [&] {
    run(1s);
    EXPECT_EQ(ResourceChecker_C::GetGemCount(), held().Gems);
    return held().Gems;
  };
  offer.StartPaidSuperOver();
  EXPECT_TRUE(in_match());
  EXPECT_EQ(gems(), 750);
  for (int i = 0; i < 2; ++i) SuperOverButton_C::give_back();  // back in the menu
  ResourceChecker_C::UpdateResourcesFromServer();
  EXPECT_EQ(gems(), 900);
  offer.StartPaidSuperOver();
  SuperOverData::first_ball();
  SuperOverButton_C::give_back();
  EXPECT_EQ(gems(), 750);

  order("gems=10");  // the phone doesn't know this
  offer.StartPaidSuperOver();
  run(1s);
  EXPECT_FALSE(chosen_match().paid) << "refused: it pays like a free one";
  EXPECT_EQ(ResourceChecker_C::GetGemCount(), 750);
  SuperOverButton_C::give_back();
  EXPECT_EQ(ResourceChecker_C::GetGemCount(), 750) << "the refusal already refunded them";
  offer.StartPaidSuperOver();
  chosen_match().is_over(), SuperOverButton_C::give_back();
  run(1s);
  EXPECT_EQ(ResourceChecker_C::GetGemCount(), 750) << "they were refunded in the menu, before the server refused";
}

TEST_F(Requests, AnUnbookedSpinIsStillFree) {
  MinimiseTimer::instance->UpdateCurrentServerTime(std::to_string(server->utc()));
  auto& wheel = *SpinWheel_C::instance;
  const auto turn = [&] {
    SpinWheel_C::PrepareToShowSpinWheel();
    EXPECT_TRUE(wheel.spinButton->usable);
    wheel.OnClickSpinWheel();
    run(15s);
    SpinWheel_C::PrepareToShowSpinWheel();
  };
  refuses = [](int event) { return event == int(records::ApiEventID::UPDATE_DAILY_ACTIVITY); };
  turn();
  refuses = [](int) { return false; };
  unanswered = {int(records::ApiEventID::UPDATE_DAILY_ACTIVITY)};
  turn();
  EXPECT_FALSE(wheel.spinButton->usable) << "the spin was booked, and only the answer got lost";
}

}  // namespace game
