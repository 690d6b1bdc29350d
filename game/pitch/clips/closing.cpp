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

constexpr float sigh = 6;

void breathes(Motion& m, Vector3 hips, Vector3 back) {
  for (int i = 0; i <= 4; ++i) {
    const float t = sigh * float(i) / 4, in = i % 2 ? 1.f : 0.f;
    m.hips.key(t, hips + Vector3{0, .008f * in, 0});
    m.spine.key(t, back - Vector3{0, 4 * in, 0});
  }
}
Motion hangs_his_head() {  // and shakes it
  Motion m = upright(.17f);
  m.hips = m.spine = {};
  breathes(m, {.64f, .80f, -.01f}, {4, 27, -3});
  m.pelvis = {{0, {4, 5, 3}}};
  on_hips(m, Right, 0), on_hips(m, Left, 0);
  m.look = {{0, {.2f, 0, 2.2f}}, {1.2f, {.2f, 0, 2.2f}}, {3.6f, {.1f, .1f, 2.4f}}, {sigh, {.2f, 0, 2.2f}}};
  for (float t = 1.5f; t < 3.2f; t += .7f) m.look.key(t, {-.9f, .05f, 2.2f}).key(t + .35f, {1, .05f, 2.2f});
  return m;
}
Motion holds_his_head() {  // looks to heaven, then at his boots
  Motion m = upright(.19f);
  m.hips = m.spine = {};
  breathes(m, {.42f, .82f, -.01f}, {-4, 12, 0});
  m.spine.key(2.2f, {-4, -10, 0}).key(3.2f, {-2, -8, 0}).key(4.3f, {-4, 20, 0});
  for (Side s : {Left, Right}) m.arm(s).key(0, {138, 40, 126});
  on_head(m, -.3f, sigh + 1);
  m.look = {{0, {0, .3f, 3}}, {2.2f, {.4f, 5, 6}}, {3.2f, {-.4f, 5, 6}}, {4.3f, {0, .1f, 2.4f}}, {sigh, {0, .3f, 3}}};
  return m;
}
Motion kicks_the_grass() {
  Motion m = upright(.16f);
  m.hips = m.spine = {};
  breathes(m, {.36f, .815f, -.02f}, {6, 24, 2});
  m.hips.key(2.1f, {.04f, .80f, 0}).key(3.4f, {.06f, .80f, 0});
  m.foot_r.step(2.2f, 2.75f, {.15f, 0, .26f}, 10, .05f).step(2.9f, 3.5f, {.16f, 0, .02f}, 12, .04f);
  m.arm_l = {{0, {10, 10, 18}}, {2.5f, {-8, 16, 24}}, {3.4f, {10, 10, 18}}};
  m.arm_r = {{0, {12, 10, 20}}, {2.5f, {24, 16, 30}}, {3.4f, {12, 10, 20}}};
  m.look = {{0, {-.3f, 0, 2}}, {2.2f, {.15f, 0, 1.2f}}, {3.4f, {.15f, 0, 1.2f}}, {sigh, {-.3f, 0, 2}}};
  m.fist = 30;
  return m;
}
Motion leans_on_his_knees() {
  Motion m = upright(.2f);
  m.hips = m.spine = {};
  breathes(m, {.48f, .72f, -.10f}, {0, 33, 0});
  m.pelvis = {{0, {0, 31, 0}}};
  m.grab_l = {{0, {-.21f, .50f, .17f}}}, m.grab_r = {{0, {.21f, .50f, .19f}}};
  m.grabbing = {{0, {1, 1, 0}}};
  m.look = {{0, {0, .1f, 2}}, {2.6f, {0, .1f, 2}}, {3.2f, {.6f, .9f, 6}}, {4.4f, {-.4f, .9f, 6}}, {sigh, {0, .1f, 2}}};
  return m;
}

}  // namespace

std::vector<Recipe> closing() {
  std::vector<Recipe> all;
  for (int i = 0; i < 4; ++i)  // from the middle of the row outwards
    all.push_back({"feasts " + std::to_string(i),
                   [i](const std::string& name) { return figure_clip(name, all_of_it, feasts(.07f * float(i))); }});
  const std::pair<const char*, Motion (*)()> beaten[]{{"beaten 0", hangs_his_head},
                                                      {"beaten 1", holds_his_head},
                                                      {"beaten 2", kicks_the_grass},
                                                      {"beaten 3", leans_on_his_knees}};
  for (auto& [name, make] : beaten)
    all.push_back({name, [make](const std::string& name) { return figure_clip(name, int(sigh * 30), make()); }});
  return all;
}

}  // namespace clips

}  // namespace game
