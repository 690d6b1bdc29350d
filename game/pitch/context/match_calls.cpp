#include "game/pitch/context/match_calls.hpp"

namespace game {

Event<const std::vector<std::string>&>& MatchCalls::speed_chosen = initially();
Event<>& MatchCalls::selection_begins = initially();
Event<>& MatchCalls::worth_a_photo = initially();
Event<>& MatchCalls::match_camera_is_back = initially();
Event<bool>& MatchCalls::won = initially();
Event<bool>& MatchCalls::celebration = initially();
Event<bool>& MatchCalls::completed = initially();

}  // namespace game
