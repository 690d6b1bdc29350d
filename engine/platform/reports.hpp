// Outside services that a game reports to. None is there: each is a file in the profile's folder, with one JSON object
// per line, readable by this user alone. The files of the previous run are beside them.
#pragma once
#include <string>

#include "engine/storage/json.hpp"

namespace rt::reports {

enum class Service {
  primary,  // events with their parameters, and facts about the player
  second,   // the same, filled by itself, and the player's identity
  third,    // names of events
  others    // what attribution, links, session recording and crash reports would get
};
void write(Service service, const Json& entry);  // at once, because a minimised game may never run again

}  // namespace rt::reports
