#include "game/match/screens/match_interface.hpp"

#include "game/match/screens/game_client_dialogs.hpp"
#include "game/match/screens/game_over_c.hpp"
#include "game/match/screens/innings_manager_c.hpp"
#include "game/match/screens/innings_start_c.hpp"
#include "game/match/screens/lobby_popup.hpp"
#include "game/match/screens/over_change_c.hpp"
#include "game/match/screens/player_selection_c.hpp"
#include "game/match/screens/super_over_manager_c.hpp"
#include "game/pitch/batting/batting_c.hpp"
#include "game/pitch/board/game_timer_c.hpp"
#include "game/pitch/board/game_timer_m.hpp"
#include "game/pitch/bowling/bowling_c.hpp"
#include "game/pitch/bowling/card_touch.hpp"

namespace game {

Ref<DevarurAduUIController>& DevarurAduUIController::instance = initially();

const bool DevarurAduUIController::in_scenes_ = register_scene_class(
    "DevarurAduUIController", &type_of<DevarurAduUIController>, &make_component<DevarurAduUIController>);

void DevarurAduUIController::fields(Fields& bind) {
  auto& [gameTimer_M, bowling_C, delivCardDetect_C, batting_C, inningsManager_C, inningsStart_C, overChangeC,
         gameOver_C, gameTimer_C, lobbyPopup, sessionExpired, superOverManager_C, playerSelection_C,
         batsmanEntryUIPanel, batsmanEntryUIObject, batsmanExitUIObject, batsmanEntryNameText, batsmanExitNameText,
         batsmanEntryStyle, batsmanExitStyle, batsmanExitScore] = parts;
  bind(
      "gameTimer_M, bowling_C, delivCardDetect_C, batting_C, inningsManager_C, inningsStart_C, overChangeC, "
      "gameOver_C, gameTimer_C, "
      "lobbyPopup, sessionExpired, superOverManager_C, playerSelection_C, batsmanEntryUIPanel, batsmanEntryUIObject, "
      "batsmanExitUIObject, "
      "batsmanEntryNameText, batsmanExitNameText, batsmanEntryStyle, batsmanExitStyle, batsmanExitScore",
      gameTimer_M, bowling_C, delivCardDetect_C, batting_C, inningsManager_C, inningsStart_C, overChangeC, gameOver_C,
      gameTimer_C, lobbyPopup, sessionExpired, superOverManager_C, playerSelection_C, batsmanEntryUIPanel,
      batsmanEntryUIObject, batsmanExitUIObject, batsmanEntryNameText, batsmanExitNameText, batsmanEntryStyle,
      batsmanExitStyle, batsmanExitScore);
}

}  // namespace game
