// Whose turn it is with bat and ball: phones and servers must agree.
#pragma once
#include <algorithm>
#include <functional>
#include <iterator>
#include <vector>

namespace records {

constexpr int wicket = 10;  // what a ball came to; every other outcome is its runs

// Odd runs change the batters' ends; an over's last ball does it whatever it brought. Who comes in takes the place of
// him who is out before that.
constexpr bool changes_ends(int outcome, bool over_ends = false) { return over_ends || outcome % 2 == 1; }

// An over each: the last of the side comes first. The keeper doesn't bowl.
inline std::vector<int> bowling_order(const std::vector<int>& side, int keeper) {
  std::vector<int> order;
  std::ranges::copy_if(side.rbegin(), side.rend(), std::back_inserter(order),
                       std::bind_front(std::not_equal_to(), keeper));
  return order;
}

// Of an order, unless all of them have played.
template <class Played>
int next_man(const std::vector<int>& order, Played has_played, int if_nobody) {
  const auto next = std::ranges::find_if_not(order, has_played);
  return next == order.end() ? if_nobody : *next;
}

}  // namespace records
