// MainMenuToDevarurAduStaticUIBridge: where the match scene finds the interface that the menu has created for it.
#pragma once
#include "engine/engine.hpp"
#include "engine/runtime/scene.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class Bowling_C;
class DelivCardDetect_C;
class Batting_C;
class GameTimer_M;
class GameTimer_C;
class InningsManager_C;
class InningsStart_C;
class OverChange_C;
class GameOver_C;
class LobbyPopup;
class SuperOverManager_C;
class PlayerSelection_C;
class GameClientSessionExpired;

struct MatchInterface {
  Ref<GameTimer_M> gameTimer_M;
  Ref<Bowling_C> bowling_C;
  Ref<DelivCardDetect_C> delivCardDetect_C;
  Ref<Batting_C> batting_C;
  Ref<InningsManager_C> inningsManager_C;
  Ref<InningsStart_C> inningsStart_C;
  Ref<OverChange_C> overChangeC;
  Ref<GameOver_C> gameOver_C;
  Ref<GameTimer_C> gameTimer_C;
  Ref<LobbyPopup> lobbyPopup;
  Ref<GameClientSessionExpired> sessionExpired;
  Ref<SuperOverManager_C> superOverManager_C;
  Ref<PlayerSelection_C> playerSelection_C;
  // the captions of a new batter
  Ref<Node> batsmanEntryUIPanel, batsmanEntryUIObject, batsmanExitUIObject;
  Ref<Label> batsmanEntryNameText, batsmanExitNameText, batsmanEntryStyle, batsmanExitStyle, batsmanExitScore;
};

class MainMenuToDevarurAduStaticUIBridge {
 public:
  static MatchInterface& parts;
  static bool& isGameStartingFromMainMenu;  // until the match scene has taken the parts

  static void SetUIVaraiableReferences(const MatchInterface& from) { parts = from; }
  static void QualitySettingBone(int) {}  // two bones always move a point of a figure's skin
};

}  // namespace game
