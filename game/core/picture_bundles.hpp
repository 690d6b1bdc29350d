// WebRequetsEventHandler: downloads bundles of pictures and caches them by the version in their manifest. Bundles are
// untrusted: anything that isn't a bundle or a picture is ignored, and nothing in them is executed.
#pragma once
#include <atomic>
#include <functional>
#include <map>
#include <memory>

#include "engine/engine.hpp"
#include "engine/render/texture.hpp"
#include "records/picture_bundle.hpp"

namespace game {

namespace PalvenorAssetBundle {

class AssetBundle {
 public:
  static std::shared_ptr<AssetBundle> read(const std::string& bytes);  // null if it isn't a bundle
  TexturePtr picture(const std::string& name) const;                   // null if there is no such picture
  void unload() { content_ = {}; }                                     // pictures taken from it stay valid

 private:
  records::PictureBundle content_;
};

struct BundleRequest {
  std::shared_ptr<std::atomic<float>> progress = std::make_shared<std::atomic<float>>(0.f);  // 0 to 1
  std::shared_ptr<AssetBundle> bundle;
  std::string error;
};

using CompleteDelegateAssetBundle =
    std::function<void(const std::string& tag, bool ok, const std::string& error, std::shared_ptr<AssetBundle> bundle)>;

class ICallBackAssetBundle {  // a waiting callback
 public:
  explicit ICallBackAssetBundle(CompleteDelegateAssetBundle callback) : oncomplete(std::move(callback)) {}
  void TaskComplete(const std::string& tag, bool ok, const std::string& error, std::shared_ptr<AssetBundle> bundle);

 private:
  CompleteDelegateAssetBundle oncomplete;
};

class WebRequetsEventHandler {
 public:
  std::map<std::string, std::shared_ptr<BundleRequest>> webRequest;  // by tag, until the caller removes them

  // The component runs the download, and ends it when it is destroyed. A second call with the same tag replaces the
  // first.
  void GetAssetBundle(Component& owner, const std::string& assetTag, const std::string& url,
                      const std::string& manifestUrl, CompleteDelegateAssetBundle callback);

 private:
  Routine download(std::string tag, std::string url, std::string manifestUrl);
  void ReceivedResponseFromServer(const std::string& tag, bool ok, const std::string& error,
                                  std::shared_ptr<AssetBundle> bundle);
  std::map<std::string, ICallBackAssetBundle> callbackDictionary;
  std::map<std::string, Ref<RunningRoutine>> running_;
};

}  // namespace PalvenorAssetBundle

using PalvenorAssetBundle::WebRequetsEventHandler;

}  // namespace game
