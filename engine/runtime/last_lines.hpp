// What was logged last, whether it was written or not: for who looks for a fault on a device.
#pragma once
#include <string>

namespace rt {

std::string last_lines(int count);  // a line each, the newest at the end

}  // namespace rt
