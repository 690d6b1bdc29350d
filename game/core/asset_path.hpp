// Templates that game code creates by itself.
#pragma once

namespace game {

struct AssetPath {
  static constexpr const char* DataManager_Prefab_Path = "palvenor/DataManager";
  static constexpr const char* LevelManager_Prefab_Path = "palvenor/LevelManager";
  static constexpr const char* SpriteDataManager_Prefab_Path = "palvenor/SpriteDataManager";
  static constexpr const char* PlayerRoster_Prefab_Path = "palvenor/PlayerRoster";
  static constexpr const char* BWFr_Prefab_Path = "palvenor/BWF";
  static constexpr const char* ReconnectUI_Prefab = "palvenor/Reconnect";
};

}  // namespace game
