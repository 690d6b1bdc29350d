// Reminders for a player who is away.
#include <gmock/gmock.h>

#include "engine/script/script.hpp"
#include "game/club/reports/user_properties.hpp"
#include "game/club/servers/maintenance.hpp"
#include "game/club/servers/server_clock.hpp"
#include "game/core/date_time.hpp"
#include "game/core/game_constants.hpp"
#include "game/core/widgets/localization.hpp"
#include "game/core/widgets/translation.hpp"
#include "game/menu/rewards/chest_slots_c.hpp"
#include "game/menu/rewards/daily_rewards_c.hpp"
#include "game/tutorial/onboarding_tutorial_level_m.hpp"
#include "tests/game/menu/served_menu.hpp"

namespace game {

namespace {

struct Reminders : ServedMenu {
  Reminders() : ServedMenu("InitScene") {
    player("500", "1000");
    MaintainenceHandler::maintienceStatusServerInfo.isMaintainenceOn = "0";
    MinimiseTimer::instance->UpdateCurrentServerTime(std::to_string(server->utc()));
  }
  // Seconds between leaving the game and the first reminder with each title.
  std::map<std::string, int> planned() {
    const std::string lines = tray_while_he_is_away();
    std::map<std::string, int> all;
    for (const auto line : split(lines, '\n')) {  // tray: 103 in 4000 s: TITLE | TEXT
      int id = 0, seconds = 0, title = 0;
      if (std::sscanf(std::string(line).c_str(), "tray: %d in %d s: %n", &id, &seconds, &title) == 2)
        all.try_emplace(std::string(line.substr(std::size_t(title), line.find(" |") - std::size_t(title))), seconds);
    }
    return all;
  }
};

}  // namespace

TEST_F(Reminders, ComeWithinADayAtNoonOrInTheEvening) {
  for (int hour = 0; hour < 24; ++hour) {
    world.now.utc = std::chrono::floor<std::chrono::days>(world.now.utc) + std::chrono::hours(hour) + 30min;
    const int in = planned().at("A gift for you");
    SCOPED_TRACE(DateTime::now().text() + ", in " + std::to_string(in) + " s");
    EXPECT_TRUE(in > 0 && in < 24 * 3600);
    EXPECT_THAT(DateTime::now().plus_seconds(in + 1).hour(), testing::AnyOf(12, 19));
  }
}

TEST_F(Reminders, UseThePlayersLanguage) {
  Localization::SetLanguage(1);
  const std::string gift = translation::of("A gift for you");
  EXPECT_NE(gift, "A gift for you");
  EXPECT_TRUE(planned().contains(gift));
}

TEST_F(Reminders, AnnounceABagWhenItIsReady) {
  for (const bool runs : {false, true}) {
    order(runs ? "chest=0,GOLD,7200" : "chest=0,GOLD,-1");
    ChestSlots_C::RequestChestSlot();
    run(3s);
    const auto all = planned();
    EXPECT_EQ(all.contains("A kit bag is waiting"), !runs);
    ASSERT_EQ(all.contains("Your kit bag is open!"), runs);
    if (runs) EXPECT_NEAR(all.at("Your kit bag is open!"), 7200 + 300, 10);
  }
}

TEST_F(Reminders, MentionOnlyTheNextStep) {
  const char *first_match = "An opponent is waiting", *first_victory = "Your first win is near";
  const auto reminded = [&] {
    const auto all = planned();
    return std::pair(all.contains(first_match), all.contains(first_victory));
  };
  PlayerDataInfo::SetHasPlayerMatchAfterOnboarding(false);
  EXPECT_EQ(reminded(), std::pair(true, false));
  PlayerDataInfo::SetHasPlayerMatchAfterOnboarding(true);
  EXPECT_EQ(reminded(), std::pair(false, true));
  UserPropertiesAnalyticsManager::IncrementTotalMatchesWon();
  EXPECT_EQ(reminded(), std::pair(false, false));

  EXPECT_TRUE(planned().contains("A gift for you"));
  DailyRewards_C::dailyRewardUnlockTime = MinimiseTimer::instance->GetCurrentTime().plus_seconds(3600);
  EXPECT_FALSE(planned().contains("A gift for you")) << "already collected";

  PalvenorConfig::EnableTutorialtesting = true;  // the player left during the tutorial, which needs no server
  MaintainenceHandler::maintienceStatusServerInfo = {};
  for (const bool bowls : {false, true}) {
    OnboardingTutorialLevel_M::SetActiveLevel(bowls ? 5 : 2);
    const auto all = planned();
    EXPECT_EQ(all.contains("Your bat is ready"), !bowls);
    EXPECT_EQ(all.contains("Now you bowl"), bowls);
  }
}

}  // namespace game
