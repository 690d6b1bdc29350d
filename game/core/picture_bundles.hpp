// WebRequetsEventHandler: fetches bundles of pictures. A bundle's manifest names its version, so one that is already on
// this device isn't fetched again. Bundles come from outside: what isn't a bundle, or a picture in it that isn't one,
// is left out, and nothing in them ever runs.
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
  static std::shared_ptr<AssetBundle> read(const std::string& bytes);  // none if it isn't one
  TexturePtr picture(const std::string& name) const;                   // none if it has no such picture
  void unload() { content_ = {}; }                                     // what was taken out of it stays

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

class ICallBackAssetBundle {  // one that waits
 public:
  explicit ICallBackAssetBundle(CompleteDelegateAssetBundle callback) : oncomplete(std::move(callback)) {}
  void TaskComplete(const std::string& tag, bool ok, const std::string& error, std::shared_ptr<AssetBundle> bundle);

 private:
  CompleteDelegateAssetBundle oncomplete;
};

class WebRequetsEventHandler {
 public:
  std::map<std::string, std::shared_ptr<BundleRequest>> webRequest;  // by tag, until the caller takes them out

  // The component carries the download, and ends it when it goes. A second call for a tag takes the place of the first.
  void GetAssetBundle(Component& owner, const std::string& assetTag, const std::string& url,
                      const std::string& manifestUrl, CompleteDelegateAssetBundle callback);

 private:
  Routine download(std::string tag, std::string url, std::string manifestUrl);
  void ReceivedResponseFromServer(const std::string& tag, bool ok, const std::string& error,
                                  std::shared_ptr<AssetBundle> bundle);
  std::map<std::string, ICallBackAssetBundle> callbackDictionary;
  std::map<std::string, Ref<Running>> running_;
};

}  // namespace PalvenorAssetBundle

using PalvenorAssetBundle::WebRequetsEventHandler;

}  // namespace game
