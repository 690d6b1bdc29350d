#include "game/core/asset_provider.hpp"

void AssetProvider::created() {
  if (Instance) return node().destroy_now();
  Instance = this;
  node().keep();
}
