// Loads a scene in the background, with its own bar. Code that delays its activation, for example for a button, lets it
// continue through `loading`.
#pragma once
#include "engine/engine.hpp"
#include "engine/runtime/scenes.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class SceneAsyncLoader_C : public Component {
 public:
  Ref<Label> percentageText;
  Ref<Picture> loadingBar;
  int loadPercentage = 0, currentMaxLoad = 0;
  float lerpSpeed = 0.5f, lerpValue = 0;

  void Finished(int percentage) { currentMaxLoad += percentage; }
  void update_bar();
  void update() override;
  SCENE_CLASS(SceneAsyncLoader_C)
};

class SceneAsyncLoader_M : public Component {
 public:
  static Ref<SceneAsyncLoader_M>& instance;
  Ref<SceneAsyncLoader_C> sceneAsyncLoader_C;  // optional
  bool useSceneNumber = false;
  int nextSceneNumber = 0;
  std::string nextSceneName;
  bool waitForButtonPress = false, waitForSomeOtherOperation = false, waitForMinimumTime = false;
  bool minimumWaitCompleted = false;
  std::shared_ptr<SceneLoading> loading;

  SCENE_CLASS(SceneAsyncLoader_M)

 protected:
  void created() override { instance = this; }
  void started() override;

 private:
  void MinimumWaitOver();
};

}  // namespace game
