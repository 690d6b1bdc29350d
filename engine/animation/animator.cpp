#include "engine/animation/animator.hpp"

#include <limits>

#include "engine/animation/state_machine.hpp"
#include "engine/runtime/world.hpp"

namespace rt {

SCENE_FIELDS(Animator, states, speed, held_by, root_motion)

// ---- the frame: all animators move; then their listeners are called, in the order in which the animators were enabled

struct Animators : Object {
  std::vector<Ref<Animator>> running;

  void frame() {
    std::erase_if(running, [](auto& a) { return !a || !a->enabled_now(); });
    auto all = running;
    const auto guarded = [](const Ref<Animator>& a, auto move) {  // one broken figure mustn't hold up the others
      try {
        return move();
      } catch (...) { return World::current().report(a ? describe(*a) : "an animator"), false; }
    };
    for (auto& a : all) guarded(a, [&] { return a->advance(now().delta), true; });
    // Listeners may set triggers. Those states begin within this frame, and their own listeners are called, too.
    for (auto& a : all)
      if (a) a->asked_ = false;
    for (int round = 0; round < 10; ++round) {
      bool more = false;
      for (auto& a : all) more |= a && a->tell();
      all = running;  // a listener may have shown a hidden figure
      for (auto& a : all)
        more |=
            a && std::exchange(a->asked_, false) && a->enabled_now() && guarded(a, [&] { return a->follow_rule(); });
      if (!more) break;
    }
  }
  static Animators& instance() {
    static auto* one = new Animators;
    return *one;
  }
};
static const bool joined = World::with_each([](World& world) {
  Animators::instance().running.clear();
  world.animate += {&Animators::instance(), &Animators::frame};
});

// ---- one animator

int Animator::id(std::string_view name) {
  std::uint32_t sum = 2166136261u;
  for (unsigned char c : name) sum = (sum ^ c) * 16777619u;
  return int(sum | 1);  // never 0
}

void Animator::created() {
  if (!states.machine) return;
  hooks_.clear(), clips_.clear();
  for (auto& state : states.machine->states) {
    hooks_.emplace_back(make_hook(state.hook));
    clips_.push_back(state.clip);
  }
}
void Animator::use(std::string_view file) {
  read_value(file, states);
  created();
  if (enabled_now()) rebind();
}
void Animator::enabled() {
  auto& running = Animators::instance().running;
  if (std::ranges::find(running, Ref<Animator>(this)) == running.end()) running.push_back(this);
  rebind();
}
void Animator::disabled() { notices_.clear(), triggers_.clear(); }

void Animator::rebind() {
  playing_.clear(), notices_.clear(), triggers_.clear();
  if (states.machine) enter(0, 0, 0);
}

void Animator::trigger(int id) {
  if (enabled_now()) triggers_.insert(id), asked_ = true;
}
void Animator::clear_trigger(int id) { triggers_.erase(id); }
void Animator::clear_triggers() { triggers_.clear(); }
void Animator::set(std::string_view name, float value) { numbers_[id(name)] = value; }

void Animator::play(std::string_view state, float part) {
  const int found = states.machine ? states.machine->find(state) : -1;
  if (found < 0) throw BadArgument("state", describe(*this) + " has no state '" + std::string(state) + "'");
  const int frames = std::max(clips_[found]->frames, 1);  // a part that stands for a frame gives exactly that frame
  const double frame = std::round(double(part) * frames);
  enter(found, std::abs(frame - double(part) * frames) < 1e-3 ? frame / frames : part, 0);
}

StateInfo Animator::info(const Playing& p) const {
  return {states.machine->states[p.state].name, float(p.part), clips_[p.state]->length};
}
bool Animator::in(std::string_view state) const {
  return !playing_.empty() && states.machine->states[playing_.back().state].name == state;
}
float Animator::part() const { return playing_.empty() ? 0 : float(playing_.back().part); }
ClipPtr Animator::clip() const { return playing_.empty() ? ClipPtr() : clips_[playing_.back().state]; }

void Animator::clip(std::string_view slot, ClipPtr clip) {
  bool known = false;
  for (std::size_t i = 0; clip && i < clips_.size(); ++i)
    if (states.machine->states[i].slot == slot) clips_[i] = clip, known = true;
  if (!known)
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

void Animator::enter(int state, double part, double blend) {
  if (!playing_.empty()) notices_.push_back({Notice::left, playing_.back().state, info(playing_.back()), {}});
  const Vector3 offset = clips_[state]->stays ? left_behind(*clips_[state]) : Vector3();
  if (blend <= 0) playing_.clear();
  playing_.push_back({state, part, blend, 0, node().local, offset});
  notices_.push_back({Notice::entered, state, info(playing_.back()), {}});
  notice_events(part, part, true);
  moved();
}

// How far the clip must be shifted to begin where the figure is now.
Vector3 Animator::left_behind(const Clip& clip) {
  if (playing_.empty() || clip.nodes->empty() || distance(stood_, node().position()) > .3f) return {};
  pose_nodes();
  const Target& top = targets_[bind(clip.nodes)[0]];
  std::vector<Placement> first(clip.nodes->size(), top.rest);
  clip.pose(0, first);
  const Vector3 gap = top.node ? top.node->local.position - first[0].position : Vector3();
  return {gap.x, 0, gap.z};
}

void Animator::notice_events(double from, double to, bool first_moment) {
  const Playing& p = playing_.back();
  const Clip& clip = *clips_[p.state];
  if (clip.events.empty()) return;
  struct Due {
    double at;
    const ClipEvent* event;
  };
  std::vector<Due> due;
  const int last = states.machine->states[p.state].loop ? int(to) : 0;
  for (auto& event : clip.events)
    for (int cycle = std::min(int(from), last); cycle <= last; ++cycle) {
      const double at = cycle + double(event.frame) / std::max(clip.frames, 1);
      if ((at > from || (first_moment && at == from)) && at <= to) due.push_back({at, &event});
    }
  std::ranges::stable_sort(due, {}, &Due::at);
  for (auto& [at, event] : due) {
    StateInfo when = info(p);
    when.part = float(at);
    notices_.push_back({Notice::event, p.state, when, *event});
  }
}

static bool holds(const std::vector<StateMachine::Condition>& conditions, const std::map<int, float>& numbers) {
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
        return value > c.than;
      default:
        return value < c.than;
    }
  });
}

// The next moment of the current clip at which a rule could apply by itself.
double Animator::next_exit() const {
  const Playing& p = playing_.back();
  double next = std::numeric_limits<double>::infinity();
  for (auto* rules : {&states.machine->states[p.state].rules, &states.machine->from_any})
    for (auto& rule : *rules)
      if (rule.at > p.part && rule.at < next && (!rule.on || triggers_.contains(rule.on)) && holds(rule.when, numbers_))
        next = rule.at;
  return next;
}

bool Animator::follow_rule() {
  if (playing_.empty()) return false;
  const Playing& p = playing_.back();
  for (auto* rules : {&states.machine->states[p.state].rules, &states.machine->from_any})
    for (auto& rule : *rules) {
      if (rule.at > p.part || (rule.on && !triggers_.contains(rule.on)) || !holds(rule.when, numbers_)) continue;
      triggers_.erase(rule.on);
      const double part = states.machine->states[rule.to].staggered ? .37 * node().index() : 0;
      enter(rule.to, part - int(part), rule.blend);
      return true;
    }
  return false;
}

void Animator::advance(double seconds) {
  if (playing_.empty()) return;
  // A state that code requested in this frame begins in it, with its first pose.
  if (!follow_rule()) {
    for (int changes = 0; changes < 10; ++changes) {
      Playing& p = playing_.back();
      const double rate = std::max(0.f, speed) / std::max(clips_[p.state]->length, 1e-3f);
      const double to = p.part + seconds * rate, exit = next_exit(), from = p.part;
      p.part = std::min(to, exit);
      notice_events(from, p.part, false);
      if (to < exit) break;
      seconds -= (exit - from) / rate;
      if (!follow_rule()) break;
    }
  }
  for (std::size_t i = 0; i < playing_.size(); ++i) {
    Playing& p = playing_[i];
    if (i + 1 < playing_.size()) p.part += seconds * speed / std::max(clips_[p.state]->length, 1e-3f);
    if (i && (p.blended += seconds) >= p.blend) playing_.erase(playing_.begin(), playing_.begin() + i), i = 0;
  }
  moved();
  stood_ = node().position();
}

// ---- listeners

bool Animator::tell() {
  const auto notices = std::exchange(notices_, {});
  const Ref<Animator> self = this;
  for (auto& notice : notices) {
    try {
      if (notice.what == Notice::event) call(notice.call);
      else if (StateHook* hook = hooks_[notice.state].get())
        notice.what == Notice::entered ? hook->entered(*this, notice.info) : hook->left(*this, notice.info);
    } catch (...) { World::current().report("clip event or state hook " + notice.call.call + notice.info.name); }
    if (!self || !enabled_now()) return true;  // hidden or destroyed: the rest of this step is dropped
  }
  return !notices.empty();
}

void Animator::call(const ClipEvent& event) {
  bool heard = false;
  for (Component* c : node().components()) {
    const Ref<Component> still = c;
    if (!still) continue;
    try {
      heard |= event.argument.empty() ? Fields::call(*c, event.call) : Fields::call(*c, event.call, event.argument);
    } catch (...) {  // the others on this node are still called
      heard = true;
      World::current().report("clip event " + event.call);
    }
    if (!alive()) return;
  }
  if (!heard) log(Level::warning, describe(*this) + ": nobody hears the clip event " + event.call);
}

// ---- poses

void Animator::moved() {
  stale_ = true;
  // A clip's nodes can't request their pose before they are bound.
  const auto can_wait = [&](const Playing& p) {
    return clips_[p.state]->costly && bound_.contains(clips_[p.state]->nodes);
  };
  if (!std::ranges::all_of(playing_, can_wait)) pose_nodes();
}

const std::vector<int>& Animator::bind(const NodeList* list) {
  if (auto known = bound_.find(list); known != bound_.end()) return known->second;
  auto& places = bound_[list];
  for (auto& path : *list) {
    Ref<Node> found = path.empty() ? Ref<Node>(&node()) : node().find(path);
    if (!found) log(Level::warning, describe(*this) + ": its clips look for the node '" + path + "'");
    auto known = std::ranges::find(targets_, found, &Target::node);
    places.push_back(int(known - targets_.begin()));
    if (known != targets_.end() && found) continue;
    places.back() = int(targets_.size());
    targets_.push_back({found, found ? found->local : Placement()});
    if (found && !path.empty()) found->posed_by = this;
  }
  return places;
}

// A figure doesn't glide over the ground while its limbs are blended: it stands where the new clip puts it.
static Placement blend(const Placement& a, const Placement& b, float part, bool on_ground) {
  const Vector3 at = lerp(a.position, b.position, part);
  return {on_ground ? Vector3{b.position.x, at.y, b.position.z} : at, slerp(a.rotation, b.rotation, part),
          lerp(a.scale, b.scale, part)};
}

// Root motion: the clip moves the figure on from where it stood when the clip began.
static void lead_on(const NodeList& nodes, const Placement& stood, const Placement& first,
                    std::vector<Placement>& posed) {
  const Quaternion turn = stood.rotation * first.rotation.inverse();
  for (std::size_t i = 0; i < posed.size(); ++i)
    if (nodes[i].empty())
      posed[i] = {stood.position + turn * (posed[i].position - first.position), turn * posed[i].rotation,
                  posed[i].scale};
}

void Animator::pose_nodes() {
  if (!stale_) return;
  stale_ = false;
  std::vector<std::optional<Placement>> all;
  std::vector<Placement> posed;
  for (auto& p : playing_) {
    const ClipPtr clip = clips_[p.state];
    const double part = states.machine->states[p.state].loop ? p.part - int(p.part) : std::min(p.part, 1.0);
    const float seconds = float(part * clip->length), share = &p == &playing_[0] ? 1 : float(p.blended / p.blend);
    const auto& places = bind(clip->nodes);
    auto pose_at = [&](float time) {
      posed.clear();
      for (int place : places) posed.push_back(targets_[place].rest);
      clip->pose(time, posed);
    };
    Placement first;
    if (root_motion && !places.empty()) pose_at(0), first = posed[0];
    pose_at(seconds);
    if (root_motion) lead_on(*clip->nodes, p.anchor, first, posed);
    all.resize(targets_.size());
    if (states.machine->states[p.state].rest)
      for (std::size_t i = 0; i < all.size(); ++i) all[i] = targets_[i].rest;
    for (std::size_t i = 0; i < places.size(); ++i) {
      const bool top = i == 0 && held_by.empty();
      if (top) posed[0].position += p.offset;
      auto& to = all[places[i]];
      to = to ? blend(*to, posed[i], share * share * (3 - 2 * share), top) : posed[i];
    }
    if (clip->show) clip->show(node(), seconds);
  }
  const Ref<Node> holder = held_by.empty() || !node().parent() ? Ref<Node>() : node().parent()->find(held_by);
  for (std::size_t i = 0; i < all.size(); ++i) {
    if (!all[i] || !targets_[i].node) continue;
    Node& moved = *targets_[i].node;
    moved.local = *all[i];
    if (holder)
      moved.position(holder->matrix().point(all[i]->position)), moved.rotation(holder->rotation() * all[i]->rotation);
  }
}

}  // namespace rt
