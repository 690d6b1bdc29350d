// The player's side below the banner that closes a match. They look along +z, at whoever looks at them; each clip ends
// as it began.
#include "game/pitch/clips/gestures.hpp"
#include "game/pitch/clips/recipes.hpp"

namespace game {

namespace clips {
namespace {

constexpr float story = 12, beat = .42f;

// ---- two friends throw the hero up and carry him: three men in one space

constexpr float held = 1.17f, on_their_hands = 1.9f, eye_to_eye = 3.1f;  // how high his hips are; since when

Motion is_the_hero() {  // in the air, on their hands, in the air once more; then he dances up there, and greets you
  Motion m;
  m.air = {{0, {1, 0, 0}}};
  m.hips = {{0, {0, 1.60f, -.04f}},     {.30f, {0, held, -.04f}},  {.48f, {0, 1.02f, -.04f}}, {.80f, {0, held, -.04f}},
            {1.10f, {0, 1.38f, -.04f}}, {1.40f, {0, held, -.04f}}, {1.58f, {0, 1.04f, -.04f}}};
  const Vector3 sits{34, 15, 92};
  m.leg_l = {{0, {-26, 14, 92}}, {.34f, sits}, {.80f, sits}, {1.10f, {40, 10, 50}}, {1.42f, sits}};
  m.leg_r = {{0, {42, 8, 56}}, {.34f, sits}, {.80f, sits}, {1.10f, {-24, 14, 96}}, {1.42f, sits}};
  m.pelvis = {{0, {10, -10, 5}}, {.4f, {0, 4, 0}}, {1.1f, {-12, -10, -5}}, {1.5f, {0, 4, 0}}};
  m.spine = {{0, {8, -14, 4}}, {.46f, {0, 16, 0}}, {1.1f, {-8, -16, -4}}, {1.56f, {0, 16, 0}}};
  m.arm_r = {{0, {172, 26, 8}}, {.46f, {120, 40, 84}}, {1.1f, {140, 54, 60}}, {1.56f, {116, 40, 92}}};
  m.arm_l = {{0, {164, 44, 12}}, {.48f, {104, 50, 96}}, {1.1f, {168, 40, 10}}, {1.6f, {100, 36, 112}}};
  m.look = {{0, {0, 3.4f, 6}}, {.46f, {0, 1.8f, 6}}, {1.1f, {0, 3.6f, 6}}, {1.6f, {-.6f, 1.8f, 4}}};
  for (int i = 0; on_their_hands + beat * float(i) < story; ++i) {
    const float t = on_their_hands + beat * float(i), side = i % 2 ? 1.f : -1.f;
    m.hips.key(t - .02f, {side * .02f, held + .04f, -.04f}).key(t + beat * .45f, {0, held - .05f, -.04f});
    m.pelvis.key(t, {side * 5, 0, side * 5});
    m.spine.key(t, {side * 4, -6, side * -6}).key(t + beat / 2, {0, 5, 0});
    m.arm_r.key(t, {104, 37, 22}).key(t + beat / 2, {116, 37, 52});  // the bat at you
    if (t < eye_to_eye) m.arm_l.key(t, {170, 30, 8}).key(t + beat / 2, {110, 30, 112});
    else m.arm_l.key(t, {168, 42, 10}).key(t + beat / 2, {166, 30, 48});  // he waves
  }
  m.look.key(2.3f, {.6f, 1.8f, 4}).key(eye_to_eye - .2f, {.4f, 2, 5}).key(eye_to_eye + .1f, {0, 1.7f, 6});
  m.fist = 80;
  return m;
}

Motion carries_him(Side s) {  // a hand at his knee goes with it, the other fist is free
  static const Motion hero = is_the_hero();
  const float out = outward(s);
  Motion m;
  m.standing = true;
  m.foot_l.stand({out * .62f - .19f, 0, .02f}, -16);
  m.foot_r.stand({out * .62f + .19f, 0, -.02f}, 16);
  m.hips = {{0, {.5f, .84f, 0}},       {.30f, {.5f, .80f, 0}},  {.50f, {.5f, .70f, -.03f}},
            {.82f, {.5f, .85f, .01f}}, {1.36f, {.5f, .81f, 0}}, {1.60f, {.5f, .71f, -.03f}}};
  m.pelvis = {{0, {out * -10, 0, 0}}, {.5f, {out * -12, 8, 0}}, {.82f, {out * -10, -2, 0}}, {1.6f, {out * -12, 8, 0}}};
  m.spine = {{0, {0, -10, out * -4}},
             {.5f, {0, 14, out * -8}},
             {.82f, {0, -10, out * -5}},
             {1.1f, {0, -12, out * -4}},
             {1.6f, {0, 12, out * -8}}};
  m.look = {{0, {0, 2.3f, .9f}},     {.5f, {0, 2.0f, 1.4f}},       {1.1f, {0, 2.4f, .9f}},
            {1.7f, {0, 2.0f, 1.4f}}, {2.2f, {out * .8f, 1.5f, 6}}, {2.9f, {0, 2.1f, 1.6f}}};
  m.look.key(eye_to_eye + (s == Left ? .2f : .5f), {0, 1.6f, 6});
  Track& free = m.arm(s);
  free = {{0, {168, 22, 14}}, {.5f, {70, 30, 100}}, {.9f, {166, 24, 16}}, {1.2f, {168, 24, 14}}, {1.6f, {70, 30, 100}}};
  for (int i = 0; on_their_hands + beat * float(i) < story; ++i) {
    const float t = on_their_hands + beat * float(i), side = i % 2 ? 1.f : -1.f;
    m.hips.key(t, {.5f + side * .12f, .83f, 0}).key(t + beat * .45f, {.5f, .77f, 0});
    m.spine.key(t, {side * 4, -4, out * -7}).key(t + beat / 2, {0, 4, out * -7});
    const bool up = (i % 2 == 0) == (s == Left);  // by turns
    free.key(t, up ? Vector3{168, 24, 12} : Vector3{96, 36, 116});
  }
  for (float t = 0; t < story; t += .1f) {
    const Placed him = place(hero.at(t));
    (s == Left ? m.grab_r : m.grab_l).key(t, him.at[on(s, ShinL)] + Vector3{out * .08f, -.07f, .07f});
  }
  m.grabbing = {{0, s == Left ? Vector3{0, 1, 0} : Vector3{1, 0, 0}}};
  m.fist = 70;
  return m;
}

// ---- and those behind them, each in his own way; all are in the air when one first sees them

Motion leaps_again_and_again() { return joy(-.62f, 7); }

constexpr float landed = .92f;  // since when the others do what is their own
Motion comes_down(float later) {
  Motion m = joy(later - .62f);
  for (Track* track : {&m.hips, &m.pelvis, &m.spine, &m.look, &m.arm_l, &m.arm_r}) track->cut(landed);
  m.look.key(landed, {0, 1.6f, 8});
  return m;
}

Motion dances() {  // from foot to foot, and punches the air
  Motion m = comes_down(.04f);
  for (int i = 0; landed + beat * float(i) < story; ++i) {
    const float t = landed + beat * float(i), side = i % 2 ? 1.f : -1.f;  // whose arm goes up, and which foot stays
    const Side up = i % 2 ? Right : Left, down = other(up);
    m.foot(down).step(t + .04f, t + .32f, {outward(down) * .2f, 0, .04f}, outward(down) * 20, .2f, .1f);
    m.hips.key(t, {side * -.03f, .74f, .04f}).key(t + .2f, {side * .07f, .90f, .04f});
    m.pelvis.key(t, {0, 8, 0}).key(t + .2f, {side * -16, -2, side * 5});
    m.spine.key(t, {0, 10, 0}).key(t + .2f, {side * 20, -12, side * -7});
    m.arm(up).key(t, {96, 22, 116}).key(t + .2f, {172, 22, 6});
    m.arm(down).key(t, {96, 22, 116}).key(t + .2f, {64, 34, 120});
  }
  m.fist = 82;
  return m;
}

Motion claps_overhead() {  // with his legs, too
  Motion m = comes_down(-.05f);
  for (int i = 0; landed + beat * float(i) < story; ++i) {
    const float t = landed + beat * float(i), wide = i % 2 ? .13f : .33f;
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

Motion punches_with_both() {  // turning from side to side
  Motion m = comes_down(.02f);
  for (int i = 0; landed + beat * float(i) < story; ++i) {
    const float t = landed + beat * float(i), side = i % 2 ? 1.f : -1.f;
    m.hips.key(t, {side * .07f, .74f, .03f}).key(t + beat / 2, {0, .82f, .03f});
    m.pelvis.key(t, {side * 14, 6, side * -5});
    m.spine.key(t, {side * -18, 8, side * 8}).key(t + beat / 2, {0, -8, 0});
    for (Track* arm : {&m.arm_l, &m.arm_r}) arm->key(t, i % 2 ? Vector3{160, 34, 20} : Vector3{70, 30, 116});
  }
  m.fist = 82;
  return m;
}

void breathes(Motion& m, Vector3 hips, Vector3 back) {
  for (int i = 0; i <= 8; ++i) {
    const float t = story * float(i) / 8, in = i % 2 ? 1.f : 0.f;
    m.hips.key(t, hips + Vector3{0, .008f * in, 0});
    m.spine.key(t, back - Vector3{0, 4 * in, 0});
  }
}

// ---- a friend gets up who is down: two men in one space, who touch each other

constexpr float consoled = 1.45f, takes_the_hand = 2.35f, is_up = 3.15f;

Motion is_down() {  // on his knees; at last he stands and looks you in the eye
  Motion m;
  const Vector3 kneels{-49, 5, 98}, sits{-24, 12, 152};
  m.foot_l.stand({-.17f, 0, -.04f}, -14);
  m.foot_r.stand({.13f, 0, .02f}, 12);
  m.air = {{0, {1, 0, 0}}, {takes_the_hand + .15f, {1, 0, 0}}, {is_up - .15f, {}}};
  m.leg_l = m.leg_r = {{0, kneels}, {.45f, kneels}, {1.05f, sits}};
  m.hips = {{0, {0, .468f, .15f}},       {.45f, {0, .468f, .15f}},
            {1.05f, {0, .318f, -.14f}},  {takes_the_hand + .1f, {0, .318f, -.14f}},
            {is_up, {.02f, .80f, .02f}}, {is_up + .35f, {-.02f, .828f, 0}}};
  m.pelvis = {{0, {4, -6, 0}},
              {1.05f, {6, 14, 0}},
              {takes_the_hand, {10, 12, 0}},
              {is_up - .3f, {16, 26, 0}},
              {is_up + .3f, {4, 2, 0}}};
  m.spine = {{0, {0, -22, 0}},           {.45f, {0, -20, 0}},      {1.1f, {-4, 34, 0}},
             {1.6f, {-4, 28, 0}},        {1.85f, {-2, 33, 0}},     {takes_the_hand, {8, 8, 0}},
             {is_up - .2f, {10, 16, 0}}, {is_up + .4f, {0, 4, 0}}, {4.3f, {0, -5, 0}}};
  m.look = {{0, {0, 4.5f, 5}},
            {.45f, {.1f, 4.2f, 5}},
            {1.05f, {.1f, 0, 2.4f}},
            {consoled + .15f, {.1f, 0, 2.4f}},
            {consoled + .55f, {1.2f, 2.0f, 1.6f}},
            {is_up + .2f, {1.6f, 1.6f, 1.4f}},
            {is_up + .75f, {0, 1.5f, 6}}};
  m.arm_l = {{0, {128, 44, 118}},  {.45f, {126, 44, 118}}, {1.1f, {22, 12, 40}}, {is_up, {14, 16, 34}},
             {3.7f, {30, 18, 60}}, {4.1f, {62, 18, 122}},  {4.4f, {52, 18, 126}}};
  m.arm_r = {{0, {128, 44, 118}},
             {.45f, {126, 44, 118}},
             {1.1f, {20, 12, 40}},
             {takes_the_hand - .3f, {20, 12, 40}},
             {is_up + .3f, {8, 14, 26}}};
  m.grab_r = {{takes_the_hand - .05f, {.33f, .74f, .32f}},
              {is_up - .2f, {.36f, 1.02f, .34f}},
              {is_up + .1f, {.33f, .98f, .32f}}};
  m.grabbing = {{takes_the_hand - .4f, {}}, {takes_the_hand, {0, 1, 0}}, {is_up + .1f, {0, 1, 0}}, {is_up + .45f, {}}};
  m.fist = 60;
  for (float t = 4.4f; t < story; t += 2.2f) m.hips.key(t, {-.02f, .828f, 0}).key(t + 1.1f, {-.02f, .838f, 0});
  return m;
}

Motion lifts_him_up() {  // comes, lays a hand on his shoulder, pulls him up and stays at his side
  static const Motion other = is_down();
  Motion m;
  m.standing = true;
  m.foot_l.stand({1.75f, 0, -.95f}, -62);
  m.foot_r.stand({1.80f, 0, -.66f}, -50);
  m.foot_l.step(.02f, .36f, {1.32f, 0, -.72f}, -62, .06f).step(.70f, 1.04f, {.72f, 0, -.36f}, -64, .06f);
  m.foot_r.step(.36f, .70f, {1.04f, 0, -.36f}, -58, .06f).step(1.04f, 1.34f, {.74f, 0, .02f}, -52, .05f);
  m.foot_l.step(is_up + .15f, is_up + .45f, {.46f, 0, -.16f}, -16, .05f);
  m.foot_r.step(is_up + .45f, is_up + .75f, {.76f, 0, -.08f}, 8, .05f);
  m.hips = {{0, {.5f, .82f, 0}},
            {1.2f, {.5f, .81f, 0}},
            {1.6f, {.5f, .74f, .02f}},
            {takes_the_hand, {.5f, .70f, .02f}},
            {is_up - .2f, {.55f, .76f, -.14f}},
            {is_up + .3f, {.5f, .82f, -.02f}}};
  m.pelvis = {{0, {-60, 4, 0}},
              {1.3f, {-58, 6, 0}},
              {takes_the_hand, {-56, 16, 0}},
              {is_up + .1f, {-48, 0, 0}},
              {is_up + .7f, {-8, 2, 0}}};
  m.spine = {{0, {0, 8, 0}},
             {1.2f, {0, 12, 0}},
             {1.6f, {0, 28, 0}},
             {takes_the_hand, {6, 26, 0}},
             {is_up - .1f, {0, -4, 0}},
             {is_up + .6f, {0, 2, 0}}};
  for (float t = 0; t < 1.3f; t += .34f) {
    const float swing = int(t / .34f + .5f) % 2 ? 1.f : -1.f;
    m.arm_l.key(t, {24 * swing, 12, 40}), m.arm_r.key(t, {-24 * swing, 12, 40});
  }
  m.arm_l.key(1.5f, {50, 20, 50}).key(is_up, {50, 20, 50}).key(is_up + .5f, {70, 70, 40});
  m.arm_r.key(1.5f, {20, 14, 40}).key(is_up + .5f, {10, 14, 30});
  for (float t = consoled - .05f; t < 6; t += t < 4 ? .1f : .4f) {  // it rests where the other's shoulder is
    const Placed him = place(other.at(t));
    const Vector3 near = him.at[ArmR] + Vector3{-.03f, .085f, -.02f}, far = him.at[ArmL] + Vector3{.07f, .09f, -.03f};
    m.grab_l.key(t, mix(near, far, smooth((t - is_up - .1f) / .6f)));
  }
  m.grab_r = other.grab_r;
  m.grabbing = {{consoled - .35f, {}},
                {consoled, {1, 0, 0}},
                {takes_the_hand - .45f, {1, 0, 0}},
                {takes_the_hand - .05f, {1, 1, 0}},
                {is_up + .1f, {1, 1, 0}},
                {is_up + .45f, {1, 0, 0}}};
  m.look = {{0, {0, .9f, 0}},
            {is_up - .1f, {0, 1.2f, 0}},
            {is_up + .3f, {0, 1.5f, 0}},
            {is_up + 1.1f, {0, 1.5f, 2}},
            {is_up + 1.5f, {0, 1.5f, 6}}};
  m.fist = 30;
  return m;
}

// ---- and those behind them

Motion claps_the_winners() {
  Motion m = upright(.17f);
  clap(m, .2f, story);
  m.spine = {{0, {16, 4, 0}}, {2.9f, {16, 4, 0}}, {3.4f, {-10, 4, 0}}};
  m.look = {{0, {6, 1.9f, 5}}, {2.8f, {6, 1.9f, 5}}, {3.3f, {-1.5f, 1.5f, 3}}};
  m.fist = 12;
  return m;
}
Motion holds_his_head() {  // looks to heaven, then at his friends
  Motion m = upright(.19f);
  m.hips = m.spine = {};
  breathes(m, {.42f, .82f, -.01f}, {-4, 2, 0});
  for (Side s : {Left, Right}) m.arm(s).key(0, {138, 40, 126}).key(3.1f, {138, 40, 126}).key(3.8f, {8, 13, 28});
  on_head(m, -.3f, 3.0f);
  m.look = {{0, {0, 1.9f, 6}}, {1.2f, {.4f, 4, 6}}, {2.0f, {-.4f, 4, 6}}, {2.8f, {.9f, 1.3f, 3}}, {4.2f, {0, 1.6f, 7}}};
  return m;
}
Motion leans_on_his_knees() {  // he is out of breath; then he straightens up
  Motion m = upright(.2f);
  m.hips = {{0, {.48f, .72f, -.10f}}, {2.9f, {.48f, .72f, -.10f}}, {3.6f, upright_hips}};
  m.pelvis = {{0, {0, 27, 0}}, {2.9f, {0, 27, 0}}, {3.6f, {0, 2, 0}}};
  m.spine = {{0, {0, 24, 0}}, {.8f, {0, 20, 0}}, {1.6f, {0, 25, 0}}, {2.4f, {0, 20, 0}}, {3.6f, {0, -3, 0}}};
  m.grab_l = {{0, {-.21f, .50f, .17f}}}, m.grab_r = {{0, {.21f, .50f, .19f}}};
  m.grabbing = {{0, {1, 1, 0}}, {2.7f, {1, 1, 0}}, {3.1f, {}}};
  m.look = {{0, {0, 1.2f, 5}}, {2.2f, {-.6f, 1.1f, 4}}, {4, {0, 1.6f, 7}}};
  return m;
}

}  // namespace

std::vector<BatterRecipe> closing_hero() {
  return {{"feasts 0", int(story * 30), [] {
             Batter hero;
             hero.body = is_the_hero(), hero.one_hand = true, hero.carried = 80;
             return hero;
           }}};
}

std::vector<Recipe> closing() {
  std::vector<Recipe> all;
  const auto add = [&](const std::string& which, int i, std::initializer_list<Motion (*)()> men) {
    for (auto make : men)
      all.push_back({which + " " + std::to_string(i++),
                     [make](const std::string& name) { return figure_clip(name, int(story * 30), make()); }});
  };
  add("feasts", 1,
      {[] { return carries_him(Left); }, [] { return carries_him(Right); }, dances, leaps_again_and_again,
       claps_overhead, punches_with_both});
  add("beaten", 0, {is_down, lifts_him_up, claps_the_winners, holds_his_head, leans_on_his_knees});
  return all;
}

}  // namespace clips

}  // namespace game
