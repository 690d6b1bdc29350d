// The player's characters. All 80 lie here as cards; what is selected and what a tap means is known here, not by them.
// The line-up itself can't be changed yet.
#pragma once
#include <vector>

#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

class ChestCharCard_C;
class ChestCharCardSelected_C;

enum class TacticsOperation { SUBSTITUTE = 1, NONE = 3 };

class Tactics_C : public Component {
 public:
  static constexpr bool can_equip = false;
  static inline Ref<Tactics_C>& instance = initially();
  Ref<Node> cardsContent;
  Template cardPrefab;
  Ref<ChestCharCardSelected_C> overlay;
  Ref<Label> lblCollected;

  static void Init();  // adds up what the line-up costs: the entry fee of a match
  static void ShowTacticsScreen();
  static void refresh_cards();
  static void UpdateLockedAndUnlockedCharacterList() { refresh_cards(); }
  static void ForceVerifyBattingBowlingOrder() {}
  static void EventTacticsScreenClose() {}

  static TacticsOperation GetTacticsOperation() { return operation; }
  static void SetTacticsOperation(TacticsOperation next) { operation = next; }
  static int GetPrevSelectedCardIndex() { return previous; }
  static void SetPrevSelectedCardIndex(int index) { previous = index; }
  static bool in_team(int character);

  SCENE_CLASS(Tactics_C)

 protected:
  void created() override { instance = this; }
  void enabled() override { refresh_cards(); }

 private:
  void lay_out();
  static inline TacticsOperation& operation = initially(TacticsOperation::NONE);
  static inline int& previous = initially(-1);
  std::vector<Ref<ChestCharCard_C>> cards_;
};
