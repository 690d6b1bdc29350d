#include "game/pitch/context/match_events.hpp"

namespace game {

Event<const std::vector<std::string>&>& MatchEvents::speed_chosen = initially();
Event<>& MatchEvents::selection_started = initially();
Event<>& MatchEvents::photo_moment = initially();
Event<>& MatchEvents::match_camera_restored = initially();
Event<bool>& MatchEvents::match_finished = initially();
Event<bool>& MatchEvents::celebration_started = initially();
Event<bool>& MatchEvents::result_ready = initially();

}  // namespace game
