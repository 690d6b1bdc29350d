// Events of the match, for all objects on the pitch. Objects receive them while they are enabled.
#pragma once
#include <string>
#include <vector>

#include "engine/engine.hpp"

namespace game {

struct MatchEvents {
  static Event<const std::vector<std::string>&>& speed_chosen;  // speed factor, delivery key
  static Event<>& selection_started;                            // selection of the next batter or bowler
  static Event<>& photo_moment;                                 // the photo shows this moment, not the end of the ball
  static Event<>& match_camera_restored;                        // after the close-up that followed a ball
  static Event<bool>& match_finished;                           // false: lost
  static Event<bool>& celebration_started;                      // argument: won. The figures celebrate
  static Event<bool>& result_ready;                             // argument: won. The result can be shown
};

}  // namespace game
