// The team that the simulated player of ./dev month chooses.
#include "tools/month/best_side.hpp"

#include <gtest/gtest.h>

#include <set>

namespace game {

TEST(BestSide, KeepsToTheBudget) {
  std::vector<Candidate> candidates;
  for (int id = 0; id < 16; ++id)  // eight cheap characters in the team, and eight better ones that cost more
    candidates.push_back({id,
                          id % 8 == 0  ? Role::KEEPER
                          : id % 8 < 5 ? Role::BATSMAN
                                       : Role::BOWLER,
                          id < 8 ? 5 : 20, id < 8 ? 40 : 70 + id, id < 8});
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
    const auto best = best_side(candidates, budget);
    EXPECT_EQ(std::set(best.begin(), best.end()), side) << budget;
  }
}

}  // namespace game
