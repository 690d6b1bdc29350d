// Mishaps of batter, keeper and bowler after a miss. The movements are large, because they must be readable at
// thumbnail size, and end before the next ball.
#include "game/pitch/clips/clips.hpp"
#include "game/pitch/clips/gestures.hpp"
#include "game/pitch/clips/recipes.hpp"

namespace game {

namespace clips {
namespace {

constexpr float clip_seconds = 9;  // seconds; at the end of an over the camera shows the figure for long

// The swing is so hard that the bat spins the batter round. Then the batter sits down with a spinning head.
Batter spin_and_sit() {
  constexpr float slow_time = .95f, sit_time = batter_sits_seconds;
  Motion m;
  m.foot_l.stand({-.19f, 0, 0}, -10);
  m.foot_r.stand({.19f, 0, .02f}, 12);
  m.air = {{0, {}}, {.08f, {1, 0, 0}}};
  m.hips = {
      {0, {0, .82f, 0}}, {.2f, {0, .88f, 0}}, {slow_time, {.05f, .86f, 0}}, {slow_time + .17f, {-.22f, .80f, .05f}}};
  m.hips.key(sit_time - .12f, {.12f, .78f, -.05f})
      .key(sit_time, {.02f, .17f, -.12f})
      .key(sit_time + .12f, {0, .32f, -.16f});
  m.hips.key(sit_time + .24f, {0, .17f, -.18f});
  m.pelvis = {
      {0, {60, 6, 0}}, {slow_time, {-990, 0, 8}}, {slow_time + .2f, {-1060, 0, -16}}, {sit_time, {-1080, -10, 6}}};
  m.pelvis.key(sit_time + .3f, {-1080, -14, 0});
  m.spine = {{0, {0, 10, 0}},
             {.2f, {0, 0, 0}},
             {slow_time, {0, 4, 10}},
             {slow_time + .2f, {0, 10, -22}},
             {sit_time, {0, 22, 0}}};
  m.leg_l = {{0, {0, 6, 4}}, {slow_time, {0, 10, 6}}, {slow_time + .2f, {-10, 24, 30}}, {sit_time, {92, 24, 6}}};
  m.leg_r = {{0, {0, 6, 4}},
             {.2f, {24, 34, 96}},
             {slow_time, {20, 24, 60}},
             {sit_time - .1f, {30, 10, 30}},
             {sit_time, {92, 24, 6}}};
  for (Side s : {Left, Right}) {
    m.leg(s).key(sit_time + .12f, {112, 30, 4}).key(sit_time + .3f, {88, 26, 8});
    m.arm(s) = {{0, {30, 40, 30}}, {.16f, {0, 90, 4}}, {slow_time, {0, 84, 8}}, {slow_time + .2f, {20, 110, 20}}};
    m.arm(s).key(sit_time, {60, 70, 10}).key(sit_time + .3f, {-18, 34, 14});
  }
  m.shift = {{.1f, {}}, {slow_time + .2f, {0, 0, .95f}}};  // away from the stumps, which would hide the figure
  m.look = {{0, {0, 1.4f, 8}}, {sit_time, {0, 1, 8}}};
  for (float t = sit_time + .2f; t < clip_seconds; t += .2f) {
    const float turn = (t - sit_time) * 360 / .8f, sway = (t - sit_time) * 360 / 1.6f;
    m.look.key(t, {5 * sine(turn), .9f + 2.6f * cosine(turn), 7});
    m.spine.key(t, {0, 8 + 6 * cosine(sway), 13 * sine(sway)});
  }
  m.fist = 30;
  return one_handed(m, 84);
}

// The bat slips out and flies towards the bowler. The batter looks at the empty hands, then sees the bat.
Batter lose_bat() {
  Motion m = upright(.2f);
  m.hips = {{0, upright_hips}, {.2f, {.3f, .76f, .04f}}, {.6f, {.5f, .84f, 0}}, {1.2f, {.5f, .80f, 0}}};
  m.pelvis = {{0, {60, 6, 0}}, {.22f, {-30, 6, 0}}, {.6f, {0, 0, 0}}};
  m.spine = {{0, {0, 10, 0}}, {.22f, {-20, 12, 0}}, {.55f, {0, 22, 0}}, {1.1f, {0, -6, 0}}, {1.6f, {0, -16, 0}}};
  m.arm_r = {{0, {40, 20, 40}}, {.16f, {104, 14, 6}}, {.34f, {130, 30, 10}}, {.6f, {58, 10, 84}}, {1.1f, {62, 14, 80}}};
  m.arm_l = {{0, {20, 16, 40}}, {.16f, {70, 20, 10}}, {.34f, {110, 40, 10}}, {.6f, {58, 10, 84}}, {1.1f, {62, 14, 80}}};
  put_hands_on_head(m, 1.5f, clip_seconds);
  for (Side s : {Left, Right}) m.arm(s).key(1.3f, {110, 60, 90}).key(1.5f, {140, 48, 120});
  for (float t = 1.5f; t < clip_seconds; t += .36f) m.hips.key(t, {.5f, .80f, 0}).key(t + .18f, {.5f, .70f, -.03f});
  m.look = {{0, {.5f, .4f, 3}}, {.35f, {0, 2, 6}}, {.6f, {0, .6f, 1.4f}}, {1.1f, {0, .6f, 1.4f}}, {1.35f, {0, 1, 10}}};
  Batter b = one_handed(m, 20);
  b.throw_time = .14f;
  b.catch_time = bat_landing_seconds;
  b.throw_height = 1.7f;
  b.stick_point = Vector3{.15f, 0, 9.4f};
  return b;
}

// A gull attacks the batter's helmet, and the batter hits out at it.
Batter fight_gull() {
  constexpr float attack_start = gull_return_seconds;
  Motion m = upright(.2f);
  m.pelvis = {{0, {72, 4, 0}}, {.2f, {-40, 6, 0}}, {attack_start - .1f, {0, 0, 0}}};
  m.hips = {{0, upright_hips}, {attack_start - .1f, upright_hips}};
  m.spine = {{0, {0, 10, 0}}, {.4f, {0, -14, 0}}, {attack_start - .1f, {0, -10, 0}}};
  m.arm_r = {{0, {-30, 30, 40}},
             {.1f, {70, 20, 4}},
             {.22f, {130, 10, 10}},
             {.5f, {16, 26, 40}},
             {attack_start - .1f, {16, 26, 40}}};
  m.arm_l = {{0, {20, 16, 40}}, {.3f, {116, 20, 70}}, {attack_start - .1f, {116, 20, 70}}};  // looks after it
  float side = 1;
  for (float t = attack_start; t < clip_seconds; t += .3f, side = -side) {
    m.hips.key(t, {.5f + .3f * side, .62f, -.04f}).key(t + .15f, {.5f, .74f, 0});
    m.pelvis.key(t, {50 * side, 10, 0});
    m.spine.key(t, {10 * side, 26, 20 * side});
    m.arm_r.key(t, {side > 0 ? 172.f : 120.f, 40, 30}).key(t + .15f, {150, 70, 10});
    m.arm_l.key(t, {side > 0 ? 120.f : 172.f, 40, 30}).key(t + .15f, {150, 74, 10});
  }
  m.look = {{0, {.5f, .4f, 3}}, {.3f, {0, 3, 9}}, {attack_start, {0, 3, 9}}, {attack_start + .2f, {0, .2f, 4}}};
  m.fist = 40;
  return one_handed(m, 20);
}

// The ball pulls the keeper along by the glove. The keeper lands sitting, slides on, and still holds the ball up.
Motion carry_keeper_off() {
  constexpr float landing_time = keeper_landing_seconds, stop_time = landing_time + .6f;
  Motion m;
  m.foot_l.stand({-.24f, 0, -.30f}, -24);
  m.foot_r.stand({.24f, 0, -.30f}, 24);
  m.air = {{0, {}}, {.08f, {1, 0, 0}}};
  m.hips = {{0, {0, .55f, -.2f}}, {.14f, {0, .98f, -.7f}}, {.36f, {0, 1.12f, -1.6f}}, {landing_time, {0, .2f, -2.5f}}};
  m.hips.key(landing_time + .1f, {0, .36f, -2.8f})
      .key(landing_time + .22f, {0, .17f, -3.1f})
      .key(stop_time, {0, .17f, -3.6f});
  m.pelvis = {{0, {0, 16, 0}}, {.14f, {0, -24, 0}}, {landing_time, {0, -34, 0}}, {stop_time, {0, -12, 0}}};
  m.spine = {{0, {0, 18, 0}},
             {.14f, {0, 46, 0}},
             {landing_time, {0, 40, 0}},
             {landing_time + .14f, {0, -10, 0}},
             {stop_time, {0, 4, 0}}};
  for (Side s : {Left, Right}) {
    m.leg(s) = {
        {0, {50, 20, 90}}, {.14f, {92, 18, 10}}, {landing_time, {96, 20, 4}}, {landing_time + .12f, {130, 34, 4}}};
    m.leg(s).key(stop_time, {90, 24, 10});
    m.arm(s) = {
        {0, {70, 0, 40}}, {.12f, {96, 4, 4}}, {landing_time, {104, 6, 4}}, {landing_time + .14f, {140, 60, 10}}};
  }
  m.arm_l.key(stop_time, {-26, 36, 10});
  m.arm_r.key(stop_time, {120, 20, 50}).key(stop_time + .2f, {174, 10, 2});
  for (float t = stop_time + .4f; t < clip_seconds; t += .4f) m.arm_r.key(t, {164, 34, 8}).key(t + .2f, {174, 4, 2});
  m.look = {{0, {0, 1, 6}}, {stop_time, {0, 1, 6}}, {stop_time + .2f, {0, 2.4f, 6}}};
  m.fist = 20;
  return m;
}

// Hops from foot to foot and shakes the hand with the ball.
Motion burn_hand() {
  constexpr float close_up_end = 2.6f;
  Motion m = upright(.16f);
  m.standing = false;
  m.air = {{0, {}}, {.1f, {1, 0, 0}}};
  m.hips = {{0, {0, .6f, -.1f}}};
  m.pelvis = {{0, {0, 10, 0}}};
  m.spine = {{0, {0, 14, 0}}, {.14f, {0, -16, 0}}};
  float side = 1;
  for (float t = .1f; t < clip_seconds; t += .3f, side = -side) {
    m.hips.key(t, {.18f * side, .82f, 0}).key(t + .15f, {0, t < close_up_end ? 1.26f : .98f, 0});
    m.pelvis.key(t + .15f, {30 * side, 0, 10 * side});
    m.leg_l.key(t + .1f, {side > 0 ? 96.f : 0.f, 16, side > 0 ? 100.f : 6.f});
    m.leg_r.key(t + .1f, {side > 0 ? 0.f : 96.f, 16, side > 0 ? 6.f : 100.f});
  }
  for (float t = .1f; t < clip_seconds; t += .16f) m.arm_r.key(t, {150, 70, 10}).key(t + .08f, {110, 96, 30});
  m.arm_l = {{0, {70, 0, 40}}, {.14f, {150, 60, 20}}};
  m.look = {{0, {0, 1, 6}}, {.2f, {2, 3, 4}}};
  m.fist = 20;
  return m;
}

// Points, holds the belly and slaps a thigh. `side`: direction to turn to, to be seen from the side.
Motion laugh(float side) {
  Motion m = upright(.22f);
  m.pelvis = {{0, {0, 2, 0}}, {.3f, {58 * side, 0, 0}}};
  m.hips = {{0, upright_hips}, {.3f, {.5f, .84f, 0}}};
  m.spine = {{0, {0, 3, 0}}, {.3f, {0, -20, 0}}, {.75f, {0, -14, 0}}};
  const Side pointing_side = side > 0 ? Left : Right, slapping_side = other(pointing_side);
  m.arm(pointing_side) = {{0, {6, 13, 26}}, {.3f, {90, 58, 4}}, {.8f, {94, 58, 4}}, {1.05f, {44, -18, 104}}};
  m.arm(slapping_side) = {{0, {6, 13, 26}}, {.3f, {44, -18, 104}}, {.8f, {44, -18, 104}}};
  for (float t = .3f; t < clip_seconds; t += .18f) {
    const bool is_bent = t > .85f && std::fmod(t, 1.5f) > .35f;
    m.hips.key(t, {.5f, is_bent ? .70f : .84f, is_bent ? -.08f : 0})
        .key(t + .09f, {.5f, is_bent ? .64f : .78f, is_bent ? -.08f : 0});
    m.spine.key(t, {0, is_bent ? 62.f : -22.f, 0}).key(t + .09f, {0, is_bent ? 50.f : -10.f, 0});
    if (t > .85f) m.arm(slapping_side).key(t, {30, 10, 20}).key(t + .09f, {70, 24, 60});
  }
  m.look = {{0, {0, 1.6f, 16}}, {.8f, {0, 1.4f, 16}}, {1.1f, {2 * side, 0, 4}}, {1.6f, {0, 1.4f, 12}}};
  m.fist = 20;
  return m;
}

Recipe mishap_recipe(std::string name, std::function<Motion()> make, float yaw = 0) {
  return {std::move(name), [=](const std::string& name) {
            return continuing_clip(name, int(30 * clip_seconds), turned_by(make(), yaw));
          }};
}

}  // namespace

std::vector<BatterRecipe> striker_mishap_recipes() {
  constexpr int frames = int(30 * clip_seconds);
  return {{"whirls", frames, spin_and_sit}, {"loses his bat", frames, lose_bat}, {"is pecked", frames, fight_gull}};
}
std::vector<Recipe> keeper_mishap_recipes() {
  return {mishap_recipe("carried off", carry_keeper_off), mishap_recipe("burns his hand", burn_hand),
          mishap_recipe("laughs", [] { return laugh(1); })};
}
std::vector<Recipe> bowler_laughter_recipes() {
  return {mishap_recipe("laughs", [] { return laugh(-1); }, 180)};
}

}  // namespace clips

}  // namespace game
