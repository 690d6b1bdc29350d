#include "engine/script/record.hpp"

#include <fstream>
#include <iostream>

#include "engine/runtime/errors.hpp"
#include "engine/runtime/statics.hpp"
#include "engine/script/options.hpp"

namespace rt {

namespace {
Json &current_line = initially(), &last_line = initially();
std::ofstream out;
}  // namespace

void record(std::string_view name, Json value) { current_line.at(name) = std::move(value); }
void end_record() {
  if (current_line.is_null()) return;
  last_line = std::exchange(current_line, Json());
  if (!out.is_open() || out << last_line.write() << std::endl) return;
  std::cerr << "The record can't be written any further.\n";
  out.close();
  quit(2);
}
Json last_record() { return last_line; }
void set_record_file(const std::string& file) {
  out.close();
  if (file.empty()) return;
  out.open(file);
  if (!out) throw BadArgument(file, "Can't write the record");
}

static const bool registered = option("--record", "FILE", "writes one JSON object for each ball", set_record_file);

}  // namespace rt
