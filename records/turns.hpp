// Who bats and who bowls next. Phones and servers must agree on it.
#pragma once
#include <algorithm>
#include <functional>
#include <iterator>
#include <vector>

namespace records {

constexpr int wicket = 10;  // the outcome of a ball; every other outcome is its number of runs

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

}  // namespace records
