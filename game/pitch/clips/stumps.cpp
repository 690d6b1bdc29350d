// How the stumps fall: "stumps/0" to "stumps/2", by the stump that is hit; 0 is on the +x side. They fly away from the
// batter, because they would seem to go through the figure's head; "stumps/0 left" is for a left-hander. "stumps/0
// again" is the close-up in slow motion, which begins before the ball arrives.

#include "game/pitch/ball/stumps.hpp"

#include "engine/animation/clip.hpp"

namespace game {

namespace {

constexpr float gravity = 9.8f, height = 0.72f, spacing = 0.11f;

struct Flight {  // thrown up, lands, slides a little and lies still
  Vector3 from, speed;
  float floor;
  float landing() const { return (speed.y + std::sqrt(speed.y * speed.y + 2 * gravity * (from.y - floor))) / gravity; }
  Vector3 at(float t) const {
    const float air = std::min(t, landing()), slide = t - air;
    const float slide_factor = air + 0.3f * slide / (slide + 0.3f);
    return {from.x + speed.x * slide_factor, std::max(floor, from.y + speed.y * air - gravity * air * air / 2),
            from.z + speed.z * slide_factor};
  }
};

class FallingStumps final : public Clip {
 public:
  FallingStumps(const std::string& name, int hit, bool falls_left, bool is_replay)
      : Clip(name, is_replay ? 120 : 60), hit_(hit), fall_side_(falls_left ? -1.f : 1.f), is_replay_(is_replay) {
    nodes = is_replay ? node_list({"Stump0", "Stump1", "Stump2", "Bail0", "Bail1", "Ball"})
                      : node_list({"Stump0", "Stump1", "Stump2", "Bail0", "Bail1"});
  }

  void pose(float seconds, std::span<Placement> placements) const override {
    const float t = is_replay_ ? slow * (seconds - Stumps_C::replay_contact_seconds) : seconds,
                fall_seconds = std::max(0.f, t);
    for (int i = 0; i < 3; ++i)
      placements[i] = fall_seconds > 0 ? stump(i, fall_seconds) : Placement{{spacing * float(1 - i), 0, 0}};
    for (int i = 0; i < 2; ++i) placements[3 + i] = bail(i, fall_seconds);
    if (is_replay_) placements[5] = ball(t);
  }

 private:
  static constexpr float slow = 0.35f;

  // Drawn larger in the air, because the batter partly hides them.
  static Vector3 display_scale(float t, float landing_time) {
    const float size = 1 + 0.7f * std::clamp(4 * t / landing_time * (1 - t / landing_time), 0.f, 1.f);
    return {size, size, size};
  }

  Placement stump(int i, float t) const {
    const float x = spacing * float(1 - i), out = x > 0 ? 1.f : -1.f;
    if (i == (hit_ == 2 ? 0 : 2)) {  // one stump only leans, so that the wicket is still recognisable
      const float lean_fraction = std::min(1.f, t / 0.12f);
      return {{x, 0, 0}, Quaternion::from_euler({-26 * lean_fraction, 0, -out * 20 * lean_fraction}), {1, 1, 1}};
    }
    // The others rotate about their middles, fly to the free side and end flat.
    const Vector3 speed = i == hit_ ? Vector3{fall_side_ * 1.7f, 6, -1.3f} : Vector3{fall_side_ * 2.9f, 4.4f, -0.4f};
    const Flight middle{{x, height / 2, 0}, speed, 0.022f};
    const float fraction = std::min(1.f, t / middle.landing()), angle = 990 * fraction;
    Placement placement{{}, {}, display_scale(t, middle.landing())};
    placement.rotation = i == hit_ ? Quaternion::from_euler({-angle, x * 200 * fraction, 0})
                                   : Quaternion::from_euler({-90 * fraction, 0, -out * 720 * fraction});
    placement.position = middle.at(t) - placement.rotation * Vector3{0, height / 2 * placement.scale.y, 0};
    return placement;
  }

  Placement bail(int i, float t) const {
    const float side = i == 0 ? 1.f : -1.f;
    const Vector3 from{spacing / 2 * side, height, 0};
    const bool near = i == 0 ? hit_ < 2 : hit_ > 0;
    const Flight flight{from, {fall_side_ * (2 + 0.5f * side), near ? 5.6f : 4.4f, near ? -1.4f : 0.5f}, 0.014f};
    const float angle = 720 * std::min(1.f, t / flight.landing());
    return {flight.at(t), Quaternion::from_euler({-angle, side * angle / 4, 0}), display_scale(t, flight.landing())};
  }
  Placement ball(float t) const {
    const Vector3 contact_point{spacing * float(1 - hit_), 0.46f, 0.06f}, speed_before{0, -1.5f, -24},
        speed_after{-fall_side_ * 2, -1.2f, -4};
    return {contact_point + (t < 0 ? speed_before : speed_after) * t,
            Quaternion::from_euler({-900 * t, 0, 0}),
            {1.5f, 1.5f, 1.5f}};
  }
  int hit_;
  float fall_side_;  // the side without the batter
  bool is_replay_;
};

const bool registered = register_clip_bank("stumps", [](std::string_view name) -> ClipPtr {
  int hit = 0;
  const bool is_replay = name.ends_with(" again"), falls_left = name.find(" left") != name.npos;
  if (!read_value(name.substr(0, name.find(' ')), hit) || hit < 0 || hit > 2) return nullptr;
  return std::make_shared<FallingStumps>(std::string(name), hit, falls_left, is_replay);
});

}  // namespace

}  // namespace game
