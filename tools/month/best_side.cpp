#include "tools/month/best_side.hpp"

#include <array>
#include <numeric>

namespace game {

namespace {
struct Side {
  int value = -1;  // there is no such side
  std::vector<int> characters;
};
constexpr std::array needed_by_group{4, 1, 3};  // batsmen, a keeper, bowlers

std::size_t group_of(Role role) { return role == Role::BATSMAN ? 0 : role == Role::KEEPER ? 1 : 2; }
}  // namespace

// Adds one character after the other: the best side for each number of each kind, and for each price.
std::vector<int> best_side(const std::vector<Candidate>& candidates, int budget) {
  int unit = 0;  // the common divisor of all prices, which keeps the number of sums small
  for (const Candidate& candidate : candidates) unit = std::gcd(unit, candidate.cost);
  budget /= std::max(1, unit);
  const auto cell = [=](std::array<int, 3> count, int cost) {
    return std::size_t(
        ((count[0] * (needed_by_group[1] + 1) + count[1]) * (needed_by_group[2] + 1) + count[2]) * (budget + 1) + cost);
  };
  std::vector<Side> sides(cell(needed_by_group, budget) + 1);
  sides[0].value = 0;
  for (const Candidate& candidate : candidates) {
    const std::size_t group = group_of(candidate.role);
    const int value = 10 * std::max(candidate.rating, 0) + candidate.is_in_team,
              price = candidate.cost / std::max(1, unit);
    std::array<int, 3> counts{};
    for (counts[0] = needed_by_group[0]; counts[0] >= 0; --counts[0])  // downwards, so that no character is used twice
      for (counts[1] = needed_by_group[1]; counts[1] >= 0; --counts[1])
        for (counts[2] = needed_by_group[2]; counts[2] >= 0; --counts[2])
          for (int cost = budget; counts[group] > 0 && cost >= price; --cost) {
            auto previous_counts = counts;
            --previous_counts[group];
            const Side& before = sides[cell(previous_counts, cost - price)];
            Side& now = sides[cell(counts, cost)];
            if (before.value < 0 || before.value + value <= now.value) continue;
            now = before;
            now.value += value;
            now.characters.push_back(candidate.character);
          }
  }
  const auto first = sides.begin() + std::ptrdiff_t(cell(needed_by_group, 0));
  return std::max_element(first, sides.end(), [](const Side& a, const Side& b) { return a.value < b.value; })
      ->characters;
}

}  // namespace game
