// NameAndJersyLogo_C: a pop-up that sets a team's name, jersey and logo. Nothing opens it yet, and its choices aren't
// saved.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/text_field.hpp"

namespace game {

class NameAndJersyLogo_C : public Component {
 public:
  static Event<>& OnNameJersyPopupClosed;
  std::vector<Ref<Node>> logos, jerseys;
  Ref<TextField> newName;
  Ref<Label> oldName;
  Ref<Node> editName;
  int selectedLogoIndex = -1, selectedJersyIndex = -1;
  std::string playerName;

  void OnClickJersy(int index) { select(jerseys, selectedJersyIndex, index); }
  void OnCLickLogo(int index) { select(logos, selectedLogoIndex, index); }
  void OnClickEditName() { editName->activate(true); }
  void OnNameEntered();
  void OnClickOKButton();
  void CloseUi();

  // ---- promised: the game itself calls none of these
  void OnServerValueRecieved();

  SCENE_CLASS(NameAndJersyLogo_C)

 protected:
  void enabled() override { ShowUi(); }

 private:
  void ShowUi();
  static void select(const std::vector<Ref<Node>>& nodes, int& selected, int index);
};

}  // namespace game
