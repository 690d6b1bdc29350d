#include "game/start/init_scene_manager_m.hpp"

#include "engine/script/script.hpp"
#include "game/core/palvenor_prefab_loader.hpp"
#include "game/match/rules/win_percentage_calculator.hpp"
#include "game/player/player_data_info.hpp"
#include "game/start/data_manager.hpp"

SCENE_FIELDS(InitSceneManager_M, next_scene)

void InitSceneManager_M::created() {
  PlayerDataInfo::shouldCheckPlayerWithFriends = false;
  PlayerDataInfo::isCommingFromInitScene = true;
  time_scale(1);
  instance = this;
}

static std::string or_zero(const std::string& kept) { return kept.empty() ? "0" : kept; }

Routine InitSceneManager_M::StartGame() {
  co_await frame_end;
  PlayerDataInfo::ResetPlayerDataInfo();
  DataManager::InitSoundmanagaer();
  DataManager::InitDataManager();
  DataManager::LoadAssetFromResources();
  PalvenorPrefabLoader::LoadAssetFromResources();
  WinPercentageCalculator::LoadWinPercentage();

  PlayerDataInfo::SetUserName("Captain");
  PlayerDataInfo::SetUserCountry("IN");
  PlayerDataInfo::SetUserCoins(or_zero(PlayerDataInfo::GetUserCoinsFromPlayerPrefs()));
  PlayerDataInfo::SetUserGems(or_zero(PlayerDataInfo::GetUserGemsFromPlayerPrefs()));
  PlayerDataInfo::SetUserTrophies(or_zero(PlayerDataInfo::GetUserTrophiesFromPlayerPrefs()));

  co_await until([] { return DataManager::Instance->xpLevelData.has_value(); });  // the last table
  is_ready = true;
  if (!next_scene.empty()) load_scene(next_scene);
}

static const bool wait_for_start =
    script_wait("started: the start is over", [](const std::string& name) -> std::function<bool()> {
      if (name != "started") return {};
      return [] { return InitSceneManager_M::is_ready; };
    });
