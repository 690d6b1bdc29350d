// Loads the menu or the tutorial from the first scene. The next scene loads in the background and is activated when the
// player's data have arrived. Each finished stage raises the limit of the loading bar, up to 100.
#pragma once
#include "engine/engine.hpp"
#include "engine/runtime/scenes.hpp"
#include "engine/storage/json.hpp"
#include "engine/ui/widgets.hpp"
#include "game/club/reports/generic_ad_manager.hpp"

namespace game {

struct InitLoadingTextReader {  // data/settings/loading_texts.json
  std::vector<std::string> loadingReader;
  JSON_FIELDS(loadingReader)
  static InitLoadingTextReader load();
};

class SceneLoader_0_1_C : public Component {  // the bar
 public:
  Ref<Label> percentageText, LoadingDetailText, maintenanceText;
  Ref<Node> maintenanceParentObject;
  Ref<Bar> loadingBar;
  Ref<Picture> stripes;  // move while the bar waits
  InitLoadingTextReader initLoadingTextReader;
  float loadPercentage = 0;
  int currentMaxLoad = 0;  // limit set by the finished stages
  float lerpSpeed = 1.3f;  // for each frame
  bool isMaintenanceOn = false, finishedFinalActivation = false, CheckLoop = false;
  static constexpr const char* termsUpdatedKey = GenericAdManager::terms_agreed_key;

  void Init();
  void Finished(int stageText, int percentage);
  Task<> UpdateLoadingPercentage(std::shared_ptr<SceneLoading> loading);  // moves the bar while the scene loads
  void ShowMaintenance(const std::string& currentTime, const std::string& endTime);
  void OnAcceptTermsUpdated();
  void ActivateScene();

  SCENE_CLASS(SceneLoader_0_1_C)

 protected:
  void update() override;

 private:
  void update_bar();
  void finish_last_stage();
  RealTime startLoadingTime{};
};

class SceneLoader_0_1_M : public Component {
 public:
  static Ref<SceneLoader_0_1_M>& instance;
  bool waitForMinimumTime = false;
  int nextSceneNumber = 1, tutorialSceneNumber = 3;
  Ref<SceneLoader_0_1_C> sceneLoader_0_1_C;
  bool minimumWaitCompleted = false, databaseLoadCompleted = false, finishedAsyncLoad = false;
  std::shared_ptr<SceneLoading> loading;

  void Init(Ref<SceneLoader_0_1_C> view);
  void InitSceneLoader(Ref<SceneLoader_0_1_C> view) { sceneLoader_0_1_C = view; }
  void FinishLoadingAuth() { sceneLoader_0_1_C->Finished(4, 10); }
  void FinishLoadingInventoryItems() { sceneLoader_0_1_C->Finished(4, 10); }
  void FinishLoadingloadAsset() { sceneLoader_0_1_C->Finished(4, 10); }
  void FinishLoadingPlayerInfomation() { sceneLoader_0_1_C->Finished(4, 10); }
  void FinishedLoadingDatabase();
  void UpdateLoadingPercentage() { sceneLoader_0_1_C->UpdateLoadingPercentage(loading); }
  void ShowMaintenance(const std::string& currentTime, const std::string& endTime);
  void ShowForceUpdate(int version);
  void CancelRestartGameAgain();

  SCENE_CLASS(SceneLoader_0_1_M)

 protected:
  void created() override { instance = this; }
  void update() override;

 private:
  void MinimumWaitOver();
  void RestartGameAgain();
};

}  // namespace game
