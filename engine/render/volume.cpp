/*
 * Finds pairs of volumes that begin to overlap and raises `entered` on both. At each fixed step,
 * the registered volumes are turned into shapes in world space, and each pair is compared with
 * what the lists `overlapping_` remember. Events are sent only after all pairs are done, so
 * listeners can't disturb the search. Both lists of a pair always change together; disabling a
 * volume relies on that to remove it from its partners.
 */
#include "engine/render/volume.hpp"

#include <algorithm>
#include <array>

#include "engine/render/instances.hpp"
#include "engine/runtime/world.hpp"

namespace rt {

SCENE_FIELDS(Volume, center, size, radius, moving, entered)

namespace {
struct Shape {  // the space that a volume takes: a ball, or a box with three half edges
  Vector3 center;
  std::array<Vector3, 3> half;
  float radius;

  explicit Shape(const Volume& v) {
    const Matrix transform = v.node().matrix();
    center = transform.point(v.center);
    half = {transform.right * (v.size.x / 2), transform.up * (v.size.y / 2), transform.forward * (v.size.z / 2)};
    // The largest scale counts, so a ball stays a ball in a node that is stretched unevenly. A
    // radius of 0 marks a box.
    radius = v.radius * std::max({length(transform.right), length(transform.up), length(transform.forward)});
  }
  float min_extent() const {
    return radius > 0 ? radius : std::min({length(half[0]), length(half[1]), length(half[2])});
  }
  float half_extent(Vector3 axis) const {  // half its extent along an axis of any length
    return radius > 0 ? radius * length(axis)
                      : std::abs(dot(half[0], axis)) + std::abs(dot(half[1], axis)) + std::abs(dot(half[2], axis));
  }
  Vector3 nearest(Vector3 point) const {  // the nearest point of a box
    Vector3 result = center;
    for (Vector3 edge : half) {
      const float square = dot(edge, edge);
      // The clamp keeps the point within the box along this edge. A box without thickness has an
      // edge of length 0, which would divide by zero.
      if (square > 0) result += edge * std::clamp(dot(point - center, edge) / square, -1.f, 1.f);
    }
    return result;
  }
};

bool overlap(const Shape& a, const Shape& b) {
  if (a.radius > 0 && b.radius > 0) return distance(a.center, b.center) <= a.radius + b.radius;
  if (a.radius > 0) return distance(a.center, b.nearest(a.center)) <= a.radius;
  if (b.radius > 0) return distance(b.center, a.nearest(b.center)) <= b.radius;
  const Vector3 offset = b.center - a.center;
  // Two boxes are apart if some axis separates them; candidates are their edges and the cross
  // products of these. Axes needn't be normalised, as both sides grow with their length. Parallel
  // edges give a cross product near zero, which says nothing and is skipped.
  auto separates = [&](Vector3 axis) {
    return dot(axis, axis) > 1e-9f && std::abs(dot(offset, axis)) > a.half_extent(axis) + b.half_extent(axis);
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
  struct MovedVolume {
    Ref<Volume> volume;
    Shape shape;
    Vector3 last_center;
  };

  static bool have_met(const MovedVolume& a, const MovedVolume& b) {  // now, or on the way here
    const Vector3 movement = (a.shape.center - a.last_center) - (b.shape.center - b.last_center);
    // Steps are no longer than the smaller shape's least extent, so thin ones aren't jumped over:
    // a relative movement of 3 with an extent of 0.5 takes 7 steps. Above 200 steps the gaps
    // widen. The last step is the present place.
    const float step = std::max(0.01f, std::min(a.shape.min_extent(), b.shape.min_extent()));
    const int steps = std::clamp(int(length(movement) / step) + 1, 1, 200);
    Shape moved = a.shape;
    for (int i = 1; i <= steps; ++i) {
      moved.center = a.shape.center - movement * (1 - float(i) / steps);
      if (overlap(moved, b.shape)) return true;
    }
    return false;
  }

  static bool have_just_met(const MovedVolume& one, const MovedVolume& other) {
    Volume &a = *one.volume, &b = *other.volume;
    if (!a.moving && !b.moving) return false;
    const auto found = std::ranges::find(a.overlapping_, other.volume);
    if (found == a.overlapping_.end()) {
      if (!have_met(one, other)) return false;
      a.overlapping_.push_back(&b);
      b.overlapping_.push_back(&a);
      return true;
    }
    // A known pair is tested only where it is now. Parting raises no event, but lets the two meet
    // again.
    if (!overlap(one.shape, other.shape)) {
      a.overlapping_.erase(found);
      std::erase(b.overlapping_, one.volume);
    }
    return false;
  }

  static void send_entered(Volume& listener, Volume& other) {
    try {
      listener.entered(other);
    } catch (...) { World::current().report_exception("Volume::entered of " + describe(listener)); }
  }

  static void step() {
    if (instances<Volume>().size() < 2) return;
    std::vector<MovedVolume> volumes;
    for (auto& volume : instances<Volume>()) {
      if (!volume) continue;
      Shape shape(*volume);
      // A new volume starts from where it is, or it would sweep all the way from its old place.
      volumes.push_back({volume, shape, volume->is_new_ ? shape.center : volume->last_center_});
      volume->last_center_ = shape.center;
      volume->is_new_ = false;
    }
    std::vector<std::pair<Ref<Volume>, Ref<Volume>>> entries;
    for (std::size_t i = 0; i < volumes.size(); ++i)
      for (std::size_t j = i + 1; j < volumes.size(); ++j)
        if (have_just_met(volumes[i], volumes[j])) entries.push_back({volumes[i].volume, volumes[j].volume});
    for (auto& [a, b] : entries) {  // a listener may hide or destroy either of them
      if (a && b && a->is_enabled()) send_entered(*a, *b);
      if (a && b && b->is_enabled()) send_entered(*b, *a);
    }
  }
  struct StepListener : Object {
    void fixed_step() { step(); }
  };
};

void Volume::enabled() {
  register_instance(this);
  is_new_ = true;
}

void Volume::disabled() {
  unregister_instance(this);
  for (auto& other : overlapping_)
    if (other) std::erase(other->overlapping_, Ref<Volume>(this));
  overlapping_.clear();
}

// Initialising this variable is what connects the listener to each world that is created.
static const bool joined = World::on_create([](World& world) {
  static Volumes::StepListener listener;
  world.fixed_step += {&listener, &Volumes::StepListener::fixed_step};
});

}  // namespace rt
