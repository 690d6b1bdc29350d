// A change of the side that is half made: who was touched first, and what is to become of him. There is one at a time.
// It knows the man, not his card, which may lie elsewhere when the second one is touched. Whoever leaves, is
// interrupted or changes his mind cancels it; the screen shows what it says.
#pragma once
#include <functional>

namespace game {

enum class TacticsOperation { CHANGE_ORDER, SUBSTITUTE, NONE };

class Exchange {
 public:
  static constexpr int nobody = -1;
  explicit Exchange(std::function<void()> show) : show_(std::move(show)) {}

  void choose_row(int man) { become({TacticsOperation::NONE, man, true}); }  // what is to become of him?
  void ask_for_place(int man) { become({TacticsOperation::CHANGE_ORDER, man, true}); }
  void look_at(int man) { become({TacticsOperation::NONE, man, false}); }           // his card
  void substitute(int man) { become({TacticsOperation::SUBSTITUTE, man, false}); }  // he leaves, or comes in
  void cancel() { become({}); }

  TacticsOperation operation() const { return now_.operation; }
  int man() const { return now_.man; }
  bool in_order() const { return now_.in_order; }  // he was touched in the batting order, not as a card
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
