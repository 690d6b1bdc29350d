// Refusals that the game understands. All others are only logged.
#pragma once

namespace records {

inline constexpr const char* nothing_owed = "no such chest is owed to him";

}  // namespace records
