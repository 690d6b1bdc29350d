// The last match that was started on this device. A player who restarts the game and returns to the match doesn't pay
// again and skips the introduction.
#pragma once
#include <cstdint>
#include <string>

namespace game {

struct LastMatch {
  static void start(const std::string& id, std::int64_t fee);
  static void start_rematch();  // a rematch keeps the id of the match before, and costs nothing
  static void mark_begun();     // from now on, a player who leaves and stays away loses
  static void mark_over();      // the result is booked, so nobody returns to the match
  static bool has_begun();      // a ball was played, perhaps before the game was restarted
  static bool was_over();
  static bool was_rematch();
  static bool is(const std::string& id);
  static std::int64_t fee_paid();  // until the match is over
  // The cards bowled so far in an over: a digit for each ball. Overs are counted through both innings.
  static void store_cards(int over, const std::string& cards);
  static std::string cards(int over);
};

}  // namespace game
