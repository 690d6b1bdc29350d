// Events of the match, for all objects on the pitch. Objects receive them while they are enabled.
#pragma once
#include <string>
#include <vector>

#include "engine/engine.hpp"

namespace game {

struct MatchCalls {
  static Event<const std::vector<std::string>&>& speed_chosen;  // speed factor, delivery key
  static Event<>& selection_begins;                             // selection of the next batter or bowler
  static Event<>& worth_a_photo;                                // the photo shows this moment, not the end of the ball
  static Event<>& match_camera_is_back;                         // after the close-up that followed a ball
  static Event<bool>& won;                                      // false: lost
  static Event<bool>& celebration;                              // argument: won. The figures celebrate
  static Event<bool>& completed;                                // argument: won. The result can be shown
};

}  // namespace game
