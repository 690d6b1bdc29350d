#include "game/core/preference.hpp"

#include "engine/runtime/statics.hpp"
#include "game/core/guarded_storage.hpp"
#include "game/core/small_helpers.hpp"

namespace game {

SignedInAccount& signed_in_account() {
  static SignedInAccount& player = initially();
  return player;
}

// Before the start of the game, there is no key for the encryption.
std::string Secret::read(const std::string& key, const std::string& default_value) {
  const auto& store = PalvenorUtils::utilityManager;
  return store && preferences::has(key) ? store->GetSecurePlayerPrefsString(key) : default_value;
}
void Secret::write(const std::string& key, const std::string& value) {
  if (const auto& store = PalvenorUtils::utilityManager) store->SetSecurePlayerPrefsString(key, value);
}

void migrate_shared_preferences() {
  for (const char* name :
       {"OldRank", "GetRefferalCodeResponse", "PlayerClickedEmblem", "DidPlayerChangedName", "nameEditCostIndex",
        "RESET_QUEST_TIME", "QUEST_BATTING_PLAYER_ID", "QUEST_BOWLING_PLAYER_ID"})
    preferences::rename(name, signed_in_account().key(name));
}

}  // namespace game
