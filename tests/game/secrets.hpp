// Encrypted preferences are stored only after the game has started. This replaces that start.
#pragma once
#include <memory>

#include "game/core/guarded_storage.hpp"
#include "game/core/small_helpers.hpp"

namespace game {

inline void store_secrets() {
  PalvenorUtils::utilityManager = std::make_shared<UtilityManager>();
  PalvenorUtils::utilityManager->SetSecurityForEncription("0123456789abcdef", "0123456789abcdef0123456789abcdef", 128,
                                                          256);
}

}  // namespace game
