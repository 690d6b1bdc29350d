// Downloads a bundle of pictures and logs the progress: `place AssetBundleTest`.
#pragma once
#include "engine/runtime/scene.hpp"
#include "game/core/picture_bundles.hpp"

namespace game {

struct AssetBundleManifest {
  std::string name, mainifesturl, url;  // addresses without "http://" are relative to this game's server
  bool isLoaded = false;
  SCENE_RECORD(name, mainifesturl, url)
};
struct SpriteContainer {
  std::string name;
  TexturePtr sprite;  // null: the bundle doesn't contain this picture
  SCENE_RECORD(name)
};

class AssetBundleTest : public Component {
 public:
  std::vector<AssetBundleManifest> assetBundleManifest;  // only the first one is downloaded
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
