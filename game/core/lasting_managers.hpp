// PalvenorPrefabLoader: creates the managers that every run of the game needs, once per process.
#pragma once
#include <functional>

#include "engine/engine.hpp"

namespace game {

class PalvenorPrefabLoader : public Component {
 public:
  static Ref<PalvenorPrefabLoader>& instance;
  static bool& finishedLoadingPrefabs;
  std::vector<Template> managerPrefabs, preloadedPrefabs;
  Ref<Node> reporter;  // the log viewer, if the scene has one

  void InstantStart(const std::vector<Template>& templates);  // skips those that the scenes already contain
  static void LoadAssetFromResources(const std::function<void()>& callback = {});

  void created() override;
  void started() override { InstantStart(managerPrefabs); }
  SCENE_CLASS(PalvenorPrefabLoader)
};

}  // namespace game
