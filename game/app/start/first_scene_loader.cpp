#include "game/app/start/first_scene_loader.hpp"

#include "engine/storage/files.hpp"
#include "game/app/start/force_restart.hpp"
#include "game/app/start/init_scene_manager_m.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/club/reports/all_analytics_manager.hpp"
#include "game/club/reports/generic_ad_manager.hpp"
#include "game/club/servers/maintenance.hpp"
#include "game/club/servers/project_setting.hpp"
#include "game/core/extensions.hpp"
#include "game/core/game_constants.hpp"
#include "game/core/preference.hpp"

namespace game {

Ref<SceneLoader_0_1_M>& SceneLoader_0_1_M::instance = initially();

SCENE_FIELDS(SceneLoader_0_1_C, percentageText, LoadingDetailText, maintenanceText, maintenanceParentObject, loadingBar,
             stripes)
SCENE_FIELDS(SceneLoader_0_1_M, waitForMinimumTime, nextSceneNumber, tutorialSceneNumber)

InitLoadingTextReader InitLoadingTextReader::load() {
  return read_json<InitLoadingTextReader>(
      read_whole_file(installed_path("data/settings/loading_texts.json")).value_or("{}"));
}

// ---- loading

void SceneLoader_0_1_M::Init(Ref<SceneLoader_0_1_C> view) {
  sceneLoader_0_1_C = view;
  view->Init();
  view->Finished(1, 20);
  if (waitForMinimumTime) after(1, {this, &SceneLoader_0_1_M::MinimumWaitOver});
  else MinimumWaitOver();
  const bool starts_tutorial = PlayerDataInfo::ShouldGoTotutorialFromInit();
  finishedAsyncLoad = false;
  loading = load_scene_later(scene_names().at(std::size_t(starts_tutorial ? tutorialSceneNumber : nextSceneNumber)),
                             LoadMode::replace_all, false);
  const auto& state = MaintainenceHandler::maintienceStatusServerInfo;
  if (!starts_tutorial && !state.isMaintainenceOn.empty() && state.isMaintainenceOn != "1" &&
      state.isMaintainenceOn != "-1" && ProjectSetting::BundleVersionCode >= StringExtensions::ToInt(state.version))
    after(PalvenorConfig::SERVER_DATA_LOAD_WAIT_TIME, {this, &SceneLoader_0_1_M::RestartGameAgain}, replace);
}
void SceneLoader_0_1_M::MinimumWaitOver() {
  minimumWaitCompleted = true;
  sceneLoader_0_1_C->Finished(2, 10);
}
void SceneLoader_0_1_M::FinishedLoadingDatabase() {
  databaseLoadCompleted = true;
  sceneLoader_0_1_C->Finished(5, 10);
}
void SceneLoader_0_1_M::update() {
  if (!loading) return;
  if (loading->progress >= 0.9f) finishedAsyncLoad = true;
  if (!minimumWaitCompleted || !databaseLoadCompleted || !finishedAsyncLoad) return;
  minimumWaitCompleted = false;  // only once
  sceneLoader_0_1_C->Finished(6, 20);
}

// The timer belongs to this component, so it ends with this scene. A free task would show the prompt in the menu.
void SceneLoader_0_1_M::RestartGameAgain() { ForceRestart::ShowForceRestart("RestartGameAgain"); }
void SceneLoader_0_1_M::CancelRestartGameAgain() { cancel({this, &SceneLoader_0_1_M::RestartGameAgain}); }

void SceneLoader_0_1_M::ShowMaintenance(const std::string& currentTime, const std::string& endTime) {
  sceneLoader_0_1_C->ShowMaintenance(currentTime, endTime);
}
void SceneLoader_0_1_M::ShowForceUpdate(int version) { ForceUpdate::ShowForceUpdate(version); }

// ---- the bar

void SceneLoader_0_1_C::Init() {
  initLoadingTextReader = InitLoadingTextReader::load();
  finishedFinalActivation = isMaintenanceOn = false;
  startLoadingTime = now().real;
  update_bar();
  AllAnalyticsManager::RecordInstall();
}
void SceneLoader_0_1_C::Finished(int stageText, int percentage) {
  LoadingDetailText->text = initLoadingTextReader.loadingReader.at(std::size_t(stageText - 1));
  currentMaxLoad += percentage;
}
void SceneLoader_0_1_C::update_bar() {
  percentageText->text = std::to_string(int(loadPercentage)) + "<size=75%>%</size>";
  loadingBar->value = loadPercentage / 100;
}
void SceneLoader_0_1_C::update() {
  if (isMaintenanceOn) return;
  stripes->scroll.x -= 0.5f * float(now().real_delta);
  loadPercentage = std::clamp(loadPercentage + lerpSpeed, 0.f, float(currentMaxLoad));
  update_bar();
  if (loadPercentage >= 99 && !finishedFinalActivation) finish_last_stage();
}
void SceneLoader_0_1_C::finish_last_stage() {
  finishedFinalActivation = true;
  LoadingDetailText->text = initLoadingTextReader.loadingReader.at(6);
  if (DevicePreference<int>{termsUpdatedKey}.get()) ActivateScene();
  else InitSceneManager_M::instance->ShowTermsUpdated();
  AllAnalyticsManager::RecordLoadingCompleted(std::chrono::duration<float>(now().real - startLoadingTime).count());
}

void SceneLoader_0_1_C::OnAcceptTermsUpdated() {
  if (InitSceneManager_M::instance) InitSceneManager_M::instance->EventOnTermsUpdatedAgree();
  DevicePreference<int>{termsUpdatedKey}.set(1);
  GenericAdManager::SetUserConsent(true);
  ActivateScene();
}
static Task<> activate_after_delay(Ref<SceneLoader_0_1_M> loader) {
  co_await delay(100ms);
  if (!loader) co_return;  // the game is restarting
  const auto loading = loader->loading;
  loading->may_activate = true;
  while (!loading->done) co_await delay(1ms);
  InitSceneManager_M::is_ready = loading->name == "MainMenu";
}
void SceneLoader_0_1_C::ActivateScene() {
  CheckLoop = false;
  activate_after_delay(SceneLoader_0_1_M::instance);
}

Task<> SceneLoader_0_1_C::UpdateLoadingPercentage(std::shared_ptr<SceneLoading> loading) {
  const auto token = lifetime();
  CheckLoop = true;
  while (co_await delay(300ms, token) && CheckLoop) {
    if (currentMaxLoad > 89) {
      currentMaxLoad += 10;
      co_return;
    }
    currentMaxLoad = std::max(currentMaxLoad, int(loading->progress * 100));
  }
}

void SceneLoader_0_1_C::ShowMaintenance(const std::string& currentTime, const std::string& endTime) {
  isMaintenanceOn = true;
  const auto seconds_left = StringExtensions::ToLong(endTime) + 120 - StringExtensions::ToLong(currentTime);
  const auto minutes = seconds_left <= 60 ? 2 : seconds_left / 60;
  maintenanceText->text = "MAINTENANCE IN PROGRESS,\nPLEASE COME BACK IN " + std::to_string(minutes) + " MINUTES";
  maintenanceParentObject->activate(true);
  percentageText->text.clear();
  loadingBar->value = 1;
}

}  // namespace game
