#include "game/menu/social/friend_row.hpp"

#include "game/club/account/player_data_info.hpp"
#include "game/club/portrait/social_account.hpp"
#include "game/core/extensions.hpp"
#include "game/core/small_helpers.hpp"
#include "game/menu/home/navigation_manager.hpp"
#include "game/menu/parts/click_blocker_c.hpp"
#include "game/menu/progress/leaderboard_c.hpp"
#include "game/menu/progress/leaderboard_m.hpp"
#include "game/menu/social/friends_list_pop_up.hpp"
#include "game/menu/social/social_hub_m.hpp"

namespace game {

SCENE_FIELDS(ElementScript, serialNumberText, nameText, rankText, stateText, statusImage, logoHolder, normalView,
             selectedView, playButton, quiet, Main_mask, &ElementScript::OnClickFriendBg, &ElementScript::OnClose,
             &ElementScript::OnPlayButtonClick, &ElementScript::OnRemoveButtonClick, &ElementScript::OnRemove,
             &ElementScript::OnViewProfileButtonClick)

static auto friends_list() { return FriendsListPopUp::instance; }

void ElementScript::SetDetails(const Ref<SocialHub_M>& model, int serialNumber, const std::string& playerRank,
                               const std::string& name, int rid, const std::string& country, int emblem,
                               const std::string& status, int jersey, const std::string& experience,
                               const std::string& fbID, int medium) {
  if (rID != rid) {  // the row now shows another friend, who wasn't selected
    show_selected(false);
    if (friends_list()->currentSelectedObj == this) friends_list()->currentSelectedObj = {};
  }
  socialHub_M = model;
  UpdateSerielNumber(serialNumber);
  constexpr int max_name_length = 10;
  nameText->text = escape_tags(ScoreboardUI::LimitStringSize(name, max_name_length));
  Name = name;
  rID = rid;
  Emblem = emblem;
  country_flag = country;
  Status = status;
  jersey_id = jersey;
  PlayerRank = playerRank;
  playerExpLevel = experience;
  if (const auto title = player_skill(StringExtensions::ToInt(playerRank))) rankText->text = *title;
  const TexturePtr picture = FbManager_C::picture_of_friend(fbID, medium);
  if (picture && FbManager_C::Instance) FbManager_C::Instance->fbFriendsData.insert_or_assign(rid, fbID);
  logoHolder->UpdateLogo(jersey, emblem, country, picture, !picture || rid == PlayerDataInfo::GetRid());
  SetStatus(status);
}

void ElementScript::SetStatus(const std::string& status) {
  const bool is_available = status == "1", is_in_match = status == "2";
  statusImage->color = is_available ? Color::hex(0x2fd257) : is_in_match ? Color::hex(0xffa500) : Color::hex(0xe5383b);
  playButton->usable = is_available;
  playButton->node().activate(is_available);
  stateText->node().activate(!is_available);
  stateText->text = is_in_match ? "IN A MATCH" : "AWAY";
  quiet->picture = is_available || is_in_match ? "ui/panel_blue" : "ui/panel_dark";
}

void ElementScript::UpdateSerielNumber(int serialNumber) { serialNumberText->text = std::to_string(serialNumber); }
void ElementScript::ScaleMask() { reveal(Main_mask, 1).ease(Ease::out_cubic).real_time(); }
void ElementScript::show_selected(bool is_selected) {
  normalView->activate(!is_selected);
  selectedView->activate(is_selected);
}

// ---- buttons

void ElementScript::OnClickFriendBg() {
  auto& selected = friends_list()->currentSelectedObj;
  if (selected) selected->show_selected(false);
  selected = this;
  show_selected(true);
}
void ElementScript::OnClose() {
  auto& selected = friends_list()->currentSelectedObj;
  if (!selected) return;
  selected = this;  // the removal pop-up refers to the selected row
  show_selected(false);
}
void ElementScript::OnPlayButtonClick() {
  playButton->usable = false;
  if (ClickBlocker_C::instance) {
    ClickBlocker_C::instance->OpenClickBlocker();
    ClickBlocker_C::instance->SetDashboardPlayButtonState(false);
    constexpr Vector2 spinner_offset{-58, 0};  // moves the spinner off the button's text
    ClickBlocker_C::instance->place_spinner(rect_of(&playButton->node())->point({0, 0.5f}) + spinner_offset);
  }
  socialHub_M->OnElementPlayButton(this);
}
void ElementScript::OnRemoveButtonClick() { NavigationManager::instance->GoToRemoveFriendPopUp(); }
void ElementScript::OnRemove() { friends_list()->RequestRemoveAFriend(rID); }
void ElementScript::OnViewProfileButtonClick() {
  NavigationManager::instance->OpenPlayerStatsExpanded(std::to_string(rID), Name, Emblem, jersey_id, country_flag,
                                                       "friend_list");
}

}  // namespace game
