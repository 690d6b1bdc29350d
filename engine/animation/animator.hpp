// Plays clips on the node it sits on, by a state machine from data/animators/NAME.xml. The first state is where it
// starts:
//   <animator>
//     <state name="Stance" slot="1_Ball Juggle" clip="bowler/idle 1" loop="true"/>
//     <state name="Runup" slot="0_-1_3" clip="bowler/run-up pace" hook="SomeStateHook">
//       <go to="Stance"/>                              at the clip's end
//       <go to="Stance" at="0.5" when="speed > 2"/>    from half of the clip on, if so; or when="flag", when="!flag"
//     </state>
//     <go on="Runup" to="Runup" blend="0.1"/>          from any state, also the same one, on a trigger
//   </animator>
// Rules are tried in the order of the file, the state's own first. A trigger stays set until a rule takes it or code
// clears it. `slot` is the name under which code can replace the clip; without it the clip's own name serves.
// staggered="true": neighbours begin a loop at different moments. rest="true": what other states moved goes back.
// <animator same_as="batsman" clips="bat"/> is that machine, without hooks, with the same names from another bank.
#pragma once
#include <map>
#include <set>

#include "engine/animation/clip.hpp"

namespace rt {

class Animator;
struct StateMachine;

struct StateInfo {
  std::string name;
  float part = 0;    // of the clip that has played; passes 1 when a clip is held or repeated
  float length = 0;  // of the clip in seconds, at speed 1
  int layer = 0;
};

// Tied to a state by hook="Class" in the animator's file; code finds it with Animator::hooks and gives it its owner.
class StateHook : public Object {
 public:
  virtual void entered(Animator&, const StateInfo&) {}
  virtual void left(Animator&, const StateInfo&) {}
};
bool state_hook(std::string name, StateHook* (*make)());
template <class T>
StateHook* make_state_hook() {
  return new T;
}
#define STATE_HOOK(Type) static inline const bool in_animators_ = ::rt::state_hook(#Type, &::rt::make_state_hook<Type>);

struct AnimatorFile {  // animator="bowler": data/animators/bowler.xml
  std::string name;
  std::shared_ptr<const StateMachine> machine;
};
bool read_value(std::string_view text, AnimatorFile& file);
std::vector<std::string> check_animator_file(const std::string& name);  // what is wrong with it, with its clips too

class Animator : public Component {
 public:
  AnimatorFile states;
  float speed = 1;           // 0 holds; a change in mid-clip makes no jump
  std::string held_by;       // what its clips move hangs on this node (a path from the parent): a bat in a hand
  bool root_motion = false;  // true: what a clip does to this very node is added to where it stood when the clip began

  // Triggers, flags and numbers, by name or by the name's id. While hidden an animator takes no trigger.
  static int id(std::string_view name);
  void trigger(std::string_view name) { trigger(id(name)); }
  void trigger(int id);
  void clear_trigger(std::string_view name) { clear_trigger(id(name)); }
  void clear_trigger(int id);
  void clear_triggers();
  void set(std::string_view name, float value);

  // Starts a state at once, at a part of its clip: earlier events are skipped, one exactly there still comes.
  void play(std::string_view state, float part = 0);
  void rebind();                    // first state, first pose, no triggers
  void use(std::string_view file);  // another machine, for animators that code adds

  // The current state: the new one from the moment in which it begins, also while it is still blended in.
  bool in(std::string_view state) const;
  float part() const;    // how much of its clip has played
  ClipPtr clip() const;  // which it plays

  // Replaces the clip in a slot. A state that plays it goes on at the same part of the new clip.
  void clip(std::string_view slot, ClipPtr clip);
  ClipPtr clip(std::string_view slot) const;
  std::vector<std::pair<std::string, ClipPtr>> clips() const;  // every slot with the clip that plays in it now

  template <class T>
  std::vector<Ref<T>> hooks() const {
    std::vector<Ref<T>> found;
    for (auto& hook : hooks_)
      if (T* match = dynamic_cast<T*>(hook.get())) found.push_back(match);
    return found;
  }

  SCENE_CLASS(Animator)

 protected:
  void created() override;
  void enabled() override;
  void disabled() override;
  void pose_nodes() override;

 private:
  friend struct Animators;
  struct Playing {  // the last one is the current state; those before it are being blended away
    int state = 0;
    double part = 0;
    double blend = 0, blended = 0;  // seconds
    Placement anchor;               // of this node, when it began
    Vector3 offset;                 // of a clip that stays where the last one ended
  };
  struct Notice {  // what listeners must hear once all animators have moved
    enum { event, entered, left } what;
    int state;
    StateInfo info;
    ClipEvent call;
  };
  void advance(double seconds);
  bool follow_rule();
  double next_exit() const;
  void enter(int state, double part, double blend);
  Vector3 left_behind(const Clip& clip);
  void notice_events(double from, double to, bool first_moment);
  bool tell();
  void call(const ClipEvent& event);
  StateInfo info(const Playing& p) const;
  void moved();  // the pose is out of date

  std::vector<Playing> playing_;
  std::vector<Notice> notices_;
  std::vector<Held<StateHook>> hooks_;  // by state
  std::vector<ClipPtr> clips_;          // by state: what plays in it now
  std::map<int, float> numbers_;
  std::set<int> triggers_;
  bool asked_ = false;  // a trigger was set since the animators moved
  bool stale_ = false;
  Vector3 stood_;  // where this node was when the animators last moved

  // The nodes that its clips move, where they were at first, and the places of each list's nodes among them.
  struct Target {
    Ref<Node> node;
    Placement rest;
  };
  std::vector<Target> targets_;
  std::map<const NodeList*, std::vector<int>> bound_;
  const std::vector<int>& bind(const NodeList* list);
};

}  // namespace rt
