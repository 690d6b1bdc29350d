// ChestCharCardGeneric_C: the face of a character's card: portrait, role, level, and how many cards there are for the
// next one. It owns nothing: each refresh reads roster and tables anew.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"
#include "game/core/people/characters.hpp"
#include "game/core/widgets/progress_bar_c.hpp"

namespace game {

// What the next level of an owned character takes, and whether he can have it.
struct UpgradeCost {
  int cards = -1, coins = -1;  // -1: he is at the top
  bool enough_cards = false, enough_coins = false;
  static UpgradeCost of(int charId);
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
  void DisableExtraUIElements() { cardCountHolder->activate(false), levelholder->activate(false); }
  int GetCharId() const { return charId; }
  Rarity GetCharRarity() const { return CharacterSystem4_Data::GetCharacterRarity(charId); }
  Role GetCharRole() const { return CharacterSystem4_Data::GetCharacterRole(charId); }

  // ---- promised: the game itself calls none of these
  void UpdateArenaUnlockNumber();
  int GetCharElixirCost() const { return elixirCost; }

  SCENE_CLASS(ChestCharCardGeneric_C)
};

}  // namespace game
