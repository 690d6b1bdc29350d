/*
 * Keeps a list of running tweens and moves them on once per step of the world's `tweens` event.
 * Handles and the list share a Playback, whose elapsed time decides its state: seek turns the time
 * into a loop and a fraction, then either eases the fraction and passes it to the setter, or moves
 * the parts of a sequence in the same way. Parts are driven by their sequence and not by the list.
 * Ending a tween just clears `is_active`; the list is trimmed at the end of a step, so calls may
 * start and kill tweens at any time.
 */
#include "engine/tween/tween.hpp"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/runtime/statics.hpp"
#include "engine/runtime/world.hpp"

namespace rt {

// ---- eases

namespace {
// Four arcs that meet at 1. As n is d squared, the first reaches n / (d * d) = 1 at t = 1 / d; the
// others dip to 0.75, 0.9375 and 0.984375 between their ends.
float bounce(float t) {
  constexpr float n = 7.5625f, d = 2.75f;
  if (t < 1 / d) return n * t * t;
  if (t < 2 / d) {
    t -= 1.5f / d;
    return n * t * t + 0.75f;
  }
  if (t < 2.5f / d) {
    t -= 2.25f / d;
    return n * t * t + 0.9375f;
  }
  t -= 2.625f / d;
  return n * t * t + 0.984375f;
}
// The exponent must not be negative, because the loop counts down to 0.
float power(float t, int exponent) {
  float p = 1;
  while (exponent--) p *= t;
  return p;
}
// The halves meet at 0.5. With exponent 2, 0.25 gives 0.125 and 0.75 gives 0.875.
float in_out(float t, int exponent) {
  return t < 0.5f ? power(2 * t, exponent) / 2 : 1 - power(2 - 2 * t, exponent) / 2;
}
constexpr float overshoot = 1.70158f;
// Goes below 0 before it rises: t = 0.5 gives about -0.088. It still ends at 1.
float back(float t, float s = overshoot) { return t * t * ((s + 1) * t - s); }
}  // namespace

// Most out forms are the in form turned around, 1 - f(1 - t). Results can leave the range from 0
// to 1 for the back and elastic kinds, so setters must bear that.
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
    // Without the check, it would start at 2 to the power of -10, about 0.001, and not at 0.
    // out_expo would miss 1 by as much, and out_elastic by half of it.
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

// The state of one tween or one sequence. `elapsed` includes the delay and runs from 0 to
// total_seconds().
struct Playback {
  Ref<Object> target;
  // Tells a tween that was made without a target from one whose target is gone; `target` is null
  // for both.
  bool has_target = false;
  std::function<Setter()> begin;
  Setter set;  // set from the first step on
  Ease curve = default_ease;
  double delay = 0, length = 0, speed = 1;
  int loops = 1;
  Loop loop_kind = Loop::restart;
  std::string id;
  bool uses_real_time = false, is_paused = false, is_active = false, is_in_sequence = false;
  std::vector<std::function<void()>> then, each_loop, each_frame;

  // Holds either a tween or a call, and the other one is empty.
  struct Part {
    double start_time;
    std::shared_ptr<Playback> play;
    std::function<void()> call;
  };
  std::vector<Part> parts;  // of a sequence, by time
  bool is_sequence = false;
  double last_part_time = 0;

  double elapsed = 0, loop_time = 0;  // since the start; and within the present loop of a sequence
  bool has_begun = false;

  // Everything that it moved is gone. It ends without any call, because the receivers have mostly gone, too.
  bool has_lost_target() const {
    // A sequence is lost once all of its tweens are. One that has just calls and waits goes on, as
    // does a tween without a target.
    if (!is_sequence) return has_target && !target;
    bool has_tween = false;
    for (auto& sequence_part : parts) {
      if (!sequence_part.play) continue;
      if (!sequence_part.play->has_lost_target()) return false;
      has_tween = true;
    }
    return has_tween;
  }

  // The delay counts once, not per loop: a delay of 0.5 and 3 loops of 2 seconds make 6.5. Endless
  // ones never reach their total.
  double total_seconds() const { return loops < 0 ? std::numeric_limits<double>::infinity() : delay + length * loops; }

  void call(const std::vector<std::function<void()>>& calls) {
    // Works on a copy, because a call may add further calls to the same tween. One that throws is
    // reported, and the rest still run.
    for (auto& each : std::vector(calls)) {
      try {
        each();
      } catch (...) { World::current().report_exception("a tween's call"); }
    }
  }

  // Moves to its state after so many seconds. `makes_calls`: also makes the calls that are due on the way.
  void seek(double seconds, bool makes_calls) {
    seconds = std::clamp(seconds, 0.0, total_seconds());
    double from = std::exchange(elapsed, seconds);
    // Before the first start nothing is touched during the delay. Once begun, going back into the
    // delay must still set the first value, which rewind needs. A tween of no length has to act at
    // the very end of its delay, because its time never gets past that.
    if (!has_begun && (length > 0 ? seconds <= delay : seconds < delay)) return;
    if (has_target && !target) return;
    int old_loop = loop_at(from), new_loop = loop_at(seconds);
    // With a delay of 1 and a length of 2, second 4 is 1.5 lengths in: loop 1, fraction 0.5. At
    // the very end the loop stays the last one, so the fraction is 1.
    double fraction = length > 0 ? std::clamp((seconds - delay) / length - new_loop, 0.0, 1.0) : 1;
    try {
      if (is_sequence) seek_sequence(old_loop, new_loop, fraction, makes_calls);
      else apply(new_loop, fraction);
    } catch (const Absent&) {  // what it moved is gone
    } catch (...) { World::current().report_exception("a tween"); }
    if (!makes_calls) return;
    call(each_frame);
    // One call for each loop boundary that was crossed, even if a long frame crossed several. The
    // end of the last loop isn't one: 3 loops make two calls, then `then` follows.
    for (int i = old_loop; i < new_loop; ++i) call(each_loop);
  }

  // The small addition makes up for rounding: 0.3 / 0.1 comes out just below 3 and would count as
  // loop 2. A tween of no length goes straight to its last loop.
  int loop_at(double time) const {
    if (length <= 0) return time >= delay ? std::max(loops, 1) - 1 : 0;
    const int loop = int(std::max(0.0, time - delay) / length + 1e-9);
    return loops < 0 ? loop : std::min(loop, loops - 1);
  }

  void apply(int loop, double fraction) {
    // Runs `begin` just once, so a restarted tween goes from the same first value again and
    // doesn't read a new one.
    if (!std::exchange(has_begun, true) && begin) set = begin();
    float eased_fraction = float(fraction);
    // Turned around before easing, so the way back retraces the same curve. Whole loops are added
    // after easing: halfway through loop 2, a linear tween that accumulates is at 2.5.
    if (loop_kind == Loop::ping_pong && loop % 2) eased_fraction = 1 - eased_fraction;
    eased_fraction = eased(curve, eased_fraction);
    if (loop_kind == Loop::accumulate) eased_fraction += float(loop);
    if (set) set(eased_fraction);
  }

  // Plays every loop that was crossed to its end, so that no part or call is left out in a long
  // frame. Unless it is a ping_pong, the parts are then taken back to before the beginning,
  // without calls, and calls at time 0 become due again.
  void seek_sequence(int old_loop, int new_loop, double fraction, bool makes_calls) {
    has_begun = true;
    auto end_of = [&](int loop) { return loop_kind == Loop::ping_pong && loop % 2 ? 0.0 : length; };
    for (int loop = old_loop; loop < new_loop; ++loop) {
      run_parts_to(end_of(loop), makes_calls);
      if (loop_kind != Loop::ping_pong) run_parts_to(-1, false);
    }
    // On the way back time runs down: with a length of 2, a fraction of 0.25 is at 1.5.
    run_parts_to(loop_kind == Loop::ping_pong && new_loop % 2 ? length * (1 - fraction) : length * fraction,
                 makes_calls);
  }
  void run_parts_to(double seconds, bool makes_calls) {  // -1: before its beginning
    double old_seconds = std::exchange(loop_time, seconds);
    if (seconds >= old_seconds) {
      for (std::size_t i = 0; i < parts.size(); ++i) {
        // A copy, and an index instead of an iterator, because a call may insert parts into this
        // sequence while the loop runs.
        auto sequence_part = parts[i];
        if (sequence_part.start_time > seconds) break;
        if (sequence_part.call) {
          // Due if its time lies after the old time and not after the new one, so it is made once
          // per pass. Parts that had ended by the old time are skipped below, or they would
          // overwrite what later parts have set.
          if (sequence_part.start_time > old_seconds && makes_calls) call({sequence_part.call});
        } else if (old_seconds < sequence_part.start_time + sequence_part.play->total_seconds())
          advance(*sequence_part.play, seconds - sequence_part.start_time, makes_calls);
      }
    } else {
      // Backwards from the last part, so that the earliest sets its value last. If two parts move
      // a node from A to B and on to C, the second goes back to B and then the first to A. Calls
      // aren't made in this direction.
      for (std::size_t i = parts.size(); i-- > 0;)
        if (auto& [start_time, play, call] = parts[i];
            play && start_time <= old_seconds && start_time + play->total_seconds() > seconds)
          play->seek(seconds - start_time, false);
    }
  }
  static void advance(Playback& play, double to, bool makes_calls) {
    // `has_begun` matters for a part of no length: its elapsed time equals its total before it has
    // run, and its `then` would be lost.
    bool was_finished = play.elapsed >= play.total_seconds() && play.has_begun;
    play.seek(to, makes_calls);
    if (makes_calls && !was_finished && play.elapsed >= play.total_seconds()) play.call(play.then);
  }
};

}  // namespace detail

using detail::Playback;

namespace {

struct Tweens : Object {
  std::vector<std::shared_ptr<Playback>> list;
  double speed = 1;

  void step() {
    auto running = list;  // those created on the way begin with the next frame
    for (auto& play : running) {
      if (!play->is_active) continue;
      if (play->has_lost_target()) play->is_active = false;
      if (!play->is_active || play->is_paused) continue;
      double step = (play->uses_real_time ? now().real_delta : now().delta) * speed * play->speed;
      play->seek(play->elapsed + step, true);
      // Asks again, because a call during seek may have killed or completed it. The flag is
      // cleared before `then`, so that a `then` which restarts the tween can set it again and keep
      // it in the list.
      if (play->is_active && play->elapsed >= play->total_seconds()) {
        play->is_active = false;
        play->call(play->then);
      }
    }
    std::erase_if(list, [](auto& play) { return !play->is_active; });
  }
};

Ref<Tweens> tweens;
// A new world gets a new, empty list at normal speed, and the tweens of the one before are
// dropped.
const bool joined = World::on_create([](World& world) {
  delete tweens.get();
  tweens = new Tweens;
  world.tweens += {tweens, &Tweens::step};
});

// Parts stay out of the list, or they would be moved twice. A tween that was killed in this frame
// may still be in it, so it is removed first; at the end it runs after older ones and wins over
// them.
void activate(const std::shared_ptr<Playback>& play) {
  if (play->is_in_sequence || std::exchange(play->is_active, true)) return;
  std::erase(tweens->list, play);
  tweens->list.push_back(play);
}

// Compares a component's own node, so tweens of child nodes don't belong to it.
bool belongs_to(const Playback& play, const Ref<Object>& target) {
  if (!play.target || !target) return false;
  if (play.target == target) return true;
  auto* node = dynamic_cast<Node*>(target.get());
  auto* component = dynamic_cast<Component*>(play.target.get());
  return node && component && &component->node() == node;
}
template <class Test>
bool matches_any(const Playback& play, const Test& test) {  // a sequence belongs to everything that its parts move
  return test(play) ||
         std::ranges::any_of(play.parts, [&](auto& part) { return part.play && matches_any(*part.play, test); });
}
// One matching part ends its whole sequence.
template <class Test>
void kill_if(Test test) {
  for (auto& play : tweens->list)
    if (matches_any(*play, test)) play->is_active = false;
}

}  // namespace

// ---- handles

Tween& Tween::ease(Ease curve) {
  play_->curve = curve;
  return *this;
}
Tween& Tween::delay(double seconds) {
  play_->delay = seconds;
  return *this;
}
Tween& Tween::loops(int times, Loop kind) {
  // 0 counts as 1, because loop_at and total_seconds need at least one loop.
  play_->loops = times ? times : 1;
  play_->loop_kind = kind;
  return *this;
}
Tween& Tween::id(std::string name) {
  play_->id = std::move(name);
  return *this;
}
Tween& Tween::real_time() {
  play_->uses_real_time = true;
  return *this;
}
Tween& Tween::paused() {
  play_->is_paused = true;
  return *this;
}
Tween& Tween::speed(double factor) {
  play_->speed = factor;
  return *this;
}
Tween& Tween::then(Delegate<> call) {
  return then([call] {
    // Checked when the call is due, because the receiver may be destroyed while the tween runs.
    if (call.receiver()) call();
  });
}
Tween& Tween::then(std::function<void()> call) {
  play_->then.push_back(std::move(call));
  return *this;
}
Tween& Tween::each_loop(std::function<void()> call) {
  play_->each_loop.push_back(std::move(call));
  return *this;
}
Tween& Tween::each_frame(std::function<void()> call) {
  play_->each_frame.push_back(std::move(call));
  return *this;
}

void Tween::play() {
  if (!play_) return;
  play_->is_paused = false;
  // One that was killed goes on from where it stopped. A finished one stays as it is until it is
  // rewound.
  if (play_->elapsed < play_->total_seconds()) activate(play_);
}
void Tween::pause() {
  if (play_) play_->is_paused = true;
}
void Tween::restart() {
  if (!play_) return;
  rewind();
  play();
}
void Tween::rewind() {
  if (!play_) return;
  if (play_->is_sequence) {
    // Goes to -1 and not to 0, so that calls at time 0 are made again in the next run.
    play_->run_parts_to(-1, false);
    play_->elapsed = 0;
  } else {
    play_->seek(0, false);
  }
  play_->is_paused = true;
}
void Tween::kill() {
  if (play_) play_->is_active = false;
}
void Tween::complete() {
  if (!play_ || !play_->is_active) return;
  // Cleared first, so that step doesn't call `then` a second time and a call that completes this
  // tween again returns at once. An endless one has no end to jump to and just stops.
  play_->is_active = false;
  if (play_->loops < 0) return;
  play_->seek(play_->total_seconds(), true);
  play_->call(play_->then);
}
bool Tween::running() const { return play_ && play_->is_active && !play_->is_paused && !play_->has_lost_target(); }
bool Tween::exists() const { return play_ && play_->is_active && !play_->has_lost_target(); }
double Tween::length() const {
  return !play_ ? 0 : play_->loops < 0 ? play_->delay + play_->length : play_->total_seconds();
}

Sequence sequence() {
  auto play = std::make_shared<Playback>();
  play->is_sequence = true;
  play->curve = Ease::linear;
  // Before the beginning, so that calls at time 0 count as still to come.
  play->loop_time = -1;
  activate(play);
  return Sequence(play);
}
Sequence& Sequence::at(double seconds, const Tween& other) {
  auto& part = other.play_;
  // The sequence takes over: the list drops the tween at the end of the next step, and activate
  // refuses it from now on.
  part->is_active = false;
  part->is_in_sequence = true;
  part->is_paused = false;
  // Behind those with the same time, so that they run in the order in which they were added.
  auto position = std::ranges::upper_bound(play_->parts, seconds, {}, &Playback::Part::start_time);
  play_->parts.insert(position, {seconds, part, {}});
  play_->last_part_time = seconds;
  play_->length = std::max(play_->length, seconds + other.length());
  return *this;
}
// The length includes waits: after a tween of 0.4 and a wait of 0.5, the next one starts at 0.9.
// An endless part counts with one loop.
Sequence& Sequence::add(const Tween& next) { return at(play_->length, next); }
Sequence& Sequence::with(const Tween& other) { return at(play_->last_part_time, other); }
Sequence& Sequence::wait(double seconds) {
  play_->length += seconds;
  return *this;
}
Sequence& Sequence::call(Delegate<> call) {
  return this->call([call] {
    if (call.receiver()) call();
  });
}
Sequence& Sequence::call(std::function<void()> call) { return call_at(play_->length, std::move(call)); }
Sequence& Sequence::call_at(double seconds, std::function<void()> call) {
  auto position = std::ranges::upper_bound(play_->parts, seconds, {}, &Playback::Part::start_time);
  play_->parts.insert(position, {seconds, nullptr, std::move(call)});
  // `last_part_time` stays unchanged, so `with` after a call still joins the last tween.
  play_->length = std::max(play_->length, seconds);
  return *this;
}

// ---- one begins

Tween tween(Ref<Object> target, double seconds, std::function<Setter()> begin) {
  auto play = std::make_shared<Playback>();
  play->target = target;
  play->has_target = bool(target);
  play->length = seconds;
  play->begin = std::move(begin);
  // It is listed at once but first moves in a later step, which leaves time to set options right
  // after creating it.
  activate(play);
  return Tween(play);
}

// ---- ending many

void kill_tweens(std::string_view id) {
  kill_if([=](const Playback& play) { return play.id == id; });
}
void kill_tweens(const Ref<Object>& target) {
  kill_if([=](const Playback& play) { return belongs_to(play, target); });
}
void kill_all_tweens() {
  kill_if([](const Playback&) { return true; });
}
void complete_tweens(const Ref<Object>& target) {
  // A copy, because the calls made by complete() may start tweens and change the list.
  auto running = tweens->list;
  for (auto& play : running)
    if (play->is_active && matches_any(*play, [&](const Playback& p) { return belongs_to(p, target); }))
      Tween(play).complete();
}
bool is_tweening(const Ref<Object>& target) {
  return std::ranges::any_of(tweens->list, [&](auto& play) {
    return play->is_active && matches_any(*play, [&](const Playback& p) { return belongs_to(p, target); });
  });
}
// Multiplies the speed of each tween, also of those in real time and those created later.
void set_tween_speed(double factor) { tweens->speed = factor; }

}  // namespace rt
