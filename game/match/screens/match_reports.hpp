// The analytics events of a match, which depend on its kind. Practice isn't reported, the first two levels are the
// tutorial's matches, and matches with friends are counted separately.
#pragma once

namespace game {

struct MatchReports {
  static void lobby_shown();
  static void lobby_chosen(bool batting);
  static void started();
  static void innings_changed();
  static void over_changed();
  static void completed(bool won);
  static void result_shown(bool won);
  static void opponent_left(bool won);
  static void rewards_shown();
  static void rewards_closed();
  static void rematch_tapped();
  static void add_friend_tapped();
  static void deduction_shown();
  static void deduction_closed();
  static void player_swiped(bool batting);  // reported in the first level only
  static void count_result(bool won);       // counts for the player's totals
};

}  // namespace game
