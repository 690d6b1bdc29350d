// The team that the simulated player of ./dev month chooses.
#include "tools/month/best_side.hpp"

#include <gtest/gtest.h>

#include <set>

namespace game {

TEST(BestSide, KeepsToTheBudget) {
  std::vector<Candidate> men;
  for (int man = 0; man < 16; ++man)  // eight cheap characters in the team, and eight better ones that cost more
    men.push_back({man,
                   man % 8 == 0  ? Role::KEEPER
                   : man % 8 < 5 ? Role::BATSMAN
                                 : Role::BOWLER,
                   man < 8 ? 5 : 20, man < 8 ? 40 : 70 + man, man < 8});
  const struct {
    int budget;
    std::set<int> side;
  } cases[]{
      {39, {}},
      {40, {0, 1, 2, 3, 4, 5, 6, 7}},
      {54, {0, 1, 2, 3, 4, 5, 6, 7}},
      {70, {0, 1, 2, 3, 4, 5, 14, 15}},
      {200, {8, 9, 10, 11, 12, 13, 14, 15}},
  };
  for (auto& [budget, side] : cases) {
    const auto best = best_side(men, budget);
    EXPECT_EQ(std::set(best.begin(), best.end()), side) << budget;
  }
}

}  // namespace game
