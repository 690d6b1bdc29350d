#include "game/club/career/career_tables.hpp"

#include "game/club/roster/player_customization_data.hpp"
#include "game/core/asset_path.hpp"
#include "game/core/sounds.hpp"
#include "game/core/sprite_data_manager.hpp"

namespace game {

Ref<DataManager>& DataManager::Instance = initially();

SCENE_FIELDS(DataManager)

LevelData::LevelData()
    : levelDataInSpecialMode(read_table<LevelStruct>("levels_special")),
      levelDataInSuperOverMode(read_table<LevelStruct>("levels_super")),
      levelDataList(read_table<LevelStruct>("levels")) {}

void DataManager::created() {
  if (Instance) return node().destroy_now();
  Instance = this;
  node().keep_across_scenes();
  Initialize(this);
}

Task<> DataManager::Initialize(Ref<DataManager> tables) {
  const auto token = tables->lifetime();
  if (!co_await delay(10ms, token)) co_return;
  tables->levelData.Initialize();
  tables->dataForGacha.emplace();
  if (!co_await delay(10ms, token)) co_return;
  tables->arenaData.emplace();
  if (!co_await delay(10ms, token)) co_return;
  tables->trophiesData.emplace();
  if (!co_await delay(10ms, token)) co_return;
  tables->xpLevelData.emplace();
}

void DataManager::InitSoundmanagaer() {
  if (auto sounds = PalvSoundManager::instance) sounds->Init();
}
void DataManager::InitDataManager() {
  if (!Instance) instantiate(AssetPath::DataManager_Prefab_Path);
}
void DataManager::LoadAssetFromResources() {
  if (!SpriteDataManager::Instance) instantiate(AssetPath::SpriteDataManager_Prefab_Path);
  if (!GameLevelData::instance) instantiate(AssetPath::LevelManager_Prefab_Path);
}
void DataManager::ResetAllData() {
  if (Instance) Instance->node().destroy_now();
  if (SpriteDataManager::Instance) SpriteDataManager::Instance->node().destroy_now();
  if (GameLevelData::instance) GameLevelData::instance->node().destroy_now();
}

const LevelStruct& DataManager::GetLevelStruct(E_LevelType type, int index) const {
  const auto& list = type == E_LevelType::Super     ? levelData.levelDataInSuperOverMode
                     : type == E_LevelType::Special ? levelData.levelDataInSpecialMode
                                                    : levelData.levelDataList;
  return list.at(index);
}

int DataManager::default_upgrade_level(int character) {
  return records::DataForGacha::GetDefaultUpgradeLevelIndexForRarity(
      int(PlayerCustomizationData::instance().GetPlayerRarityType(character)));
}

}  // namespace game
