// One sun with hard shadows, light from all sides, and the colours of the sky.
#pragma once
#include "engine/engine.hpp"
#include "engine/runtime/scene.hpp"

namespace rt {

struct Light : Component {  // the first enabled one counts
  Color color{1, 1, 1, 1};
  float intensity = 0.36f;  // this value is full daylight
  bool shadows = true;
  float yaw_offset = 0;  // degrees around the vertical, from its node's forward axis
  Vector3 direction() const { return Quaternion::from_euler({0, yaw_offset, 0}) * node().forward(); }
  void enabled() override;
  void disabled() override;
  SCENE_CLASS(Light)
};

struct Daylight {  // for the whole scene; set by the code that decides how the scene looks
  Color sun{1.30f, 1.16f, 0.95f, 1}, sky{0.58f, 0.67f, 0.84f, 1}, ground{0.36f, 0.37f, 0.31f, 1};
  Color haze{0.60f, 0.78f, 0.95f, 1};
  float haze_density = 0;                   // part lost per metre
  Vector3 to_sun{0.42f, 0.66f, 0.72f};      // used if there is no Light
  Color ambient{0.71f, 0.753f, 0.831f, 1};  // tints `sky` and `ground`; this default doesn't change them
};
extern Daylight& daylight;
inline void set_ambient_light(Color color) { daylight.ambient = color; }

extern bool& shadows_allowed;
extern float& shadow_distance;

}  // namespace rt
