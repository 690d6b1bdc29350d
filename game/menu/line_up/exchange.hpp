// A change of the side that isn't complete yet: which character was touched first, and what the player wants to do.
// There is only one at a time. It stores the character, not the card, because cards may move before the second touch.
// Cancel it when the player leaves, is interrupted or decides otherwise. `show` is called after each change.
#pragma once
#include <functional>

namespace game {

enum class TacticsOperation { CHANGE_ORDER, SUBSTITUTE, NONE };

class Exchange {
 public:
  static constexpr int nobody = -1;
  explicit Exchange(std::function<void()> show) : show_(std::move(show)) {}

  void choose_row(int man) { become({TacticsOperation::NONE, man, true}); }  // the row then offers its actions
  void ask_for_place(int man) { become({TacticsOperation::CHANGE_ORDER, man, true}); }
  void look_at(int man) { become({TacticsOperation::NONE, man, false}); }           // at the character's card
  void substitute(int man) { become({TacticsOperation::SUBSTITUTE, man, false}); }  // leaves the side or joins it
  void cancel() { become({}); }

  TacticsOperation operation() const { return now_.operation; }
  int man() const { return now_.man; }
  bool in_order() const { return now_.in_order; }  // the character was touched in the batting order, not as a card
  bool looks() const { return man() != nobody && !in_order() && operation() == TacticsOperation::NONE; }

 private:
  struct Step {
    TacticsOperation operation = TacticsOperation::NONE;
    int man = nobody;
    bool in_order = false;
  };
  void become(Step next) {
    now_ = next;
    show_();
  }
  Step now_;
  std::function<void()> show_;
};

}  // namespace game
