#include "game/menu/shop/team_name_pop_up.hpp"

#include "game/club/account/player_data_info.hpp"
#include "game/core/extensions.hpp"
#include "game/core/widgets/loading.hpp"

namespace game {

Event<>& NameAndJersyLogo_C::OnNameJersyPopupClosed = initially();

SCENE_FIELDS(NameAndJersyLogo_C, logos, jerseys, newName, oldName, editName, &NameAndJersyLogo_C::OnClickJersy,
             &NameAndJersyLogo_C::OnCLickLogo, &NameAndJersyLogo_C::OnClickEditName, &NameAndJersyLogo_C::OnNameEntered,
             &NameAndJersyLogo_C::OnClickOKButton)

void NameAndJersyLogo_C::ShowUi() {
  playerName = upper(PlayerDataInfo::GetUserName());
  oldName->text = escape_tags(playerName);
  selectedLogoIndex = selectedJersyIndex = 0;
}
void NameAndJersyLogo_C::select(const std::vector<Ref<Node>>& nodes, int& selected, int index) {
  if (selected != -1) nodes.at(std::size_t(selected))->local.scale = {1, 1, 1};
  selected = index;
  nodes.at(std::size_t(index))->index(int(nodes.size()));  // in front of the others
  nodes.at(std::size_t(index))->local.scale = {1.3f, 1.3f, 1.3f};
}
void NameAndJersyLogo_C::OnNameEntered() {
  if (newName->text.find_first_not_of(' ') == std::string::npos)
    return log(Level::warning, "Entered Name is not valid");
  playerName = newName->text;
  oldName->text = escape_tags(playerName);
  editName->activate(false);
}
void NameAndJersyLogo_C::OnClickOKButton() {
  if (selectedJersyIndex != -1 && selectedLogoIndex != -1) Loading::instance->ShowLoading();
}
void NameAndJersyLogo_C::OnServerValueRecieved() {
  PlayerDataInfo::SetUserName(playerName);
  OnNameJersyPopupClosed();
  CloseUi();
}
void NameAndJersyLogo_C::CloseUi() {
  Loading::instance->HideLoading();
  node().destroy();
}

}  // namespace game
