// Refusals that the game understands. All others are only logged.
#pragma once

namespace records {

inline constexpr const char* no_chest_owed = "no such chest is owed to him";

}  // namespace records
