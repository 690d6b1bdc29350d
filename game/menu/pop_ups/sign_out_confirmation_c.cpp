#include "game/menu/pop_ups/sign_out_confirmation_c.hpp"

#include "engine/script/calls.hpp"
#include "game/core/transitions.hpp"
#include "game/core/widgets/loading.hpp"
#include "game/menu/home/navigation_manager.hpp"
#include "game/menu/parts/click_blocker_c.hpp"
#include "game/menu/pop_ups/settings_holder_c.hpp"

namespace game {

Ref<SignOutConfirmation_C>& SignOutConfirmation_C::instance = initially();

SCENE_FIELDS(SignOutConfirmation_C, SignoutPopup, FailureResponsePopup, &SignOutConfirmation_C::SignOutConformed,
             &SignOutConfirmation_C::HideSignOutConfirmationPanel, &SignOutConfirmation_C::RestartGame)
SCRIPT_CALLS(SignOutConfirmation_C, &SignOutConfirmation_C::ShowSignOutConfirmationPanel,
             &SignOutConfirmation_C::HideLoadingPanel)

void SignOutConfirmation_C::created() {
  instance = this;
  rt = rect_of(&node());
}

void SignOutConfirmation_C::ShowSignOutConfirmationPanel() { NavigationManager::instance->OpenSignOutPopUp(); }
void SignOutConfirmation_C::HideSignOutConfirmationPanel() {
  FailureResponsePopup->activate(false);
  NavigationManager::instance->OpenExitPopupPanel();
}
void SignOutConfirmation_C::SignOutConformed() {
  HideSignOutConfirmationPanel();
  if (auto blocker = ClickBlocker_C::instance) {  // prevents any other action until the restart
    blocker->OpenClickBlocker();
    blocker->SetDashboardPlayButtonState(false);
  }
  SettingsHolder_C::ConformedSignOut();
}

void SignOutConfirmation_C::HideLoadingPanel(bool failed) {
  if (Loading::instance) Loading::instance->HideLoading();
  if (failed) ShowFailureResponsePopup();
}
void SignOutConfirmation_C::ShowFailureResponsePopup() {
  node().activate(true);
  rt->at({0, 0});
  FailureResponsePopup->activate(true);
}
void SignOutConfirmation_C::RestartGame() { transitions().restart(false); }

}  // namespace game
