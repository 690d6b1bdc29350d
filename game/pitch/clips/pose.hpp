// The figure's joints and poses. The figure is two metres tall, looks along +z, and its left is -x. At rest no joint is
// rotated.
#pragma once
#include <algorithm>
#include <array>

#include "engine/animation/clip.hpp"

namespace game {

namespace clips {

enum Joint {
  Hips,
  Spine,
  Chest,
  Neck,
  Head,  // the rows of data/tables/skeleton.tsv
  ClavL,
  ArmL,
  ForeL,
  HandL,
  FingerL,
  TipL,
  EndL,
  ThumbL,
  LegL,
  ShinL,
  FootL,
  ToeL,
  ClavR,
  ArmR,
  ForeR,
  HandR,
  FingerR,
  TipR,
  EndR,
  ThumbR,
  LegR,
  ShinR,
  FootR,
  ToeR,
  joint_count
};

enum Side { Left, Right };
constexpr float outward(Side s) { return s == Left ? -1.f : 1.f; }
constexpr Side other(Side s) { return s == Left ? Right : Left; }
constexpr Joint joint_on(Side s, Joint left) { return s == Left ? left : Joint(left + ClavR - ClavL); }

struct Skeleton {
  std::array<Vector3, joint_count> rest;  // in the figure's space
  std::array<int, joint_count> parent;    // -1: none
  const NodeList* nodes;                  // the joints' nodes below the figure
  float upper_arm, fore_arm, thigh, shin;
  float arm() const { return upper_arm + fore_arm; }
  float leg() const { return thigh + shin; }
  Vector3 bone(Joint from, Joint to) const { return normalized(rest[to] - rest[from]); }
};
const Skeleton& skeleton();

struct Pose {  // one rotation for each joint, relative to its parent, and the position of the hips
  Vector3 hips = skeleton().rest[Hips];
  std::array<Quaternion, joint_count> turn{};
};
struct SolvedPose {  // a solved pose: all joints in the figure's space
  std::array<Vector3, joint_count> at{};
  std::array<Quaternion, joint_count> turn{};
};

// Directions of a hand at rest, in the figure's space: along the fingers, and out of the palm.
Vector3 fingers_at_rest(Side s);
Vector3 palm_at_rest(Side s);

SolvedPose solve_joints(const Pose& pose);
Vector3 palm(const SolvedPose& p, Side s);  // the middle of a held ball
inline Vector3 finger_tip(const SolvedPose& p, Side s) { return p.at[joint_on(s, EndL)]; }
Pose moved(Pose pose, Vector3 offset, float yaw);  // turned about the origin, then shifted

// Solves two bones so that they reach a point, or get as near as possible. Elbow and knee point to the pole.
void reach_hand(Pose& pose, Side s, Vector3 target, Vector3 pole, const Quaternion* hand = nullptr);
void reach_foot(Pose& pose, Side s, Vector3 target, Vector3 pole, const Quaternion& foot);
void curl_hand(Pose& pose, Side s, float degrees);

// ---- rotations and vectors for recipes

Quaternion mix(const Quaternion& a, const Quaternion& b, float fraction);
inline Vector3 mix(Vector3 a, Vector3 b, float fraction) { return lerp(a, b, fraction); }
inline float mix(float a, float b, float fraction) { return a + (b - a) * fraction; }
// The part of v that is perpendicular to the axis.
inline Vector3 perpendicular_part(Vector3 v, Vector3 axis) { return v - axis * dot(v, axis); }
inline float smooth(float t) {
  t = std::clamp(t, 0.f, 1.f);
  return t * t * (3 - 2 * t);
}
inline Vector3 heading(float yaw) { return {sine(yaw), 0, cosine(yaw)}; }
// Yaw is clockwise from above, pitch looks down, roll leans to the figure's left. Roll is applied first.
inline Quaternion rotation_from_angles(Vector3 yaw_pitch_roll) {
  return Quaternion::from_euler({yaw_pitch_roll.y, yaw_pitch_roll.x, yaw_pitch_roll.z});
}
Quaternion rotation_from_axes(Vector3 x_axis, Vector3 y_axis_near);

}  // namespace clips

}  // namespace game
