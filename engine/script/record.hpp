// What happened, one JSON object a ball (--record FILE). Any class adds fields by name to the line being written.
#pragma once
#include <string>

#include "engine/storage/json.hpp"

namespace rt {

void record(std::string_view name, Json value);  // the last value of a name counts
void end_record();                               // writes the line, if it holds anything
Json last_record();                              // the line written last
void record_to(const std::string& file);         // empty: only kept, not written

}  // namespace rt
