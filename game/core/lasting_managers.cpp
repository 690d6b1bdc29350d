#include "game/core/lasting_managers.hpp"

#include "game/core/asset_path.hpp"
#include "game/core/small_helpers.hpp"

namespace game {

Ref<PalvenorPrefabLoader>& PalvenorPrefabLoader::instance = initially();
bool& PalvenorPrefabLoader::finishedLoadingPrefabs = initially(false);

SCENE_FIELDS(PalvenorPrefabLoader, managerPrefabs, reporter)

void PalvenorPrefabLoader::created() {
  if (instance) return node().destroy_now();
  instance = this;
  node().keep_across_scenes();
}

static bool node_exists(const std::string& name) {
  return std::ranges::any_of(every_node(),
                             [&](Node* node) { return node->name == name || node->name == name + "(Clone)"; });
}

void PalvenorPrefabLoader::InstantStart(const std::vector<Template>& templates) {
  preloadedPrefabs = templates;
  finishedLoadingPrefabs = false;
  for (const auto& prefab : preloadedPrefabs) {
    const auto name = prefab.path.substr(prefab.path.rfind('/') + 1);
    if (node_exists(name)) PalvenorUtils::Log(name + " already exists");
    else instantiate(prefab);
  }
  finishedLoadingPrefabs = true;
}

void PalvenorPrefabLoader::LoadAssetFromResources(const std::function<void()>& callback) {
  if (!node_exists("BWF"))
    if (auto filter = instantiate(AssetPath::BWFr_Prefab_Path)) filter->name = "BWF";
  if (callback) callback();
}

}  // namespace game
