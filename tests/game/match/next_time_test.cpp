#include "game/match/screens/next_time.hpp"

#include "tests/game/game_test.hpp"

namespace game {

struct NextTimeTest : GameTest {};

TEST_F(NextTimeTest, NamesOnlyWhatHasCostMost) {
  const struct {
    const char* match;
    NextTime::Played played;
    const char *fact, *better;
  } cases[]{
      {"he often swiped late, and seldom bowled well",
       {.balls = 18, .runs = 16, .too_soon = 2, .too_late = 8, .bowled = 18, .conceded = 20, .on_the_best = 4},
       "You were too late at many balls",
       "Swipe when it leaves his hand!"},
      {"he batted well, but bowled anywhere",
       {.balls = 18, .runs = 40, .too_late = 4, .bowled = 18, .conceded = 41, .on_the_best = 4},
       "You missed the best spots with most balls",
       "Aim where the pitch glows!"},
      {"he played well against better men",
       {.balls = 18, .runs = 40, .too_late = 2, .bowled = 18, .conceded = 41, .on_the_best = 17, .levels = 16},
       "Their men had higher levels than yours",
       "UPGRADE makes your men better!"},
      {"his men were the better ones, too",
       {.balls = 18, .runs = 60, .too_late = 5, .bowled = 16, .conceded = 61, .on_the_best = 16, .levels = -16},
       "",
       ""},
  };
  EXPECT_EQ(NextTime::advice(cases[0].played, NextTime::advice(cases[0].played).about).better, cases[1].better)
      << "after two such defeats he reads the second thing";
  for (auto& [match, played, fact, better] : cases) {
    const auto advice = NextTime::advice(played);
    EXPECT_EQ(advice.fact, fact) << match;
    EXPECT_EQ(advice.better, better) << match;
  }
}

}  // namespace game
