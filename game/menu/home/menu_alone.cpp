// MenuAlone opens the menu without the rest of the program (data/scenes/menu_alone.xml), for tests and for a quick
// look. It can't start matches.
#include "engine/engine.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/club/account/start_without_servers.hpp"
#include "game/menu/home/menu_transitions.hpp"
#include "game/menu/social/player_links.hpp"

namespace game {

class MenuAlone : public Component {
  void created() override {
    transitions() = menu_transitions();
    FirebaseDynamicLink_C::Initialize();
    PlayerDataInfo::InitPlayer();
    PlayerDataInfo::isCommingFromInitScene = true;
  }
  void started() override { start(load_menu()); }
  static Routine load_menu() {
    co_await start_without_servers();
    load_scene("MainMenu");
  }
  SCENE_CLASS(MenuAlone)
};
SCENE_FIELDS(MenuAlone)

}  // namespace game
