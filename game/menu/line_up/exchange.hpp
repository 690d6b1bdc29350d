// A change of the side that isn't complete yet: which character was touched first, and what the player wants to do.
// There is only one at a time. It stores the character, not the card, because cards may move before the second touch.
// Cancel it when the player leaves, is interrupted or decides otherwise. `on_change` is called after each change.
#pragma once
#include <functional>

namespace game {

enum class TacticsOperation { CHANGE_ORDER, SUBSTITUTE, NONE };

class Exchange {
 public:
  static constexpr int no_character = -1;
  explicit Exchange(std::function<void()> on_change) : on_change_(std::move(on_change)) {}

  // The character's row then offers its actions.
  void select_row(int character) { set_state({TacticsOperation::NONE, character, true}); }
  void start_move(int character) { set_state({TacticsOperation::CHANGE_ORDER, character, true}); }
  void select_card(int character) { set_state({TacticsOperation::NONE, character, false}); }  // at the character's card
  // The character leaves the side or joins it.
  void start_substitution(int character) { set_state({TacticsOperation::SUBSTITUTE, character, false}); }
  void cancel() { set_state({}); }

  TacticsOperation operation() const { return state_.operation; }
  int character() const { return state_.character; }
  // The character was touched in the batting order, not as a card.
  bool is_in_batting_order() const { return state_.is_in_batting_order; }
  bool is_viewing_card() const {
    return character() != no_character && !is_in_batting_order() && operation() == TacticsOperation::NONE;
  }

 private:
  struct State {
    TacticsOperation operation = TacticsOperation::NONE;
    int character = no_character;
    bool is_in_batting_order = false;
  };
  void set_state(State next) {
    state_ = next;
    on_change_();
  }
  State state_;
  std::function<void()> on_change_;
};

}  // namespace game
