// Everything about one character, over the menu.
#pragma once
#include <string>

#include "game/cards/chest_char_card_c.hpp"

// The pop-up with one character's details. PrepareCharCard must come before the buttons are of
// use, as it sets the private state that UpdateCard and the click handlers read.
class CharCardExpanded_C : public Component {
 public:
  // The card created last; created() sets it.
  static inline Ref<CharCardExpanded_C>& instance = initially();
  Ref<ChestCharCardGeneric_C> chestCharCardGeneric_C;
  Ref<Label> Name, playerRating, playerBattingBowlingStyle, playerRarity, playerCost, playerLevel, playerBattingType,
      playerBowlingType, playerPrimaryRole, xpRewardOnUpgrade, lblStrength, lblWeakness, lblCaptain, upgradePriceText;
  Ref<Button> upgradeButton, equipButton;

  void PrepareCharCard(int charId, const std::string& clickedOn, const Ref<ChestCharCardSelected_C>& selected,
                       bool unlocked, bool upgradable, bool coinsEnough);
  void UpdateCard();
  void OnClickUpgrade();
  void OnClickEquip();
  void CloseCharCard();
  static std::string RpChecker(bool rightHanded, int releasePoint);
  SCENE_CLASS(CharCardExpanded_C)

 protected:
  void created() override { instance = this; }

 private:
  // May be null: then the equip button stays hidden and a click on upgrade, with coins enough,
  // only closes the card.
  Ref<ChestCharCardSelected_C> charCardTeamSelected_C;
  int charId = 0;
  // As the caller passed them at opening, not kept up to date.
  bool isUpgradable = false, areCoinsSuffientToUpgrade = false;
};
