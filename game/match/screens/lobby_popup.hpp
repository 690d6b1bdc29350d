// Before the practice game the player chooses what to practise.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class LobbyPopup : public Component {
 public:
  static Ref<LobbyPopup>& instance;
  Event<> OnPopupClosed;  // after a choice
  bool hasClickedOnLobbyPopup = false;

  void Init();
  void ShowUi();
  void OnBattingButtonClicked();
  void OnBowlingButtonClicked();
  void CloseUi();
  void CloseLobbyPopup();  // tells nobody

  SCENE_CLASS(LobbyPopup)

 private:
  void created() override { instance = this; }
  void disabled() override { hasClickedOnLobbyPopup = false; }
  void choose(bool batting);
};

}  // namespace game
