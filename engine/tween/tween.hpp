// Values that change over time.
//    slide_to(panel, {0, 80}, 0.4).ease(Ease::out_back).then({this, &Banner::Shown});
//    sequence().add(scale_to(star, 1.2f, 0.1)).add(scale_to(star, 1, 0.1)).wait(0.5).call({this, &Banner::Hide});
// Tweens run in game time, even while their object is hidden, and end silently when it is destroyed. If two move the
// same value, the newer one wins.
#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/runtime/component.hpp"

namespace rt {

enum class Ease {
  linear,
  in_quad,
  out_quad,
  in_out_quad,
  in_cubic,
  out_cubic,
  in_out_cubic,
  in_quart,
  out_quart,
  in_out_quart,
  in_sine,
  out_sine,
  in_out_sine,
  in_back,
  out_back,
  in_out_back,
  in_bounce,
  out_bounce,
  in_expo,
  out_expo,
  out_elastic
};
constexpr Ease default_ease = Ease::out_quad;  // unless another is named
constexpr const char* names_of(Ease) {
  return "linear, in_quad, out_quad, in_out_quad, in_cubic, out_cubic, in_out_cubic, in_quart, out_quart, "
         "in_out_quart, "
         "in_sine, out_sine, in_out_sine, in_back, out_back, in_out_back, in_bounce, out_bounce, in_expo, out_expo, "
         "out_elastic";
}
float eased(Ease ease, float fraction);

enum class Loop { restart, ping_pong, accumulate };
constexpr int endless = -1;

namespace detail {
struct Playback;
}

class Tween {  // a handle: copy it freely; using one that has ended does no harm
 public:
  Tween() = default;
  explicit Tween(std::shared_ptr<detail::Playback> play) : play_(std::move(play)) {}

  // Options. Set them where the tween is created.
  Tween& ease(Ease curve);
  Tween& delay(double seconds);
  Tween& loops(int times, Loop kind = Loop::restart);  // or `endless`
  Tween& id(std::string name);                         // for kill_tweens
  Tween& real_time();                                  // goes on while the game stands still
  Tween& paused();                                     // waits for play()
  Tween& speed(double factor);
  Tween& then(Delegate<> call);  // at its end, but not when it is killed
  Tween& then(std::function<void()> call);
  Tween& each_loop(std::function<void()> call);
  Tween& each_frame(std::function<void()> call);

  // Control while it runs, or later: a finished one can run again.
  void play();
  void pause();
  void restart();   // from its first value, with its delay
  void rewind();    // back to its first value, and waits
  void kill();      // stops where it is; `then` isn't called
  void complete();  // jumps to its end; `then` is called
  bool running() const;
  bool exists() const;    // runs or waits; false if it was killed or has ended
  double length() const;  // with delay and loops; for endless ones, of one loop

 protected:
  std::shared_ptr<detail::Playback> play_;
  friend class Sequence;
};

class Sequence : public Tween {  // takes over tweens, which run as its parts
 public:
  using Tween::Tween;
  Sequence& add(const Tween& next);                  // after everything so far
  Sequence& with(const Tween& other);                // together with the last one
  Sequence& at(double seconds, const Tween& other);  // so long after the start
  Sequence& wait(double seconds);
  Sequence& call(Delegate<> call);
  Sequence& call(std::function<void()> call);
  Sequence& call_at(double seconds, std::function<void()> call);
};
Sequence sequence();

// For anything else. `begin` runs at the start, and returns how to set the value for a fraction from 0 to 1, or a
// little beyond for some eases.
using Setter = std::function<void(float fraction)>;
Tween tween(Ref<Object> target, double seconds, std::function<Setter()> begin);

// From a getter's present value to another one.
template <class V, class Get, class Set>
Tween tween_value(Ref<Object> target, Get get, Set set, V to, double seconds) {
  return tween(target, seconds,
               [=]() -> Setter { return [=, from = V(get())](float fraction) { set(lerp(from, to, fraction)); }; });
}
// Counts to a number, with a call per frame. Whole numbers have up to 64 bits.
Tween count_to(Ref<Object> target, float from, float to, double seconds, std::function<void(float)> show);
Tween count_integer(Ref<Object> target, std::int64_t from, std::int64_t to, double seconds,
                    std::function<void(std::int64_t)> show);

// Nodes. Axes that aren't in `axes` stay as they are.
enum Axes { x_axis = 1, y_axis = 2, z_axis = 4, all_axes = 7 };
Tween move_to(const Ref<Node>& node, Vector3 world, double seconds, Axes axes = all_axes);
Tween move_local(const Ref<Node>& node, Vector3 place, double seconds, Axes axes = all_axes);
Tween scale_to(const Ref<Node>& node, Vector3 scale, double seconds, Axes axes = all_axes);
Tween scale_to(const Ref<Node>& node, float scale, double seconds);
Tween rotate_to(const Ref<Node>& node, Vector3 euler, double seconds);  // in the world, by the shortest way
Tween rotate_local(const Ref<Node>& node, Vector3 euler, double seconds);
Tween spin(const Ref<Node>& node, Vector3 degrees, double seconds);  // by so much, even beyond 360
enum class Path { straight, smooth };
struct PathOptions {
  Path kind = Path::smooth;
  bool local = false;
};
Tween move_along(const Ref<Node>& node, std::vector<Vector3> points, double seconds, PathOptions options = {});
Tween punch_scale(const Ref<Node>& node, Vector3 amount, double seconds, int vibrato = 10, float elasticity = 1);
Tween punch_move(const Ref<Node>& node, Vector3 amount, double seconds, int vibrato = 10, float elasticity = 1);
Tween shake_move(const Ref<Node>& node, Vector3 strength, double seconds, int vibrato = 10, float randomness = 90,
                 bool fades = true);

// End several tweens. No `then` is called.
void kill_tweens(std::string_view id);
void kill_tweens(const Ref<Object>& target);  // for a node, also those of its components
void kill_all_tweens();                       // in the whole process
void complete_tweens(const Ref<Object>& target);
bool is_tweening(const Ref<Object>& target);
void set_tween_speed(double factor);  // of all tweens

}  // namespace rt
