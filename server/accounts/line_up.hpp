// Which line-ups may play: the game judges its opponents' by the same rule.
#pragma once
#include "records/line_up.hpp"

namespace server {
using records::fault;
using records::LineUp;
}  // namespace server
