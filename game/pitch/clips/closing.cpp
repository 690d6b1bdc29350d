// The player's team below the banner at the end of a match. The figures look along +z, to the camera.
#include "game/pitch/clips/gestures.hpp"
#include "game/pitch/clips/recipes.hpp"

namespace game {

namespace clips {
namespace {

constexpr float clip_seconds = 13.2f, beat = .42f;

// ---- after batting: the hero runs up and throws the bat up, two team-mates lift and toss the hero, who catches the
// bat in the air. The three clips are made for one place.

constexpr float throw_time = .62f, seat_time = 1.62f, catch_time = 3.86f;
constexpr float carrier_distance = .50f;  // metres between the hips of hero and team-mate
struct Toss {
  float start, end, height;
};
constexpr Toss tosses[]{{1.90f, 2.34f, .20f}, {2.66f, 3.24f, .40f}, {5.30f, 5.86f, .55f}};
// Movements of all three on these beats.
constexpr float dance_beats[]{4.06f, 4.48f, 6.24f, 6.66f, 7.08f, 7.50f, 7.92f, 8.34f};
constexpr float loop_start = dance_beats[4], loop_end = dance_beats[7];
float looped_time(float t) { return t < loop_start ? t : loop_start + std::fmod(t - loop_start, 2 * beat); }

Motion carrier_body(Side s) {  // without the arms
  const float out = outward(s);
  Motion m;
  auto footfalls = strides({0, 1.08f, -3.4f, 0, 1, .25f, other(s)});
  for (Footfall& f : footfalls) f.at.x += f.line = out * mix(carrier_distance, 1.35f, smooth(-f.at.z / 3.4f));
  run(m, footfalls, {.16f, .80f, 12, 46, .24f, .03f, .96f});
  m.foot(s).step(1.02f, 1.24f, {out * (carrier_distance + .19f), 0, .02f}, out * 24, .06f);
  m.foot(other(s)).step(1.26f, 1.40f, {out * (carrier_distance - .16f), 0, .06f}, out * -6, .04f);
  const float x = out * carrier_distance;
  m.hips.add(0, {{1.12f, {x, .74f}},
                 {1.36f, {x, .50f}},
                 {seat_time, {x, .45f}},
                 {1.90f, {x, .90f}},
                 {2.12f, {x, .82f}},
                 {2.34f, {x, .81f}},
                 {2.46f, {x, .66f}},
                 {2.66f, {x, .91f}},
                 {2.92f, {x, .83f}},
                 {3.24f, {x, .82f}},
                 {3.36f, {x, .64f}},
                 {3.62f, {x, .84f}},
                 {catch_time, {x, .79f}},
                 {4.90f, {x, .84f}},
                 {5.10f, {x, .64f}},
                 {5.30f, {x, .91f}},
                 {5.55f, {x, .83f}},
                 {5.86f, {x, .82f}},
                 {5.94f, {x, .68f}}});
  m.pelvis.key(1.12f, {0, 10, 0}).key(seat_time, {0, 14, out * -6}).key(1.9f, {0, 0, out * -6});
  m.spine.key(1.12f, {0, 12, 0}).key(seat_time, {0, 8, out * -16}).key(1.9f, {0, -6, out * -14});
  m.look = {{0, {0, 1.7f, 3}},       {.9f, {0, 1.5f, 1}},     {1.3f, {out * .5f, 1.2f, 4}}, {1.9f, {0, 2.6f, 1.4f}},
            {2.4f, {0, 1.5f, 4}},    {2.9f, {0, 2.9f, 1.2f}}, {3.3f, {0, 1.6f, 4}},         {3.5f, {0, 4, 5}},
            {catch_time, {0, 4, 5}}, {4.2f, {0, 1.2f, 5}}};
  float side = 1;
  for (const float t : dance_beats) {
    side = -side;
    m.hips.key(t, {x + side * .06f, .84f}).key(t + beat * .45f, {x, .75f});
    m.spine.key(t, {side * 4, -6, out * -14 + side * -4}).key(t + beat / 2, {0, 2, out * -14});
  }
  return m;
}

Motion hero_motion() {
  static const Motion carrier = carrier_body(Left);
  const auto seat = [](float t) {
    const SolvedPose p = solve_joints(carrier.at(t));
    return Vector3{p.at[Hips].x + carrier_distance, p.at[ArmR].y + .13f, -.04f};
  };
  Motion m;
  run(m, strides({0, .56f, -2.5f, 0, 1, .3f, Left}), {.15f, .80f, 12, 54, .26f, .035f, .44f});
  m.foot_r.step(.48f, .72f, {.19f, 0, .06f}, 16, .06f);
  m.foot_l.step(.80f, .98f, {-.19f, 0, 0}, -16, .05f);
  m.hips.key(.58f, {0, .80f, -.04f}).key(.74f, {0, .84f, .02f}).key(1.0f, {0, .72f, .02f}).key(1.2f, {0, .80f, 0});
  m.hips.key(1.36f, {0, .66f, -.04f}).key(1.46f, {0, .86f, -.05f});  // the hero jumps, and the others are below
  m.air = {{1.44f, {}}, {1.54f, {1, 0, 0}}};
  for (float t = seat_time; t < loop_end; t += .07f)
    if (std::ranges::none_of(tosses, [=](const Toss& toss) { return t > toss.start - .03f && t < toss.end + .03f; }))
      m.hips.key(t, seat(t));
  for (const Toss& toss : tosses)
    m.hips.key(toss.start, seat(toss.start))
        .key((toss.start + toss.end) / 2, seat(toss.start) + Vector3{0, toss.height, 0})
        .key(toss.end, seat(toss.end));
  const Vector3 seated_legs{70, 46, 100};  // each thigh on a shoulder
  for (Track* leg : {&m.leg_l, &m.leg_r}) {
    *leg = {{1.4f, {20, 20, 60}}, {seat_time, seated_legs}};
    for (const Toss& toss : tosses)
      leg->key(toss.start, seated_legs).key((toss.start + toss.end) / 2, {48, 16, 74}).key(toss.end, seated_legs);
  }
  m.pelvis.key(.62f, {6, -6, 0}).key(1.0f, {0, 12, 0}).key(1.36f, {0, 14, 0}).key(seat_time, {0, 0, 0});
  m.spine.key(.46f, {-26, 6, 0}).key(throw_time, {16, -16, 4}).key(.78f, {8, -12, 0});
  m.spine.key(1.02f, {0, 20, 0}).key(1.22f, {0, -12, 0}).key(1.36f, {0, 16, 0}).key(seat_time, {0, 6, 0});
  m.arm_r.key(.40f, {-34, 16, 40}).key(.53f, {70, 14, 40}).key(throw_time, {156, 14, 6}).key(.76f, {174, 18, 6});
  m.arm_l.key(.46f, {30, 24, 60}).key(.76f, {20, 50, 50});
  for (Track* arm : {&m.arm_l, &m.arm_r}) {
    arm->key(1.00f, {56, 12, 128}).key(1.20f, {172, 8, 10}).key(1.40f, {156, 16, 44}).key(seat_time, {120, 56, 50});
    for (const Toss& toss : tosses)
      arm->key(toss.start - .06f, {90, 40, 110})
          .key((toss.start + toss.end) / 2, {168, 36, 6})
          .key(toss.end + .1f, {96, 44, 104});
  }
  m.arm_l.key(3.5f, {60, 40, 100}).key(catch_time, {80, 60, 60});
  m.arm_r.key(3.5f, {140, 24, 40}).key(catch_time - .1f, {174, 14, 4}).key(catch_time, {174, 14, 8});
  m.spine.key(catch_time, {0, -12, 0}).key(5.10f, {0, 16, 0}).key(5.55f, {0, -16, 0}).key(5.94f, {0, 12, 0});
  float side = 1;
  for (const float t : dance_beats) {
    side = -side;
    m.pelvis.key(t, {side * 6, 0, side * -5}).key(t + beat / 2, {});
    m.spine.key(t, {side * 8, -10, side * 8}).key(t + beat / 2, {0, 6, 0});
    m.arm_r.key(t, {144, 46, 12}).key(t + beat / 2, {104, 52, 74});
    m.arm_l.key(t, {100, 34, 114}).key(t + beat / 2, {168, 32, 8});
  }
  m.look = {{0, {0, 1.5f, 6}},      {throw_time, {.3f, 3.2f, 5}}, {.95f, {0, 1, 4}},
            {1.5f, {0, 1, 4}},      {2.12f, {0, 1.6f, 5}},        {3.0f, {0, 1.6f, 5}},
            {3.5f, {.3f, 4.3f, 5}}, {catch_time, {.4f, 4.3f, 5}}, {4.15f, {0, 1.2f, 5}}};
  m.fist = 80;
  return m;
}

Motion carrier_motion(Side s) {
  static const Motion hero = hero_motion();
  const float out = outward(s);
  Motion m = carrier_body(s);
  Track &inner = s == Left ? m.grab_r : m.grab_l, &outer = s == Left ? m.grab_l : m.grab_r;
  for (float t = 1.2f; t < loop_end; t += .07f) {  // one hand of each carries the hero, the other one holds a leg
    const SolvedPose hero_pose = solve_joints(hero.at(t));
    const Vector3 knee = hero_pose.at[joint_on(s, ShinL)], ankle = hero_pose.at[joint_on(s, FootL)];
    inner.key(t, hero_pose.at[Hips] + Vector3{out * .13f, -.16f, .08f});
    outer.key(t, mix(knee, ankle, .5f) + Vector3{out * .07f, 0, .09f});
  }
  const auto hold = [&](float with_inner, float with_outer) {
    return s == Left ? Vector3{with_outer, with_inner, 0} : Vector3{with_inner, with_outer, 0};
  };
  m.grab_weights = {{1.22f, {}}, {1.5f, hold(1, 1)}, {3.5f, hold(1, 1)}, {3.72f, hold(1, 0)}};
  for (const Toss& toss : tosses) {  // the others let go, so that their faces are visible
    const Vector3 hold_weights = hold(1, toss.start < catch_time ? 1.f : 0.f);
    m.grab_weights.key(toss.start, hold_weights).key((toss.start + toss.end) / 2, {}).key(toss.end, hold_weights);
  }
  m.arm(other(s)).key(1.2f, {60, 20, 80}).key(1.9f, {148, 2, 14});
  m.arm(s).key(1.2f, {60, 20, 80}).key(1.9f, {106, 60, 14}).key(3.24f, {106, 60, 14});
  m.arm(s).key(3.5f, {70, 30, 100});
  m.arm(s).key(5.08f, {60, 30, 110}).key(5.54f, {172, 26, 4}).key(5.94f, {90, 34, 112});
  bool up = s == Left;  // arms alternate
  for (const float t : dance_beats) m.arm(s).key(t, (up = !up) ? Vector3{168, 24, 12} : Vector3{96, 36, 116});
  m.fist = 70;
  return m;
}

// ---- after bowling: the hero slides on the knees, and the team-mates jump on top one by one. The last one tries to
// stand on the pile.

struct PileFigure {
  float landing_time;
  Vector3 hips;  // place of the hips in the pile
};
constexpr float first_beat = loop_start - 11 * beat, top_landing_time = 3.96f;
constexpr PileFigure pile[]{{2.06f, {0, .12f, 0}},
                            {2.06f, {-.29f, .37f, -.06f}},
                            {2.56f, {.29f, .41f, -.06f}},
                            {3.14f, {0, .87f, -.14f}},
                            {top_landing_time, {0, 1.80f, -.26f}}};  // stands

void add_lying(Motion& m, std::size_t i, Vector3 pelvis, Vector3 back) {
  const PileFigure& figure = pile[i];
  m.air.key(figure.landing_time - .3f, {1, 0, 0});
  for (Track* leg : {&m.leg_l, &m.leg_r})
    leg->key(figure.landing_time + .2f, i ? Vector3{18, 16, 24} : Vector3{-6, 12, 16});
  m.pelvis.key(figure.landing_time + .1f, pelvis);
  m.spine.key(figure.landing_time + .1f, back);
  float side = i % 2 ? 1.f : -1.f;
  for (float t = first_beat; t < loop_end + .01f; t += beat, side = -side) {
    if (t < figure.landing_time + .3f) continue;
    m.hips.key(t, figure.hips + Vector3{side * .015f, .02f, 0}).key(t + beat / 2, figure.hips);
    m.spine.key(t, back + Vector3{side * 6, -4, side * 5}).key(t + beat / 2, back);
  }
  for (const PileFigure& next : pile)  // the pile sinks with each landing
    if (next.landing_time >= figure.landing_time) {
      m.hips.cut(next.landing_time - .04f, next.landing_time + .30f)
          .key(next.landing_time, figure.hips + Vector3{0, .04f, 0});
      m.hips.key(next.landing_time + .11f, figure.hips - Vector3{0, i ? .07f : .02f, 0})
          .key(next.landing_time + .30f, figure.hips);
    }
}

Motion slide_on_knees() {
  constexpr float drop_time = .56f, stop_time = 1.46f, fall_time = pile[0].landing_time;
  Motion m;
  run(m, strides({0, drop_time - .1f, -4.3f, -2.3f, 1, 1, Left}), {.15f, .80f, 13, 54, .26f, .035f, drop_time - .14f});
  const Vector3 sliding_legs{-35, 10, 110}, kneeling_legs{-49, 8, 98};
  m.air = {{drop_time - .15f, {}}, {drop_time, {1, 0, 0}}};
  m.leg_l = m.leg_r = {{drop_time - .08f, {-52, 8, 108}},
                       {drop_time + .08f, sliding_legs},
                       {stop_time, sliding_legs},
                       {fall_time, kneeling_legs}};
  m.hips.key(drop_time + .06f, {0, .46f, -1.85f}).key(1.0f, {0, .44f, -.85f}).key(stop_time, {0, .44f, -.36f});
  m.hips.key(stop_time + .3f, {0, .468f, -.34f});
  m.pelvis.key(drop_time + .06f, {0, -8, 0}).key(stop_time, {0, -8, 0}).key(stop_time + .3f, {0, 0, 0});
  m.spine.key(drop_time - .1f, {0, 14, 0}).key(drop_time + .2f, {0, -24, 0}).key(stop_time - .1f, {0, -26, 0});
  m.spine.key(stop_time + .2f, {0, 20, 0}).key(stop_time + .46f, {0, -12, 0});
  for (Track* arm : {&m.arm_l, &m.arm_r}) {
    arm->key(drop_time, {20, 60, 40}).key(drop_time + .2f, {10, 104, 8}).key(stop_time - .05f, {14, 108, 8});
    arm->key(stop_time + .2f, {70, 22, 122}).key(stop_time + .46f, {158, 16, 14}).key(fall_time + .2f, {120, 40, 60});
  }
  add_lying(m, 0, {0, 91, 0}, {0, -13, 0});
  bool up = false;
  for (float t = first_beat; t < loop_end + .01f; t += beat, up = !up) {  // beats the grass with the fists
    m.grab_l.key(t, {-.38f, up ? .26f : .06f, .5f});
    m.grab_r.key(t, {.38f, up ? .06f : .26f, .5f});
  }
  m.grab_weights = {{fall_time, {}}, {fall_time + .22f, {1, 1, 0}}};
  m.look = {{0, {0, 1.6f, 6}}, {drop_time + .2f, {0, 3.2f, 4}}, {stop_time, {0, 3, 4}}, {stop_time + .3f, {0, 1, 5}}};
  m.fist = 80;
  return m;
}

Motion dive_onto_pile(std::size_t i) {
  const auto& [landing_time, lying] = pile[i];
  const float jump_time = landing_time - .46f, from = -1.75f;  // distance from the pile at the jump
  Motion m;
  auto footfalls = strides({0, jump_time, from - 4.4f * jump_time, from, 1, 1, Left});
  for (Footfall& f : footfalls) f.at.x += f.line = lying.x * (1 - f.at.z * .6f);
  run(m, footfalls, {.15f, .81f, 13, 54, .26f, .035f, jump_time});
  m.air = {{jump_time + .04f, {}}, {jump_time + .16f, {1, 0, 0}}};
  m.leg_l = m.leg_r = {{jump_time, {-10, 10, 40}}, {jump_time + .2f, {-20, 14, 50}}};
  m.hips.key(jump_time + .22f, mix(Vector3{lying.x, .9f, from}, lying, .5f) + Vector3{0, .34f, 0});
  m.pelvis.key(jump_time + .24f, {0, 40, 0});
  m.spine.key(jump_time + .24f, {0, -24, 0});
  for (Track* arm : {&m.arm_l, &m.arm_r}) arm->key(jump_time + .2f, {150, 44, 10}).key(landing_time, {130, 60, 20});
  bool up = i % 2;
  for (float t = first_beat; t < loop_end + .01f; t += beat, up = !up)
    if (t > landing_time + .2f) {
      m.arm_l.key(t, up ? Vector3{150, 50, 10} : Vector3{100, 60, 90});
      m.arm_r.key(t, up ? Vector3{100, 60, 90} : Vector3{150, 50, 10});
    }
  add_lying(m, i, {lying.x * -30, 56, 0}, {0, -24, 0});
  m.look = {{0, {0, 1.2f, 6}}};
  m.fist = 70;
  return m;
}

Motion jump_onto_pile(bool keeps_balance) {
  constexpr float jump_time = top_landing_time - .62f, from = -1.7f, balance_end = 4.98f;
  constexpr Vector3 back{0, 1.0f, -.28f};  // of the figure below the feet
  Motion m;
  auto footfalls = strides({0, jump_time, from - 4.4f * jump_time, from, 1, 1, Left});
  for (Footfall& f : footfalls) f.at.x += f.line = .5f - (f.at.z - from) * .22f;
  run(m, footfalls, {.15f, .81f, 13, 54, .26f, .035f, jump_time});
  for (Side s : {Left, Right})
    m.foot(s).step(jump_time + (s == Left ? .08f : .02f), top_landing_time, back + Vector3{outward(s) * .2f, 0, 0},
                   outward(s) * 30);
  m.air = {{jump_time + .04f, {}},
           {jump_time + .16f, {1, 0, 0}},
           {top_landing_time - .12f, {1, 0, 0}},
           {top_landing_time, {}}};
  m.leg_l =
      m.leg_r = {{jump_time + .1f, {10, 20, 60}}, {jump_time + .34f, {64, 44, 96}}, {top_landing_time, {14, 16, 36}}};
  m.hips.key(jump_time + .34f, {.2f, 2.35f, -.9f})
      .key(top_landing_time, pile[4].hips)
      .key(top_landing_time + .12f, back + Vector3{0, .56f, 0});
  m.pelvis.key(jump_time + .3f, {0, -8, 0}).key(top_landing_time, {0, 10, 0});
  m.spine.key(jump_time + .3f, {0, -20, 0}).key(top_landing_time + .1f, {0, 26, 0});
  for (Track* arm : {&m.arm_l, &m.arm_r})
    arm->key(jump_time + .3f, {160, 50, 10}).key(top_landing_time + .1f, {60, 80, 20});
  float side = -1;
  for (float t = top_landing_time + .3f; t < balance_end - .1f; t += .24f, side = -side) {  // balances with the arms
    const float imbalance = side * (t - top_landing_time);
    m.hips.key(t, back + Vector3{imbalance * .26f, .70f, 0});
    m.pelvis.key(t, {0, 4, imbalance * -22});
    m.spine.key(t, {imbalance * 14, 8, imbalance * 50});
    m.arm_l.key(t, {20, side > 0 ? 140.f : 62.f, 14});
    m.arm_r.key(t, {20, side > 0 ? 62.f : 140.f, 14});
  }
  m.look = {{0, {0, 1.2f, 6}},
            {top_landing_time, {0, .8f, 3}},
            {balance_end, {0, .8f, 3}},
            {balance_end + .3f, {0, 1.8f, 8}}};
  m.fist = 30;
  bool up = false;
  if (keeps_balance) {
    for (float t = balance_end; t < loop_end + .01f; t += beat, up = !up) {
      m.hips.key(t, back + Vector3{0, .66f, 0}).key(t + beat / 2, back + Vector3{0, .80f, 0});
      m.pelvis.key(t, {});
      m.spine.key(t, {0, 8, 0}).key(t + beat / 2, {0, -10, 0});
      for (Track* arm : {&m.arm_l, &m.arm_r}) arm->key(t, {120, 50, 60}).key(t + beat / 2, {168, 34, 6});
    }
    return m;
  }
  constexpr float grass_landing_time = balance_end + .6f;  // falls beside the hero
  constexpr Vector3 grass{-.84f, .12f, .1f};
  m.air.key(balance_end - .06f, {}).key(balance_end + .08f, {1, 0, 0});
  m.leg_l.key(balance_end + .2f, {30, 50, 30}).key(grass_landing_time + .1f, {-6, 14, 16});
  m.leg_r.key(balance_end + .2f, {-10, 60, 50}).key(grass_landing_time + .1f, {-6, 14, 60});
  m.hips.key(balance_end, back + Vector3{-.2f, .74f, .02f})
      .key(balance_end + .22f, {-.56f, 1.62f, .02f})
      .key(grass_landing_time, grass);
  m.pelvis.key(balance_end, {0, 0, 16}).key(balance_end + .22f, {0, 30, 40}).key(grass_landing_time, {0, 91, 0});
  m.spine.key(balance_end, {0, -6, 20}).key(grass_landing_time, {0, -18, 0});
  for (Track* arm : {&m.arm_l, &m.arm_r})
    arm->key(balance_end + .1f, {150, 60, 10}).key(grass_landing_time, {150, 40, 20});
  m.hips.key(grass_landing_time + .12f, grass + Vector3{0, .10f, 0}).key(grass_landing_time + .26f, grass);
  for (float t = loop_start - beat; t < loop_end + .01f; t += beat, up = !up) {
    m.grab_l.key(t, grass + Vector3{-.38f, up ? .14f : -.06f, .5f});
    m.grab_r.key(t, grass + Vector3{.34f, up ? -.06f : .14f, .5f});
  }
  m.grab_weights = {{grass_landing_time, {}}, {grass_landing_time + .3f, {1, 1, 0}}};
  return m;
}

// ---- the other team-mates, each with their own celebration

constexpr float arrival = 1.3f;  // seconds; their own movement begins
Motion run_in() {
  Motion m;
  run(m, strides({0, arrival - .06f, -3.6f, 0, 1, .2f, Left}), {.15f, .81f, 13, 50, .26f, .035f, arrival - .16f});
  m.foot_r.step(arrival - .14f, arrival + .04f, {.15f, 0, 0}, 12, .05f);
  m.look = {{0, {0, 1.8f, 8}}, {2.4f, {0, 2.6f, 5}}, {3.4f, {0, 4, 5}}, {catch_time, {0, 4, 5}}, {4.3f, {0, 1.4f, 8}}};
  return m;
}

Motion jump_repeatedly() { return run_and_jump(3.4f, 1.2f, 6); }

Motion punch_alternately() {  // and steps from foot to foot
  Motion m = run_in();
  for (int i = 0; arrival + beat * float(i) < clip_seconds; ++i) {
    // The side of the raised arm and of the standing foot.
    const float t = arrival + beat * float(i), side = i % 2 ? 1.f : -1.f;
    const Side up = i % 2 ? Right : Left, down = other(up);
    m.foot(down).step(t + .06f, t + .32f, {outward(down) * .2f, 0, .04f}, outward(down) * 20, .2f, .1f);
    m.hips.key(t, {side * -.03f, .74f, .04f}).key(t + .2f, {side * .07f, .90f, .04f});
    m.pelvis.key(t, {0, 8, 0}).key(t + .2f, {side * -16, -2, side * 5});
    m.spine.key(t, {0, 10, 0}).key(t + .2f, {side * 20, -12, side * -7});
    m.arm(up).key(t, {96, 22, 116}).key(t + .2f, {172, 22, 6});
    m.arm(down).key(t, {96, 22, 116}).key(t + .2f, {64, 34, 120});
  }
  m.fist = 82;
  return m;
}

Motion clap_overhead() {  // and jumps with legs apart
  Motion m = run_in();
  for (int i = 0; arrival + beat * float(i) < clip_seconds; ++i) {
    const float t = arrival + beat * float(i), wide = i % 2 ? .13f : .33f;
    for (Side s : {Left, Right}) {
      m.foot(s).step(t + .08f, t + .32f, {outward(s) * wide, 0, .02f}, outward(s) * 16, .12f);
      m.arm(s).key(t + .34f, i % 2 ? Vector3{96, 76, 30} : Vector3{176, 2, 34});
    }
    m.hips.key(t, {0, .74f, .02f}).key(t + .2f, {0, .93f, .02f});
    m.spine.key(t, {0, 8, 0}).key(t + .2f, {0, -10, 0});
  }
  m.fist = 10;
  return m;
}

Motion punch_with_both() {
  Motion m = run_in();
  for (int i = 0; arrival + beat * float(i) < clip_seconds; ++i) {
    const float t = arrival + beat * float(i), side = i % 2 ? 1.f : -1.f;
    m.hips.key(t, {side * .07f, .74f, .03f}).key(t + beat / 2, {0, .82f, .03f});
    m.pelvis.key(t, {side * 14, 6, side * -5});
    m.spine.key(t, {side * -18, 8, side * 8}).key(t + beat / 2, {0, -8, 0});
    for (Track* arm : {&m.arm_l, &m.arm_r}) arm->key(t, i % 2 ? Vector3{160, 34, 20} : Vector3{70, 30, 116});
  }
  m.fist = 82;
  return m;
}

// ---- after a defeat: sits on the drinks box and looks at the grass until a team-mate's hand touches a shoulder. Then
// both look to the camera and nod.

constexpr float walk_start = .35f, touch_time = 1.35f, look_up_time = 1.75f, nod_time = 3.05f;
constexpr float breath = .825f;  // half a breath; eight of them fit into the repeated part

void add_breathing(Motion& m, float from, Vector3 hips, Vector3 back) {
  bool is_inhaling = false;
  for (int i = int(from / breath) + 1; float(i) * breath < clip_seconds + .01f; ++i, is_inhaling = !is_inhaling) {
    m.hips.key(float(i) * breath, hips + Vector3{0, i % 2 ? .010f : 0, 0});
    m.spine.key(float(i) * breath, back + Vector3{0, i % 2 ? -2.f : 2.f, 0});
  }
}

void add_nod(Motion& m, float delay = 0) {  // once, and again while the card is visible
  constexpr Vector3 at_us{0, 1.25f, 6}, chin_down{0, -.9f, 6}, chin_up{0, 2.2f, 6};
  for (const float t : {nod_time + delay, nod_time + delay + clip_seconds / 2}) {
    m.look.key(t - .45f, at_us).key(t - .2f, chin_up).key(t, chin_down).key(t + .26f, at_us);
    m.look.key(t + .42f, {0, .4f, 6}).key(t + .65f, at_us);
  }
}

Motion sit() {
  constexpr Vector3 seat{0, .60f, -.03f}, upright{0, 14, 0};
  Motion m;
  m.foot_l.stand({-.25f, 0, .40f}, -16);
  m.foot_r.stand({.25f, 0, .44f}, 14);
  m.hips = {{0, seat}, {touch_time, seat}, {touch_time + .1f, seat - Vector3{0, .02f, 0}}, {look_up_time, seat}};
  m.pelvis = {{0, {0, 6, 0}}};
  m.spine = {{0, {0, 40, 0}},
             {touch_time, {0, 42, 0}},
             {touch_time + .1f, {0, 46, 0}},
             {look_up_time, {0, 36, 0}},
             {nod_time - .4f, upright}};
  add_breathing(m, nod_time, seat, upright);
  m.look = {{0, {0, 0, 1.3f}},
            {touch_time + .15f, {.05f, 0, 1.3f}},
            {look_up_time + .2f, {1.2f, 1.75f, 1.2f}},
            {nod_time - .75f, {1.2f, 1.75f, 1.2f}}};
  add_nod(m);
  m.arm_l = m.arm_r = {{0, {40, 14, 60}}};
  m.fist = 70;
  return m;
}

Batter sit_with_bat() {
  Batter batter;
  batter.body = sit();
  batter.bat.key(0, {.05f, .88f, .50f}, {.10f, -.97f, .22f}, {0, 0, 1});
  for (const float t : {nod_time, nod_time + clip_seconds / 2})  // the bat taps the ground with the nod
    batter.bat.key(t - .45f, {.05f, .90f, .48f}, {.10f, -.97f, .20f}, {0, 0, 1})
        .key(t - .16f, {.05f, 1.04f, .47f}, {.08f, -.98f, .16f}, {0, 0, 1})
        .key(t + .02f, {.05f, .90f, .48f}, {.10f, -.97f, .20f}, {0, 0, 1}, 0);
  return batter;
}

Batter sit_with_ball() {  // in the hands, then shows it
  Batter batter;
  batter.one_hand = true;
  Motion& m = batter.body = sit();
  m.grab_l = {{0, {-.12f, .52f, .50f}}};
  m.grab_r = {{0, {.13f, .55f, .50f}}, {look_up_time + .3f, {.13f, .55f, .50f}}};
  for (const float t : {nod_time, nod_time + clip_seconds / 2})
    m.grab_r.key(t - .4f, {.14f, .58f, .50f})
        .key(t + .05f, {.22f, 1.0f, .56f})
        .key(t + 1.5f, {.22f, .98f, .56f})
        .key(t + 2.1f, {.14f, .56f, .50f});
  m.grab_weights = {{0, {1, 1, 0}}};
  return batter;
}

Motion touch_shoulder() {
  static const Batter other = sit_with_bat();
  constexpr Vector3 start_position{1.25f, .82f, -.85f}, end_position{.72f, .80f, -.08f}, back{0, 8, -6};
  Motion m;
  m.foot_l.stand({1.08f, 0, -.86f}, -14);
  m.foot_r.stand({1.42f, 0, -.84f}, 10);
  m.foot_l.step(walk_start, walk_start + .32f, {.74f, 0, -.42f}, -20, .07f);
  m.foot_r.step(walk_start + .30f, walk_start + .62f, {.90f, 0, -.06f}, 12, .07f);
  m.foot_l.step(walk_start + .60f, walk_start + .88f, {.55f, 0, -.12f}, -16, .06f);
  m.hips = {{0, start_position},
            {walk_start, start_position},
            {walk_start + .5f, mix(start_position, end_position, .62f)},
            {walk_start + .95f, end_position}};
  m.pelvis = {{0, {-20, 2, 0}}, {walk_start + .9f, {-14, 4, 0}}, {nod_time - .5f, {-4, 2, 0}}};
  m.spine = {{0, {0, 14, 0}},
             {walk_start + .6f, {-6, 14, 0}},
             {touch_time, {-14, 20, -10}},
             {look_up_time + .5f, {-14, 18, -10}},
             {nod_time - .4f, back}};
  add_breathing(m, nod_time, end_position, back);
  m.look = {{0, {0, .9f, .4f}}, {look_up_time, {0, 1.1f, .5f}}, {nod_time - .7f, {0, 1.1f, .5f}}};
  add_nod(m, .12f);
  m.arm_l = {{0, {8, 12, 24}}};
  m.arm_r = {{0, {8, 12, 24}}, {touch_time, {14, 14, 36}}};
  for (float t = touch_time; t < clip_seconds + .01f; t += .1f) {  // follows the shoulder
    const SolvedPose seated_pose = solve_joints(other.pose(t));
    m.grab_l.key(t, seated_pose.at[ArmR] + Vector3{.04f, .07f, .03f});
  }
  m.grab_l.key(touch_time - .3f, m.grab_l.at(touch_time) + Vector3{.16f, .26f, .10f});
  for (const float pat : {touch_time + .34f, touch_time + .68f})
    m.grab_l.key(pat - .17f, m.grab_l.at(pat) + Vector3{.03f, .10f, 0});
  m.grab_weights = {{touch_time - .6f, {}}, {touch_time - .1f, {1, 0, 0}}};
  m.fist = 18;
  return m;
}

Motion stand_with_hands_on_hips() {
  constexpr Vector3 position{-.40f, .82f, -.66f}, back{0, 6, 0};
  Motion m;
  m.foot_l.stand({-.60f, 0, -.66f}, -18);
  m.foot_r.stand({-.23f, 0, -.62f}, 10);
  m.hips = {{0, position}};
  m.pelvis = {{0, {10, 2, 0}}};
  m.spine = {{0, {6, 20, 0}}, {look_up_time, {6, 20, 0}}, {nod_time - .4f, back}};
  add_breathing(m, nod_time, position, back);
  m.look = {{0, {-.4f, 0, 2}}, {look_up_time + .2f, {.2f, 1, .6f}}, {nod_time - .6f, {.2f, 1, .6f}}};
  add_nod(m, .22f);
  put_hand_on_hip(m, Left, 0);
  put_hand_on_hip(m, Right, 0);
  m.fist = 50;
  return m;
}

Motion kneel() {
  constexpr Vector3 position{-.66f, .468f, .34f}, back{10, 4, 0};
  Motion m;
  m.foot_l.stand({-.80f, 0, .3f}, 20);
  m.foot_r.stand({-.50f, 0, .3f}, 20);
  m.air = {{0, {1, 0, 0}}};
  m.leg_l = m.leg_r = {{0, {-49, 9, 98}}};
  m.hips = {{0, position}};
  m.pelvis = {{0, {42, 0, 0}}, {look_up_time + .3f, {42, 0, 0}}, {nod_time - .3f, {20, 0, 0}}};
  m.spine = {{0, {10, 14, 0}}, {look_up_time + .3f, {10, 14, 0}}, {nod_time - .3f, back}};
  add_breathing(m, nod_time, position, back);
  m.look = {{0, {-.1f, .9f, .3f}}, {nod_time - .7f, {-.1f, .9f, .3f}}};
  add_nod(m, .3f);
  m.arm_l = {{0, {10, 14, 40}}};
  m.arm_r = {{0, {40, 14, 50}}};
  m.grab_r = {{0, {-.24f, .56f, .34f}}};
  m.grab_weights = {{0, {0, 1, 0}}};
  for (const float t : {nod_time + .3f, nod_time + .3f + clip_seconds / 2})  // raises a fist
    m.arm_l.key(t - .4f, {10, 14, 40}).key(t, {74, 18, 122}).key(t + .9f, {70, 18, 124}).key(t + 1.5f, {10, 14, 40});
  m.fist = 60;
  return m;
}

}  // namespace

std::vector<BatterRecipe> closing_hero_recipes() {
  return {{"feasts 0", int(clip_seconds * 30),
           [] {
             Batter hero;
             hero.body = hero_motion();
             hero.one_hand = true;
             hero.blade_angle = 36;
             hero.to_recipe_time = looped_time;
             hero.throw_time = throw_time;
             hero.catch_time = catch_time;
             hero.throw_height = 2.6f;
             return hero;
           }},
          {"beaten 0", int(clip_seconds * 30), sit_with_bat},
          {"beaten 4", int(clip_seconds * 30), sit_with_ball}};  // for a player who bowled last
}

std::vector<Recipe> closing_recipes() {
  std::vector<Recipe> all;
  const auto add = [&](const std::string& group, int i, std::initializer_list<Motion (*)()> makers) {
    for (auto make : makers)
      all.push_back({group + " " + std::to_string(i++),
                     [make](const std::string& name) { return figure_clip(name, int(clip_seconds * 30), make()); }});
  };
  const auto add_looped = [&](const std::string& group, int i, const std::function<Motion()>& make) {
    all.push_back({group + " " + std::to_string(i), [make](const std::string& name) {
                     return figure_clip(name, int(clip_seconds * 30),
                                        [m = make()](float t) { return m.at(looped_time(t)); });
                   }});
  };
  for (Side s : {Left, Right}) add_looped("feasts", 1 + s, [s] { return carrier_motion(s); });
  add_looped("slides", 0, slide_on_knees);
  for (int i : {1, 2, 3}) add_looped("slides", i, [i] { return dive_onto_pile(i); });
  for (bool keeps_balance : {true, false})
    add_looped("slides", keeps_balance ? 4 : 5, [keeps_balance] { return jump_onto_pile(keeps_balance); });
  add("feasts", 3, {punch_alternately, jump_repeatedly, clap_overhead, punch_with_both});
  add("beaten", 1, {touch_shoulder, stand_with_hands_on_hips, kneel});
  return all;
}

}  // namespace clips

}  // namespace game
