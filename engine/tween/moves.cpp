// Tweens of numbers and nodes.
#include <algorithm>
#include <cmath>

#include "engine/runtime/statics.hpp"
#include "engine/tween/tween.hpp"

namespace rt {

// `from` is the caller's number and isn't read from anything when the tween starts. An ease that
// overshoots also shows numbers beyond `to`.
Tween count_to(Ref<Object> target, float from, float to, double seconds, std::function<void(float)> show) {
  return tween(target, seconds, [=] { return [=](float fraction) { show(from + (to - from) * fraction); }; });
}
// Rounds to the nearest whole step: from 10 to 20, a fraction of 0.26 adds 2.6, rounded to 3, and
// shows 13. From fraction 1 on it shows `to` itself, because a double has too few bits for a large
// 64-bit difference and the sum could miss the end.
Tween count_integer(Ref<Object> target, std::int64_t from, std::int64_t to, double seconds,
                    std::function<void(std::int64_t)> show) {
  return tween(target, seconds, [=] {
    return [=](float fraction) {
      show(fraction >= 1 ? to : from + std::int64_t(std::llround(double(to - from) * fraction)));
    };
  });
}

namespace {
// The axes are bits: 5 is x_axis | z_axis, so x and z come from `value` and y stays at `current`.
Vector3 replace_axes(Vector3 value, Vector3 current, Axes axes) {
  return {axes & x_axis ? value.x : current.x, axes & y_axis ? value.y : current.y,
          axes & z_axis ? value.z : current.z};
}
// Moves only the chosen axes, so that other tweens can move the rest.
template <class Get, class Set>
Tween vector_tween(const Ref<Node>& node, Get get, Set set, Vector3 to, double seconds, Axes axes) {
  return tween(node, seconds, [=]() -> Setter {
    // `from` is read when the tween begins, after its delay, so a part of a sequence starts where
    // the part before it left the node. The other axes are read anew in each step, or this would
    // undo what other tweens did to them.
    return [=, from = get(*node)](float fraction) {
      set(*node, replace_axes(lerp(from, to, fraction), get(*node), axes));
    };
  });
}
Vector3 get_position(Node& node) { return node.local.position; }
void set_position(Node& node, Vector3 v) { node.local.position = v; }
Vector3 get_scale(Node& node) { return node.local.scale; }
void set_scale(Node& node, Vector3 v) { node.local.scale = v; }

// Swings from zero to the amount and back, ever less, `vibrato` times a second.
Vector3 punch_offset(Vector3 amount, double seconds, int vibrato, float elasticity, float fraction) {
  // At least two swings, so that there is one peak between the zeros at both ends. With vibrato 10
  // and 0.5 seconds there are 5 swings, and for elasticity 1 the peaks are 0, 1, -0.8, 0.6, -0.4,
  // 0.
  int swings = std::max(2, int(vibrato * seconds));
  float swing_position = fraction * float(swings);
  int swing = std::min(int(swing_position), swings - 1);
  auto peak = [&](int i) {
    if (i <= 0 || i >= swings) return 0.f;
    float strength = 1 - float(i - 1) / float(swings);
    return i % 2 ? strength : -strength * elasticity;
  };
  // Goes from one peak to the next, fast at first and slower as it nears the next one.
  return amount *
         (peak(swing) + (peak(swing + 1) - peak(swing)) * eased(Ease::out_quad, swing_position - float(swing)));
}
// Where a node rests between the swings of punches and shakes. Those that overlap share it, and so does one that
// follows another that was stopped halfway. Once something else has moved the node, it rests at its new place.
using PlacementField = Vector3 Placement::*;
// There is one for each pair of node and field. `current` is the value that was last seen or
// written here; if the node holds another one, something else has moved it.
struct RestState {
  Ref<Node> node;
  PlacementField field;
  Vector3 rest, current;
};
std::vector<RestState>& rest_states = initially();

// With a rest of 5 and a swing now at 5.3, a second punch finds `current` equal to 5.3 and keeps 5
// as the rest. If a move has put the node at 8 meanwhile, 8 becomes the rest. The reference holds
// until the list changes, so copy what you need at once.
RestState& rest_of(const Ref<Node>& node, PlacementField field) {
  const Vector3 current = node->local.*field;
  auto found = std::ranges::find_if(rest_states, [&](auto& r) { return r.node == node && r.field == field; });
  if (found == rest_states.end()) {
    // Drops the entries of destroyed nodes before the list grows. The insertion asks for end()
    // afresh, because erasing makes `found` invalid.
    std::erase_if(rest_states, [](auto& r) { return !r.node; });
    found = rest_states.insert(rest_states.end(), {node, field, current, current});
  } else if (found->current != current) found->rest = current;
  return *found;
}
// Writes the node and the record together. Without the record, the next rest_of would take the
// swing for a foreign move and make a place in mid-swing the rest.
void set_swung_value(const Ref<Node>& node, PlacementField field, Vector3 value) {
  node->local.*field = value;
  for (auto& r : rest_states)
    if (r.node == node && r.field == field) r.current = value;
}
// The rest is looked up when the tween begins, and each step sets rest plus offset instead of
// adding to the present value, so nothing piles up. Linear, because the offsets are shaped already
// and the default ease would distort their timing.
Tween offset_tween(const Ref<Node>& node, PlacementField field, double seconds,
                   std::function<Vector3(float fraction)> offset_at) {
  return tween(node, seconds,
               [=]() -> Setter {
                 return [=, rest = rest_of(node, field).rest](float fraction) {
                   set_swung_value(node, field, rest + offset_at(fraction));
                 };
               })
      .ease(Ease::linear);
}

Tween punch(const Ref<Node>& node, PlacementField field, Vector3 amount, double seconds, int vibrato,
            float elasticity) {
  return offset_tween(node, field, seconds,
                      [=](float fraction) { return punch_offset(amount, seconds, vibrato, elasticity, fraction); });
}
// Works out the offsets once, at creation: swings + 1 points, with zero at both ends so that the
// node leaves its rest and returns to it. The steps then only blend between neighbours.
Tween shake(const Ref<Node>& node, PlacementField field, Vector3 strength, double seconds, int vibrato,
            float randomness, bool fades) {
  const int swings = std::max(2, int(vibrato * seconds));
  std::vector<Vector3> offsets{{}};
  float angle = 0;  // has its own random numbers, because the match's must not depend on looks
  std::uint32_t random_state = 12345;
  for (int i = 1; i < swings; ++i) {
    // Unsigned arithmetic wraps around, which this generator relies on. The fixed start makes
    // shakes with equal arguments alike.
    random_state = random_state * 1664525 + 1013904223;
    // About half a turn each time, so that the node jumps from side to side. The random part lies
    // between -0.5 and 0.5: a randomness of 90 gives turns of 135 to 225 degrees.
    angle += 180 + randomness * (float(random_state >> 16) / 65536 - 0.5f);
    // For 5 swings the strengths are 0.8, 0.6, 0.4 and 0.2. Without fading all are 1, and just the
    // last stretch leads back to rest.
    const float strength_left = fades ? 1 - float(i) / float(swings) : 1;
    offsets.push_back(Vector3{strength.x * cosine(angle), strength.y * sine(angle), strength.z * sine(angle * 1.7f)} *
                      strength_left);
  }
  offsets.push_back({});
  return offset_tween(node, field, seconds, [=](float fraction) {
    const float position = fraction * float(swings);
    // At fraction 1 this stays at the last stretch, with a remainder of 1. Otherwise offsets[i +
    // 1] would lie beyond the end.
    const int i = std::clamp(int(position), 0, swings - 1);
    return lerp(offsets[i], offsets[i + 1], position - float(i));
  });
}
}  // namespace

Tween move_to(const Ref<Node>& node, Vector3 world, double seconds, Axes axes) {
  return vector_tween(
      node, [](Node& n) { return n.position(); }, [](Node& n, Vector3 v) { n.position(v); }, world, seconds, axes);
}
Tween move_local(const Ref<Node>& node, Vector3 to, double seconds, Axes axes) {
  return vector_tween(node, get_position, set_position, to, seconds, axes);
}
Tween scale_to(const Ref<Node>& node, Vector3 scale, double seconds, Axes axes) {
  return vector_tween(node, get_scale, set_scale, scale, seconds, axes);
}
Tween scale_to(const Ref<Node>& node, float scale, double seconds) {
  return scale_to(node, Vector3{scale, scale, scale}, seconds);
}
// The target is a single orientation, so whole turns are lost: 360 degrees is the same as 0. Use
// spin for those.
Tween rotate_to(const Ref<Node>& node, Vector3 euler, double seconds) {
  return tween(node, seconds, [=]() -> Setter {
    return [=, from = node->rotation(), to = Quaternion::from_euler(euler)](float fraction) {
      node->rotation(slerp(from, to, fraction));
    };
  });
}
Tween rotate_local(const Ref<Node>& node, Vector3 euler, double seconds) {
  return tween(node, seconds, [=]() -> Setter {
    return [=, from = node->local.rotation, to = Quaternion::from_euler(euler)](float fraction) {
      node->local.rotation = slerp(from, to, fraction);
    };
  });
}
// Scales the angles before making the rotation, which keeps whole turns: for 720 degrees, fraction
// 0.25 is at 180 and 0.5 at 360.
Tween spin(const Ref<Node>& node, Vector3 degrees, double seconds) {
  return tween(node, seconds, [=]() -> Setter {
    return [=, from = node->local.rotation](float fraction) {
      node->local.rotation = from * Quaternion::from_euler(degrees * fraction);
    };
  });
}

Tween move_along(const Ref<Node>& node, std::vector<Vector3> points, double seconds, PathOptions options) {
  return tween(node, seconds, [=]() -> Setter {
    // The node's place at the start is the first stop, so `points` lists just the ones after it.
    std::vector<Vector3> stops{options.local ? node->local.position : node->position()};
    stops.insert(stops.end(), points.begin(), points.end());
    int last = int(stops.size()) - 1;
    auto point_at = [=](float stop) {  // 1.5: halfway between stops[1] and stops[2]
      // At the last stop this picks the stretch before it with t = 1, which gives that stop
      // exactly.
      int i = std::clamp(int(stop), 0, std::max(last - 1, 0));
      float t = stop - float(i);
      Vector3 b = stops[i], c = stops[std::min(i + 1, last)];
      if (options.kind == Path::straight) return lerp(b, c, t);
      // A smooth curve through all stops: t = 0 gives b and t = 1 gives c, while a and d shape the
      // bend. At the ends of the path the missing neighbour is replaced by the end stop itself.
      Vector3 a = stops[std::max(i - 1, 0)], d = stops[std::min(i + 2, last)];
      return (b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) + (b * 3 - a - c * 3 + d) * (t * t * t)) *
             0.5f;
    };
    // The length of the path up to each of many small steps, so that the node moves at an even speed.
    std::vector<float> lengths{0};
    constexpr int steps_per_stop = 10;
    for (int i = 1; i <= last * steps_per_stop; ++i)
      lengths.push_back(lengths.back() +
                        distance(point_at(float(i - 1) / steps_per_stop), point_at(float(i) / steps_per_stop)));
    // Finds the small step that contains the wanted length, then blends within it. With lengths 0,
    // 1, 3 and a target of 2, `next` is 2, the place is 1.5 steps, and the result is stop 0.15.
    // The fraction is clamped, so eases that overshoot wait at the ends of the path.
    auto stop_at = [=](float fraction) {  // of the path's length
      float target_length = std::clamp(fraction, 0.f, 1.f) * lengths.back();
      auto next = std::clamp<std::size_t>(std::ranges::upper_bound(lengths, target_length) - lengths.begin(), 1,
                                          lengths.size() - 1);
      // Zero if two stops coincide; the check below then avoids a division by zero.
      float step_length = lengths[next] - lengths[next - 1];
      return (float(next - 1) + (step_length > 0 ? (target_length - lengths[next - 1]) / step_length : 0)) /
             steps_per_stop;
    };
    return [=](float fraction) {
      Vector3 point = point_at(stop_at(fraction));
      if (options.local) node->local.position = point;
      else node->position(point);
    };
  });
}

Tween punch_scale(const Ref<Node>& node, Vector3 amount, double seconds, int vibrato, float elasticity) {
  return punch(node, &Placement::scale, amount, seconds, vibrato, elasticity);
}
// Shares its rest with shake_move, since both swing the position; punch_scale has a separate one.
Tween punch_move(const Ref<Node>& node, Vector3 amount, double seconds, int vibrato, float elasticity) {
  return punch(node, &Placement::position, amount, seconds, vibrato, elasticity);
}
Tween shake_move(const Ref<Node>& node, Vector3 strength, double seconds, int vibrato, float randomness, bool fades) {
  return shake(node, &Placement::position, strength, seconds, vibrato, randomness, fades);
}

}  // namespace rt
