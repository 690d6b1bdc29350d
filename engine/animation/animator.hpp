// Plays clips on its node, controlled by a state machine from data/animators/NAME.xml. It starts in the first state:
//   <animator>
//     <state name="Stance" slot="1_Ball Juggle" clip="bowler/idle 1" loop="true"/>
//     <state name="Runup" slot="0_-1_3" clip="bowler/run-up pace" hook="SomeStateHook">
//       <go to="Stance"/>                              at the clip's end
//       <go to="Stance" at="0.5" when="speed > 2"/>    from half of the clip on, if true; also "flag" and "!flag"
//     </state>
//     <go on="Runup" to="Runup" blend="0.1"/>          from any state, also the same one, on a trigger
//   </animator>
// Rules are tried in the order of the file, the state's own first. A trigger stays set until a rule uses it or code
// clears it.
//   slot="..."          the name by which code can replace the clip; by default the clip's own name
//   staggered="true"    neighbours begin a loop at different moments
//   rest="true"         puts back what other states have moved
// <animator same_as="batsman" clips="bat"/> is the same machine without hooks, with clips from another bank.
#pragma once
#include <map>
#include <set>

#include "engine/animation/clip.hpp"

namespace rt {

class Animator;
struct StateMachine;

struct StateInfo {
  std::string name;
  float progress = 0;  // of the clip that has played; above 1 when a clip is held or repeated
  float length = 0;    // of the clip in seconds, at speed 1
  int layer = 0;
};

// Tied to a state by hook="Class" in the animator's file. Code finds it with Animator::hooks, and tells it its owner.
class StateHook : public Object {
 public:
  virtual void on_enter(Animator&, const StateInfo&) {}
  virtual void on_exit(Animator&, const StateInfo&) {}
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
std::vector<std::string> check_animator_file(const std::string& name);  // problems of the file and of its clips

class Animator : public Component {
 public:
  AnimatorFile states;
  float speed = 1;      // 0 holds; a change in mid-clip causes no jump
  std::string held_by;  // path from the parent to the node that carries what the clips move, like a hand with a bat
  // True: what a clip does to this very node is relative to where it stood when the clip began.
  bool root_motion = false;

  // Triggers, flags and numbers, by name or by the name's id. A hidden animator ignores triggers.
  static int id(std::string_view name);
  void trigger(std::string_view name) { trigger(id(name)); }
  void trigger(int id);
  void clear_trigger(std::string_view name) { clear_trigger(id(name)); }
  void clear_trigger(int id);
  void clear_triggers();
  void set(std::string_view name, float value);

  // Starts a state at once, at a part of its clip. Earlier events are skipped, but one exactly there is sent.
  void play(std::string_view state, float progress = 0);
  void restart();                           // first state, first pose, no triggers
  void use_machine(std::string_view file);  // switches to another machine, for animators that code adds

  // The current state. A new one counts from the moment when it begins, even while it is still blended in.
  bool is_in(std::string_view state) const;
  float progress() const;  // of its clip that has played
  ClipPtr clip() const;    // that it plays

  // Replaces the clip in a slot. A state that plays it continues at the same part of the new clip.
  void clip(std::string_view slot, ClipPtr clip);
  ClipPtr clip(std::string_view slot) const;
  std::vector<std::pair<std::string, ClipPtr>> clips() const;  // every slot with its present clip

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
  struct PlayingState {  // the last one is the current state; those before it are being blended out
    int state = 0;
    double progress = 0;
    double blend_seconds = 0, blended_seconds = 0;
    Placement anchor;  // this node's placement when it began
    Vector3 offset;    // of a clip that begins where the last one ended
  };
  struct Notification {  // for listeners, once all animators have moved
    enum { event, entered, left } kind;
    int state;
    StateInfo info;
    ClipEvent clip_event;
  };
  void advance(double seconds);
  bool apply_rule();
  double next_rule_progress() const;
  void enter(int state, double progress, double blend);
  Vector3 start_offset(const Clip& clip);
  void queue_events(double from, double to, bool includes_start);
  bool notify_listeners();
  void send_event(const ClipEvent& event);
  StateInfo info(const PlayingState& p) const;
  void invalidate_pose();  // the pose is out of date

  std::vector<PlayingState> playing_;
  std::vector<Notification> notifications_;
  std::vector<Held<StateHook>> hooks_;  // by state
  std::vector<ClipPtr> clips_;          // by state: its present clip
  std::map<int, float> numbers_;
  std::set<int> triggers_;
  bool has_new_trigger_ = false;  // a trigger was set since the last move
  bool is_pose_stale_ = false;
  Vector3 last_position_;  // where this node was when the animators last moved

  // The nodes that its clips move, their original placements, and the indices of each list's nodes.
  struct Target {
    Ref<Node> node;
    Placement rest_placement;
  };
  std::vector<Target> targets_;
  std::map<const NodeList*, std::vector<int>> target_indices_;
  const std::vector<int>& bind(const NodeList* list);
};

}  // namespace rt
