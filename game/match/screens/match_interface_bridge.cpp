#include "game/match/screens/match_interface_bridge.hpp"

namespace game {

MatchInterface& MainMenuToDevarurAduStaticUIBridge::parts = initially();
bool& MainMenuToDevarurAduStaticUIBridge::isGameStartingFromMainMenu = initially(false);

}  // namespace game
