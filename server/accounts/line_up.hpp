// Which line-ups may play. The game checks its opponents' by the same rule.
#pragma once
#include "records/line_up.hpp"

namespace server {
using records::line_up_problem;
using records::LineUp;
}  // namespace server
