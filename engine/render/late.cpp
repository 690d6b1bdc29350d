/*
 * Records the last frames of the world and can swap the present one for a mix of two older ones.
 * `remember` appends to a queue that runs from old to new, `shown_time` maps game time to the time
 * to show, and `lay_back` mixes the two moments around it. All of them share `memory`. A frame
 * must be remembered before it is laid back, or its delayed picture would be recorded as the
 * present.
 */
#include "engine/render/late.hpp"

#include <deque>

#include "engine/render/frame.hpp"
#include "engine/runtime/statics.hpp"
#include "engine/runtime/time.hpp"

namespace rt {

namespace {
struct Moment {
  double time = 0;
  std::vector<Item> items;
  std::vector<Bones> bones;
  std::vector<Ribbon> ribbons;
};
struct Memory {
  double until = -1;
  std::vector<Late> way;
  std::deque<Moment> moments;
};
Memory& memory = initially();

Matrix mix(const Matrix& a, const Matrix& b, float part) {  // good enough for the small steps between two frames
  return {lerp(a.right, b.right, part), lerp(a.up, b.up, part), lerp(a.forward, b.forward, part),
          lerp(a.origin, b.origin, part)};
}
// Something that turns as fast as a ball can't be mixed: it would shrink on the way.
bool alike(const Matrix& a, const Matrix& b) {
  // For axes of equal length 0.6 is the cosine of about 53 degrees, so a larger turn fails.
  return dot(a.up, b.up) > 0.6f * dot(a.up, a.up) && dot(a.right, b.right) > 0.6f * dot(a.right, a.right);
}

// Needs a point of `way` after `time`, which `shows_late` ensures. Between {10, 8} and {12, 12},
// time 11 gives 8 + 4 * 1 / 2 = 10.
double shown_time(double time) {
  const auto next = std::ranges::find_if(memory.way, [&](const Late& late) { return late.now > time; });
  if (next == memory.way.begin()) return next->shown;
  const Late &from = *(next - 1), &to = *next;
  return from.shown + (to.shown - from.shown) * (time - from.now) / (to.now - from.now);
}
}  // namespace

// Also drops the old moments and any way still being shown.
void remember_the_world(double seconds) { memory = {now().game + seconds}; }
void show_late(std::vector<Late> way) { memory.way = std::move(way); }
bool remembers() { return now().game < memory.until || shows_late(); }
bool shows_late() { return !memory.way.empty() && now().game < memory.way.back().now && !memory.moments.empty(); }

void remember(const Frame& frame) {
  if (!remembers()) {
    if (!memory.moments.empty()) memory = {};
    return;
  }
  constexpr double long_enough = 0.5;
  const double oldest = shows_late() ? shown_time(now().game) : now().game - long_enough;
  Moment latest;
  auto& all = memory.moments;
  // Keeps one moment at or before `oldest` to mix from: of 1.0, 1.1 and 1.2 with `oldest` 1.15,
  // only 1.0 goes.
  for (; all.size() > 1 && all[1].time <= oldest; all.pop_front())
    latest = std::move(all.front());                  // reuses its memory
  if (!all.empty() && all.back().time == now().game)  // while the game stands still, one moment is enough
    latest = std::move(all.back()), all.pop_back();
  latest.time = now().game;
  latest.items = frame.items, latest.bones = frame.bones, latest.ribbons = frame.ribbons;
  all.push_back(std::move(latest));
}

void lay_back(Frame& frame) {
  if (!shows_late()) return;
  const double time = shown_time(now().game);
  auto& all = memory.moments;
  const auto next = std::ranges::find_if(all, [&](const Moment& moment) { return moment.time > time; });
  // Outside the recorded times both are the same moment, so `part` is 0 and nothing is divided by
  // zero.
  const Moment &from = next == all.begin() ? all.front() : *(next - 1), &to = next == all.end() ? all.back() : *next;
  const float part = to.time > from.time ? std::clamp(float((time - from.time) / (to.time - from.time)), 0.f, 1.f) : 0;
  // The older moment is the base; whatever can't be mixed below stays as it was then.
  frame.items = from.items, frame.bones = from.bones, frame.ribbons = from.ribbons;
  std::erase_if(frame.sparks, [](const Spark& spark) { return !spark.of_picture; });
  // Something was added or removed.
  if (from.items.size() != to.items.size() || from.bones.size() != to.bones.size()) return;
  for (std::size_t i = 0; i < frame.items.size(); ++i) {
    const Matrix &before = from.items[i].place, &after = to.items[i].place;
    if (from.items[i].mesh != to.items[i].mesh) continue;
    if (alike(before, after)) frame.items[i].place = mix(before, after, part);
    else frame.items[i].place.origin = lerp(before.origin, after.origin, part);
  }
  for (std::size_t i = 0; i < frame.bones.size(); ++i) {
    const Bones &before = from.bones[i], &after = to.bones[i];
    if (!std::ranges::equal(before, after, alike)) continue;  // another figure, or a limb that turns too fast
    for (std::size_t bone = 0; bone < bone_count; ++bone) frame.bones[i][bone] = mix(before[bone], after[bone], part);
  }
}

}  // namespace rt
