// Settings from JSON files under data/, shared by all readers.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/engine.hpp"
#include "engine/storage/files.hpp"
#include "engine/storage/json.hpp"
#include "game/core/game_log.hpp"

namespace game {

class DataAsset : public Object {  // registers itself as long as it exists
 public:
  DataAsset() { loaded_assets().push_back(this); }
  ~DataAsset() override { std::erase(loaded_assets(), this); }

  template <class T>
  static std::vector<T*> find_all() {
    std::vector<T*> found;
    for (DataAsset* asset : loaded_assets())
      if (T* typed = dynamic_cast<T*>(asset)) found.push_back(typed);
    return found;
  }

 private:
  static std::vector<DataAsset*>& loaded_assets() {
    static std::vector<DataAsset*> assets;
    return assets;
  }
};

// A missing or broken file is reported. The asset then keeps the values from the code.
template <class T>
std::shared_ptr<T> load_asset(const std::string& path) {
  auto asset = std::make_shared<T>();
  try {
    if (auto text = read_whole_file(installed_path(path))) read_json(*text, *asset);
    else log(Level::error, path + ": there is no such file");
  } catch (const BadJson& error) { log(Level::error, path + ": " + error.what()); }
  return asset;
}

template <class T>
class SingletonScriptableObject : public DataAsset {  // creates a missing asset
 public:
  static Ref<T> Instance() {
    static std::shared_ptr<T> created;
    if (!_instance)
      if (auto found = find_all<T>(); !found.empty()) _instance = found.front();
    if (!_instance) _instance = (created = std::make_shared<T>()).get();
    return _instance;
  }

 private:
  static inline Ref<T>& _instance = initially();
};

template <class T>
class SingletoneScriptableObject : public DataAsset {  // returns null unless exactly one is loaded
 public:
  static Ref<T> Instance() {
    if (_instance) return _instance;
    const auto found = find_all<T>();
    if (found.size() == 1) _instance = found.front();
    else
      engine_log(
          std::string(found.empty() ? "lenghth of the result is zero" : "lenghth of the result is morethan one") +
          T::asset_name);
    return _instance;
  }

  // ---- promised: the game itself calls none of these
  static int GetHideFlags(const std::string& type) {
    constexpr int never_unloaded = 32;
    return type == "NetworkAssetManager" ? never_unloaded : -1;
  }

 private:
  static inline Ref<T>& _instance = initially();
};

}  // namespace game
