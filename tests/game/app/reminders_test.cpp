// Reminders for a player who is away.
#include <gmock/gmock.h>

#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <thread>

#include "engine/platform/tray.hpp"
#include "engine/script/script.hpp"
#include "engine/storage/files.hpp"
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

// Checks which reminders the game plans for a player who leaves, and how the desktop shows a note.
// The fixture sets up an account and gives the client the server's time; tests then change one
// condition at a time and ask for the plan again as a map from title to seconds. A second fixture
// puts a shell script where the notes' program is looked up, and the script's output file tells
// the test what arrived.
struct Reminders : ServedMenu {
  Reminders() : ServedMenu("InitScene") {
    set_player("500", "1000");
    MaintainenceHandler::maintienceStatusServerInfo.isMaintainenceOn = "0";
    MinimiseTimer::instance->UpdateCurrentServerTime(std::to_string(server->utc()));
  }
  // Seconds between leaving the game and the first reminder with each title.
  std::map<std::string, int> planned_seconds() {
    const std::string lines = planned_reminders();
    std::map<std::string, int> reminders;
    for (const auto line : split(lines, '\n')) {  // tray: 103 in 4000 s: TITLE | TEXT
      int id = 0, seconds = 0, title = 0;
      // The %n stores the title's offset and isn't counted in the result, hence 2. In "tray: 103
      // in 4000 s: TITLE | TEXT" the title starts at 21. try_emplace keeps the earliest line of a
      // repeated title.
      if (std::sscanf(std::string(line).c_str(), "tray: %d in %d s: %n", &id, &seconds, &title) == 2)
        reminders.try_emplace(std::string(line.substr(std::size_t(title), line.find(" |") - std::size_t(title))),
                              seconds);
    }
    return reminders;
  }
};

}  // namespace

TEST_F(Reminders, ComeWithinADayAtNoonOrInTheEvening) {
  const char* variable = std::getenv("TZ");
  // Copied, because setenv may overwrite the text that getenv points to.
  const std::string old_zone = variable ? variable : "";
  ::setenv("TZ", "HERE-5:30", true);
  ::tzset();
  // POSIX zones count westwards, so "HERE-5:30" is 5:30 ahead of UTC. Half past each UTC hour is
  // therefore a full local hour: 00:30 becomes 06:00.
  for (int hour = 0; hour < 24; ++hour) {
    world.now.utc = std::chrono::floor<std::chrono::days>(world.now.utc) + std::chrono::hours(hour) + 30min;
    const int in = planned_seconds().at("A gift for you");
    SCOPED_TRACE(DateTime::now().text() + ", in " + std::to_string(in) + " s");
    EXPECT_TRUE(in > 0 && in < 24 * 3600);
    // The extra second makes up for a fraction lost in whole seconds, as 11:59:59 would count as
    // hour 11. Leaving at 06:00 with 21600 s to go gives 12:00:01.
    const auto local_time = world.now.utc + std::chrono::seconds(in + 1) + 5h + 30min;
    EXPECT_THAT(std::chrono::floor<std::chrono::hours>(local_time).time_since_epoch().count() % 24,
                testing::AnyOf(12, 19));
  }
  // An unset TZ and an empty one were both stored as "", so both end up unset.
  old_zone.empty() ? ::unsetenv("TZ") : ::setenv("TZ", old_zone.c_str(), true);
  ::tzset();
}

TEST_F(Reminders, UseThePlayersLanguage) {
  Localization::SetLanguage(1);
  const std::string gift = translation::translate("A gift for you");
  // Without this check, a missing translation would let the next line pass with the English title.
  EXPECT_NE(gift, "A gift for you");
  EXPECT_TRUE(planned_seconds().contains(gift));
}

// Runs a shell script in place of notify-send. The script finds the note's text in $last.
struct DesktopNotes : Reminders {
  // Of its own, because scripts of an earlier test may still be writing.
  const std::string folder = player_folder() + "/" + testing::UnitTest::GetInstance()->current_test_info()->name(),
                    output = folder + "/output", path = std::getenv("PATH");
  // The folder goes first in PATH so that its notify-send is found before a real one. The old
  // entries stay, since the scripts need tools such as grep and seq.
  DesktopNotes() {
    std::signal(SIGINT, SIG_DFL);  // background jobs begin without it, and then the script couldn't trap it
    ::setenv("PATH", (folder + ":" + path).c_str(), 1);
    tray::bring_to_front = [] {};
  }
  ~DesktopNotes() override {
    tray::bring_to_front = {};
    ::setenv("PATH", path.c_str(), 1);
  }
  void set_script(const std::string& script) {
    replace_file(folder + "/notify-send", "#!/bin/sh\nfor last; do :; done\n" + script);
    std::filesystem::permissions(folder + "/notify-send", std::filesystem::perms::owner_all);
  }
  // Gives up silently after 10000 naps of 1 ms, at least 10 s, and leaves it to the caller's
  // expectation to report the failure.
  static void wait_for(auto has_happened) {
    for (int i = 0; i < 10000 && !has_happened(); ++i) std::this_thread::sleep_for(1ms);
  }
};

// Desktops read tags in a note, and other players' invitations are notes, too.
TEST_F(DesktopNotes, ShowTagsAsTheyAreWritten) {
  set_script("printf %s \"$last\" >'" + output + "'\n");
  tray::show({-1, "Cricket", "<b>Tom & Ben</b> want to play"});
  // The ampersand has to be replaced before the bracket, or "&lt;" would turn into "&amp;lt;".
  const std::string text = "&lt;b>Tom &amp; Ben&lt;/b> want to play";
  wait_for([&] { return read_whole_file(output) == text; });
  EXPECT_EQ(read_whole_file(output), text);
}

// A note may stay open after the game has ended. The servers must notice that the player has left.
TEST_F(DesktopNotes, HoldNoConnectionOpen) {
  set_script("ls -l /proc/$$/fd | grep -c socket >'" + output + "'\n");
  tray::show({-1, "Cricket", "A gift for you"});
  // The shell creates the file empty before it counts, so existence alone proves nothing. grep -c
  // prints 0 even without a match.
  wait_for([&] { return read_whole_file(output).value_or("") != ""; });
  EXPECT_EQ(read_whole_file(output), "0\n");
}

TEST_F(DesktopNotes, TheEleventhClosesAnOlderOne) {
  // The trap is set before the file named after the note appears, so a note that the test has seen
  // can be interrupted. The naps are short because a shell runs a trap only after its current
  // command ends.
  set_script("trap 'printf %s \"$last\" >>\"" + output + "\"; exit' INT\nexec 2>&-\n: >\"" + folder +
             "/$last\"\nfor i in $(seq 200); do sleep 0.1; done\n");
  for (int i = 1; i <= 11; ++i) {
    tray::show({-1, "Cricket", std::to_string(i)});
    wait_for([&] { return std::filesystem::exists(folder + "/" + std::to_string(i)); });
  }
  wait_for([&] { return read_whole_file(output).value_or("") != ""; });
  // Closed notes append their numbers, so two closings would read like "12" and fail.
  EXPECT_THAT(read_whole_file(output).value_or(""),
              testing::AnyOf("1", "2", "3"));  // their threads may start in another order
}

TEST_F(Reminders, AnnounceABagWhenItIsReady) {
  for (const bool is_timer_running : {false, true}) {
    // With -1 the bag has no timer running and still waits to be started; with 7200 it opens in
    // two hours.
    run_account_order(is_timer_running ? "chest=0,GOLD,7200" : "chest=0,GOLD,-1");
    ChestSlots_C::RequestChestSlot();
    run(3s);
    const auto reminders = planned_seconds();
    EXPECT_EQ(reminders.contains("A kit bag is waiting"), !is_timer_running);
    // ASSERT, because at() below would throw if the title were missing.
    ASSERT_EQ(reminders.contains("Your kit bag is open!"), is_timer_running);
    // The reminder comes 300 s after the opening, at about 7500 s. The tolerance of 10 covers the
    // 3 s that have run.
    if (is_timer_running) EXPECT_NEAR(reminders.at("Your kit bag is open!"), 7200 + 300, 10);
  }
}

TEST_F(Reminders, MentionOnlyTheNextStep) {
  const char *first_match = "An opponent is waiting", *first_victory = "Your first win is near";
  const auto first_match_reminders = [&] {
    const auto reminders = planned_seconds();
    return std::pair(reminders.contains(first_match), reminders.contains(first_victory));
  };
  PlayerDataInfo::SetHasPlayerMatchAfterOnboarding(false);
  EXPECT_EQ(first_match_reminders(), std::pair(true, false));
  PlayerDataInfo::SetHasPlayerMatchAfterOnboarding(true);
  EXPECT_EQ(first_match_reminders(), std::pair(false, true));
  UserPropertiesAnalyticsManager::IncrementTotalMatchesWon();
  EXPECT_EQ(first_match_reminders(), std::pair(false, false));

  EXPECT_TRUE(planned_seconds().contains("A gift for you"));
  // An unlock time one hour ahead means that today's gift is taken.
  DailyRewards_C::dailyRewardUnlockTime = MinimiseTimer::instance->GetCurrentTime().plus_seconds(3600);
  EXPECT_FALSE(planned_seconds().contains("A gift for you")) << "already collected";

  PalvenorConfig::EnableTutorialtesting = true;  // the player left during the tutorial, which needs no server
  // Clears the "0" from the constructor, so these reminders have to come without the server's word
  // on maintenance.
  MaintainenceHandler::maintienceStatusServerInfo = {};
  for (const bool is_bowling_lesson : {false, true}) {
    OnboardingTutorialLevel_M::SetActiveLevel(is_bowling_lesson ? 4 : 3);
    const auto reminders = planned_seconds();
    EXPECT_EQ(reminders.contains("Your bat is ready"), !is_bowling_lesson);
    EXPECT_EQ(reminders.contains("Now you bowl"), is_bowling_lesson);
  }
}

}  // namespace game
