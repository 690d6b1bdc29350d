// A card in a list, and the overlay that lies down over the one that was tapped: one for all cards of a screen.
#pragma once
#include "game/cards/chest_char_card_generic_c.hpp"

class ChestCharCardSelected_C;

class ChestCharCard_C : public Component {
 public:
  Ref<ChestCharCardGeneric_C> charCardGeneric_C;
  Ref<ChestCharCardSelected_C> charCardTeamSelected_C;  // set by who makes it
  int positionInLineup = -1, charId = 0;
  bool isCharInTeam = false, isCharUnlocked = false;

  void SetCharacterId(int charId, int position, const Ref<ChestCharCardSelected_C>& overlay, bool unlocked,
                      bool inTeam);
  void UpdateCardView();
  void UpdateSubstituteCharacter(int id) { charId = id, UpdateCardView(); }
  void OnClickCard();
  void CardSelectionStatus(bool on);
  void ShowXpAnimation();
  int GetCharId() const { return charId; }
  int GetLevel() const;
  bool IsCharInTeam() const { return isCharInTeam; }
  bool IsCharUnlocked() const { return isCharUnlocked; }
  bool IsCharCardUpgradable(int id) const { return UpgradeCost::of(id).enough_cards; }
  SCENE_CLASS(ChestCharCard_C)
};

class ChestCharCardSelected_C : public Component {
 public:
  Ref<ChestCharCardGeneric_C> charCardGeneric_C;
  Ref<Node> btnUpgrade, btnInfo, equipButton, highlightImgSmall, highlightImgBig;
  Ref<Label> lblRequiredCoinsToUpgrade, UpgradeText;

  void ShowSelectedCard(int charId, const Ref<ChestCharCard_C>& card, bool upgradable, bool coinsEnough, bool unlocked,
                        bool inTeam);
  void ToggleButtons(bool upgradable, bool coinsEnough, bool unlocked, bool inTeam);
  void OnUpgrade();
  void OnEquip();  // he shall play: the next tap says for whom
  void OnClickCard();
  void OnClickShowCharCardExpanded();
  void HideCard() { node().activate(false); }
  void UpdateView();
  Ref<ChestCharCard_C> GetCharCardTeam() const { return charCardTeam_C; }
  SCENE_CLASS(ChestCharCardSelected_C)

 private:
  Ref<ChestCharCard_C> charCardTeam_C;
  int charId = 0;
  bool isCharUnlocked = false, isInTeam = false, isUpgradable = false, areCoinsSuffientToUpgrade = false;
};
