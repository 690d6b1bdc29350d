#include "game/core/asset_provider.hpp"

namespace game {

Ref<AssetProvider>& AssetProvider::Instance = initially();

SCENE_FIELDS(AssetProvider, globalScriptable)

void AssetProvider::created() {
  if (Instance) return node().destroy_now();
  Instance = this;
  node().keep_across_scenes();
}

}  // namespace game
