// Requests from the menu to the master server. A refused request changes nothing. After a granted one, phone and server
// agree, even if the answer gets lost.
#include <gmock/gmock.h>

#include "engine/script/options.hpp"
#include "engine/storage/files.hpp"
#include "engine/storage/preferences.hpp"
#include "game/club/career/player_career.hpp"
#include "game/club/career/super_over_data.hpp"
#include "game/club/career/xp_manager.hpp"
#include "game/club/money/coins_and_gems.hpp"
#include "game/club/money/powerups.hpp"
#include "game/club/portrait/logo_holder_c.hpp"
#include "game/club/reports/advert_screen.hpp"
#include "game/club/reports/generic_ad_manager.hpp"
#include "game/club/roster/roster.hpp"
#include "game/club/servers/link_state.hpp"
#include "game/club/servers/maintenance.hpp"
#include "game/club/servers/server_clock.hpp"
#include "game/core/asset_provider.hpp"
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

constexpr int batter = 36, tired_character = 53, level = 5;

struct Requests : ServedMenu {
  Requests() {
    set_player("700", "5000");
    PlayerDataInfo::SetUserGems("900");
    PlayerDataInfo::SetNumberOfTimeChangedName(1);  // the next name costs gems
    XpManager::currentXpLevelIndex = level;
    run_account_order("coins=5000 gems=900 trophies=700 quest=0,7,20,20 level=" + std::to_string(level));
    for (auto* one : {"quest=2,15,5,5", "character=36,0,500", "character=53,0,0", "rest=53,90000", "chest=0,GOLD,-1"})
      run_account_order(one);
    ChestSlots_C::RequestChestSlot();
    QuestManager::InitialiseQuestInfo({.QuestClaimedValue = {0, 0, 0, 0},
                                       .ObjectiveIndex = {7, 8, 15, 19},
                                       .ObjectiveCount = {20, 5, 5, 5},
                                       .ObjectiveCountProgress = {20, 0, 5, 0}});
    PlayerRoster2::UpdateCardCounts();
    for (const auto kind : {PurchasableType::Jersey, PurchasableType::Emblems})
      CustomizationScreen_C::add_item(kind, 0);
    run(500ms);
  }
  void open_calendar() {  // a gift is due
    run_account_order("daily=3,0");
    MinimiseTimer::instance->UpdateCurrentServerTime(std::to_string(server->utc()));
    MainMenuStarter::instance->RequestFor24HourCycleActivity();
    run(1s);
    DailyRewards_C::PrepareToShowDailyRewards();
  }
  std::string jersey_on_server() {  // that the player wears
    const auto inventory = records::read_proto<records::ProtoInventoryItems>(run_request(2, 9, {}).Message).value();
    return inventory.purchasingItem.Jersey.SelectedId.value_or("");
  }
  static std::string phone_state() {  // as shown on the phone
    const auto& roster = PlayerRoster2::instance();
    const auto text = [](auto... values) { return ((std::to_string(values) + " ") + ...); };
    return text(ResourceChecker_C::GetCoinCount(), ResourceChecker_C::GetGemCount(), XpManager::GetCurrentXp(),
                XpManager::GetCurrentXpLevelIndex(), roster.GetCurrentUpgradeLevelOfCharacter(batter),
                roster.GetCurrentFreeCardCountOfCharacter(batter),
                roster.GetUnclockedCharacterClass(tired_character).recoveryEndTime != -1,
                QuestManager::GetQuestClaimValue(0), CustomizationScreen_C::jerseySelectedID,
                PowerupManager::GetSuperBallCount(), PowerupManager::powerups.GetDoubleXpEndTime() > server_seconds()) +
           PlayerDataInfo::GetUserName();
  }
};

void select_jersey(int item) {
  MainMenu_C::instance->GoToShop();
  auto& shop = *CustomizationScreen_C::instance;
  shop.ChangeTabs(0);
  for (auto& tile : shop.PurchasableItemList)
    if (tile && tile->customizationCategoryType == PurchasableType::Jersey && tile->ItemtID == item) tile->OnClick();
}
void buy_jersey(int item) {
  select_jersey(item);
  CustomizationScreen_C::instance->OnClickPriceButton();
}
void buy_jersey() { buy_jersey(3); }
void wear_jersey(int item) {
  select_jersey(item);
  CustomizationScreen_C::instance->OnClickEquipButton();
}
void buy_super_ball() {
  MainMenu_C::instance->GoToShop();
  auto& shop = *CustomizationScreen_C::instance;
  shop.ChangeTabs(3);
  shop.powerUps->OnClickSuperBallButton();
  shop.OnClickPriceButton();
}
void buy_double_xp() {
  MainMenu_C::instance->GoToShop();
  auto& shop = *CustomizationScreen_C::instance;
  shop.ChangeTabs(3);
  shop.powerUps->OnClickDoubleXPButton();
  shop.OnClickPriceButton();
}
void upgrade_batter() {
  MainMenu_C::instance->GoToInventory();
  auto& cards = Tactics_C::instance->allCharCards;
  Tactics_C::instance->SelectCard(
      int(std::ranges::find(cards, batter, [](auto& c) { return c->GetCharId(); }) - cards.begin()));
  Tactics_C::instance->chestCharCardSelected_C->OnUpgrade();
}
void end_rest() {
  MainMenu_C::instance->GoToInventory();
  Tactics_C::instance->buy_recovery(tired_character);
}
DailyRewardPrefab_C& next_gift() { return *DailyRewards_C::days.at(std::size_t(DailyRewards_C::dayToUnlock)); }
void collect_daily_gift() { next_gift().OnClick(); }
void change_name_to(const std::string& name) {
  auto& settings = *find_any<SettingsHolder_C>();
  NavigationManager::instance->GoToSettings();
  settings.OnClickEditName();
  settings.newName->write(name);
  settings.OnClickEditName();
}
void change_name() { change_name_to("Storm, 7?"); }  // some characters are filtered out
void collect_quest() {
  NavigationManager::instance->GoToQuestScreen();
  Quests_C::instance->battingQuestHolder->OnClickCollectButton();
}
void collect_batsman_quest() {  // gems
  NavigationManager::instance->GoToQuestScreen();
  Quests_C::instance->batsmanQuestHolder->OnClickCollectButton();
}
void open_bag() {
  ChestSlots_C::chest_in_slot(0)->ShowRewardTypePopup();
  ChestRewardType_C::instance->SkipTimer();
}

std::string reported_payments() {  // to the analytics
  std::string names;
  const auto events = read_whole_file(player_folder() + "/events-second.jsonl").value_or("");
  for (const auto line : split(events, '\n'))
    for (const Json report = Json::read(line); auto& [key, value] : report.members())
      if (key == "event" && (value.text().starts_with("source_") || value.text().starts_with("sink_")))
        names += value.text() + " ";
  return names;
}

constexpr struct {
  const char* name;
  void (*act)();
  const char* reported = "";
} cases[]{{"buys a jersey", buy_jersey},
          {"buys a super ball", buy_super_ball},
          {"buys double XP", buy_double_xp},
          {"upgrades a batter", upgrade_batter, "sink_free_coins "},
          {"ends a rest", end_rest},
          {"changes the name", change_name, "sink_free_gems "},
          {"collects a quest", collect_quest, "source_free_coins "},
          {"collects a batsman's quest", collect_batsman_quest, "source_free_gems "},
          {"opens a bag", open_bag, "sink_free_gems source_free_coins "}};

}  // namespace

TEST_F(Requests, ChangeBothSidesOrNothing) {
  for (auto& one : cases) {
    SCOPED_TRACE(one.name);
    const std::string before = phone_state();
    const auto before_resources = server_resources();
    is_refused = [](int) { return true; };
    one.act();
    run(1s);
    EXPECT_EQ(text_of(*interface_layer(Layer::toasts)), one.act == open_bag ? "" : "Sorry, Network Error");
    run(4s);
    EXPECT_EQ(phone_state(), before);
    is_refused = [](int) { return false; };
    const std::string reported_before = reported_payments();
    one.act();
    run(5s);
    EXPECT_EQ(reported_payments().substr(reported_before.size()), one.reported);
    EXPECT_NE(phone_state(), before);
    EXPECT_NE(server_resources().Coins + server_resources().Gems, before_resources.Coins + before_resources.Gems);
    EXPECT_EQ(ResourceChecker_C::GetCoinCount(), server_resources().Coins);
    EXPECT_EQ(ResourceChecker_C::GetGemCount(), server_resources().Gems);
  }
  EXPECT_EQ(PlayerRoster2::instance().GetUnclockedCharacterClass(tired_character).remainingCards, 5)
      << "the character has recovered";
}

// At the next start the larger balance counts, so a price that only the server has booked would be refunded.
TEST_F(Requests, SurviveAnEndOfTheGameDuringTheRequest) {
  const std::string file = player_folder() + "/preferences";
  sign_in();
  preferences::open(file);
  const auto end_game_during = [&](auto act, auto next_start) {
    preferences::save();
    std::string saved_preferences;
    is_refused = [&](int) {
      saved_preferences = read_whole_file(file).value();
      return false;
    };
    act();
    run(50ms);
    is_refused = [](int) { return false; };
    ASSERT_NE(saved_preferences, "") << "the server never got the request";
    const std::string later_preferences = read_whole_file(file).value();
    replace_file(file, saved_preferences);
    preferences::open(file);
    next_start();
    replace_file(file, later_preferences);
    preferences::open(file);
    run(5s);
  };
  for (auto& one : cases) {
    SCOPED_TRACE(one.name);
    const auto money = server_resources();
    PlayerDataInfo::SetUserCoins(std::to_string(money.Coins));
    PlayerDataInfo::SetUserGems(std::to_string(money.Gems));
    end_game_during(one.act, [&] {
      EXPECT_LE(std::stoll(PlayerDataInfo::GetUserCoinsFromPlayerPrefs()), server_resources().Coins);
      EXPECT_LE(std::stoll(PlayerDataInfo::GetUserGemsFromPlayerPrefs()), server_resources().Gems);
    });
  }
  open_calendar();
  end_game_during(collect_daily_gift,
                  [] { EXPECT_TRUE(DailyRewards_C::is_bag_owed()) << "the daily gift stays available"; });
  end_game_during(
      [] { SuperOverButton_C::instance->StartPaidSuperOver(); },
      [] { EXPECT_EQ(SuperOverData::refundable_gems(), SuperOverData::price()) << "the gems are refunded"; });
}

TEST_F(Requests, LevelGiftsArriveOnBothSidesOrNeither) {
  sign_in();
  const auto gift_count = [](int new_level) {  // on the phone
    int count = 0;
    for (int character : XpManager::GetUnlockCharacterList(new_level))
      count += PlayerRoster2::instance().GetIsCharacterUnlocked(character);
    for (int jersey : XpManager::GetUnlockJersyList(new_level))
      count += int(std::ranges::count(CustomizationScreen_C::jerseyUnlockedItemsList, jersey));
    for (int shoes : XpManager::GetUnlockShoesList(new_level))
      count += int(std::ranges::count(CustomizationScreen_C::shoesUunlockedItemsList, shoes));
    return count;
  };
  const auto gifts_of = [](int new_level) {
    return int(XpManager::GetUnlockCharacterList(new_level).size() + XpManager::GetUnlockJersyList(new_level).size() +
               XpManager::GetUnlockShoesList(new_level).size());
  };
  constexpr int upgrade = int(records::ApiEventID::UPGRADE_UNLOCKED_CHARACTER);
  struct {
    const char* what;
    std::function<void()> apply;
    int before;
    bool levels_up;
  } outcomes[]{{"refused", [&] { is_refused = [](int event) { return event == upgrade; }; }, level, false},
               {"lost on its way", [&] { lost_requests = {upgrade}; }, level, true},
               {"its answer lost", [&] { lost_answers = {upgrade}; }, level + 1, true},
               {"granted", [] {}, level + 2, true}};
  for (auto& outcome : outcomes) {
    SCOPED_TRACE(outcome.what);
    const int needed = XpManager::GetXpRequiredForLevelUp(outcome.before);
    server->accounts.db.run("UPDATE xp SET level = ?, xp = ? WHERE rid = ?", outcome.before, needed - 1, rid);
    XpManager::InitPlayerXpDetailsFromServer(
        {std::to_string(outcome.before), std::to_string(needed - 1), std::to_string(needed)});
    EXPECT_EQ(gift_count(outcome.before + 1), 0);
    outcome.apply();
    upgrade_batter();
    run(50ms);
    EXPECT_EQ(gift_count(outcome.before + 1), gifts_of(outcome.before + 1)) << "at once";
    run(60s);
    is_refused = [](int) { return false; };
    lost_requests.clear();
    lost_answers.clear();
    run(10s);
    EXPECT_EQ(XpManager::GetCurrentXpLevelIndex(), outcome.before + outcome.levels_up);
    EXPECT_EQ(gift_count(outcome.before + 1), outcome.levels_up ? gifts_of(outcome.before + 1) : 0);
    EXPECT_TRUE(CustomizationScreen_C::instance->notifications.at(1)->shown()) << "a new jersey";
    const auto inventory = records::read_proto<records::ProtoInventoryItems>(run_request(2, 9, {}).Message).value();
    EXPECT_EQ(
        std::ranges::count(inventory.purchasingItem.Jersey.Id, XpManager::GetUnlockJersyList(outcome.before + 1).at(0)),
        outcome.levels_up);
    EXPECT_EQ(bool(find_pop_up("XpLevelUp")), outcome.levels_up);
    if (outcome.levels_up) PopupXp::instance->OnCollect();
    else {
      EXPECT_TRUE(PlayerRoster2::instance().newcomers.empty()) << "nobody new is introduced";
      EXPECT_EQ(XpManager::GetCurrentXp(), needed - 1);
    }
    run(60s);
    if (find_pop_up("CharCardExpanded")) close_pop_up("CharCardExpanded");
  }
}

TEST_F(Requests, AnOwnedCharacterAsLevelGiftBringsCards) {
  sign_in();
  // The player has owned all characters of the first new level since the first match.
  constexpr int character = 67;
  const auto cards = [&] {
    const auto inventory = records::read_proto<records::ProtoInventoryItems>(run_request(2, 9, {}).Message).value();
    for (auto& one : inventory.unlockCharacter.unlockedChars)
      if (one.cId == std::to_string(character)) return std::stoi(*one.nOfFreeCard);
    return -1;
  };
  const auto cards_on_phone = [] { return PlayerRoster2::instance().GetCurrentFreeCardCountOfCharacter(character); };
  const int before = cards();
  ASSERT_EQ(cards_on_phone(), before);
  for (const bool granted : {false, true}) {
    is_refused = [&](int event) { return !granted && event == int(records::ApiEventID::UPGRADE_UNLOCKED_CHARACTER); };
    server->accounts.db.run("UPDATE xp SET level = 0, xp = 19 WHERE rid = ?", rid);
    XpManager::InitPlayerXpDetailsFromServer({"0", "19", "20"});
    upgrade_batter();
    EXPECT_EQ(cards_on_phone(), before + 10) << "at once";
    EXPECT_TRUE(XpManager::was_already_owned(character)) << "as the screen says";
    run(5s);
    EXPECT_EQ(cards_on_phone(), before + 10 * granted);
    EXPECT_EQ(cards(), cards_on_phone());
  }
}

TEST_F(Requests, TheLowerOfTwoNewLevelsKnowsOwnedCharacters) {
  sign_in();
  XpManager::InitPlayerXpDetailsFromServer({"0", "19", "20"});
  for (const int needed : {1, XpManager::GetXpRequiredForLevelUp(1)}) XpManager::AddXp(needed);
  ASSERT_EQ(XpManager::level_to_announce(), 1);
  for (const int reached : {1, 2})
    for (int character : XpManager::GetUnlockCharacterList(reached))
      EXPECT_EQ(XpManager::was_already_owned(character), reached == 1) << character;
}

// The answer to a balance check may be older than a payment, but arrive after it.
TEST_F(Requests, CountOnceDuringABalanceCheck) {
  for (auto& one : cases) {
    SCOPED_TRACE(one.name);
    const auto money = server_resources();
    for (int i = 0; i < 20; ++i) {
      ResourceChecker_C::UpdateResourcesFromServer();
      run(10ms);
    }
    one.act();
    run(5s);
    const auto left = server_resources();
    EXPECT_NE(left.Coins + left.Gems, money.Coins + money.Gems);
    EXPECT_EQ(ResourceChecker_C::GetCoinCount(), left.Coins);
    EXPECT_EQ(ResourceChecker_C::GetGemCount(), left.Gems);
    ResourceChecker_C::UpdateResourcesFromServer();
    run(1s);
    EXPECT_EQ(server_resources().Coins, left.Coins) << "a false surplus was reported";
    EXPECT_EQ(server_resources().Gems, left.Gems);
  }
}

TEST_F(Requests, TwoBalanceChecksReportASurplusOnce) {
  PlayerDataInfo::SetUserCoins("5050");
  ResourceChecker_C::UpdateResourcesFromServer();
  run(10ms);
  delayed_answers = {int(records::ApiEventID::GET_RESOURCES)};
  ResourceChecker_C::UpdateResourcesFromServer();
  run(10s);
  EXPECT_EQ(server_resources().Coins, 5050);
}

TEST_F(Requests, KeepUpgradesMadeDuringACardCount) {
  for (const RealTime act_delay :
       {0ms, 1ms, 20ms, 50ms})  // before the request is sent, or while the answer is on its way
    for (auto act : {upgrade_batter, end_rest}) {
      run_account_order("rest=53,90000");
      PlayerRoster2::UpdateCardCounts();
      run(1s);
      SCOPED_TRACE(act_delay.count());
      std::string expected;
      const auto act_later = [&]() -> Task<> {
        co_await delay(act_delay);
        act();
        expected = phone_state();
      };
      ResourceChecker_C::compare_with_server();
      act_later();
      run(3s);
      EXPECT_EQ(phone_state(), expected);
    }
  PlayerRoster2::UpdateCardCounts();
  run(20ms);
  PalvenorSceneManager::currentSceneMode = DevarurADU_Scene;
  PlayerRoster2::instance().IncrementNumberOftimeusedCard();
  run(3s);
  EXPECT_TRUE(PlayerRoster2::instance().has_used_cards) << "or the cost of that match would never be shown";
}

TEST_F(Requests, ALostRequestArrivesAfterAReconnect) {
  using enum records::ApiEventID;
  const std::string before = phone_state();
  lost_requests = {int(UPGRADE_UNLOCKED_CHARACTER), int(UNLOCKED_CHARACTER), int(GET_RESOURCES)};
  upgrade_batter();
  const std::string after = phone_state();
  EXPECT_NE(after, before);
  run(8s);
  EXPECT_EQ(text_of(*interface_layer(Layer::toasts)), "") << "the player sees the new level, and needn't do anything";
  run(60s);
  lost_requests.clear();
  run(10s);
  EXPECT_EQ(phone_state(), after);
  EXPECT_EQ(ResourceChecker_C::GetCoinCount(), server_resources().Coins);
}

TEST_F(Requests, ALostPurchaseIsPaidOnce) {
  lost_requests = {int(records::ApiEventID::BUY_PURCHASINGITEM_INFO)};
  for (auto* pay :
       {buy_jersey, buy_super_ball, end_rest}) {  // the last answer brings a balance without the lost prices
    pay();
    run(1s);
  }
  const int gems = ResourceChecker_C::GetGemCount();
  run(20s);
  lost_requests.clear();
  run(10s);
  EXPECT_EQ(ResourceChecker_C::GetGemCount(), gems);
  EXPECT_EQ(server_resources().Gems, gems);
  EXPECT_EQ(server_resources().Coins, ResourceChecker_C::GetCoinCount());
}

// The server remembers its last answers only.
TEST_F(Requests, ManyLostAnswersCountOnce) {
  constexpr int changes = 130;
  const auto before = server_resources().Coins;
  lost_answers = {int(records::ApiEventID::ADD_COINS)};
  for (int i = 0; i < changes; ++i) ResourceChecker_C::ClaimResourceWithServerUpdate(ResourceType::COIN, 1);
  run(1s);
  lost_answers.clear();
  run(30s);
  EXPECT_EQ(server_resources().Coins, before + changes);
  EXPECT_FALSE(RequestCallback::has_unanswered_changes());
}

// The first answer is sent again after the purchase, but its balance is from before.
TEST_F(Requests, ARepeatedAnswerDoesNotRefundALostPurchase) {
  lost_requests = {int(records::ApiEventID::BUY_PURCHASINGITEM_INFO)};
  lost_answers = {int(records::ApiEventID::RESOURCE_VALIDATION)};
  buy_jersey();
  run(1s);
  end_rest();
  const int gems = ResourceChecker_C::GetGemCount();
  run(1s);
  lost_requests.clear();
  lost_answers.clear();
  run(20s);
  EXPECT_EQ(ResourceChecker_C::GetGemCount(), gems);
  EXPECT_EQ(server_resources().Gems, gems);
}

TEST_F(Requests, TheLastChosenJerseyIsWorn) {
  run_account_order("items=1,0,0,0,0");
  CustomizationScreen_C::add_item(PurchasableType::Jersey, 1);
  const auto expect_worn = [&](int jersey) {
    EXPECT_EQ(CustomizationScreen_C::jerseySelectedID, jersey);
    EXPECT_FALSE(CustomizationScreen_C::instance->EquipButton->usable) << "it is worn already";
    EXPECT_EQ(jersey_on_server(), std::to_string(jersey));
  };
  const auto lose_choices = [&](std::initializer_list<int> jerseys) {
    lost_requests = {int(records::ApiEventID::SELECT_PURCHASINGITEM_INFO)};
    for (const int jersey : jerseys) {
      wear_jersey(jersey);
      run(1s);
    }
    lost_requests.clear();
  };
  lose_choices({1});
  buy_jersey();
  run(20s);
  expect_worn(3);
  lose_choices({1, 0});
  wear_jersey(1);
  run(20s);
  expect_worn(1);
}

TEST_F(Requests, ALatePurchaseDoesNotUndoANewerPurchase) {
  lost_answers = {int(records::ApiEventID::BUY_PURCHASINGITEM_INFO)};
  buy_jersey(3);
  run(1s);
  lost_answers.clear();
  buy_jersey(4);
  run(20s);
  EXPECT_EQ(CustomizationScreen_C::jerseySelectedID, 4);
  EXPECT_EQ(jersey_on_server(), "4");
}

TEST_F(Requests, ALatePurchaseDoesNotUndoANewerChoice) {
  constexpr int purchase = int(records::ApiEventID::BUY_PURCHASINGITEM_INFO);
  for (auto* lost : {&lost_requests, &lost_answers}) {
    run_account_order("items=1,0,0,0,0");
    CustomizationScreen_C::jerseyUnlockedItemsList = {0, 1};
    *lost = {purchase};
    buy_jersey();
    run(1s);
    wear_jersey(1);
    run(1s);
    lost->clear();
    run(20s);
    EXPECT_EQ(CustomizationScreen_C::jerseySelectedID, 1);
    EXPECT_EQ(jersey_on_server(), "1");
    EXPECT_EQ(std::ranges::count(CustomizationScreen_C::jerseyUnlockedItemsList, 3), 1);
  }
}

TEST_F(Requests, ARefusedNameIsRefunded) {
  const std::string before = phone_state();
  is_refused = [](int event) { return event == int(records::ApiEventID::UPDATE_NAME); };
  change_name();
  EXPECT_EQ(ResourceChecker_C::GetGemCount(), 800);
  run(5s);
  EXPECT_EQ(phone_state(), before);
  EXPECT_EQ(server_resources().Gems, 900);
}

TEST_F(Requests, TheMenuCanCloseBeforeANameIsAnswered) {
  delayed_answers = {int(records::ApiEventID::UPDATE_NAME)};
  for (const bool is_accepted : {false, true}) {
    is_refused = [=](int event) { return !is_accepted && event == int(records::ApiEventID::UPDATE_NAME); };
    change_name();
    load_scene("menu_parts");
    run(10s);
    EXPECT_EQ(PlayerDataInfo::GetUserName() == "Storm 7", is_accepted);
    load_scene("menu_alone");
    run(1s);
    NavigationManager::instance->GoToSettings();
    run(1s);
    EXPECT_EQ(find_any<SettingsHolder_C>()->costForEditName->text, is_accepted ? "200" : "100");
    EXPECT_EQ(ResourceChecker_C::GetGemCount(), is_accepted ? 800 : 900);
    EXPECT_EQ(server_resources().Gems, is_accepted ? 800 : 900);
  }
}

TEST_F(Requests, ALostAnswerToANameKeepsItsPrice) {
  lost_answers = {int(records::ApiEventID::UPDATE_NAME)};
  change_name();
  run(10s);
  EXPECT_EQ(ResourceChecker_C::GetGemCount(), 800) << "the result is still unknown";
  lost_answers.clear();
  run(10s);
  EXPECT_EQ(PlayerDataInfo::GetUserName(), "Storm 7");
  EXPECT_EQ(text_of(ProfileHolder_C::instance->name->node()), "Storm 7");
  EXPECT_EQ(find_any<SettingsHolder_C>()->costForEditName->text, "200") << "the next name costs more";
  EXPECT_EQ(ResourceChecker_C::GetGemCount(), 800);
  EXPECT_EQ(server_resources().Gems, 800);
}

TEST_F(Requests, AnUnansweredNameCannotReplaceANewerOne) {
  lost_requests = {int(records::ApiEventID::UPDATE_NAME)};
  change_name();
  load_scene("menu_alone");
  run(1s);
  lost_requests.clear();
  change_name_to("Later");
  run(20s);
  EXPECT_EQ(PlayerDataInfo::GetUserName(), "Storm 7");
  EXPECT_EQ(ResourceChecker_C::GetGemCount(), 800) << "the new menu waits for the answer";
  change_name_to("Later");
  run(1s);
  EXPECT_EQ(PlayerDataInfo::GetUserName(), "Later");
}

TEST_F(Requests, AnInvalidNameIsRejectedWithAReason) {
  for (auto [name, expected_text] : {std::pair{"Oh shit", "Invalid Username!"},
                                     {"\u200d", "Invalid Username!"},
                                     {"5%", "Name cannot have % character"}}) {
    change_name_to(name);
    run(1s);
    EXPECT_THAT(text_of(*interface_layer(Layer::toasts)), testing::HasSubstr(expected_text));
    EXPECT_FALSE(find_any<SettingsHolder_C>()->isEditingName);
    run(10s);
  }
  EXPECT_EQ(server_resources().Gems, 900);
}

TEST_F(Requests, PowerUpsWorkAtOnceAndAfterARestart) {
  MinimiseTimer::instance->UpdateCurrentServerTime(std::to_string(server->utc()));
  const auto cards = [&] { return server->accounts.db.scalar<int>("SELECT sum(cards_left) FROM characters").value(); };
  const int before = cards();
  buy_super_ball();
  CustomizationScreen_C::instance->powerUps->OnClickDoubleXPButton();
  CustomizationScreen_C::instance->OnClickPriceButton();
  CustomizationScreen_C::instance->powerUps->OnClickInfiniteCardsButton();
  CustomizationScreen_C::instance->OnClickPriceButton();
  upgrade_batter();
  EXPECT_EQ(XpManager::GetCurrentXp(), 2 * records::XpLevelData().GetXpGainedFromCharUpgrade(0, 0));
  run(1s);
  const auto start = records::read_proto<records::ProtoPlayerInformationResponse>(
      run_request(int(records::ServiceEventID::AUTH), int(records::ApiEventID::PLAYER_INFORMATION), {}).Message);
  EXPECT_EQ(start->PlayerXp.xp, std::to_string(XpManager::GetCurrentXp()));
  EXPECT_EQ(start->Powerups->superBallCount, "6") << "a new player has five";
  EXPECT_EQ(text("SuperBall/Has"), "x1") << "this phone has not loaded the five";
  EXPECT_EQ(start->Powerups->doubleXpEndTime, PowerupManager::powerups.doubleXpEndTime);
  ResourceChecker_C::SetGameStartDeductCoin(0);
  run(1s);
  EXPECT_EQ(cards(), before);
}

TEST_F(Requests, ATiredCharacterLeavesTheTeamAfterTheMatch) {
  const auto& side = PlayerRoster2::instance().teamConfiguration.tmChar;
  const auto play_until_tired = [&](int character) {
    run_account_order("powerups=5,5,-1,-1,5 cards=" + std::to_string(character) + ",1");
    ASSERT_TRUE(std::ranges::count(side, character));
    ResourceChecker_C::SetGameStartDeductCoin(0);
    run(1s);
    PlayerDataInfo::isPlayerComingFromGame = PlayerDataInfo::needToUpdateDataFromGame = true;
    MainMenuStarter::instance->InitializeComingFromGame();
  };
  lost_answers = {int(records::ApiEventID::UNLOCKED_CHARACTER)};
  play_until_tired(38);
  run(5s);
  lost_answers.clear();  // the connection is back
  run(15s);
  EXPECT_FALSE(std::ranges::count(side, 38));

  play_until_tired(36);
  PalvenorSceneManager::currentSceneMode = DevarurADU_Scene;
  run(2s);
  EXPECT_TRUE(std::ranges::count(side, 36)) << "the next match has begun, and the opponent knows this side";
}

TEST_F(Requests, PowerUpsWorkUntilTheyRunOut) {
  MinimiseTimer::instance->UpdateCurrentServerTime(std::to_string(server->utc()));
  XpManager::SetCurrentXpValues(3, 2, 3, 1);
  const auto match_xp = [&](int seconds_left) {
    PowerupManager::AssignPowerupValuesFromServer({"0", "2", "0", std::to_string(server->utc() + seconds_left), "-1"});
    return XpManager::GetTotalXp() - XpManager::GetCurrentXpCount();
  };
  EXPECT_EQ(match_xp(-60), 385);
  EXPECT_EQ(match_xp(60), 770);
  for (const int left : {1, 0, 0}) {
    PowerupManager::SetCountBasedOnPowerupType(PowerUpType::SuperShot);
    EXPECT_EQ(PowerupManager::GetCountBasedOnPowerupType(PowerUpType::SuperShot), left);
  }
}

TEST_F(Requests, AnOpenListReportsAMissingAnswerOnce) {
  const auto toasts_in_half_a_minute = [this] {  // in half a minute
    int count = 0;
    for (int i = 0; i < 300; ++i) {
      const bool before = interface_layer(Layer::toasts)->child_count();
      run(100ms);
      count += !before && interface_layer(Layer::toasts)->child_count();
    }
    return count;
  };
  for (auto* open : {+[] { NavigationManager::instance->OpenFriendsListPopUp(); },
                     +[] { NavigationManager::instance->OpenLeaderboard(); }}) {
    is_refused = [](int) { return true; };
    for (int time = 0; time < 2; ++time) {
      open();
      EXPECT_EQ(toasts_in_half_a_minute(), 1);
      MainMenu_C::instance->GoToDashboard();
    }
    is_refused = [](int) { return false; };
    MainMenu_C::instance->GoToDashboard();
    run(5s);
  }
}

TEST_F(Requests, AReferralCodePaysEvenIfTheAnswerIsLost) {
  const auto is_failure_shown = [&](const char* reason) {
    return until(
        [&] {
          return std::ranges::any_of(interface_layer(Layer::toasts)->children(), [&](auto& toast) {
            return text_of(*toast) == std::string("Verification Failed : ") + reason;
          });
        },
        10s);
  };
  const auto gems_for_code = [&](const char* account_name) {
    server->accounts.db.run("DELETE FROM referrals");
    InviteFriend_C::UpdateRefferalCodeStats({}, "");
    const auto before = server_resources().Gems;
    const std::string code = server::referral_code(server->accounts.sign_in(account_name, "", server->utc()));
    InviteFriend_C::RequestVerifyCodeInDeepLinkStatic(code);
    const bool has_failed = is_failure_shown(" Network Error");
    EXPECT_EQ(has_failed, !lost_answers.empty());
    if (has_failed) InviteFriend_C::RequestVerifyCodeInDeepLinkStatic(code);  // the player tries again
    lost_answers.clear();
    EXPECT_FALSE(is_failure_shown("You Have Already Verified"));
    if (PalvenorSceneManager::currentSceneMode == Init_Scene) {
      load_scene("menu_alone");
      run(5s);
    }
    EXPECT_EQ(ResourceChecker_C::GetGemCount(), server_resources().Gems);
    return server_resources().Gems - before;
  };
  EXPECT_EQ(gems_for_code("one"), 50);
  lost_answers = {int(records::ApiEventID::VERIFY_REFFERRALCODE)};
  EXPECT_EQ(gems_for_code("two"), 50);
  PalvenorSceneManager::currentSceneMode = Init_Scene;
  EXPECT_EQ(gems_for_code("three"), 50);
}

TEST_F(Requests, MoreTapsOnALinkDuringTheStartReportItsGems) {
  const std::string code = server::referral_code(server->accounts.sign_in("friend", "", server->utc()));
  PalvenorSceneManager::currentSceneMode = Init_Scene;
  for (const RealTime pause : {0s, 1s, 1s}) {  // the last tap follows the answer
    InviteFriend_C::RequestVerifyCodeInDeepLinkStatic(code);
    run(pause);
  }
  EXPECT_EQ(text_of(*interface_layer(Layer::toasts)), "Verification Failed : You Have Already Verified");
  EXPECT_EQ(AddAFriend_C::showToastMsg, "Verified code Successfully. You Recieved 50 Gems!");
}

TEST_F(Requests, AGuestSeesWhoCanPlay) {
  records::CurrentFriendOnlineListResponse online;
  ApiConfig::SetOnSendingMessage([&](const Message& message) {
    const auto request = records::read_proto<records::GatewayRequest>(message.Mesage).value();
    if (request.EventID == int(records::ApiEventID::CURRENTONLINE_LIST))
      send_later({.EventID = request.EventID,
                  .RequestId = message.RequestId,
                  .MessageString = records::write_json(online),
                  .Status = true});
  });
  read_options({"--server", "0.0.0.0"});  // reaches the local machine, too, but isn't its own address
  find_element("Company")->activate(false);
  find_element("Company")->activate(true);
  for (const auto& [activity, expected_text] : {std::pair{records::PossibleOpponent::none, "You are at 0.0.0.0"},
                                                {records::PossibleOpponent::idle, "Asha is here."},
                                                {records::PossibleOpponent::searching, "Asha is waiting for you."}}) {
    online.company = {"Asha", activity};
    run(2200ms);
    EXPECT_THAT(text("Company/Plate/Text"), testing::HasSubstr(expected_text));
  }
  read_options({"--listen", "127.0.0.1"});
  ApiConfig::SetOnSendingMessage({});
}

TEST_F(Requests, AFriendIsAddedOnceAndRemovedAfterAConfirmation) {
  const int other = server->accounts.sign_in("other", "", server->utc());
  const auto add_friend = [&](int friends_number) {
    run(5s);  // earlier messages have gone
    auto& screen = *KovSocialHub::Instance->GetAddFriend_C();
    screen.Friend_id->write(std::to_string(friends_number));
    screen.OnClickAddFriend();
    run(500ms);
    return text_of(*interface_layer(Layer::toasts));
  };
  using testing::HasSubstr;
  EXPECT_THAT(add_friend(other + 7), HasSubstr("User ID not Available"));
  EXPECT_THAT(add_friend(other), testing::Not(HasSubstr("Unable")));
  EXPECT_THAT(add_friend(other), HasSubstr("Friend Already Exists"));
  for (const bool confirms : {false, true}) {
    NavigationManager::instance->OpenFriendsListPopUp();
    run(2s);
    auto& rows = FriendsListPopUp::ElementsPlaceHolder;
    ASSERT_EQ(rows.size(), 1u);
    rows.front()->OnClickFriendBg();
    rows.front()->OnRemoveButtonClick();
    run(500ms);
    find_element(confirms ? "RemoveFriendPopUp/Panel/Yes" : "RemoveFriendPopUp/Panel/No")->get<Button>()->press();
    run(1s);
    EXPECT_EQ(rows.size(), confirms ? 0u : 1u);
  }
  std::string friend_ids;
  for (int i = 0; i < 50; ++i)
    friend_ids +=
        (i ? "," : "") + std::to_string(server->accounts.sign_in("one more " + std::to_string(i), "", server->utc()));
  run_account_order("friends=" + friend_ids);
  EXPECT_THAT(add_friend(other), HasSubstr("Friend List Limit Reached"));
}

TEST_F(Requests, BothFieldsForAFriendsNumberSayWhatIsWrong) {
  const int other = server->accounts.sign_in("other", "", server->utc());
  const struct {
    std::string number, toast;
  } entries[] = {{"", "Input field is nil"},
                 {"123456789", "Friend id has to be between 1 to 8 characters"},
                 {"0", "Friend id cannot be zero"},
                 {std::to_string(other + 7), "User ID not Available"},
                 {std::to_string(other), "Friend Added Successfully"}};
  const struct {
    const char *what, *field, *button;
    std::function<void()> open;
  } screens[] = {
      {"the list", "Friends/Add/Field", "Friends/Add/Button",
       [] { NavigationManager::instance->OpenFriendsListPopUp(); }},
      {"the screen", "AddAFriend/Field", "AddAFriend/Add", [] { NavigationManager::instance->GoToAddAFriend(); }}};
  for (const auto& [what, field, button, open] : screens) {
    run_account_order("friends=");
    for (const auto& [number, toast] : entries) {
      open();
      run(1s);
      find_element(field)->get<TextField>()->set(number);
      find_element(button)->get<Button>()->press();
      run(500ms);
      EXPECT_THAT(text_of(*interface_layer(Layer::toasts)), testing::HasSubstr(toast)) << what;
      run(5s);
    }
    EXPECT_TRUE(Friends::find(other)) << what;
  }
}

TEST_F(Requests, AFriendsRewardCodeCanBeEnteredOnce) {
  const std::string code = server::referral_code(server->accounts.sign_in("friend", "", server->utc()));
  const auto screen = KovSocialHub::Instance->GetInviteFriend_C();
  NavigationManager::instance->GoToInviteFriends();
  run(1s);
  EXPECT_TRUE(screen->EnterCodeField->active());
  const auto gems = ResourceChecker_C::GetGemCount();
  const auto enter = [&](const std::string& text) {
    run(5s);
    screen->Referral_Code_Input->set(text);
    screen->OnClickVerifyButton();
    run(500ms);
    return text_of(*interface_layer(Layer::toasts));
  };
  EXPECT_THAT(enter("nobody"), testing::HasSubstr("Inavalid Referral code"));
  EXPECT_EQ(ResourceChecker_C::GetGemCount(), gems);
  EXPECT_THAT(enter(code), testing::HasSubstr("verification Successful"));
  EXPECT_EQ(ResourceChecker_C::GetGemCount(), gems + 50);
  EXPECT_EQ(server_resources().Gems, gems + 50);
  EXPECT_FALSE(screen->EnterCodeField->active());
}

TEST_F(Requests, ANewCountryIsShownOnceTheServerKnowsIt) {
  PlayerDataInfo::respPurchaseItem.jersey.selectedId = "0";
  NavigationManager::instance->GoToSettings();
  for (const bool is_accepted : {false, true}) {
    is_refused = [=](int) { return !is_accepted; };
    preferences::set_text("My_Country", "PK");
    MaintainenceHandler::GetMyCountryEvent();
    run(1s);
    EXPECT_EQ(find_any<SettingsHolder_C>()->countryName->text, is_accepted ? "Current: Pakistan" : "Current: India");
    EXPECT_EQ(ProfileHolder_C::instance->logoHolder->country->picture ==
                  AssetProvider::Instance->globalScriptable.countryData.GetCountryFlagSprite("PK"),
              is_accepted);
  }
}

TEST_F(Requests, AChosenNameIsNotReplacedByTheAccountsName) {
  PlayerDataInfo::GooglePlayName("Asha Rao");
  const auto name_after_start = [&] {
    PlayerDataInfo::playerNameWithSpecialCharacter = PlayerDataInfo::GetUserName();
    PlayerDataInfo::HandlePlayerName();
    run(500ms);
    return PlayerDataInfo::GetUserName();
  };
  PlayerDataInfo::SetUserName("Guest 7");
  EXPECT_EQ(name_after_start(), "Asha");
  change_name();
  run(1s);
  EXPECT_EQ(name_after_start(), "Storm 7");
}

TEST_F(Requests, ProfilesShowTheCareerOfTheirOwnPlayer) {
  const int other = server->accounts.sign_in("other", "", server->utc());
  server::run_order(*server, "account " + std::to_string(other) +
                                 " career=TotalRuns:990,TotalMatchPlayed:22,TotalWins:13,TotalLoses:9,WinStreak:6,"
                                 "HighestScore:61,Total4s:40,Total6s:30,TotalWickets:17 level=9");
  PlayerStats2::GetPlayerStats().totalRuns = 35;
  std::map<std::string, std::string> lines;  // the figure behind each caption
  const auto runs_of = [&](int player_id) {
    NavigationManager::instance->OpenPlayerStatsExpanded(std::to_string(player_id), "Somebody", 0, 0, "IN",
                                                         "friend_list");
    run(2s);
    const std::string runs = PlayerStatsScreen::Instance->cardFigures.front()->text;
    lines.clear();
    for (const auto& figure : PlayerStatsScreen::Instance->figures)
      lines[text_of(*figure->node().parent()->find("Name"))] = figure->text;
    lines["badge for runs"] = PlayerStatsScreen::Instance->playerRunsBadge->picture;
    lines["wins on the card"] = PlayerStatsScreen::Instance->cardFigures.back()->text;
    lines["skill"] = PlayerStatsScreen::Instance->playerSkillText->text;
    lines["badge for wickets"] = PlayerStatsScreen::Instance->playerwicketsBadge->picture;
    run(1s);
    EXPECT_FALSE(PlayerStatsScreen::Instance->ClickBlocker->active()) << "nothing more is loading";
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
                                        {"Best streak", "6"},
                                        {"wins on the card", "13"},
                                        {"skill", "PROFESSIONAL"},
                                        {"badge for runs", "ui/badge_total_runs_5"},
                                        {"badge for wickets", "ui/badge_total_wickets_2"}})
    EXPECT_EQ(lines[caption], figure) << caption;
  EXPECT_EQ(runs_of(rid), "35");
}

TEST_F(Requests, TheRanksComeFromTheServer) {
  for (const char* name : {"Asha", "Ben"})
    server::run_order(*server, "account " + std::to_string(server->accounts.sign_in(name, "", server->utc())) +
                                   " trophies=" + (*name == 'A' ? "900" : "500") + " name=" + name);
  NavigationManager::instance->OpenLeaderboard();
  run(8s);
  std::string rows;
  for (int row = 0; const auto shown = find_element("Rank" + std::to_string(row) + "/Row"); ++row)
    rows += text_of(*shown->find("Place/Rank")) + " " + text_of(*shown->find("Shown/Name")) + " " +
            text_of(*shown->find("Shown/Trophies")) + "\n";
  const auto position = [&](const std::string& row) { return int(rows.find(row)); };
  EXPECT_LT(0, position(" Asha 900\n"));
  EXPECT_LT(position(" Asha 900\n"), position(" 700\n"));
  EXPECT_LT(position(" 700\n"), position(" Ben 500\n"));
}

TEST_F(Requests, AFinishedQuestGlowsAndPaysItsReward) {
  Dashboard_C::instance->ShowDashboard();
  EXPECT_TRUE(is_shown("QuestButton/Glow"));
  const std::string picture_with_reward = Dashboard_C::instance->questButtonImg->picture;
  QuestManager::battingCharacterId = 2;  // not in the side
  NavigationManager::instance->GoToQuestScreen();
  EXPECT_FALSE(Quests_C::instance->batsmanQuestHolder->bench->shown()) << "nothing is left to do for the character";
  const auto balance = [] { return ResourceChecker_C::GetCoinCount() + ResourceChecker_C::GetGemCount(); };
  for (const auto& quest : {Quests_C::instance->battingQuestHolder, Quests_C::instance->batsmanQuestHolder}) {
    const auto before = balance();
    quest->OnClickCollectButton();
    EXPECT_TRUE(is_view_shown("ClickBlocker")) << "until the server answers";
    run(1s);
    EXPECT_FALSE(is_view_shown("ClickBlocker"));
    EXPECT_EQ("x" + std::to_string(balance() - before), quest->QuestRewardText->text);
    EXPECT_EQ(quest->rewardIcon->picture, quest == Quests_C::instance->battingQuestHolder ? "ui/coin" : "ui/gem");
  }
  go_back();
  EXPECT_FALSE(is_shown("QuestButton/Glow"));
  EXPECT_NE(Dashboard_C::instance->questButtonImg->picture, picture_with_reward);
  NavigationManager::instance->GoToQuestScreen();
  const auto height_of = [](const Ref<QuestObjectiveHolder_C>& quest) { return quest->layoutElement->size().y; };
  EXPECT_LT(height_of(Quests_C::instance->battingQuestHolder), height_of(Quests_C::instance->bowlingQuestHolder))
      << "a collected quest makes room for the others";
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
    is_refused = [=](int) { return refused; };
    bag.OnClickCollectButton();
    EXPECT_FALSE(bag.claimButton->active());
    run(1s);
    EXPECT_EQ(bag.claimButton->active(), refused);
    EXPECT_EQ(bool(find_pop_up("ChestRewardClaim")), !refused);
  }
}

TEST_F(Requests, ALostBagRequestIsRepeatedOnTheNextVisit) {
  const auto expect_retry = [&](auto collect, auto reopen) {
    lost_requests = {int(records::ApiEventID::SPECIALCHEST_OPEN)};
    collect();
    run(15s);
    EXPECT_FALSE(find_pop_up("ChestRewardClaim"));
    lost_requests.clear();
    reopen();
    run(8s);
    EXPECT_TRUE(find_pop_up("ChestRewardClaim"));
    close_pop_up("ChestRewardClaim");
  };
  NavigationManager::instance->GoToQuestScreen();
  expect_retry([] { Quests_C::instance->megaQuestHolder->OnClickCollectButton(); }, Quests_C::PrepareToOpenQuests);

  open_calendar();
  expect_retry(collect_daily_gift, DailyRewards_C::PrepareToShowDailyRewards);
}

TEST_F(Requests, TheDailyRewardAndTheFreeSpinComeOnceADay) {
  world.now.utc = std::chrono::sys_days(std::chrono::year(2039) / 1 / 5) + 12h;  // more seconds than an int holds
  open_calendar();
  ASSERT_TRUE(DailyRewards_C::isDailyRewardAvailable());
  EXPECT_TRUE(is_shown("GiftButton/Free"));
  is_refused = [](int event) { return event == int(records::ApiEventID::UPDATE_DAILY_ACTIVITY); };
  collect_daily_gift();
  EXPECT_FALSE(next_gift().button->usable);
  run(1s);
  EXPECT_TRUE(next_gift().button->usable) << "the player can try again";
  is_refused = [](int) { return false; };
  collect_daily_gift();
  run(2s);
  EXPECT_FALSE(DailyRewards_C::isDailyRewardAvailable());
  EXPECT_THAT(next_gift().DayText->text, testing::EndsWith("M")) << "the time until then";
  EXPECT_TRUE(find_pop_up("ChestRewardClaim")) << "the reward is shown";
  close_pop_up("ChestRewardClaim");
  DailyRewards_C::PrepareToShowDailyRewards();
  EXPECT_FALSE(next_gift().button->usable) << "tomorrow's";
  EXPECT_FALSE(is_shown("GiftButton/Free"));
  MainMenuStarter::instance->RequestFor24HourCycleActivity();  // as after a match
  run(1s);

  SpinWheel_C::PrepareToShowSpinWheel();
  auto& wheel = *SpinWheel_C::instance;
  ASSERT_TRUE(wheel.spinButton->usable);
  EXPECT_TRUE(is_shown("WheelButton/Free"));
  const auto balance = [&] { return server_resources().Coins + server_resources().Gems; };
  EXPECT_EQ(wheel.rewardAmounts.front(), 15) << "the wheel of the player's level; a beginner's has five";
  auto before = balance();
  const int prize = wheel.rewardAmounts.at(std::size_t(wheel.slice()));
  wheel.OnClickSpinWheel();
  run(20ms);
  EXPECT_FALSE(is_shown("WheelButton/Free")) << "even before the server answers";
  run(10s);
  EXPECT_EQ(balance(), before + prize);
  EXPECT_EQ(ResourceChecker_C::GetCoinCount(), server_resources().Coins);
  EXPECT_EQ(ResourceChecker_C::GetGemCount(), server_resources().Gems);
  EXPECT_FALSE(SpinWheel_C::IsSpinWheelAvailable());
  EXPECT_FALSE(wheel.spinButton->usable || is_shown("WheelButton/Free"));
  const auto label_at_pointer =
      std::ranges::max(wheel.rewardTexts, {}, [](auto& text) { return text->node().position().y; });
  EXPECT_EQ(label_at_pointer->text, SpinWheel_C::label(prize));
  EXPECT_EQ(wheel.prizeText->text, SpinWheel_C::label(prize));
  for (std::size_t i = 0; i < wheel.rewardType.size(); ++i)
    EXPECT_EQ(wheel.rewardTypeImages[i]->picture, wheel.rewardType[i] == 1 ? "ui/gem" : "ui/coin") << i;
  EXPECT_EQ(wheel.prizeIcon->picture, wheel.rewardTypeImages[std::size_t(wheel.slice())]->picture);

  SpinWheel_C::PrepareToShowSpinWheel();
  before = balance();
  const int doubled = 2 * wheel.rewardAmounts.at(std::size_t(wheel.slice()));
  wheel.SpinWheelAfterWatchAd();
  run(10s);
  EXPECT_EQ(balance(), before + doubled) << "a spin for an advert pays double";

  MinimiseTimer::instance->UpdateCurrentServerTime(std::to_string(server->utc() + 24 * 3600));
  run(2s);
  EXPECT_TRUE(wheel.spinButton->usable) << "a day later, with the screen still open";
  SpinWheel_C::PrepareToShowSpinWheel();
  EXPECT_TRUE(wheel.spinButton->usable);
  EXPECT_TRUE(next_gift().button->usable);
}

// The server books the prize when the wheel starts, the phone when it stops. The player can leave a spin for an advert.
TEST_F(Requests, APrizeCountsOnceWhateverHappensDuringTheSpin) {
  auto& wheel = *SpinWheel_C::instance;
  for (auto* act : {+[] { ResourceChecker_C::UpdateResourcesFromServer(); }, end_rest}) {
    SpinWheel_C::PrepareToShowSpinWheel();
    wheel.WeightedProbablity = {100};  // the first slice brings gems
    wheel.CalculateRewardAndStopAngleFromProbablity();
    wheel.SpinWheelAfterWatchAd();
    run(1s);
    act();
    run(15s);
    EXPECT_EQ(ResourceChecker_C::GetGemCount(), server_resources().Gems);
  }
}

// The player collects the gift while the server is asked what is free.
TEST_F(Requests, AStaleAnswerDoesNotBlockTheDailyReward) {
  open_calendar();
  MainMenuStarter::instance->RequestFor24HourCycleActivity();
  collect_daily_gift();
  for (int i = 0; i < 200 && DailyRewards_C::clickedDailyReward; ++i) run(10ms);
  EXPECT_TRUE(DailyRewards_C::is_bag_owed()) << "the game may end before the next answer";
  run(2s);
  EXPECT_TRUE(find_pop_up("ChestRewardClaim"));
  EXPECT_FALSE(DailyRewards_C::isDailyRewardAvailable());
}

// The answer to the spin is sent again after the gift was collected, but is from before.
TEST_F(Requests, ARepeatedAnswerDoesNotOfferTheGiftAgain) {
  open_calendar();
  lost_answers = {int(records::ApiEventID::UPDATE_DAILY_ACTIVITY)};
  MainMenuStarter::instance->RequestUpdate24HourCycle(false, true, "coin", 15, false);
  run(1s);
  lost_answers.clear();
  collect_daily_gift();
  run(20s);
  MainMenuStarter::instance->Init24HourCycleActivity();  // as after a match
  EXPECT_FALSE(DailyRewards_C::isDailyRewardAvailable());
}

// The answer to the gift is sent again after the free spin, but is from before.
TEST_F(Requests, ARepeatedAnswerDoesNotEndTheCountdownOfTheWheel) {
  open_calendar();
  lost_answers = {int(records::ApiEventID::UPDATE_DAILY_ACTIVITY)};
  collect_daily_gift();
  run(1s);
  lost_answers.clear();
  SpinWheel_C::PrepareToShowSpinWheel();
  auto& wheel = *SpinWheel_C::instance;
  wheel.OnClickSpinWheel();
  run(20s);
  EXPECT_FALSE(wheel.spinButton->usable);
  MinimiseTimer::instance->UpdateCurrentServerTime(std::to_string(server->utc() + 24 * 3600));
  run(2s);
  EXPECT_TRUE(wheel.spinButton->usable) << "the next day";
}

TEST_F(Requests, AGiftIsCollectedEvenIfTheMenuClosesBeforeTheAnswer) {
  open_calendar();
  collect_daily_gift();
  load_scene("menu_parts");
  run(1s);
  load_scene("menu_alone");
  run(5s);
  EXPECT_FALSE(DailyRewards_C::isDailyRewardAvailable());
  EXPECT_TRUE(find_pop_up("ChestRewardClaim"));
}

// As after a lost connection: the menu has closed when the answers to several claims arrive together.
TEST_F(Requests, TheMenuCanCloseBeforeSeveralClaimsAreAnswered) {
  open_calendar();
  delayed_answers = {int(records::ApiEventID::UPDATE_DAILY_ACTIVITY)};
  MainMenuStarter::instance->RequestUpdate24HourCycle(false, true, "coin", 15, false);
  run(1s);
  collect_daily_gift();
  MainMenuStarter::instance->RequestUpdate24HourCycle(false, false, "", 0, true);
  load_scene("menu_parts");
  run(16s);
  ASSERT_FALSE(MainMenuStarter::instance);
  load_scene("menu_alone");
  run(5s);
  EXPECT_TRUE(find_pop_up("ChestRewardClaim"));
  EXPECT_FALSE(DailyRewards_C::isDailyRewardAvailable());
  SuperOverButton_C::instance->PrepareSuperOver();
  EXPECT_FALSE(SuperOverButton_C::instance->superOverButton->usable);
}

TEST_F(Requests, ASpinForAnAdvertKeepsTheFreeSpin) {
  MinimiseTimer::instance->UpdateCurrentServerTime(std::to_string(server->utc()));
  auto& wheel = *SpinWheel_C::instance;
  const auto is_free_at_next_start = [&] {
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
    EXPECT_TRUE(is_free_at_next_start());
  }
  wheel.OnClickSpinWheel();
  EXPECT_FALSE(is_free_at_next_start());
}

TEST_F(Requests, OnlyASpinForAnAdvertCanBeLeftEarly) {
  MinimiseTimer::instance->UpdateCurrentServerTime(std::to_string(server->utc()));
  auto& wheel = *SpinWheel_C::instance;
  for (const bool advert : {true, false}) {
    NavigationManager::instance->GoToSpinWheel();
    run(1s);
    run_step("tap SpinWheel/Disc/All/Shadow");
    EXPECT_TRUE(is_view_shown("SpinWheel")) << "a tap on the wheel doesn't close it";
    const auto balance = [] { return ResourceChecker_C::GetCoinCount() + ResourceChecker_C::GetGemCount(); };
    const auto before = balance();
    const int prize = wheel.rewardAmounts.at(std::size_t(wheel.slice()));
    if (advert) wheel.SpinWheelAfterWatchAd();
    else wheel.OnClickSpinWheel();
    run(1s);
    EXPECT_FALSE(wheel.backButton->usable);
    go_back();
    run(1s);
    EXPECT_EQ(is_view_shown("SpinWheel"), !advert);
    EXPECT_EQ(balance(), before);
    run(8s);
    EXPECT_EQ(balance(), before + (advert ? 2 : 1) * prize);
    if (!advert) go_back();
  }
}

TEST_F(Requests, AnAdvertPaysAtItsEndOrSaysWhyNot) {
  GenericAdManager::Initialize();
  GenericAdManager::instance->OnEnable();
  struct Case {
    const char* step;
    RealTime watch_time;
    const char* expected_toast;
    bool pays;
  };
  for (const auto& [step, watch_time, expected_toast, pays] :
       {Case{"", 3s, "Ad did not finish"}, Case{"advert none", 0s, "No Ads Available"}, Case{"advert fail", 0s, ""},
        Case{"", 11s, "", true}}) {
    SCOPED_TRACE(expected_toast);
    if (*step) run_step(step);
    const auto before = server_resources().Coins;
    GenericAdManager::ShowDashboardAd();
    run(watch_time);
    if (watch_time > 0s) EXPECT_TRUE(LinkState::is_away_on_purpose) << "the advert may cover the game for long";
    if (const auto poster = find_any<AdvertScreen>()) poster->Leave();
    run(500ms);
    std::string toasts;
    for (const auto& toast : interface_layer(Layer::toasts)->children()) toasts += text_of(*toast);
    EXPECT_EQ(toasts, expected_toast);
    EXPECT_EQ(server_resources().Coins > before, pays);
    EXPECT_FALSE(LinkState::is_away_on_purpose);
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
    EXPECT_EQ(ResourceChecker_C::GetGemCount(), server_resources().Gems);
    return server_resources().Gems;
  };
  offer.StartPaidSuperOver();
  EXPECT_TRUE(in_match());
  EXPECT_EQ(gems(), 750);
  for (int i = 0; i < 2; ++i) SuperOverButton_C::refund_unplayed();  // back in the menu
  ResourceChecker_C::UpdateResourcesFromServer();
  EXPECT_EQ(gems(), 900);
  offer.StartPaidSuperOver();
  SuperOverData::on_first_ball();
  SuperOverButton_C::refund_unplayed();
  EXPECT_EQ(gems(), 750);

  run_account_order("gems=10");  // the phone doesn't know this
  offer.StartPaidSuperOver();
  run(1s);
  EXPECT_FALSE(chosen_match().is_paid_super_over) << "refused: it pays like a free one";
  EXPECT_EQ(ResourceChecker_C::GetGemCount(), 750);
  SuperOverButton_C::refund_unplayed();
  EXPECT_EQ(ResourceChecker_C::GetGemCount(), 750) << "the refusal already refunded them";
  offer.StartPaidSuperOver();
  chosen_match().reset_after_match();
  SuperOverButton_C::refund_unplayed();
  run(1s);
  EXPECT_EQ(ResourceChecker_C::GetGemCount(), 750) << "they were refunded in the menu, before the server refused";

  PlayerDataInfo::SetUserGems("10");
  offer.StartPaidSuperOver();
  SuperOverButton_C::refund_unplayed();
  EXPECT_EQ(ResourceChecker_C::GetGemCount(), 10) << "the player couldn't pay, so nothing is refunded";
}

TEST_F(Requests, AnUnbookedSpinIsStillFree) {
  MinimiseTimer::instance->UpdateCurrentServerTime(std::to_string(server->utc()));
  auto& wheel = *SpinWheel_C::instance;
  const auto spin = [&] {
    SpinWheel_C::PrepareToShowSpinWheel();
    EXPECT_TRUE(wheel.spinButton->usable);
    wheel.OnClickSpinWheel();
    run(15s);
    SpinWheel_C::PrepareToShowSpinWheel();
  };
  is_refused = [](int event) { return event == int(records::ApiEventID::UPDATE_DAILY_ACTIVITY); };
  spin();
  is_refused = [](int) { return false; };
  EXPECT_EQ(ResourceChecker_C::GetCoinCount(), server_resources().Coins) << "the prize was reported";
  EXPECT_EQ(ResourceChecker_C::GetGemCount(), server_resources().Gems);
  lost_answers = {int(records::ApiEventID::UPDATE_DAILY_ACTIVITY), int(records::ApiEventID::DAILY_ACTIVITY)};
  spin();
  run(15s);
  lost_answers.clear();  // the connection is back
  run(15s);
  EXPECT_FALSE(wheel.spinButton->usable) << "the spin was booked, and only the answers got lost";
  EXPECT_THAT(wheel.timerText->text, testing::StartsWith("Next in"));
}

}  // namespace game
