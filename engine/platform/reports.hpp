// Outside services that a game tells of its players. None is there: each writes a file into the profile's folder, one
// JSON object a line, readable by this user alone. The files of the run before lie beside them.
#pragma once
#include <string>

#include "engine/storage/json.hpp"

namespace rt::reports {

enum class Service {
  primary,  // events with their parameters, and what is known of the player
  second,   // the same, filled by itself, and who he is
  third,    // names of events
  others    // what attribution, links, session recording and crash reports were told
};
void write(Service to, const Json& what);  // at once: a minimised game may never run again

}  // namespace rt::reports
