/*
 * Remembers recent frames and puts an older one, blended from two neighbours, in place of the
 * current one. `recording` holds both the remembered moments and the curve that maps game time to
 * the time shown. A frame must pass record_frame() before apply_delay(), otherwise the late
 * picture itself would be remembered.
 */
#include "engine/render/delayed_picture.hpp"

#include <deque>

#include "engine/render/frame.hpp"
#include "engine/runtime/statics.hpp"
#include "engine/runtime/time.hpp"

namespace rt {

namespace {
struct Moment {
  double time = 0;
  std::vector<DrawItem> items;
  std::vector<Bones> bones;
  std::vector<Ribbon> ribbons;
};
struct Recording {
  double record_until = -1;
  std::vector<DelayPoint> delay_curve;
  std::deque<Moment> moments;
};
Recording& recording = initially();

Matrix interpolate(const Matrix& a, const Matrix& b,
                   float fraction) {  // good enough for the small steps between two frames
  return {lerp(a.right, b.right, fraction), lerp(a.up, b.up, fraction), lerp(a.forward, b.forward, fraction),
          lerp(a.origin, b.origin, fraction)};
}
// Something that turns as fast as a ball can't be mixed: it would shrink on the way.
bool is_similar(const Matrix& a, const Matrix& b) {
  // For axes of equal length this compares the cosine of the turn: more than 0.6 means less than
  // about 53 degrees.
  return dot(a.up, b.up) > 0.6f * dot(a.up, a.up) && dot(a.right, b.right) > 0.6f * dot(a.right, a.right);
}

// Needs a time before the last point, and points in ascending order. Between {10, 8} and {12, 12},
// time 11 gives 8 + 4 * 1 / 2 = 10; before the first point, the first shown time stands still.
double shown_time(double time) {
  const auto next =
      std::ranges::find_if(recording.delay_curve, [&](const DelayPoint& late) { return late.now > time; });
  if (next == recording.delay_curve.begin()) return next->shown;
  const DelayPoint &from = *(next - 1), &to = *next;
  return from.shown + (to.shown - from.shown) * (time - from.now) / (to.now - from.now);
}
}  // namespace

// Also drops earlier moments and the earlier curve, so show_delayed() has to come after it.
void record_world(double seconds) { recording = {now().game + seconds}; }
void show_delayed(std::vector<DelayPoint> delay_curve) { recording.delay_curve = std::move(delay_curve); }
// Goes on while delayed, because the curve may still need moments from after record_until.
bool is_recording() { return now().game < recording.record_until || is_delayed(); }
bool is_delayed() {
  return !recording.delay_curve.empty() && now().game < recording.delay_curve.back().now && !recording.moments.empty();
}

void record_frame(const Frame& frame) {
  if (!is_recording()) {
    if (!recording.moments.empty()) recording = {};
    return;
  }
  constexpr double min_recorded_seconds = 0.5;
  const double oldest = is_delayed() ? shown_time(now().game) : now().game - min_recorded_seconds;
  Moment latest;
  auto& moments = recording.moments;
  // Leaves one moment at or before `oldest`, for blending: of 1, 2 and 3 with 2.5 as the oldest, 2
  // and 3 stay.
  for (; moments.size() > 1 && moments[1].time <= oldest; moments.pop_front())
    latest = std::move(moments.front());                      // reuses its memory
  if (!moments.empty() && moments.back().time == now().game)  // while the game stands still, one moment is enough
  {
    latest = std::move(moments.back());
    moments.pop_back();
  }
  latest.time = now().game;
  latest.items = frame.items;
  latest.bones = frame.bones;
  latest.ribbons = frame.ribbons;
  moments.push_back(std::move(latest));
}

void apply_delay(Frame& frame) {
  if (!is_delayed()) return;
  const double time = shown_time(now().game);
  auto& moments = recording.moments;
  const auto next = std::ranges::find_if(moments, [&](const Moment& moment) { return moment.time > time; });
  // Outside the remembered times both are the same moment, which makes the fraction 0.
  const Moment &from = next == moments.begin() ? moments.front() : *(next - 1),
               &to = next == moments.end() ? moments.back() : *next;
  const float fraction =
      to.time > from.time ? std::clamp(float((time - from.time) / (to.time - from.time)), 0.f, 1.f) : 0;
  // Copied before the checks below, so whatever can't be blended still shows `from`, not the
  // present. Ribbons are never blended.
  frame.items = from.items;
  frame.bones = from.bones;
  frame.ribbons = from.ribbons;
  std::erase_if(frame.particles, [](const DrawnParticle& particle) { return !particle.of_picture; });
  // Something was added or removed.
  if (from.items.size() != to.items.size() || from.bones.size() != to.bones.size()) return;
  for (std::size_t i = 0; i < frame.items.size(); ++i) {
    const Matrix &before = from.items[i].transform, &after = to.items[i].transform;
    if (from.items[i].mesh != to.items[i].mesh) continue;
    if (is_similar(before, after)) frame.items[i].transform = interpolate(before, after, fraction);
    else frame.items[i].transform.origin = lerp(before.origin, after.origin, fraction);
  }
  for (std::size_t i = 0; i < frame.bones.size(); ++i) {
    const Bones &before = from.bones[i], &after = to.bones[i];
    if (!std::ranges::equal(before, after, is_similar)) continue;  // another figure, or a limb that turns too fast
    for (std::size_t bone = 0; bone < bone_count; ++bone)
      frame.bones[i][bone] = interpolate(before[bone], after[bone], fraction);
  }
}

}  // namespace rt
