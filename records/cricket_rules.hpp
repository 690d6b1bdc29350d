// The rules of cricket that phones and servers must agree on.
#pragma once
#include <algorithm>
#include <array>
#include <functional>
#include <iterator>
#include <vector>

namespace records {

constexpr int wicket = 10;  // the outcome of a ball; every other outcome is its number of runs

// ---- who bats and who bowls next

// Odd runs make the batters change ends, and the last ball of an over always does. A new batter takes the place of the
// one who is out before that.
constexpr bool changes_ends(int outcome, bool is_over_end = false) { return is_over_end || outcome % 2 == 1; }

// They bowl an over each, beginning with the last of the side. The keeper doesn't bowl.
inline std::vector<int> bowling_order(const std::vector<int>& side, int keeper) {
  std::vector<int> order;
  std::ranges::copy_if(side.rbegin(), side.rend(), std::back_inserter(order),
                       std::bind_front(std::not_equal_to(), keeper));
  return order;
}

// The first of an order who hasn't played yet.
template <class Played>
int next_player(const std::vector<int>& order, Played has_played, int default_player) {
  const auto next = std::ranges::find_if_not(order, has_played);
  return next == order.end() ? default_player : *next;
}

// ---- the end of an innings

struct Limits {
  int overs = 3, wickets = 7, balls_per_over = 6;
};

struct InningsScore {
  int runs = 0, wickets = 0;
  int overs = 0;  // completed
  int balls = 0;  // bowled in the present over

  constexpr bool has_played_all_overs(const Limits& limits) const {
    return overs * limits.balls_per_over + balls >= limits.overs * limits.balls_per_over;
  }
  constexpr bool is_all_out(const Limits& limits) const { return wickets >= limits.wickets; }
  constexpr bool is_over(const Limits& limits) const { return has_played_all_overs(limits) || is_all_out(limits); }
};

// The chase also ends as soon as it has scored more runs than the first innings.
constexpr bool is_chase_over(const InningsScore& chase, int first_innings_runs, const Limits& limits) {
  return chase.runs > first_innings_runs || chase.is_over(limits);
}
// True if the chasing side can't even reach a tie any more.
constexpr bool is_chase_lost(int runs_required, int balls_left) { return runs_required > 6 * balls_left + 1; }

// ---- who has won

// A side's runs, sixes, boundaries (including sixes) and wickets taken. The first that differs decides the match.
using SideFigures = std::array<int, 4>;

struct Victory {
  int side = 0;        // 0 batted first, and wins if all figures are equal
  int decided_by = 0;  // the figure's index
};
constexpr Victory victory(const SideFigures& first, const SideFigures& second) {
  for (std::size_t i = 0; i < first.size(); ++i)
    if (first[i] != second[i]) return {second[i] > first[i], int(i)};
  return {};
}

}  // namespace records
