#include "tools/month/best_side.hpp"

#include <array>
#include <numeric>

namespace game {

namespace {
struct Side {
  int worth = -1;  // there is no such side
  std::vector<int> men;
};
constexpr std::array needed{4, 1, 3};  // batsmen, a keeper, bowlers

std::size_t group_of(Role role) { return role == Role::BATSMAN ? 0 : role == Role::KEEPER ? 1 : 2; }
}  // namespace

// Adds one character after the other: the best side for each number of each kind, and for each price.
std::vector<int> best_side(const std::vector<Candidate>& men, int budget) {
  int unit = 0;  // the common divisor of all prices, which keeps the number of sums small
  for (const Candidate& he : men) unit = std::gcd(unit, he.cost);
  budget /= std::max(1, unit);
  const auto cell = [=](std::array<int, 3> count, int cost) {
    return std::size_t(((count[0] * (needed[1] + 1) + count[1]) * (needed[2] + 1) + count[2]) * (budget + 1) + cost);
  };
  std::vector<Side> sides(cell(needed, budget) + 1);
  sides[0].worth = 0;
  for (const Candidate& he : men) {
    const std::size_t group = group_of(he.role);
    const int worth = 10 * std::max(he.rating, 0) + he.plays, price = he.cost / std::max(1, unit);
    std::array<int, 3> with{};
    for (with[0] = needed[0]; with[0] >= 0; --with[0])  // downwards, so that no character is used twice
      for (with[1] = needed[1]; with[1] >= 0; --with[1])
        for (with[2] = needed[2]; with[2] >= 0; --with[2])
          for (int cost = budget; with[group] > 0 && cost >= price; --cost) {
            auto without = with;
            --without[group];
            const Side& before = sides[cell(without, cost - price)];
            Side& now = sides[cell(with, cost)];
            if (before.worth < 0 || before.worth + worth <= now.worth) continue;
            now = before;
            now.worth += worth, now.men.push_back(he.man);
          }
  }
  const auto first = sides.begin() + std::ptrdiff_t(cell(needed, 0));
  return std::max_element(first, sides.end(), [](const Side& a, const Side& b) { return a.worth < b.worth; })->men;
}

}  // namespace game
