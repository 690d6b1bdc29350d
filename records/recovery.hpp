#pragma once
#include <array>

namespace records {
// So many gems end a character's rest at once, by his rarity.
inline constexpr std::array gems_for_recovery{0, 3, 5, 10};
}  // namespace records
