// How the stumps fall: "stumps/0" to "stumps/2", by the stump that is hit; 0 stands on the +x side.
#include <array>

#include "engine/animation/clip.hpp"

namespace {

constexpr float gravity = 9.8f, height = 0.72f, spacing = 0.11f;

struct Flight {  // thrown up, it comes down, slides a little and lies still
  Vector3 from, speed;
  float floor;
  float landing() const { return (speed.y + std::sqrt(speed.y * speed.y + 2 * gravity * (from.y - floor))) / gravity; }
  Vector3 at(float t) const {
    const float air = std::min(t, landing()), slide = t - air;
    const float way = air + 0.3f * slide / (slide + 0.3f);
    return {from.x + speed.x * way, std::max(floor, from.y + speed.y * air - gravity * air * air / 2),
            from.z + speed.z * way};
  }
};

class FallingStumps final : public Clip {
 public:
  explicit FallingStumps(int hit) : Clip(std::to_string(hit), 60), hit_(hit) {
    nodes = node_list({"Stump0", "Stump1", "Stump2", "Bail0", "Bail1"});
  }

  void pose(float seconds, std::span<Placement> placements) const override {
    for (int i = 0; i < 3; ++i) placements[i] = stump(i, seconds);
    for (int i = 0; i < 2; ++i) placements[3 + i] = bail(i, seconds);
  }

 private:
  Placement stump(int i, float t) const {
    const float x = spacing * float(1 - i);
    Placement place{{x, 0, 0}, {}, {1, 1, 1}};
    if (i == hit_) {  // turns over and over about its middle, and ends flat
      const Flight middle{{x, height / 2, 0}, {x * 6 + 0.5f, 4.6f, -2.6f}, 0.022f};
      const float turned = 990 * std::min(1.f, t / middle.landing());
      place.rotation = Quaternion::from_euler({-turned, x * 200 * std::min(1.f, t / middle.landing()), 0});
      place.position = middle.at(t) - place.rotation * Vector3{0, height / 2, 0};
    } else if (std::abs(i - hit_) == 1) {  // its neighbour is knocked askew
      const float knocked = std::min(1.f, t / 0.12f);
      place.rotation =
          Quaternion::from_euler({-26 * knocked, 0, (x > 0 || (i == 1 && hit_ == 2) ? -1.f : 1.f) * 20 * knocked});
    }
    return place;
  }

  Placement bail(int i, float t) const {
    const float side = i == 0 ? 1.f : -1.f;
    const Vector3 from{spacing / 2 * side, height, 0};
    const bool near = i == 0 ? hit_ < 2 : hit_ > 0;
    const Flight flight{from, {side * (near ? 2.1f : 1.3f), near ? 5.6f : 4.4f, near ? -1.4f : 0.5f}, 0.014f};
    const float turned = 720 * std::min(1.f, t / flight.landing());
    return {flight.at(t), Quaternion::from_euler({-turned, side * turned / 4, 0}), {1, 1, 1}};
  }
  int hit_;
};

const bool bank = clip_bank("stumps", [](std::string_view name) -> ClipPtr {
  int hit = 0;
  return read_value(name, hit) && hit >= 0 && hit < 3 ? std::make_shared<FallingStumps>(hit) : nullptr;
});

}  // namespace
