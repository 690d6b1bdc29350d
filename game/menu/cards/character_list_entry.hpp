// A row of the batting order. After a tap it offers to move or replace the batter, or to show details. The line-up
// screen handles these actions.
#pragma once
#include <array>

#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class CharacterListEntry : public Component {
 public:
  Ref<Picture> charImage, type, bg;
  std::vector<std::string> bgSprites;  // for even and odd places
  Ref<Label> positionText, name, style, hand, cardCount;
  Ref<Node> detailsObj, buttonsOnSelectionObj, closeButtonObj, selectedBg;
  Ref<Node> newPlace;  // shown while another batter can move here
  float selectedSize = 1.05f, deSelectedSize = 1, tweenDuration = 0.5f;

  void SetCharacterId(int position, int character, bool batsman);
  void UpdateUi();
  void UpdateSubstituteCharacter(int character);
  void PlaySwapAnimationAndUpdateCharacterId(int character, Vector3 destination);
  void CardSelectionStatus(bool selected);
  void OnClick();
  void OnChangeOrderBtnClick();
  void OnSubstituteBtnClick();
  void OnInfoBtnClick();
  void show_controls(bool action_buttons, bool close_button);
  SCENE_CLASS(CharacterListEntry)

 private:
  void show_character(int character, bool is_keeper);
  void HandleAnalyticsEvent() const;
  static std::string GetBatsmanStyle(int character);
  int characterId = 0, positionInLineup = 0;
};

}  // namespace game
