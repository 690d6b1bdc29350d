// Before the practice game the player chooses what to practise, once the search for an opponent has lasted a moment.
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
  void CloseLobbyPopup();                // tells nobody
  bool waits() const { return waits_; }  // for the search, which may be over before anybody could choose

  SCENE_CLASS(LobbyPopup)

 private:
  void created() override { instance = this; }
  void disabled() override { hasClickedOnLobbyPopup = false; }
  void choose(bool batting);
  Routine appear_soon();
  Real first_asked_{};
  bool waits_ = false;
};

}  // namespace game
