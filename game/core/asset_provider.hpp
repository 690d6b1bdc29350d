// Holds what all scenes share.
#pragma once
#include "engine/engine.hpp"
#include "game/core/country_data.hpp"
#include "game/core/game_log.hpp"

namespace game {

struct GlobalScriptable {
  // Templates by scene: the initial one, the menu, the match.
  std::vector<Template> InitPreloadObjects, InitUIObjects, MenuPreloadObjects, menuUIObjects, devarurADUPreloadObjects,
      devarurADUUIObjects;
  CountryData countryData{read_table<CountryDataStruct>("countries")};
  SCENE_RECORD(InitPreloadObjects, InitUIObjects, MenuPreloadObjects, menuUIObjects, devarurADUPreloadObjects,
               devarurADUUIObjects)
  void Init() { engine_log("GlobalScriptable Initization successfully"); }
};

class AssetProvider : public Component {
 public:
  static Ref<AssetProvider>& Instance;
  GlobalScriptable globalScriptable;

  void created() override;
  void started() override { globalScriptable.Init(); }
  SCENE_CLASS(AssetProvider)
};

}  // namespace game
