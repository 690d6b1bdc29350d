// The player's side below the banner that closes a match. They look along +z, at whoever looks at them; each clip ends
// as it began.
#include "game/pitch/clips/gestures.hpp"
#include "game/pitch/clips/recipes.hpp"

namespace game {

namespace clips {
namespace {

constexpr float leap = 2.3f, beat = .42f;
constexpr int beats = 8;
constexpr int all_of_it = int((leap + beat * beats) * 30 + .5f);

// One after another they leap; then all hop from foot to foot and punch the air in time.
Motion feasts(float later) {
  Motion m = joy(later);
  const float from = leap;
  m.hips.cut(from), m.pelvis.cut(from), m.spine.cut(from), m.look.cut(from), m.arm_l.cut(from), m.arm_r.cut(from);
  for (int i = 0; i < beats; ++i) {
    const float t = from + beat * float(i), side = i % 2 ? 1.f : -1.f;  // whose arm goes up, and which foot stays
    const Side up = i % 2 ? Right : Left, down = i % 2 ? Left : Right;
    m.foot(down).step(t + .04f, t + .32f, {outward(down) * .2f, 0, .04f}, outward(down) * 20, .2f, .1f);
    m.hips.key(t, {side * -.03f, .74f, .04f}).key(t + .2f, {side * .07f, .90f, .04f});
    m.pelvis.key(t, {0, 8, 0}).key(t + .2f, {side * -16, -2, side * 5});
    m.spine.key(t, {0, 10, 0}).key(t + .2f, {side * 20, -12, side * -7});
    m.arm(up).key(t, {96, 22, 116}).key(t + .2f, {172, 22, 6});
    m.arm(down).key(t, {96, 22, 116}).key(t + .2f, {64, 34, 120});
    m.look.key(t, {0, 1.3f, 8}).key(t + .2f, {side * .8f, 2.6f, 8});
  }
  m.hips.key(leap + beat * beats, {0, .80f, .02f});
  m.fist = 82;
  return m;
}

constexpr float sigh = 12;

void breathes(Motion& m, Vector3 hips, Vector3 back) {
  for (int i = 0; i <= 8; ++i) {
    const float t = sigh * float(i) / 8, in = i % 2 ? 1.f : 0.f;
    m.hips.key(t, hips + Vector3{0, .008f * in, 0});
    m.spine.key(t, back - Vector3{0, 4 * in, 0});
  }
}

// ---- a friend gets up who is down: two men in one space, who touch each other

constexpr float consoled = 1.45f, takes_the_hand = 2.35f, is_up = 3.15f, story = 12;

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

std::vector<Recipe> closing() {
  std::vector<Recipe> all;
  for (int i = 0; i < 4; ++i)  // from the middle of the row outwards
    all.push_back({"feasts " + std::to_string(i),
                   [i](const std::string& name) { return figure_clip(name, all_of_it, feasts(.07f * float(i))); }});
  Motion (*const beaten[])() = {is_down, lifts_him_up, claps_the_winners, holds_his_head, leans_on_his_knees};
  for (int i = 0; auto make : beaten)
    all.push_back({"beaten " + std::to_string(i++),
                   [make](const std::string& name) { return figure_clip(name, int(story * 30), make()); }});
  return all;
}

}  // namespace clips

}  // namespace game
