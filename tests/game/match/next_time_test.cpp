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
       "You swiped too late at 8 of 18 balls",
       "Swipe when it leaves his hand!"},
      {"he batted well, but bowled anywhere",
       {.balls = 18, .runs = 40, .too_late = 4, .bowled = 18, .conceded = 41, .on_the_best = 4},
       "You bowled 4 of 18 balls on the best spots",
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
  for (auto& [match, played, fact, better] : cases) {
    const auto advice = NextTime::advice(played);
    EXPECT_EQ(advice.fact, fact) << match;
    EXPECT_EQ(advice.better, better) << match;
  }
}

}  // namespace game
