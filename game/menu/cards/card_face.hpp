// ChestCharCardGeneric_C: the face of a character's card, with portrait, role, level and the number of cards for the
// next level. It stores nothing: each refresh reads roster and tables again.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"
#include "game/core/people/characters.hpp"
#include "game/core/widgets/progress_bar_c.hpp"

namespace game {

// The price of an owned character's next level, and whether the player can afford it.
struct UpgradeCost {
  int cards = -1, coins = -1;  // -1: highest level reached
  bool enough_cards = false, enough_coins = false;
  static UpgradeCost for_character(int charId);
};

class ChestCharCardGeneric_C : public Component {
 public:
  Ref<Node> cardCountHolder, levelholder, arrowObj, lockedImg;
  Ref<Picture> role, cardBg, charImage;
  Ref<Label> lblCardCount, lblLevelNumber, arenaUnlockNumber, elixirCostText, nameText;
  Ref<ProgressBar_C> cardCountBar;
  int charId = 0, elixirCost = 0;
  bool isCharUnlocked = false;

  void UpdateCardView(int charId);
  void DisableExtraUIElements() {
    cardCountHolder->activate(false);
    levelholder->activate(false);
  }
  int GetCharId() const { return charId; }
  Rarity GetCharRarity() const { return CharacterSystem4_Data::GetCharacterRarity(charId); }
  Role GetCharRole() const { return CharacterSystem4_Data::GetCharacterRole(charId); }

  // ---- promised: the game itself calls none of these
  void UpdateArenaUnlockNumber();
  int GetCharElixirCost() const { return elixirCost; }

  SCENE_CLASS(ChestCharCardGeneric_C)
};

}  // namespace game
