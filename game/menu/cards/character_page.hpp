// CharCardExpanded_C: a page with all details of a character, over the menu. Create it, fill it, then show it. The
// static values outlive it.
#pragma once
#include <string>

#include "game/menu/cards/card_in_list.hpp"

namespace game {

class CharCardExpanded_C : public Component {
 public:
  static Ref<CharCardExpanded_C>& instance;
  static bool& isCharacterPurchasedFromCharCard;  // promised: never read
  static bool& isCharacterPurchasedSuccessfully;
  static bool& isCharUnlocked;
  static bool& isRecoveryAvailable;
  Ref<ChestCharCardGeneric_C> chestCharCardGeneric_C;
  Ref<Label> Name, playerRating, playerBattingBowlingStyle, playerRarity, playerCost, playerLevel, playerBattingType,
      playerBowlingType, playerPrimaryRole, xpRewardOnUpgrade, lblStrength, lblWeakness, lblCaptain, rests_after,
      upgradePriceText, lblNextLevel;
  Ref<Button> upgradeButton, equipButton;

  void PrepareCharCard(int charId, const std::string& clickedOn, const Ref<ChestCharCardSelected_C>& selected,
                       bool unlocked, bool upgradable, bool coinsEnough);
  void UpdateCard();
  void OnClickUpgrade();
  void OnClickEquipButton();
  void CloseCharCard();
  void GoToTacticsScreen() { close(); }
  void GoToShop();
  void UpdateButtonsForInventory(bool /*bought*/, int /*price*/) {}
  static std::string RpChecker(bool rightHanded, unsigned releasePoint);

  // ---- promised: the game itself calls none of these
  void OnSuccessfullyUnlockCharacter();
  void EventCharCardExpandedUnlock() const;

  SCENE_CLASS(CharCardExpanded_C)

 protected:
  void created() override { instance = this; }
  void destroyed() override;

 private:
  void close();
  Ref<ChestCharCardSelected_C> charCardTeamSelected_C;
  std::string clickedOn;
  int charId = 0;
  bool isUpgradable = false, areCoinsSuffientToUpgrade = false;
};

}  // namespace game
