// A record of what happened, one JSON object per ball (--record FILE). Any class can add fields to the current line.
#pragma once
#include <string>

#include "engine/storage/json.hpp"

namespace rt {

void record(std::string_view name, Json value);  // the last value of a name counts
void end_record();                               // writes the line, unless it is empty
Json last_record();                              // the line written last
void set_record_file(const std::string& file);   // empty: not written, only kept

}  // namespace rt
