#include "engine/tween/tween.hpp"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/runtime/statics.hpp"
#include "engine/runtime/world.hpp"

namespace rt {

// ---- eases

namespace {
float bounce(float t) {
  constexpr float n = 7.5625f, d = 2.75f;
  if (t < 1 / d) return n * t * t;
  if (t < 2 / d) return t -= 1.5f / d, n * t * t + 0.75f;
  if (t < 2.5f / d) return t -= 2.25f / d, n * t * t + 0.9375f;
  return t -= 2.625f / d, n * t * t + 0.984375f;
}
float power(float t, int times) {
  float p = 1;
  while (times--) p *= t;
  return p;
}
float in_out(float t, int times) { return t < 0.5f ? power(2 * t, times) / 2 : 1 - power(2 - 2 * t, times) / 2; }
constexpr float overshoot = 1.70158f;
float back(float t, float s = overshoot) { return t * t * ((s + 1) * t - s); }
}  // namespace

float eased(Ease ease, float t) {
  switch (ease) {
    case Ease::linear:
      return t;
    case Ease::in_quad:
      return t * t;
    case Ease::out_quad:
      return t * (2 - t);
    case Ease::in_out_quad:
      return in_out(t, 2);
    case Ease::in_cubic:
      return power(t, 3);
    case Ease::out_cubic:
      return 1 - power(1 - t, 3);
    case Ease::in_out_cubic:
      return in_out(t, 3);
    case Ease::in_quart:
      return power(t, 4);
    case Ease::out_quart:
      return 1 - power(1 - t, 4);
    case Ease::in_out_quart:
      return in_out(t, 4);
    case Ease::in_sine:
      return 1 - cosine(t * 90);
    case Ease::out_sine:
      return sine(t * 90);
    case Ease::in_out_sine:
      return (1 - cosine(t * 180)) / 2;
    case Ease::in_back:
      return back(t);
    case Ease::out_back:
      return 1 - back(1 - t);
    case Ease::in_out_back:
      return t < 0.5f ? back(2 * t, overshoot * 1.525f) / 2 : 1 - back(2 - 2 * t, overshoot * 1.525f) / 2;
    case Ease::in_bounce:
      return 1 - bounce(1 - t);
    case Ease::out_bounce:
      return bounce(t);
    case Ease::in_expo:
      return t <= 0 ? 0 : std::exp2(10 * (t - 1));
    case Ease::out_expo:
      return t >= 1 ? 1 : 1 - std::exp2(-10 * t);
    case Ease::out_elastic:
      return t <= 0 ? 0 : t >= 1 ? 1 : std::exp2(-10 * t) * sine((t * 10 - 0.75f) * 120) + 1;
  }
  return t;
}

// ---- one tween, or a sequence of them

namespace detail {

struct Play {
  Ref<Object> target;
  bool has_target = false;
  std::function<Setter()> begin;
  Setter set;  // set from the first step on
  Ease curve = usual_ease;
  double delay = 0, length = 0, speed = 1;
  int loops = 1;
  Loop kind = Loop::restart;
  std::string id;
  bool real = false, waits = false, listed = false, inner = false;
  std::vector<std::function<void()>> then, each_loop, each_frame;

  struct Part {
    double at;
    std::shared_ptr<Play> play;
    std::function<void()> call;
  };
  std::vector<Part> parts;  // of a sequence, by time
  bool is_sequence = false;
  double last_added = 0;

  double elapsed = 0, inside = 0;  // since the start; and within the present loop of a sequence
  bool begun = false;

  // Everything that it moved is gone. It ends without any call, because the receivers have mostly gone, too.
  bool lost() const {
    if (!is_sequence) return has_target && !target;
    bool moved = false;
    for (auto& part : parts) {
      if (!part.play) continue;
      if (!part.play->lost()) return false;
      moved = true;
    }
    return moved;
  }

  double whole() const { return loops < 0 ? std::numeric_limits<double>::infinity() : delay + length * loops; }

  void call(const std::vector<std::function<void()>>& calls) {
    for (auto& each : std::vector(calls)) {
      try {
        each();
      } catch (...) { World::current().report("a tween's call"); }
    }
  }

  // Moves to its state after so many seconds. `speaks`: makes the calls that are due on the way.
  void go(double to, bool speaks) {
    to = std::clamp(to, 0.0, whole());
    double from = std::exchange(elapsed, to);
    if (!begun && (length > 0 ? to <= delay : to < delay)) return;
    if (has_target && !target) return;
    int before = loop_at(from), after = loop_at(to);
    double within = length > 0 ? std::clamp((to - delay) / length - after, 0.0, 1.0) : 1;
    try {
      if (is_sequence) travel(before, after, within, speaks);
      else move(after, within);
    } catch (const Absent&) {  // what it moved is gone
    } catch (...) { World::current().report("a tween"); }
    if (!speaks) return;
    call(each_frame);
    for (int i = before; i < after; ++i) call(each_loop);
  }

  int loop_at(double time) const {
    if (length <= 0) return time >= delay ? std::max(loops, 1) - 1 : 0;
    const int loop = int(std::max(0.0, time - delay) / length + 1e-9);
    return loops < 0 ? loop : std::min(loop, loops - 1);
  }

  void move(int loop, double within) {
    if (!std::exchange(begun, true) && begin) set = begin();
    float part = float(within);
    if (kind == Loop::there_and_back && loop % 2) part = 1 - part;
    part = eased(curve, part);
    if (kind == Loop::add_up) part += float(loop);
    if (set) set(part);
  }

  void travel(int before, int after, double within, bool speaks) {
    begun = true;
    auto end_of = [&](int loop) { return kind == Loop::there_and_back && loop % 2 ? 0.0 : length; };
    for (int loop = before; loop < after; ++loop) {
      run_to(end_of(loop), speaks);
      if (kind != Loop::there_and_back) run_to(-1, false);
    }
    run_to(kind == Loop::there_and_back && after % 2 ? length * (1 - within) : length * within, speaks);
  }
  void run_to(double to, bool speaks) {  // -1: before its beginning
    double from = std::exchange(inside, to);
    if (to >= from) {
      for (std::size_t i = 0; i < parts.size(); ++i) {
        auto part = parts[i];
        if (part.at > to) break;
        if (part.call) {
          if (part.at > from && speaks) call({part.call});
        } else if (from < part.at + part.play->whole()) advance(*part.play, to - part.at, speaks);
      }
    } else {
      for (std::size_t i = parts.size(); i-- > 0;)
        if (auto& part = parts[i]; part.play && part.at <= from) part.play->go(to - part.at, false);
    }
  }
  static void advance(Play& play, double to, bool speaks) {
    bool ended = play.elapsed >= play.whole() && play.begun;
    play.go(to, speaks);
    if (speaks && !ended && play.elapsed >= play.whole()) play.call(play.then);
  }
};

}  // namespace detail

using detail::Play;

namespace {

struct Tweens : Object {
  std::vector<std::shared_ptr<Play>> list;
  double speed = 1;

  void step() {
    auto running = list;  // those created on the way begin with the next frame
    for (auto& play : running) {
      if (!play->listed) continue;
      if (play->lost()) play->listed = false;
      if (!play->listed || play->waits) continue;
      double passed = (play->real ? now().real_delta : now().delta) * speed * play->speed;
      play->go(play->elapsed + passed, true);
      if (play->listed && play->elapsed >= play->whole()) {
        play->listed = false;
        play->call(play->then);
      }
    }
    std::erase_if(list, [](auto& play) { return !play->listed; });
  }
};

Ref<Tweens> tweens;
const bool joined = World::with_each([](World& world) {
  delete tweens.get();
  tweens = new Tweens;
  world.tweens += {tweens, &Tweens::step};
});

void enlist(const std::shared_ptr<Play>& play) {
  if (play->inner || std::exchange(play->listed, true)) return;
  std::erase(tweens->list, play);
  tweens->list.push_back(play);
}

bool is_of(const Play& play, const Ref<Object>& target) {
  if (!play.target || !target) return false;
  if (play.target == target) return true;
  auto* node = dynamic_cast<Node*>(target.get());
  auto* component = dynamic_cast<Component*>(play.target.get());
  return node && component && &component->node() == node;
}
template <class Test>
bool holds(const Play& play, const Test& test) {  // a sequence belongs to everything that its parts move
  return test(play) ||
         std::ranges::any_of(play.parts, [&](auto& part) { return part.play && holds(*part.play, test); });
}
template <class Test>
void kill_where(Test test) {
  for (auto& play : tweens->list)
    if (play->listed && holds(*play, test)) play->listed = false;
}

}  // namespace

// ---- handles

Tween& Tween::ease(Ease curve) { return play_->curve = curve, *this; }
Tween& Tween::delay(double seconds) { return play_->delay = seconds, *this; }
Tween& Tween::loops(int times, Loop kind) { return play_->loops = times ? times : 1, play_->kind = kind, *this; }
Tween& Tween::id(std::string name) { return play_->id = std::move(name), *this; }
Tween& Tween::real_time(bool on) { return play_->real = on, *this; }
Tween& Tween::paused() { return play_->waits = true, *this; }
Tween& Tween::speed(double factor) { return play_->speed = factor, *this; }
Tween& Tween::then(Delegate<> call) {
  return then([call] {
    if (call.receiver()) call();
  });
}
Tween& Tween::then(std::function<void()> call) { return play_->then.push_back(std::move(call)), *this; }
Tween& Tween::each_loop(std::function<void()> call) { return play_->each_loop.push_back(std::move(call)), *this; }
Tween& Tween::each_frame(std::function<void()> call) { return play_->each_frame.push_back(std::move(call)), *this; }

void Tween::play() {
  if (!play_) return;
  play_->waits = false;
  if (play_->elapsed < play_->whole()) enlist(play_);
}
void Tween::pause() {
  if (play_) play_->waits = true;
}
void Tween::restart() {
  if (!play_) return;
  rewind();
  play();
}
void Tween::rewind() {
  if (!play_) return;
  if (play_->is_sequence) play_->run_to(-1, false), play_->elapsed = 0;
  else play_->go(0, false);
  play_->waits = true;
}
void Tween::kill() {
  if (play_) play_->listed = false;
}
void Tween::complete() {
  if (!play_ || !play_->listed) return;
  play_->listed = false;
  if (play_->loops < 0) return;
  play_->go(play_->whole(), true);
  play_->call(play_->then);
}
bool Tween::running() const { return play_ && play_->listed && !play_->waits && !play_->lost(); }
bool Tween::exists() const { return play_ && play_->listed && !play_->lost(); }
double Tween::length() const { return !play_ ? 0 : play_->loops < 0 ? play_->delay + play_->length : play_->whole(); }

Sequence sequence() {
  auto play = std::make_shared<Play>();
  play->is_sequence = true, play->curve = Ease::linear, play->inside = -1;
  enlist(play);
  return Sequence(play);
}
Sequence& Sequence::at(double seconds, const Tween& other) {
  auto& inner = other.play_;
  inner->listed = false, inner->inner = true, inner->waits = false;
  auto place = std::ranges::upper_bound(play_->parts, seconds, {}, &Play::Part::at);
  play_->parts.insert(place, {seconds, inner, {}});
  play_->last_added = seconds;
  play_->length = std::max(play_->length, seconds + other.length());
  return *this;
}
Sequence& Sequence::add(const Tween& next) { return at(play_->length, next); }
Sequence& Sequence::with(const Tween& other) { return at(play_->last_added, other); }
Sequence& Sequence::wait(double seconds) { return play_->length += seconds, *this; }
Sequence& Sequence::call(Delegate<> call) {
  return this->call([call] {
    if (call.receiver()) call();
  });
}
Sequence& Sequence::call(std::function<void()> call) { return call_at(play_->length, std::move(call)); }
Sequence& Sequence::call_at(double seconds, std::function<void()> call) {
  auto place = std::ranges::upper_bound(play_->parts, seconds, {}, &Play::Part::at);
  play_->parts.insert(place, {seconds, nullptr, std::move(call)});
  play_->length = std::max(play_->length, seconds);
  return *this;
}

// ---- one begins

Tween tween(Ref<Object> target, double seconds, std::function<Setter()> begin) {
  auto play = std::make_shared<Play>();
  play->target = target, play->has_target = bool(target), play->length = seconds, play->begin = std::move(begin);
  enlist(play);
  return Tween(play);
}

// ---- ending many

void kill_tweens(std::string_view id) {
  kill_where([=](const Play& play) { return play.id == id; });
}
void kill_tweens(const Ref<Object>& target) {
  kill_where([=](const Play& play) { return is_of(play, target); });
}
void kill_all_tweens() {
  kill_where([](const Play&) { return true; });
}
void complete_tweens(const Ref<Object>& target) {
  auto running = tweens->list;
  for (auto& play : running)
    if (play->listed && holds(*play, [&](const Play& p) { return is_of(p, target); })) Tween(play).complete();
}
bool tweening(const Ref<Object>& target) {
  return std::ranges::any_of(tweens->list, [&](auto& play) {
    return play->listed && holds(*play, [&](const Play& p) { return is_of(p, target); });
  });
}
void tween_speed(double factor) { tweens->speed = factor; }

}  // namespace rt
