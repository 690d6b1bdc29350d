#include "engine/animation/animator.hpp"

#include <limits>

#include "engine/animation/state_machine.hpp"
#include "engine/runtime/world.hpp"

namespace rt {

SCENE_FIELDS(Animator, states, speed, held_by, root_motion)

// ---- the frame: all animators move; then their listeners are called, in the order in which the animators were enabled

struct Animators : Object {
  std::vector<Ref<Animator>> running;

  void step_all() {
    std::erase_if(running, [](auto& a) { return !a || !a->is_enabled(); });
    auto animators = running;
    const auto guarded = [](const Ref<Animator>& a, auto move) {  // one broken figure mustn't hold up the others
      try {
        return move();
      } catch (...) {
        World::current().report_exception(a ? describe(*a) : "an animator");
        return false;
      }
    };
    for (auto& a : animators)
      guarded(a, [&] {
        a->advance(now().delta);
        return true;
      });
    // Listeners may set triggers. Those states begin within this frame, and their own listeners are called, too.
    for (auto& a : animators)
      if (a) a->has_new_trigger_ = false;
    for (int pass = 0; pass < 10; ++pass) {
      bool has_more = false;
      for (auto& a : animators) has_more |= a && a->notify_listeners();
      animators = running;  // a listener may have shown a hidden figure
      for (auto& a : animators)
        has_more |= a && std::exchange(a->has_new_trigger_, false) && a->is_enabled() &&
                    guarded(a, [&] { return a->apply_rule(); });
      if (!has_more) break;
    }
  }
  static Animators& instance() {
    static auto* animators = new Animators;
    return *animators;
  }
};
static const bool joined = World::on_create([](World& world) {
  Animators::instance().running.clear();
  world.animate += {&Animators::instance(), &Animators::step_all};
});

// ---- one animator

int Animator::id(std::string_view name) {
  std::uint32_t hash = 2166136261u;
  for (unsigned char c : name) hash = (hash ^ c) * 16777619u;
  return int(hash | 1);  // never 0
}

void Animator::created() {
  if (!states.machine) return;
  hooks_.clear();
  clips_.clear();
  for (auto& state : states.machine->states) {
    hooks_.emplace_back(make_hook(state.hook));
    clips_.push_back(state.clip);
  }
}
void Animator::use_machine(std::string_view file) {
  read_value(file, states);
  created();
  if (is_enabled()) restart();
}
void Animator::enabled() {
  auto& running = Animators::instance().running;
  if (std::ranges::find(running, Ref<Animator>(this)) == running.end()) running.push_back(this);
  restart();
}
void Animator::disabled() { notifications_.clear(); }

void Animator::restart() {
  playing_.clear();
  notifications_.clear();
  triggers_.clear();
  if (states.machine) enter(0, 0, 0);
}

void Animator::trigger(int id) {
  if (is_enabled()) {
    triggers_.insert(id);
    has_new_trigger_ = true;
  }
}
void Animator::clear_trigger(int id) { triggers_.erase(id); }
void Animator::clear_triggers() { triggers_.clear(); }
void Animator::set(std::string_view name, float value) { numbers_[id(name)] = value; }

void Animator::play(std::string_view state, float progress) {
  const int found = states.machine ? states.machine->find(state) : -1;
  if (found < 0) throw BadArgument("state", describe(*this) + " has no state '" + std::string(state) + "'");
  const int frames = std::max(clips_[found]->frames, 1);  // a part that stands for a frame gives exactly that frame
  const double frame = std::round(double(progress) * frames);
  enter(found, std::abs(frame - double(progress) * frames) < 1e-3 ? frame / frames : progress, 0);
}

StateInfo Animator::info(const PlayingState& p) const {
  return {states.machine->states[p.state].name, float(p.progress), clips_[p.state]->length};
}
bool Animator::is_in(std::string_view state) const {
  return !playing_.empty() && states.machine->states[playing_.back().state].name == state;
}
float Animator::progress() const { return playing_.empty() ? 0 : float(playing_.back().progress); }
ClipPtr Animator::clip() const { return playing_.empty() ? ClipPtr() : clips_[playing_.back().state]; }

void Animator::clip(std::string_view slot, ClipPtr clip) {
  bool is_found = false;
  for (std::size_t i = 0; clip && i < clips_.size(); ++i)
    if (states.machine->states[i].slot == slot) {
      clips_[i] = clip;
      is_found = true;
    }
  if (!is_found)
    log(Level::warning, describe(*this) + (clip ? ": no slot '" : ": no clip for slot '") + std::string(slot) + "'");
}
ClipPtr Animator::clip(std::string_view slot) const {
  for (std::size_t i = 0; i < clips_.size(); ++i)
    if (states.machine->states[i].slot == slot) return clips_[i];
  return {};
}
std::vector<std::pair<std::string, ClipPtr>> Animator::clips() const {
  std::vector<std::pair<std::string, ClipPtr>> all;
  for (std::size_t i = 0; i < clips_.size(); ++i) all.emplace_back(states.machine->states[i].slot, clips_[i]);
  return all;
}

// ---- time

void Animator::enter(int state, double progress, double blend) {
  if (!playing_.empty())
    notifications_.push_back({Notification::left, playing_.back().state, info(playing_.back()), {}});
  const Vector3 offset = clips_[state]->starts_in_place ? start_offset(*clips_[state]) : Vector3();
  if (blend <= 0) playing_.clear();
  playing_.push_back({state, progress, blend, 0, node().local, offset});
  notifications_.push_back({Notification::entered, state, info(playing_.back()), {}});
  queue_events(progress, progress, true);
  invalidate_pose();
}

// How far the clip must be shifted to begin where the figure is now.
Vector3 Animator::start_offset(const Clip& clip) {
  if (playing_.empty() || clip.nodes->empty() || distance(last_position_, node().position()) > .3f) return {};
  pose_nodes();
  const Target& top = targets_[bind(clip.nodes)[0]];
  std::vector<Placement> first(clip.nodes->size(), top.rest_placement);
  clip.pose(0, first);
  const Vector3 offset = top.node ? top.node->local.position - first[0].position : Vector3();
  return {offset.x, 0, offset.z};
}

void Animator::queue_events(double from, double to, bool includes_start) {
  const PlayingState& p = playing_.back();
  const Clip& clip = *clips_[p.state];
  if (clip.events.empty()) return;
  struct DueEvent {
    double progress;
    const ClipEvent* event;
  };
  std::vector<DueEvent> due_events;
  const int last = states.machine->states[p.state].loop ? int(to) : 0;
  for (auto& event : clip.events)
    for (int cycle = std::min(int(from), last); cycle <= last; ++cycle) {
      const double event_progress = cycle + double(event.frame) / std::max(clip.frames, 1);
      if ((event_progress > from || (includes_start && event_progress == from)) && event_progress <= to)
        due_events.push_back({event_progress, &event});
    }
  std::ranges::stable_sort(due_events, {}, &DueEvent::progress);
  for (auto& [at, event] : due_events) {
    StateInfo event_info = info(p);
    event_info.progress = float(at);
    notifications_.push_back({Notification::event, p.state, event_info, *event});
  }
}

static bool are_met(const std::vector<StateMachine::Condition>& conditions, const std::map<int, float>& numbers) {
  return std::ranges::all_of(conditions, [&](const StateMachine::Condition& c) {
    using Condition = StateMachine::Condition;
    auto found = numbers.find(c.number);
    const float value = found == numbers.end() ? 0 : found->second;
    switch (c.kind) {
      case Condition::is_set:
        return value != 0;
      case Condition::not_set:
        return value == 0;
      case Condition::above:
        return value > c.threshold;
      default:
        return value < c.threshold;
    }
  });
}

// The next moment of the current clip at which a rule could apply by itself.
double Animator::next_rule_progress() const {
  const PlayingState& p = playing_.back();
  double next = std::numeric_limits<double>::infinity();
  for (auto* rules : {&states.machine->states[p.state].rules, &states.machine->from_any})
    for (auto& rule : *rules)
      if (rule.min_progress > p.progress && rule.min_progress < next &&
          (!rule.trigger || triggers_.contains(rule.trigger)) && are_met(rule.conditions, numbers_))
        next = rule.min_progress;
  return next;
}

bool Animator::apply_rule() {
  if (playing_.empty()) return false;
  const PlayingState& p = playing_.back();
  for (auto* rules : {&states.machine->states[p.state].rules, &states.machine->from_any})
    for (auto& rule : *rules) {
      if (rule.min_progress > p.progress || (rule.trigger && !triggers_.contains(rule.trigger)) ||
          !are_met(rule.conditions, numbers_))
        continue;
      triggers_.erase(rule.trigger);
      const double start_progress = states.machine->states[rule.target_state].staggered ? .37 * node().index() : 0;
      enter(rule.target_state, start_progress - int(start_progress), rule.blend);
      return true;
    }
  return false;
}

void Animator::advance(double seconds) {
  if (playing_.empty()) return;
  // A state that code requested in this frame begins in it, with its first pose.
  if (!apply_rule()) {
    for (int changes = 0; changes < 10; ++changes) {
      PlayingState& p = playing_.back();
      const double rate = std::max(0.f, speed) / std::max(clips_[p.state]->length, 1e-3f);
      const double to = p.progress + seconds * rate, exit = next_rule_progress(), from = p.progress;
      p.progress = std::min(to, exit);
      queue_events(from, p.progress, false);
      if (to < exit) break;
      seconds -= (exit - from) / rate;
      if (!apply_rule()) break;
    }
  }
  for (std::size_t i = 0; i < playing_.size(); ++i) {
    PlayingState& p = playing_[i];
    if (i + 1 < playing_.size()) p.progress += seconds * speed / std::max(clips_[p.state]->length, 1e-3f);
    if (i && (p.blended_seconds += seconds) >= p.blend_seconds) {
      playing_.erase(playing_.begin(), playing_.begin() + i);
      i = 0;
    }
  }
  invalidate_pose();
  last_position_ = node().position();
}

// ---- listeners

bool Animator::notify_listeners() {
  const auto notifications = std::exchange(notifications_, {});
  const Ref<Animator> self = this;
  for (auto& notification : notifications) {
    try {
      if (notification.kind == Notification::event) send_event(notification.clip_event);
      else if (StateHook* hook = hooks_[notification.state].get())
        notification.kind == Notification::entered ? hook->on_enter(*this, notification.info)
                                                   : hook->on_exit(*this, notification.info);
    } catch (...) {
      World::current().report_exception("clip event or state hook " + notification.clip_event.call +
                                        notification.info.name);
    }
    if (!self || !is_enabled()) return true;  // hidden or destroyed: the rest of this step is dropped
  }
  return !notifications.empty();
}

void Animator::send_event(const ClipEvent& event) {
  bool is_handled = false;
  for (Component* c : node().components()) {
    const Ref<Component> component = c;
    if (!component) continue;
    try {
      is_handled |=
          event.argument.empty() ? Fields::call(*c, event.call) : Fields::call(*c, event.call, event.argument);
    } catch (...) {  // the others on this node are still called
      is_handled = true;
      World::current().report_exception("clip event " + event.call);
    }
    if (!alive()) return;
  }
  if (!is_handled) log(Level::warning, describe(*this) + ": nobody hears the clip event " + event.call);
}

// ---- poses

void Animator::invalidate_pose() {
  is_pose_stale_ = true;
  // A clip's nodes can't request their pose before they are bound.
  const auto can_wait = [&](const PlayingState& p) {
    return clips_[p.state]->is_pose_lazy && target_indices_.contains(clips_[p.state]->nodes);
  };
  if (!std::ranges::all_of(playing_, can_wait)) pose_nodes();
}

const std::vector<int>& Animator::bind(const NodeList* list) {
  if (auto bound = target_indices_.find(list); bound != target_indices_.end()) return bound->second;
  auto& indices = target_indices_[list];
  for (auto& path : *list) {
    Ref<Node> found = path.empty() ? Ref<Node>(&node()) : node().find(path);
    if (!found) log(Level::warning, describe(*this) + ": its clips look for the node '" + path + "'");
    auto target = std::ranges::find(targets_, found, &Target::node);
    indices.push_back(int(target - targets_.begin()));
    if (target != targets_.end() && found) continue;
    indices.back() = int(targets_.size());
    targets_.push_back({found, found ? found->local : Placement()});
    if (found && !path.empty()) found->posed_by = this;
  }
  return indices;
}

// A figure doesn't glide over the ground while its limbs are blended: it stands where the new clip puts it.
static Placement blend(const Placement& a, const Placement& b, float fraction, bool on_ground) {
  const Vector3 position = lerp(a.position, b.position, fraction);
  return {on_ground ? Vector3{b.position.x, position.y, b.position.z} : position,
          slerp(a.rotation, b.rotation, fraction), lerp(a.scale, b.scale, fraction)};
}

// Root motion: the clip moves the figure on from where it stood when the clip began.
static void apply_root_motion(const NodeList& nodes, const Placement& anchor, const Placement& first_pose,
                              std::vector<Placement>& pose) {
  const Quaternion rotation = anchor.rotation * first_pose.rotation.inverse();
  for (std::size_t i = 0; i < pose.size(); ++i)
    if (nodes[i].empty())
      pose[i] = {anchor.position + rotation * (pose[i].position - first_pose.position), rotation * pose[i].rotation,
                 pose[i].scale};
}

void Animator::pose_nodes() {
  if (!is_pose_stale_) return;
  is_pose_stale_ = false;
  std::vector<std::optional<Placement>> blended;
  std::vector<Placement> pose;
  for (auto& p : playing_) {
    const ClipPtr clip = clips_[p.state];
    const double progress =
        states.machine->states[p.state].loop ? p.progress - int(p.progress) : std::min(p.progress, 1.0);
    const float seconds = float(progress * clip->length),
                weight = &p == &playing_[0] ? 1 : float(p.blended_seconds / p.blend_seconds);
    const auto& indices = bind(clip->nodes);
    auto pose_at = [&](float time) {
      pose.clear();
      for (int index : indices) pose.push_back(targets_[index].rest_placement);
      clip->pose(time, pose);
    };
    Placement first;
    if (root_motion && !indices.empty()) {
      pose_at(0);
      first = pose[0];
    }
    pose_at(seconds);
    if (root_motion) apply_root_motion(*clip->nodes, p.anchor, first, pose);
    blended.resize(targets_.size());
    if (states.machine->states[p.state].resets_pose)
      for (std::size_t i = 0; i < blended.size(); ++i) blended[i] = targets_[i].rest_placement;
    for (std::size_t i = 0; i < indices.size(); ++i) {
      const bool is_root = i == 0 && held_by.empty();
      if (is_root) pose[0].position += p.offset;
      auto& target = blended[indices[i]];
      target = target ? blend(*target, pose[i], weight * weight * (3 - 2 * weight), is_root) : pose[i];
    }
    if (clip->on_frame) clip->on_frame(node(), seconds);
  }
  const Ref<Node> carrier = held_by.empty() || !node().parent() ? Ref<Node>() : node().parent()->find(held_by);
  for (std::size_t i = 0; i < blended.size(); ++i) {
    if (!blended[i] || !targets_[i].node) continue;
    Node& animated = *targets_[i].node;
    animated.local = *blended[i];
    if (carrier) {
      animated.position(carrier->matrix().point(blended[i]->position));
      animated.rotation(carrier->rotation() * blended[i]->rotation);
    }
  }
}

}  // namespace rt
