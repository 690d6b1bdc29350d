#include <gtest/gtest.h>

#include "engine/engine.hpp"
#include "engine/runtime/world.hpp"

using namespace rt;

static void expect_near(Vector3 a, Vector3 b, float tolerance = 1e-4f) {
  EXPECT_LE(distance(a, b), tolerance) << "(" << a.x << ", " << a.y << ", " << a.z << ") for (" << b.x << ", " << b.y
                                       << ", " << b.z << ")";
}

TEST(Maths, AnglesAreLeftHanded) {
  expect_near(Quaternion::from_euler({0, 90, 0}) * Vector3{0, 0, 1}, {1, 0, 0});               // yaw: from +z to +x
  expect_near(Quaternion::from_euler({30, 0, 0}) * Vector3{0, 0, 1}, {0, -0.5f, 0.8660254f});  // pitch looks down
  for (Vector3 angles : {Vector3{10, 20, 30}, Vector3{350, 200, 0}, Vector3{0, 359, 181}, Vector3{45, 90, 270}})
    expect_near(Quaternion::from_euler(angles).euler(), angles, 0.02f);
  for (Vector3 direction : {Vector3{0, 0, -1}, Vector3{1, 0, 0}, Vector3{1, 2, -3}, Vector3{0, 1, 0}})
    expect_near(Quaternion::look_rotation(direction) * Vector3{0, 0, 1}, normalized(direction));
}

TEST(Maths, OwnFunctionsAgreeWithTheLibrary) {
  for (float d = -720; d <= 720; d += 7.3f) {
    EXPECT_NEAR(sine(d), std::sin(d * pi / 180), 3e-6f);
    EXPECT_NEAR(arc_tangent(std::sin(d * pi / 180), std::cos(d * pi / 180)), std::remainder(d, 360.f), 2e-3f);
  }
}

TEST(Maths, PlacementsFollowMirroredParents) {
  World world;
  auto parent = spawn("Parent"), child = spawn("Child", parent);
  parent->local = {{1, 0, 0}, Quaternion::from_euler({0, 90, 0}), {-1, 1, 1}};
  child->local.position = {2, 0, 3};
  expect_near(child->position(), {4, 0, 2});  // mirrored to (-2, 0, 3), turned to (3, 0, 2), moved
  child->position({5, 6, 7});
  expect_near(child->position(), {5, 6, 7});
  EXPECT_TRUE(child->matrix().mirrored());
  child->look_at({9, 6, 4});
  expect_near(child->matrix().forward, {.8f, 0, -.6f});
}
