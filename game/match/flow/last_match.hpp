// The match begun last, as this device keeps it. Whoever comes back to it, since his game has ended in the middle of
// it, neither pays again nor waits for a show that his opponent has seen.
#pragma once
#include <cstdint>
#include <optional>
#include <string>

namespace game {

struct LastMatch {
  static void begins(const std::string& id, std::int64_t paid);
  static void begins_again();  // a rematch has the id of the match before, and costs nothing
  static void first_ball();    // from now on, whoever leaves it and stays away has lost
  static void fee_is_back();   // from the server, which knows that it has ended without a winner
  static void is_over();       // what it has brought is booked: nobody comes back to it
  static bool has_begun();     // a ball was played, perhaps before his game was started again
  static bool was_over();
  static bool was_rematch();
  static std::int64_t paid();
  static std::optional<std::int64_t> paid_before(const std::string& id);  // nothing: this is another match
};

}  // namespace game
