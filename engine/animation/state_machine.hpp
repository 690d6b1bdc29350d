// The content of an animator's file: states with their clips, and the rules for changing between them.
#pragma once
#include "engine/animation/animator.hpp"

namespace rt {

struct StateMachine {
  struct Condition {
    int number = 0;
    enum { is_set, not_set, above, below } kind = is_set;
    float threshold = 0;
  };
  struct Rule {
    int trigger = 0;  // a trigger; 0: none
    std::vector<Condition> conditions;
    double min_progress = -1;  // part of the clip from which the rule holds
    int target_state = 0;
    double blend = 0;
  };
  struct State {
    std::string name, slot, hook;
    ClipPtr clip;  // until another clip is put into the slot
    bool loop = false;
    bool staggered = false;    // siblings with the same clip don't move in unison
    bool resets_pose = false;  // puts back what other states have moved
    std::vector<Rule> rules;
  };
  std::vector<State> states;
  std::vector<Rule> from_any;
  std::vector<std::string> problems;

  int find(std::string_view name) const {
    auto state = std::ranges::find(states, name, &State::name);
    return state == states.end() ? -1 : int(state - states.begin());
  }
};
StateHook* make_hook(const std::string& name);  // null: there is no such class

}  // namespace rt
