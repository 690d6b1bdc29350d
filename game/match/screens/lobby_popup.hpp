// Lets the player choose what to practise, if the search for an opponent takes a while.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class LobbyPopup : public Component {
 public:
  static Ref<LobbyPopup>& instance;
  Event<> OnPopupClosed;  // raised after a choice
  bool hasClickedOnLobbyPopup = false;

  void Init();
  void ShowUi();
  void OnBattingButtonClicked();
  void OnBowlingButtonClicked();
  void CloseUi();
  void CloseLobbyPopup();                // raises no event
  bool waits() const { return waits_; }  // the search may end before the player could choose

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
