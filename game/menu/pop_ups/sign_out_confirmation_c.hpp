// Asks the player to confirm signing out. The game then restarts into the sign-in prompt.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/rect.hpp"

namespace game {

class SignOutConfirmation_C : public Component {
 public:
  static Ref<SignOutConfirmation_C>& instance;
  Ref<Rect> rt;
  Ref<Node> SignoutPopup, FailureResponsePopup;

  void ShowSignOutConfirmationPanel();
  void SignOutConformed();
  void HideSignOutConfirmationPanel();
  void HideLoadingPanel(bool failed);
  void ShowFailureResponsePopup();
  void RestartGame();
  void ResetAllPlayerData() {}

  SCENE_CLASS(SignOutConfirmation_C)

 protected:
  void created() override;
};

}  // namespace game
