// Tweens of numbers and nodes.
#include <algorithm>
#include <cmath>

#include "engine/runtime/statics.hpp"
#include "engine/tween/tween.hpp"

namespace rt {

Tween count_to(Ref<Object> target, float from, float to, double seconds, std::function<void(float)> show) {
  return tween(target, seconds, [=] { return [=](float part) { show(from + (to - from) * part); }; });
}
Tween count_whole(Ref<Object> target, std::int64_t from, std::int64_t to, double seconds,
                  std::function<void(std::int64_t)> show) {
  return tween(target, seconds, [=] {
    return [=](float part) { show(part >= 1 ? to : from + std::int64_t(std::llround(double(to - from) * part))); };
  });
}

namespace {
Vector3 chosen(Vector3 value, Vector3 other, Axes axes) {
  return {axes & x_axis ? value.x : other.x, axes & y_axis ? value.y : other.y, axes & z_axis ? value.z : other.z};
}
// Moves only the chosen axes, so that other tweens can move the rest.
template <class Get, class Set>
Tween vector_tween(const Ref<Node>& node, Get get, Set set, Vector3 to, double seconds, Axes axes) {
  return tween(node, seconds, [=]() -> Setter {
    return [=, from = get(*node)](float part) { set(*node, chosen(lerp(from, to, part), get(*node), axes)); };
  });
}
Vector3 place_of(Node& node) { return node.local.position; }
void place(Node& node, Vector3 v) { node.local.position = v; }
Vector3 scale_of(Node& node) { return node.local.scale; }
void set_scale(Node& node, Vector3 v) { node.local.scale = v; }

// Swings from zero to the amount and back, ever less, `vibrato` times a second.
Vector3 punched(Vector3 amount, double seconds, int vibrato, float elasticity, float part) {
  int swings = std::max(2, int(vibrato * seconds));
  float at = part * float(swings);
  int swing = std::min(int(at), swings - 1);
  auto peak = [&](int i) {
    if (i <= 0 || i >= swings) return 0.f;
    float left = 1 - float(i - 1) / float(swings);
    return i % 2 ? left : -left * elasticity;
  };
  return amount * (peak(swing) + (peak(swing + 1) - peak(swing)) * eased(Ease::out_quad, at - float(swing)));
}
// Where a node rests between the swings of punches and shakes. Those that overlap share it, and so does one that
// follows another that was stopped halfway. Once something else has moved the node, it rests at its new place.
using Swung = Vector3 Placement::*;
struct Rest {
  Ref<Node> node;
  Swung what;
  Vector3 at, swung;
};
std::vector<Rest>& rests = initially();

Rest& rest_of(const Ref<Node>& node, Swung what) {
  const Vector3 now = node->local.*what;
  auto known = std::ranges::find_if(rests, [&](auto& r) { return r.node == node && r.what == what; });
  if (known == rests.end()) {
    std::erase_if(rests, [](auto& r) { return !r.node; });
    known = rests.insert(rests.end(), {node, what, now, now});
  } else if (known->swung != now) known->at = now;
  return *known;
}
void swing(const Ref<Node>& node, Swung what, Vector3 to) {
  node->local.*what = to;
  for (auto& r : rests)
    if (r.node == node && r.what == what) r.swung = to;
}
Tween swinging(const Ref<Node>& node, Swung what, double seconds, std::function<Vector3(float part)> by) {
  return tween(node, seconds,
               [=]() -> Setter {
                 return [=, rest = rest_of(node, what).at](float part) { swing(node, what, rest + by(part)); };
               })
      .ease(Ease::linear);
}

Tween punch(const Ref<Node>& node, Swung what, Vector3 amount, double seconds, int vibrato, float elasticity) {
  return swinging(node, what, seconds, [=](float part) { return punched(amount, seconds, vibrato, elasticity, part); });
}
Tween shake(const Ref<Node>& node, Swung what, Vector3 strength, double seconds, int vibrato, float randomness,
            bool fades) {
  const int swings = std::max(2, int(vibrato * seconds));
  std::vector<Vector3> stops{{}};
  float angle = 0;  // has its own random numbers, because the match's must not depend on looks
  std::uint32_t chance = 12345;
  for (int i = 1; i < swings; ++i) {
    chance = chance * 1664525 + 1013904223;
    angle += 180 + randomness * (float(chance >> 16) / 65536 - 0.5f);
    const float left = fades ? 1 - float(i) / float(swings) : 1;
    stops.push_back(Vector3{strength.x * cosine(angle), strength.y * sine(angle), strength.z * sine(angle * 1.7f)} *
                    left);
  }
  stops.push_back({});
  return swinging(node, what, seconds, [=](float part) {
    const float at = part * float(swings);
    const int i = std::clamp(int(at), 0, swings - 1);
    return lerp(stops[i], stops[i + 1], at - float(i));
  });
}
}  // namespace

Tween move_to(const Ref<Node>& node, Vector3 world, double seconds, Axes axes) {
  return vector_tween(
      node, [](Node& n) { return n.position(); }, [](Node& n, Vector3 v) { n.position(v); }, world, seconds, axes);
}
Tween move_local(const Ref<Node>& node, Vector3 to, double seconds, Axes axes) {
  return vector_tween(node, place_of, place, to, seconds, axes);
}
Tween scale_to(const Ref<Node>& node, Vector3 scale, double seconds, Axes axes) {
  return vector_tween(node, scale_of, set_scale, scale, seconds, axes);
}
Tween scale_to(const Ref<Node>& node, float scale, double seconds) {
  return scale_to(node, Vector3{scale, scale, scale}, seconds);
}
Tween turn_to(const Ref<Node>& node, Vector3 euler, double seconds) {
  return tween(node, seconds, [=]() -> Setter {
    return [=, from = node->rotation(), to = Quaternion::from_euler(euler)](float part) {
      node->rotation(slerp(from, to, part));
    };
  });
}
Tween turn_local(const Ref<Node>& node, Vector3 euler, double seconds) {
  return tween(node, seconds, [=]() -> Setter {
    return [=, from = node->local.rotation, to = Quaternion::from_euler(euler)](float part) {
      node->local.rotation = slerp(from, to, part);
    };
  });
}
Tween spin(const Ref<Node>& node, Vector3 degrees, double seconds) {
  return tween(node, seconds, [=]() -> Setter {
    return [=, from = node->local.rotation](float part) {
      node->local.rotation = from * Quaternion::from_euler(degrees * part);
    };
  });
}

Tween move_along(const Ref<Node>& node, std::vector<Vector3> points, double seconds, PathOptions options) {
  return tween(node, seconds, [=]() -> Setter {
    std::vector<Vector3> stops{options.local ? node->local.position : node->position()};
    stops.insert(stops.end(), points.begin(), points.end());
    if (options.closed) stops.push_back(stops.front());
    int last = int(stops.size()) - 1;
    auto at = [=](float place) {  // 0 to `last`
      int i = std::clamp(int(place), 0, std::max(last - 1, 0));
      float t = place - float(i);
      auto stop = [&](int k) { return stops[options.closed ? (k + last) % last : std::clamp(k, 0, last)]; };
      Vector3 b = stops[i], c = stops[std::min(i + 1, last)];
      if (options.kind == Path::straight) return lerp(b, c, t);
      Vector3 a = stop(i - 1), d = stop(i + 2);
      return (b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) + (b * 3 - a - c * 3 + d) * (t * t * t)) *
             0.5f;
    };
    std::vector<float> lengths{0};  // so that it moves at an even speed
    constexpr int pieces = 10;
    for (int i = 1; i <= last * pieces; ++i)
      lengths.push_back(lengths.back() + distance(at(float(i - 1) / pieces), at(float(i) / pieces)));
    auto even = [=](float part) {
      float wanted = std::clamp(part, 0.f, 1.f) * lengths.back();
      auto next =
          std::clamp<std::size_t>(std::ranges::upper_bound(lengths, wanted) - lengths.begin(), 1, lengths.size() - 1);
      float piece = lengths[next] - lengths[next - 1];
      return (float(next - 1) + (piece > 0 ? (wanted - lengths[next - 1]) / piece : 0)) / pieces;
    };
    return [=](float part) {
      Vector3 to = at(even(part));
      if (options.local) node->local.position = to;
      else node->position(to);
      if (!options.looks_ahead) return;
      Vector3 ahead = at(even(part + 0.01f)) - to;
      if (length(ahead) > 1e-5f) node->rotation(Quaternion::looking(ahead));
    };
  });
}

Tween punch_scale(const Ref<Node>& node, Vector3 amount, double seconds, int vibrato, float elasticity) {
  return punch(node, &Placement::scale, amount, seconds, vibrato, elasticity);
}
Tween punch_move(const Ref<Node>& node, Vector3 amount, double seconds, int vibrato, float elasticity) {
  return punch(node, &Placement::position, amount, seconds, vibrato, elasticity);
}
Tween shake_move(const Ref<Node>& node, Vector3 strength, double seconds, int vibrato, float randomness, bool fades) {
  return shake(node, &Placement::position, strength, seconds, vibrato, randomness, fades);
}

}  // namespace rt
