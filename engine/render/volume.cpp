#include "engine/render/volume.hpp"

#include <algorithm>
#include <array>

#include "engine/render/roll.hpp"
#include "engine/runtime/world.hpp"

namespace rt {

SCENE_FIELDS(Volume, center, size, radius, moving, entered)

namespace {
struct Shape {  // the space that a volume takes: a ball, or a box with three half edges
  Vector3 center;
  std::array<Vector3, 3> half;
  float radius;

  explicit Shape(const Volume& v) {
    const Matrix at = v.node().matrix();
    center = at.point(v.center);
    half = {at.right * (v.size.x / 2), at.up * (v.size.y / 2), at.forward * (v.size.z / 2)};
    radius = v.radius * std::max({length(at.right), length(at.up), length(at.forward)});
  }
  float smallest() const { return radius > 0 ? radius : std::min({length(half[0]), length(half[1]), length(half[2])}); }
  float reach(Vector3 axis) const {  // half its extent along an axis of any length
    return radius > 0 ? radius * length(axis)
                      : std::abs(dot(half[0], axis)) + std::abs(dot(half[1], axis)) + std::abs(dot(half[2], axis));
  }
  Vector3 nearest(Vector3 point) const {  // the nearest point of a box
    Vector3 result = center;
    for (Vector3 edge : half) {
      const float square = dot(edge, edge);
      if (square > 0) result += edge * std::clamp(dot(point - center, edge) / square, -1.f, 1.f);
    }
    return result;
  }
};

bool overlap(const Shape& a, const Shape& b) {
  if (a.radius > 0 && b.radius > 0) return distance(a.center, b.center) <= a.radius + b.radius;
  if (a.radius > 0) return distance(a.center, b.nearest(a.center)) <= a.radius;
  if (b.radius > 0) return distance(b.center, a.nearest(b.center)) <= b.radius;
  const Vector3 apart = b.center - a.center;
  auto separates = [&](Vector3 axis) {
    return dot(axis, axis) > 1e-9f && std::abs(dot(apart, axis)) > a.reach(axis) + b.reach(axis);
  };
  for (int i = 0; i < 3; ++i) {
    if (separates(a.half[i]) || separates(b.half[i])) return false;
    for (int j = 0; j < 3; ++j)
      if (separates(cross(a.half[i], b.half[j]))) return false;
  }
  return true;
}
}  // namespace

struct Volumes {
  struct Known {
    Ref<Volume> volume;
    Shape shape;
    Vector3 before;
  };

  static bool met(const Known& a, const Known& b) {  // now, or on the way here
    const Vector3 way = (a.shape.center - a.before) - (b.shape.center - b.before);
    const float step = std::max(0.01f, std::min(a.shape.smallest(), b.shape.smallest()));
    const int steps = std::clamp(int(length(way) / step) + 1, 1, 200);
    Shape moved = a.shape;
    for (int i = 1; i <= steps; ++i) {
      moved.center = a.shape.center - way * (1 - float(i) / steps);
      if (overlap(moved, b.shape)) return true;
    }
    return false;
  }

  static bool have_just_met(const Known& one, const Known& other) {
    Volume &a = *one.volume, &b = *other.volume;
    if (!a.moving && !b.moving) return false;
    const auto known = std::ranges::find(a.inside_, other.volume);
    if (known == a.inside_.end()) {
      if (!met(one, other)) return false;
      a.inside_.push_back(&b), b.inside_.push_back(&a);
      return true;
    }
    if (!overlap(one.shape, other.shape)) a.inside_.erase(known), std::erase(b.inside_, one.volume);
    return false;
  }

  static void enter(Volume& who, Volume& other) {
    try {
      who.entered(other);
    } catch (...) { World::current().report("Volume::entered of " + describe(who)); }
  }

  static void step() {
    if (roll<Volume>().size() < 2) return;
    std::vector<Known> all;
    for (auto& volume : roll<Volume>()) {
      if (!volume) continue;
      Shape shape(*volume);
      all.push_back({volume, shape, volume->fresh_ ? shape.center : volume->last_});
      volume->last_ = shape.center, volume->fresh_ = false;
    }
    std::vector<std::pair<Ref<Volume>, Ref<Volume>>> entries;
    for (std::size_t i = 0; i < all.size(); ++i)
      for (std::size_t j = i + 1; j < all.size(); ++j)
        if (have_just_met(all[i], all[j])) entries.push_back({all[i].volume, all[j].volume});
    for (auto& [a, b] : entries) {  // a listener may hide or destroy either of them
      if (a && b && a->enabled_now()) enter(*a, *b);
      if (a && b && b->enabled_now()) enter(*b, *a);
    }
  }
  struct Room : Object {
    void fixed_step() { step(); }
  };
};

void Volume::enabled() { enrol(this), fresh_ = true; }

void Volume::disabled() {
  strike(this);
  for (auto& other : inside_)
    if (other) std::erase(other->inside_, Ref<Volume>(this));
  inside_.clear();
}

static const bool joined = World::with_each([](World& world) {
  static Volumes::Room room;
  world.fixed_step += {&room, &Volumes::Room::fixed_step};
});

}  // namespace rt
