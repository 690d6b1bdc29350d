#include "game/core/preference.hpp"

#include "engine/runtime/statics.hpp"
#include "game/core/guarded_storage.hpp"
#include "game/core/small_helpers.hpp"

namespace game {

SignedIn& signed_in() {
  static SignedIn& player = initially();
  return player;
}

// Before the start of the game, there is no key for the encryption.
std::string Secret::read(const std::string& key, const std::string& otherwise) {
  const auto& store = PalvenorUtils::utilityManager;
  return store && preferences::has(key) ? store->GetSecurePlayerPrefsString(key) : otherwise;
}
void Secret::keep(const std::string& key, const std::string& value) {
  if (const auto& store = PalvenorUtils::utilityManager) store->SetSecurePlayerPrefsString(key, value);
}

void take_over_shared_preferences() {
  for (const char* name :
       {"OldRank", "GetRefferalCodeResponse", "PlayerClickedEmblem", "DidPlayerChangedName", "nameEditCostIndex",
        "RESET_QUEST_TIME", "QUEST_BATTING_PLAYER_ID", "QUEST_BOWLING_PLAYER_ID"})
    preferences::rename(name, signed_in().key(name));
}

}  // namespace game
