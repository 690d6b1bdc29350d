// DataManager: holds tables with levels, chests, arenas, trophies and experience. They are loaded one after the other
// over about 40 ms.
#pragma once
#include <optional>

#include "engine/engine.hpp"
#include "game/club/career/arena_data.hpp"
#include "game/club/career/game_level_data.hpp"
#include "game/club/career/trophies_data.hpp"
#include "records/data_for_gacha.hpp"
#include "records/xp_level_data.hpp"

namespace game {

enum class E_LevelType { Normal, Special, Super };

struct LevelData {
  std::vector<LevelStruct> levelDataInSpecialMode, levelDataInSuperOverMode, levelDataList;
  LevelData();
  void Initialize() {}
};

class DataManager : public Component {
 public:
  static Ref<DataManager>& Instance;
  LevelData levelData;
  std::optional<records::DataForGacha> dataForGacha;
  std::optional<ArenaData> arenaData;
  std::optional<TrophiesData> trophiesData;
  std::optional<records::XpLevelData> xpLevelData;

  // The start calls these in this order. Calling one again does nothing.
  static void InitSoundmanagaer();
  static void InitDataManager();
  static void LoadAssetFromResources();
  static void ResetAllData();

  const std::vector<LevelStruct>& GetLevelDataList() const { return levelData.levelDataList; }
  const LevelStruct& GetLevelStruct(E_LevelType type, int index) const;
  const ArenaData& arenas() const { return arenaData.value(); }  // throws before they are loaded
  static int default_upgrade_level(int character);  // level of a bot's character, by its rarity in the catalogue

  void created() override;

  // ---- promised: the game itself calls none of these
  int GetCashReward(int index) const { return GetLevelDataList().at(index).cashReward; }
  int GetGemReward(int index) const { return GetLevelDataList().at(index).gemsReward; }

  SCENE_CLASS(DataManager)

 private:
  static Task<> Initialize(Ref<DataManager> tables);
};

}  // namespace game
