// The batsman who stands before his arena in the menu and waits for the next match. He looks along +z, at whoever looks
// at him; the camera is some 7 m away.
#include "game/clips/gestures.hpp"
#include "game/clips/recipes.hpp"

namespace clips {
namespace {

constexpr float stands_turned = 16;  // a little sideways: it shows the bat
const Vector3 you = Quaternion::around({0, 1, 0}, -stands_turned) * Vector3{0, 1.35f, 7};

constexpr Vector3 elbow_out{-14, 50, 104};

void lets_go(Motion& m, float from, float until) {  // of the hip
  m.grabbing.key(from, {1, 0, 0}).key(from + .3f, {0, 0, 0}).key(until - .35f, {0, 0, 0}).key(until, {1, 0, 0});
}

Batter turned(Motion body, float carried) {
  Batter b;
  b.body = std::move(body), b.one_hand = true, b.carried = carried, b.yaw = stands_turned;
  return b;
}

Motion leaning_on_his_bat(float until) {  // breathes: chest, shoulders and a little of the knees
  Motion m = upright(.15f);
  m.arm_r = {{0, {18, 25, 42}}};
  m.arm_l = {{0, elbow_out}};
  m.grab_l = {{0, {-.235f, .90f, .05f}}};  // a hand on the hip
  m.grabbing = {{0, {1, 0, 0}}};
  m.look = {{0, you}};
  m.hips = {}, m.spine = {}, m.pelvis = {};
  const int breaths = int(until / 2);
  for (int i = 0; i <= breaths * 2; ++i) {
    const float t = until * float(i) / float(breaths * 2), in = i % 2 ? 1.f : 0.f;
    m.spine.key(t, {-3, 3 - 2.6f * in, 0});
    m.hips.key(t, {.62f - .03f * in, .832f + .006f * in, 0});
    m.pelvis.key(t, {4, 2, -3});
  }
  return m;
}

Batter at_ease() {  // a glance over the ground, then back to you
  Motion m = leaning_on_his_bat(6);
  m.look = {{0, you}, {1.6f, you}, {2.1f, {-4, 1.9f, 6}}, {3.1f, {-4.4f, 2.2f, 6}}, {3.6f, you}, {6, you}};
  return turned(std::move(m), 88);
}

Batter greets() {  // a nod, and the free hand goes up to the brow
  Motion m = leaning_on_his_bat(4);
  m.arm_l = {{0, elbow_out},        {.6f, {120, 46, 112}}, {1.0f, {132, 40, 118}}, {1.35f, {128, 62, 60}},
             {1.8f, {120, 64, 56}}, {2.6f, elbow_out},     {4, elbow_out}};
  lets_go(m, .15f, 2.7f);
  m.look = {{0, you}, {.8f, you + Vector3{0, -1.6f, 0}}, {1.3f, you + Vector3{0, .5f, 0}}, {1.9f, you}, {4, you}};
  m.spine.key(1.1f, {4, -3, 3});
  return turned(std::move(m), 88);
}

Batter twirls() {  // up with the bat, twice round in his hands, and down again
  Batter b;
  Motion& m = b.body;
  m = leaning_on_his_bat(4);
  m.arm_l = m.arm_r = m.grab_l = m.grabbing = {};
  m.look = {{0, you}, {.5f, {.3f, 1.2f, 1.2f}}, {2.3f, {.2f, 1.5f, 1.2f}}, {2.8f, you}, {4, you}};
  m.spine.key(.7f, {6, 4, 0}).key(2.3f, {-6, -2, 0});
  const Vector3 low{.22f, 1.0f, .30f}, high{.10f, .92f, .42f};
  b.bat.top = {{0, low}, {.7f, high}, {2.5f, high + Vector3{0, .05f, 0}}, {3.3f, low}, {4, low}};
  const Vector3 hangs = normalized(Vector3{.2f, -1, .22f}), stands = normalized(Vector3{.42f, .86f, .28f});
  b.bat.blade = {{0, hangs},     {.35f, normalized(Vector3{.9f, -.1f, .5f})}, {.8f, stands},
                 {2.5f, stands}, {2.9f, normalized(Vector3{.9f, -.1f, .5f})}, {3.3f, hangs},
                 {4, hangs}};
  for (int i = 0; i <= 16; ++i) {  // the face goes round
    const float t = .8f + 1.5f * float(i) / 16, turn = 720 * smooth(float(i) / 16);
    b.bat.face.key(t, Quaternion::around(stands, turn) * normalized(across({0, .2f, 1}, stands)));
  }
  b.bat.face.key(0, {0, .2f, 1}).key(3.3f, {0, .2f, 1});
  b.yaw = stands_turned;
  return b;
}

// ---- a ball from the pocket, up and caught again, twice

constexpr float out_of_the_pocket = .35f, into_the_pocket = 3.9f;
struct Throw {
  float leaves, lands, height;
};
constexpr Throw throws[] = {{1.05f, 1.75f, .62f}, {2.2f, 3.1f, 1.02f}};

Batter tosses() {
  Motion m = leaning_on_his_bat(4.4f);
  const Vector3 pocket{-16, 22, 30}, ready{46, 36, 66};
  m.arm_l = {{0, elbow_out}, {.3f, pocket}, {.75f, ready}};
  lets_go(m, 0, 4.4f);
  const Vector3 hand{-.9f, .95f, 2.6f};  // his eyes follow the ball, his face stays with you
  m.look = {{0, you}, {.5f, hand}};
  for (const Throw& t : throws) {
    m.arm_l.key(t.leaves - .16f, ready + Vector3{-16, 0, -8}).key(t.leaves, ready + Vector3{16, 0, 12}, 1.4f);
    m.arm_l.key(t.lands - .1f, ready + Vector3{8, 0, 8}).key(t.lands + .1f, ready + Vector3{-14, 0, -8});
    m.look.key(t.leaves, hand).key((t.leaves + t.lands) / 2, hand + Vector3{0, 2.2f * t.height, 0}).key(t.lands, hand);
  }
  m.arm_l.key(3.5f, ready).key(into_the_pocket, pocket).key(4.4f, elbow_out);
  m.look.key(3.55f, you).key(4.4f, you);
  return turned(std::move(m), 88);
}

struct BallClip : Clip {  // it lies in the hand, flies, or isn't there
  explicit BallClip(std::string name, int frames, bool tossed) : Clip(std::move(name), frames), tossed(tossed) {
    nodes = node_list({"Ball"});
    costly = true;
  }
  bool tossed;
  void pose(float seconds, std::span<Placement> placements) const override {
    static const Batter batter = tosses();
    auto in_hand = [](float t) { return palm(place(batter.pose(t)), Left); };
    Placement& ball = placements[0];
    ball.scale = {0, 0, 0};
    if (!tossed || seconds < out_of_the_pocket || seconds > into_the_pocket) return;
    ball.scale = {1, 1, 1};
    ball.position = in_hand(seconds);
    for (const Throw& t : throws) {
      if (seconds <= t.leaves || seconds >= t.lands) continue;
      const float part = (seconds - t.leaves) / (t.lands - t.leaves);
      ball.position = lerp(in_hand(t.leaves), in_hand(t.lands), part) + Vector3{0, 4 * t.height * part * (1 - part), 0};
    }
    ball.rotation = Quaternion::from_euler({seconds * 400, 20, 0});
  }
};
Recipe ball(std::string name, int frames, bool tossed = false) {
  return {name, [=](const std::string& clip) { return std::make_shared<const BallClip>(clip, frames, tossed); }};
}

}  // namespace

std::vector<BatterRecipe> home() {
  return {{"at ease", 180, at_ease}, {"greets", 120, greets}, {"twirls", 120, twirls}, {"tosses", 132, tosses}};
}
std::vector<Recipe> home_ball() {
  return {ball("at ease", 180), ball("greets", 120), ball("twirls", 120), ball("tosses", 132, true)};
}

}  // namespace clips
