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
  void CloseLobbyPopup();                          // raises no event
  bool is_waiting() const { return is_waiting_; }  // the search may end before the player could choose

  SCENE_CLASS(LobbyPopup)

 private:
  void created() override { instance = this; }
  void disabled() override { hasClickedOnLobbyPopup = false; }
  void choose(bool batting);
  Routine show_after_delay();
  RealTime search_started_at_{};
  bool is_waiting_ = false;
};

}  // namespace game
