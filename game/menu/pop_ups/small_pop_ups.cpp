#include "game/menu/pop_ups/small_pop_ups.hpp"

#include "engine/platform/device.hpp"
#include "engine/script/options.hpp"
#include "engine/ui/views.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/club/reports/all_analytics_manager.hpp"
#include "game/club/reports/analytics_manager.hpp"
#include "game/core/game_constants.hpp"
#include "game/core/widgets/show_toast.hpp"
#include "game/core/widgets/web_page.hpp"
#include "game/menu/home/navigation_manager.hpp"

namespace game {

Ref<ExitPanel_C>& ExitPanel_C::instance = initially();

SCENE_FIELDS(Intro_C, panels, scrollRect, buttonText, &Intro_C::GoToNextPanel)
SCENE_FIELDS(PatchNotes_C, versionNumber, ScrollRect, &PatchNotes_C::ClosePatchNotes,
             &PatchNotes_C::OnJoinCommunityButtonClick, &PatchNotes_C::ReferToWhatsAppGroup)
SCENE_FIELDS(Credits_C, &Credits_C::DestroyCredits)
SCENE_FIELDS(ExitPanel_C, &ExitPanel_C::CloseGame, &ExitPanel_C::CloseExitPopupPanel)

void Intro_C::GoToNextPanel() {
  if (currentPanelIndex > 1) {
    was_seen.set(1);
    return close_pop_up("IntroPoup");
  }
  ++currentPanelIndex;
  kill_tweens(scrollRect);
  scroll_to(scrollRect, {currentPanelIndex > 1 ? 1 : 0.5f, 0}, 0.5).real_time();
  if (currentPanelIndex > 1) buttonText->text = "Close";
}

void PatchNotes_C::started() {
  versionNumber->text = "Version " + device::app_version() + " Update Patch Notes";
  ScrollRect->position({0, 0.5f});
}
void PatchNotes_C::ClosePatchNotes() { close_pop_up("PatchNotesPopup"); }
void PatchNotes_C::ReferToFacebookGroup() {
  AllAnalyticsManager::EventOnFacebookPageClick("patch_notes");
  open_web_page(PalvenorConfig::FACEBOOKGROUPLINKFORALLPLAYERS);
}
void PatchNotes_C::ReferToWhatsAppGroup() {
  if (PlayerDataInfo::GetUserArenalevel() < 0) {  // never true: the players' chat is open to everyone
    ShowToast::ShowToastToUser(ToastMessageType::REACH_LEVEL_2);
    AnalyticsManager::RecordEvent("WhatsApp_JoinBeginnersGroup_Clicked");
    return AllAnalyticsManager::SocialJoinWhatsappFailureEvent();
  }
  open_web_page(PalvenorConfig::WHATSAPPGROUPLINKFORPROPLAYERS);
  AllAnalyticsManager::SocialJoinWhatsappSuccessEvent();
}

void Credits_C::DestroyCredits() {
  close_pop_up("Credits");
  hide_view("MainMenu", "CreditsFlow");
}

void ExitPanel_C::CloseGame() {
  AnalyticsManager::RecordEvent("AppQuit_Yes");
  quit();
}
void ExitPanel_C::CloseExitPopupPanel() {
  AnalyticsManager::RecordEvent("AppQuit_No");
  NavigationManager::instance->GoToDashboard();
}
void ExitPanel_C::EventAppQuitOpen() { AnalyticsManager::RecordEvent("AppQuit_Open"); }

}  // namespace game
