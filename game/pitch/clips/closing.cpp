// The player's team below the banner at the end of a match. The figures look along +z, to the camera.
#include "game/pitch/clips/gestures.hpp"
#include "game/pitch/clips/recipes.hpp"

namespace game {

namespace clips {
namespace {

constexpr float story = 13.2f, beat = .42f;

// ---- after batting: the hero runs up and throws the bat up, two team-mates lift and toss the hero, who catches the
// bat in the air. The three clips are made for one place.

constexpr float thrown = .62f, seated = 1.62f, caught = 3.86f;
constexpr float beside = .50f;  // metres between the hips of hero and team-mate
struct Toss {
  float leaves, lands, height;
};
constexpr Toss tosses[]{{1.90f, 2.34f, .20f}, {2.66f, 3.24f, .40f}, {5.30f, 5.86f, .55f}};
// Movements of all three on these beats.
constexpr float dances[]{4.06f, 4.48f, 6.24f, 6.66f, 7.08f, 7.50f, 7.92f, 8.34f};
constexpr float last_beats = dances[4], told = dances[7];
float goes_on(float t) { return t < last_beats ? t : last_beats + std::fmod(t - last_beats, 2 * beat); }

Motion below_him(Side s) {  // without the arms
  const float out = outward(s);
  Motion m;
  auto falls = strides({0, 1.08f, -3.4f, 0, 1, .25f, other(s)});
  for (Footfall& f : falls) f.at.x += f.line = out * mix(beside, 1.35f, smooth(-f.at.z / 3.4f));
  run(m, falls, {.16f, .80f, 12, 46, .24f, .03f, .96f});
  m.foot(s).step(1.02f, 1.24f, {out * (beside + .19f), 0, .02f}, out * 24, .06f);
  m.foot(other(s)).step(1.26f, 1.40f, {out * (beside - .16f), 0, .06f}, out * -6, .04f);
  const float x = out * beside;
  m.hips.add(0, {{1.12f, {x, .74f}},
                 {1.36f, {x, .50f}},
                 {seated, {x, .45f}},
                 {1.90f, {x, .90f}},
                 {2.12f, {x, .82f}},
                 {2.34f, {x, .81f}},
                 {2.46f, {x, .66f}},
                 {2.66f, {x, .91f}},
                 {2.92f, {x, .83f}},
                 {3.24f, {x, .82f}},
                 {3.36f, {x, .64f}},
                 {3.62f, {x, .84f}},
                 {caught, {x, .79f}},
                 {4.90f, {x, .84f}},
                 {5.10f, {x, .64f}},
                 {5.30f, {x, .91f}},
                 {5.55f, {x, .83f}},
                 {5.86f, {x, .82f}},
                 {5.94f, {x, .68f}}});
  m.pelvis.key(1.12f, {0, 10, 0}).key(seated, {0, 14, out * -6}).key(1.9f, {0, 0, out * -6});
  m.spine.key(1.12f, {0, 12, 0}).key(seated, {0, 8, out * -16}).key(1.9f, {0, -6, out * -14});
  m.look = {{0, {0, 1.7f, 3}},    {.9f, {0, 1.5f, 1}},     {1.3f, {out * .5f, 1.2f, 4}}, {1.9f, {0, 2.6f, 1.4f}},
            {2.4f, {0, 1.5f, 4}}, {2.9f, {0, 2.9f, 1.2f}}, {3.3f, {0, 1.6f, 4}},         {3.5f, {0, 4, 5}},
            {caught, {0, 4, 5}},  {4.2f, {0, 1.2f, 5}}};
  float side = 1;
  for (const float t : dances) {
    side = -side;
    m.hips.key(t, {x + side * .06f, .84f}).key(t + beat * .45f, {x, .75f});
    m.spine.key(t, {side * 4, -6, out * -14 + side * -4}).key(t + beat / 2, {0, 2, out * -14});
  }
  return m;
}

Motion is_the_hero() {
  static const Motion friend_ = below_him(Left);
  const auto seat = [](float t) {
    const Placed p = place(friend_.at(t));
    return Vector3{p.at[Hips].x + beside, p.at[ArmR].y + .13f, -.04f};
  };
  Motion m;
  run(m, strides({0, .56f, -2.5f, 0, 1, .3f, Left}), {.15f, .80f, 12, 54, .26f, .035f, .44f});
  m.foot_r.step(.48f, .72f, {.19f, 0, .06f}, 16, .06f);
  m.foot_l.step(.80f, .98f, {-.19f, 0, 0}, -16, .05f);
  m.hips.key(.58f, {0, .80f, -.04f}).key(.74f, {0, .84f, .02f}).key(1.0f, {0, .72f, .02f}).key(1.2f, {0, .80f, 0});
  m.hips.key(1.36f, {0, .66f, -.04f}).key(1.46f, {0, .86f, -.05f});  // the hero jumps, and the others are below
  m.air = {{1.44f, {}}, {1.54f, {1, 0, 0}}};
  for (float t = seated; t < told; t += .07f)
    if (std::ranges::none_of(tosses, [=](const Toss& up) { return t > up.leaves - .03f && t < up.lands + .03f; }))
      m.hips.key(t, seat(t));
  for (const Toss& up : tosses)
    m.hips.key(up.leaves, seat(up.leaves))
        .key((up.leaves + up.lands) / 2, seat(up.leaves) + Vector3{0, up.height, 0})
        .key(up.lands, seat(up.lands));
  const Vector3 sits{70, 46, 100};  // each thigh on a shoulder
  for (Track* leg : {&m.leg_l, &m.leg_r}) {
    *leg = {{1.4f, {20, 20, 60}}, {seated, sits}};
    for (const Toss& up : tosses)
      leg->key(up.leaves, sits).key((up.leaves + up.lands) / 2, {48, 16, 74}).key(up.lands, sits);
  }
  m.pelvis.key(.62f, {6, -6, 0}).key(1.0f, {0, 12, 0}).key(1.36f, {0, 14, 0}).key(seated, {0, 0, 0});
  m.spine.key(.46f, {-26, 6, 0}).key(thrown, {16, -16, 4}).key(.78f, {8, -12, 0});
  m.spine.key(1.02f, {0, 20, 0}).key(1.22f, {0, -12, 0}).key(1.36f, {0, 16, 0}).key(seated, {0, 6, 0});
  m.arm_r.key(.40f, {-34, 16, 40}).key(.53f, {70, 14, 40}).key(thrown, {156, 14, 6}).key(.76f, {174, 18, 6});
  m.arm_l.key(.46f, {30, 24, 60}).key(.76f, {20, 50, 50});
  for (Track* arm : {&m.arm_l, &m.arm_r}) {
    arm->key(1.00f, {56, 12, 128}).key(1.20f, {172, 8, 10}).key(1.40f, {156, 16, 44}).key(seated, {120, 56, 50});
    for (const Toss& up : tosses)
      arm->key(up.leaves - .06f, {90, 40, 110})
          .key((up.leaves + up.lands) / 2, {168, 36, 6})
          .key(up.lands + .1f, {96, 44, 104});
  }
  m.arm_l.key(3.5f, {60, 40, 100}).key(caught, {80, 60, 60});
  m.arm_r.key(3.5f, {140, 24, 40}).key(caught - .1f, {174, 14, 4}).key(caught, {174, 14, 8});
  m.spine.key(caught, {0, -12, 0}).key(5.10f, {0, 16, 0}).key(5.55f, {0, -16, 0}).key(5.94f, {0, 12, 0});
  float side = 1;
  for (const float t : dances) {
    side = -side;
    m.pelvis.key(t, {side * 6, 0, side * -5}).key(t + beat / 2, {});
    m.spine.key(t, {side * 8, -10, side * 8}).key(t + beat / 2, {0, 6, 0});
    m.arm_r.key(t, {144, 46, 12}).key(t + beat / 2, {104, 52, 74});
    m.arm_l.key(t, {100, 34, 114}).key(t + beat / 2, {168, 32, 8});
  }
  m.look = {{0, {0, 1.5f, 6}},      {thrown, {.3f, 3.2f, 5}}, {.95f, {0, 1, 4}},
            {1.5f, {0, 1, 4}},      {2.12f, {0, 1.6f, 5}},    {3.0f, {0, 1.6f, 5}},
            {3.5f, {.3f, 4.3f, 5}}, {caught, {.4f, 4.3f, 5}}, {4.15f, {0, 1.2f, 5}}};
  m.fist = 80;
  return m;
}

Motion carries_him(Side s) {
  static const Motion hero = is_the_hero();
  const float out = outward(s);
  Motion m = below_him(s);
  Track &inner = s == Left ? m.grab_r : m.grab_l, &outer = s == Left ? m.grab_l : m.grab_r;
  for (float t = 1.2f; t < told; t += .07f) {  // one hand of each carries the hero, the other one holds a leg
    const Placed him = place(hero.at(t));
    const Vector3 knee = him.at[on(s, ShinL)], ankle = him.at[on(s, FootL)];
    inner.key(t, him.at[Hips] + Vector3{out * .13f, -.16f, .08f});
    outer.key(t, mix(knee, ankle, .5f) + Vector3{out * .07f, 0, .09f});
  }
  const auto hold = [&](float with_inner, float with_outer) {
    return s == Left ? Vector3{with_outer, with_inner, 0} : Vector3{with_inner, with_outer, 0};
  };
  m.grabbing = {{1.22f, {}}, {1.5f, hold(1, 1)}, {3.5f, hold(1, 1)}, {3.72f, hold(1, 0)}};
  for (const Toss& up : tosses) {  // the others let go, so that their faces are visible
    const Vector3 held = hold(1, up.leaves < caught ? 1.f : 0.f);
    m.grabbing.key(up.leaves, held).key((up.leaves + up.lands) / 2, {}).key(up.lands, held);
  }
  m.arm(other(s)).key(1.2f, {60, 20, 80}).key(1.9f, {148, 2, 14});
  m.arm(s).key(1.2f, {60, 20, 80}).key(1.9f, {106, 60, 14}).key(3.24f, {106, 60, 14});
  m.arm(s).key(3.5f, {70, 30, 100});
  m.arm(s).key(5.08f, {60, 30, 110}).key(5.54f, {172, 26, 4}).key(5.94f, {90, 34, 112});
  bool up = s == Left;  // arms alternate
  for (const float t : dances) m.arm(s).key(t, (up = !up) ? Vector3{168, 24, 12} : Vector3{96, 36, 116});
  m.fist = 70;
  return m;
}

// ---- after bowling: the hero slides on the knees, and the team-mates jump on top one by one. The last one tries to
// stand on the pile.

struct Flop {
  float lands;
  Vector3 hips;  // place of the hips in the pile
};
constexpr float first_beat = last_beats - 11 * beat, on_top = 3.96f;
constexpr Flop pile[]{{2.06f, {0, .12f, 0}},
                      {2.06f, {-.29f, .37f, -.06f}},
                      {2.56f, {.29f, .41f, -.06f}},
                      {3.14f, {0, .87f, -.14f}},
                      {on_top, {0, 1.80f, -.26f}}};  // stands

void lies(Motion& m, std::size_t i, Vector3 pelvis, Vector3 back) {
  const Flop& his = pile[i];
  m.air.key(his.lands - .3f, {1, 0, 0});
  for (Track* leg : {&m.leg_l, &m.leg_r}) leg->key(his.lands + .2f, i ? Vector3{18, 16, 24} : Vector3{-6, 12, 16});
  m.pelvis.key(his.lands + .1f, pelvis);
  m.spine.key(his.lands + .1f, back);
  float side = i % 2 ? 1.f : -1.f;
  for (float t = first_beat; t < told + .01f; t += beat, side = -side) {
    if (t < his.lands + .3f) continue;
    m.hips.key(t, his.hips + Vector3{side * .015f, .02f, 0}).key(t + beat / 2, his.hips);
    m.spine.key(t, back + Vector3{side * 6, -4, side * 5}).key(t + beat / 2, back);
  }
  for (const Flop& next : pile)  // the pile sinks with each landing
    if (next.lands >= his.lands) {
      m.hips.cut(next.lands - .04f, next.lands + .30f).key(next.lands, his.hips + Vector3{0, .04f, 0});
      m.hips.key(next.lands + .11f, his.hips - Vector3{0, i ? .07f : .02f, 0}).key(next.lands + .30f, his.hips);
    }
}

Motion slides_on_his_knees() {
  constexpr float drops = .56f, stops = 1.46f, falls = pile[0].lands;
  Motion m;
  run(m, strides({0, drops - .1f, -4.3f, -2.3f, 1, 1, Left}), {.15f, .80f, 13, 54, .26f, .035f, drops - .14f});
  const Vector3 slides{-35, 10, 110}, kneels{-49, 8, 98};
  m.air = {{drops - .15f, {}}, {drops, {1, 0, 0}}};
  m.leg_l = m.leg_r = {{drops - .08f, {-52, 8, 108}}, {drops + .08f, slides}, {stops, slides}, {falls, kneels}};
  m.hips.key(drops + .06f, {0, .46f, -1.85f}).key(1.0f, {0, .44f, -.85f}).key(stops, {0, .44f, -.36f});
  m.hips.key(stops + .3f, {0, .468f, -.34f});
  m.pelvis.key(drops + .06f, {0, -8, 0}).key(stops, {0, -8, 0}).key(stops + .3f, {0, 0, 0});
  m.spine.key(drops - .1f, {0, 14, 0}).key(drops + .2f, {0, -24, 0}).key(stops - .1f, {0, -26, 0});
  m.spine.key(stops + .2f, {0, 20, 0}).key(stops + .46f, {0, -12, 0});
  for (Track* arm : {&m.arm_l, &m.arm_r}) {
    arm->key(drops, {20, 60, 40}).key(drops + .2f, {10, 104, 8}).key(stops - .05f, {14, 108, 8});
    arm->key(stops + .2f, {70, 22, 122}).key(stops + .46f, {158, 16, 14}).key(falls + .2f, {120, 40, 60});
  }
  lies(m, 0, {0, 91, 0}, {0, -13, 0});
  bool up = false;
  for (float t = first_beat; t < told + .01f; t += beat, up = !up) {  // beats the grass with the fists
    m.grab_l.key(t, {-.38f, up ? .26f : .06f, .5f});
    m.grab_r.key(t, {.38f, up ? .06f : .26f, .5f});
  }
  m.grabbing = {{falls, {}}, {falls + .22f, {1, 1, 0}}};
  m.look = {{0, {0, 1.6f, 6}}, {drops + .2f, {0, 3.2f, 4}}, {stops, {0, 3, 4}}, {stops + .3f, {0, 1, 5}}};
  m.fist = 80;
  return m;
}

Motion throws_himself_on_them(std::size_t i) {
  const auto& [lands, lying] = pile[i];
  const float off = lands - .46f, from = -1.75f;  // distance from the pile at the jump
  Motion m;
  auto falls = strides({0, off, from - 4.4f * off, from, 1, 1, Left});
  for (Footfall& f : falls) f.at.x += f.line = lying.x * (1 - f.at.z * .6f);
  run(m, falls, {.15f, .81f, 13, 54, .26f, .035f, off});
  m.air = {{off + .04f, {}}, {off + .16f, {1, 0, 0}}};
  m.leg_l = m.leg_r = {{off, {-10, 10, 40}}, {off + .2f, {-20, 14, 50}}};
  m.hips.key(off + .22f, mix(Vector3{lying.x, .9f, from}, lying, .5f) + Vector3{0, .34f, 0});
  m.pelvis.key(off + .24f, {0, 40, 0});
  m.spine.key(off + .24f, {0, -24, 0});
  for (Track* arm : {&m.arm_l, &m.arm_r}) arm->key(off + .2f, {150, 44, 10}).key(lands, {130, 60, 20});
  bool up = i % 2;
  for (float t = first_beat; t < told + .01f; t += beat, up = !up)
    if (t > lands + .2f) {
      m.arm_l.key(t, up ? Vector3{150, 50, 10} : Vector3{100, 60, 90});
      m.arm_r.key(t, up ? Vector3{100, 60, 90} : Vector3{150, 50, 10});
    }
  lies(m, i, {lying.x * -30, 56, 0}, {0, -24, 0});
  m.look = {{0, {0, 1.2f, 6}}};
  m.fist = 70;
  return m;
}

Motion leaps_on_top(bool holds) {
  constexpr float off = on_top - .62f, from = -1.7f, firm = 4.98f;
  constexpr Vector3 back{0, 1.0f, -.28f};  // of the figure below the feet
  Motion m;
  auto falls = strides({0, off, from - 4.4f * off, from, 1, 1, Left});
  for (Footfall& f : falls) f.at.x += f.line = .5f - (f.at.z - from) * .22f;
  run(m, falls, {.15f, .81f, 13, 54, .26f, .035f, off});
  for (Side s : {Left, Right})
    m.foot(s).step(off + (s == Left ? .08f : .02f), on_top, back + Vector3{outward(s) * .2f, 0, 0}, outward(s) * 30);
  m.air = {{off + .04f, {}}, {off + .16f, {1, 0, 0}}, {on_top - .12f, {1, 0, 0}}, {on_top, {}}};
  m.leg_l = m.leg_r = {{off + .1f, {10, 20, 60}}, {off + .34f, {64, 44, 96}}, {on_top, {14, 16, 36}}};
  m.hips.key(off + .34f, {.2f, 2.35f, -.9f}).key(on_top, pile[4].hips).key(on_top + .12f, back + Vector3{0, .56f, 0});
  m.pelvis.key(off + .3f, {0, -8, 0}).key(on_top, {0, 10, 0});
  m.spine.key(off + .3f, {0, -20, 0}).key(on_top + .1f, {0, 26, 0});
  for (Track* arm : {&m.arm_l, &m.arm_r}) arm->key(off + .3f, {160, 50, 10}).key(on_top + .1f, {60, 80, 20});
  float side = -1;
  for (float t = on_top + .3f; t < firm - .1f; t += .24f, side = -side) {  // balances with the arms
    const float worse = side * (t - on_top);
    m.hips.key(t, back + Vector3{worse * .26f, .70f, 0});
    m.pelvis.key(t, {0, 4, worse * -22});
    m.spine.key(t, {worse * 14, 8, worse * 50});
    m.arm_l.key(t, {20, side > 0 ? 140.f : 62.f, 14});
    m.arm_r.key(t, {20, side > 0 ? 62.f : 140.f, 14});
  }
  m.look = {{0, {0, 1.2f, 6}}, {on_top, {0, .8f, 3}}, {firm, {0, .8f, 3}}, {firm + .3f, {0, 1.8f, 8}}};
  m.fist = 30;
  bool up = false;
  if (holds) {
    for (float t = firm; t < told + .01f; t += beat, up = !up) {
      m.hips.key(t, back + Vector3{0, .66f, 0}).key(t + beat / 2, back + Vector3{0, .80f, 0});
      m.pelvis.key(t, {}), m.spine.key(t, {0, 8, 0}).key(t + beat / 2, {0, -10, 0});
      for (Track* arm : {&m.arm_l, &m.arm_r}) arm->key(t, {120, 50, 60}).key(t + beat / 2, {168, 34, 6});
    }
    return m;
  }
  constexpr float lies_there = firm + .6f;  // falls beside the hero
  constexpr Vector3 grass{-.84f, .12f, .1f};
  m.air.key(firm - .06f, {}).key(firm + .08f, {1, 0, 0});
  m.leg_l.key(firm + .2f, {30, 50, 30}).key(lies_there + .1f, {-6, 14, 16});
  m.leg_r.key(firm + .2f, {-10, 60, 50}).key(lies_there + .1f, {-6, 14, 60});
  m.hips.key(firm, back + Vector3{-.2f, .74f, .02f}).key(firm + .22f, {-.56f, 1.62f, .02f}).key(lies_there, grass);
  m.pelvis.key(firm, {0, 0, 16}).key(firm + .22f, {0, 30, 40}).key(lies_there, {0, 91, 0});
  m.spine.key(firm, {0, -6, 20}).key(lies_there, {0, -18, 0});
  for (Track* arm : {&m.arm_l, &m.arm_r}) arm->key(firm + .1f, {150, 60, 10}).key(lies_there, {150, 40, 20});
  m.hips.key(lies_there + .12f, grass + Vector3{0, .10f, 0}).key(lies_there + .26f, grass);
  for (float t = last_beats - beat; t < told + .01f; t += beat, up = !up) {
    m.grab_l.key(t, grass + Vector3{-.38f, up ? .14f : -.06f, .5f});
    m.grab_r.key(t, grass + Vector3{.34f, up ? -.06f : .14f, .5f});
  }
  m.grabbing = {{lies_there, {}}, {lies_there + .3f, {1, 1, 0}}};
  return m;
}

// ---- the other team-mates, each with their own celebration

constexpr float there = 1.3f;  // seconds; their own movement begins
Motion comes_running() {
  Motion m;
  run(m, strides({0, there - .06f, -3.6f, 0, 1, .2f, Left}), {.15f, .81f, 13, 50, .26f, .035f, there - .16f});
  m.foot_r.step(there - .14f, there + .04f, {.15f, 0, 0}, 12, .05f);
  m.look = {{0, {0, 1.8f, 8}}, {2.4f, {0, 2.6f, 5}}, {3.4f, {0, 4, 5}}, {caught, {0, 4, 5}}, {4.3f, {0, 1.4f, 8}}};
  return m;
}

Motion leaps_again_and_again() { return runs_in_joy(3.4f, 1.2f, 6); }

Motion punches_by_turns() {  // and steps from foot to foot
  Motion m = comes_running();
  for (int i = 0; there + beat * float(i) < story; ++i) {
    // The side of the raised arm and of the standing foot.
    const float t = there + beat * float(i), side = i % 2 ? 1.f : -1.f;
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

Motion claps_overhead() {  // and jumps with legs apart
  Motion m = comes_running();
  for (int i = 0; there + beat * float(i) < story; ++i) {
    const float t = there + beat * float(i), wide = i % 2 ? .13f : .33f;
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

Motion punches_with_both() {
  Motion m = comes_running();
  for (int i = 0; there + beat * float(i) < story; ++i) {
    const float t = there + beat * float(i), side = i % 2 ? 1.f : -1.f;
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

constexpr float comes = .35f, touches = 1.35f, looks_up = 1.75f, nods = 3.05f;
constexpr float breath = .825f;  // half a breath; eight of them fit into the repeated part

void breathes(Motion& m, float from, Vector3 hips, Vector3 back) {
  bool in = false;
  for (int i = int(from / breath) + 1; float(i) * breath < story + .01f; ++i, in = !in) {
    m.hips.key(float(i) * breath, hips + Vector3{0, i % 2 ? .010f : 0, 0});
    m.spine.key(float(i) * breath, back + Vector3{0, i % 2 ? -2.f : 2.f, 0});
  }
}

void nods_to_us(Motion& m, float later = 0) {  // once, and again while the card is visible
  constexpr Vector3 at_us{0, 1.25f, 6}, chin_down{0, -.9f, 6}, chin_up{0, 2.2f, 6};
  for (const float t : {nods + later, nods + later + story / 2}) {
    m.look.key(t - .45f, at_us).key(t - .2f, chin_up).key(t, chin_down).key(t + .26f, at_us);
    m.look.key(t + .42f, {0, .4f, 6}).key(t + .65f, at_us);
  }
}

Motion sits_there() {
  constexpr Vector3 seat{0, .60f, -.03f}, upright{0, 14, 0};
  Motion m;
  m.foot_l.stand({-.25f, 0, .40f}, -16);
  m.foot_r.stand({.25f, 0, .44f}, 14);
  m.hips = {{0, seat}, {touches, seat}, {touches + .1f, seat - Vector3{0, .02f, 0}}, {looks_up, seat}};
  m.pelvis = {{0, {0, 6, 0}}};
  m.spine = {{0, {0, 40, 0}},
             {touches, {0, 42, 0}},
             {touches + .1f, {0, 46, 0}},
             {looks_up, {0, 36, 0}},
             {nods - .4f, upright}};
  breathes(m, nods, seat, upright);
  m.look = {{0, {0, 0, 1.3f}},
            {touches + .15f, {.05f, 0, 1.3f}},
            {looks_up + .2f, {1.2f, 1.75f, 1.2f}},
            {nods - .75f, {1.2f, 1.75f, 1.2f}}};
  nods_to_us(m);
  m.arm_l = m.arm_r = {{0, {40, 14, 60}}};
  m.fist = 70;
  return m;
}

Batter leans_on_his_bat() {
  Batter he;
  he.body = sits_there();
  he.bat.key(0, {.05f, .88f, .50f}, {.10f, -.97f, .22f}, {0, 0, 1});
  for (const float t : {nods, nods + story / 2})  // the bat taps the ground with the nod
    he.bat.key(t - .45f, {.05f, .90f, .48f}, {.10f, -.97f, .20f}, {0, 0, 1})
        .key(t - .16f, {.05f, 1.04f, .47f}, {.08f, -.98f, .16f}, {0, 0, 1})
        .key(t + .02f, {.05f, .90f, .48f}, {.10f, -.97f, .20f}, {0, 0, 1}, 0);
  return he;
}

Batter turns_the_ball() {  // in the hands, then shows it
  Batter he;
  he.one_hand = true;
  Motion& m = he.body = sits_there();
  m.grab_l = {{0, {-.12f, .52f, .50f}}};
  m.grab_r = {{0, {.13f, .55f, .50f}}, {looks_up + .3f, {.13f, .55f, .50f}}};
  for (const float t : {nods, nods + story / 2})
    m.grab_r.key(t - .4f, {.14f, .58f, .50f})
        .key(t + .05f, {.22f, 1.0f, .56f})
        .key(t + 1.5f, {.22f, .98f, .56f})
        .key(t + 2.1f, {.14f, .56f, .50f});
  m.grabbing = {{0, {1, 1, 0}}};
  return he;
}

Motion lays_a_hand_on_his_shoulder() {
  static const Batter other = leans_on_his_bat();
  constexpr Vector3 waits{1.25f, .82f, -.85f}, beside_him{.72f, .80f, -.08f}, back{0, 8, -6};
  Motion m;
  m.foot_l.stand({1.08f, 0, -.86f}, -14);
  m.foot_r.stand({1.42f, 0, -.84f}, 10);
  m.foot_l.step(comes, comes + .32f, {.74f, 0, -.42f}, -20, .07f);
  m.foot_r.step(comes + .30f, comes + .62f, {.90f, 0, -.06f}, 12, .07f);
  m.foot_l.step(comes + .60f, comes + .88f, {.55f, 0, -.12f}, -16, .06f);
  m.hips = {{0, waits}, {comes, waits}, {comes + .5f, mix(waits, beside_him, .62f)}, {comes + .95f, beside_him}};
  m.pelvis = {{0, {-20, 2, 0}}, {comes + .9f, {-14, 4, 0}}, {nods - .5f, {-4, 2, 0}}};
  m.spine = {{0, {0, 14, 0}},
             {comes + .6f, {-6, 14, 0}},
             {touches, {-14, 20, -10}},
             {looks_up + .5f, {-14, 18, -10}},
             {nods - .4f, back}};
  breathes(m, nods, beside_him, back);
  m.look = {{0, {0, .9f, .4f}}, {looks_up, {0, 1.1f, .5f}}, {nods - .7f, {0, 1.1f, .5f}}};
  nods_to_us(m, .12f);
  m.arm_l = {{0, {8, 12, 24}}};
  m.arm_r = {{0, {8, 12, 24}}, {touches, {14, 14, 36}}};
  for (float t = touches; t < story + .01f; t += .1f) {  // follows the shoulder
    const Placed him = place(other.pose(t));
    m.grab_l.key(t, him.at[ArmR] + Vector3{.04f, .07f, .03f});
  }
  m.grab_l.key(touches - .3f, m.grab_l.at(touches) + Vector3{.16f, .26f, .10f});
  for (const float pat : {touches + .34f, touches + .68f})
    m.grab_l.key(pat - .17f, m.grab_l.at(pat) + Vector3{.03f, .10f, 0});
  m.grabbing = {{touches - .6f, {}}, {touches - .1f, {1, 0, 0}}};
  m.fist = 18;
  return m;
}

Motion hands_on_his_hips() {
  constexpr Vector3 stands{-.40f, .82f, -.66f}, back{0, 6, 0};
  Motion m;
  m.foot_l.stand({-.60f, 0, -.66f}, -18);
  m.foot_r.stand({-.23f, 0, -.62f}, 10);
  m.hips = {{0, stands}};
  m.pelvis = {{0, {10, 2, 0}}};
  m.spine = {{0, {6, 20, 0}}, {looks_up, {6, 20, 0}}, {nods - .4f, back}};
  breathes(m, nods, stands, back);
  m.look = {{0, {-.4f, 0, 2}}, {looks_up + .2f, {.2f, 1, .6f}}, {nods - .6f, {.2f, 1, .6f}}};
  nods_to_us(m, .22f);
  on_hips(m, Left, 0), on_hips(m, Right, 0);
  m.fist = 50;
  return m;
}

Motion kneels_before_him() {
  constexpr Vector3 kneels{-.66f, .468f, .34f}, back{10, 4, 0};
  Motion m;
  m.foot_l.stand({-.80f, 0, .3f}, 20);
  m.foot_r.stand({-.50f, 0, .3f}, 20);
  m.air = {{0, {1, 0, 0}}};
  m.leg_l = m.leg_r = {{0, {-49, 9, 98}}};
  m.hips = {{0, kneels}};
  m.pelvis = {{0, {42, 0, 0}}, {looks_up + .3f, {42, 0, 0}}, {nods - .3f, {20, 0, 0}}};
  m.spine = {{0, {10, 14, 0}}, {looks_up + .3f, {10, 14, 0}}, {nods - .3f, back}};
  breathes(m, nods, kneels, back);
  m.look = {{0, {-.1f, .9f, .3f}}, {nods - .7f, {-.1f, .9f, .3f}}};
  nods_to_us(m, .3f);
  m.arm_l = {{0, {10, 14, 40}}};
  m.arm_r = {{0, {40, 14, 50}}};
  m.grab_r = {{0, {-.24f, .56f, .34f}}};
  m.grabbing = {{0, {0, 1, 0}}};
  for (const float t : {nods + .3f, nods + .3f + story / 2})  // raises a fist
    m.arm_l.key(t - .4f, {10, 14, 40}).key(t, {74, 18, 122}).key(t + .9f, {70, 18, 124}).key(t + 1.5f, {10, 14, 40});
  m.fist = 60;
  return m;
}

}  // namespace

std::vector<BatterRecipe> closing_hero() {
  return {{"feasts 0", int(story * 30),
           [] {
             Batter hero;
             hero.body = is_the_hero(), hero.one_hand = true, hero.carried = 36, hero.moment = goes_on;
             hero.thrown = thrown, hero.caught = caught, hero.height = 2.6f;
             return hero;
           }},
          {"beaten 0", int(story * 30), leans_on_his_bat},
          {"beaten 4", int(story * 30), turns_the_ball}};  // for a player who bowled last
}

std::vector<Recipe> closing() {
  std::vector<Recipe> all;
  const auto add = [&](const std::string& which, int i, std::initializer_list<Motion (*)()> men) {
    for (auto make : men)
      all.push_back({which + " " + std::to_string(i++),
                     [make](const std::string& name) { return figure_clip(name, int(story * 30), make()); }});
  };
  const auto add_told = [&](const std::string& which, int i, const std::function<Motion()>& make) {
    all.push_back({which + " " + std::to_string(i), [make](const std::string& name) {
                     return figure_clip(name, int(story * 30), [m = make()](float t) { return m.at(goes_on(t)); });
                   }});
  };
  for (Side s : {Left, Right}) add_told("feasts", 1 + s, [s] { return carries_him(s); });
  add_told("slides", 0, slides_on_his_knees);
  for (int i : {1, 2, 3}) add_told("slides", i, [i] { return throws_himself_on_them(i); });
  for (bool holds : {true, false}) add_told("slides", holds ? 4 : 5, [holds] { return leaps_on_top(holds); });
  add("feasts", 3, {punches_by_turns, leaps_again_and_again, claps_overhead, punches_with_both});
  add("beaten", 1, {lays_a_hand_on_his_shoulder, hands_on_his_hips, kneels_before_him});
  return all;
}

}  // namespace clips

}  // namespace game
