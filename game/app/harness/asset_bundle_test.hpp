// Fetches a bundle of pictures, and says in the log how far it has come: `place AssetBundleTest`.
#pragma once
#include "engine/runtime/scene.hpp"
#include "game/core/picture_bundles.hpp"

namespace game {

struct AssetBundleManifest {
  std::string name, mainifesturl, url;  // addresses without "http://" lie on this game's server
  bool isLoaded = false;
  SCENE_RECORD(name, mainifesturl, url)
};
struct SpriteContainer {
  std::string name;
  TexturePtr sprite;  // none: the bundle has no such picture
  SCENE_RECORD(name)
};

class AssetBundleTest : public Component {
 public:
  std::vector<AssetBundleManifest> assetBundleManifest;  // only the first is fetched
  std::vector<SpriteContainer> spriteContainer{2};
  WebRequetsEventHandler webRequetsEventHandler;
  SCENE_CLASS(AssetBundleTest)

 protected:
  void started() override { RequestImageAsset(); }

 private:
  void RequestImageAsset();
  Routine ShowDounloading(std::size_t entry, std::string tag);
};

}  // namespace game
