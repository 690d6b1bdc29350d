/*
 * Checks tweens by running a World through time and then reading the placement of a box and a log
 * of callbacks. The fixture owns the world, the box and the log; record() makes a callback that
 * adds a name to the log, so a test can see which callbacks ran and in what order. Positions read
 * in mid-flight are compared with a tolerance, because a frame need not fall on the exact moment.
 */
#include "engine/tween/tween.hpp"

#include <gtest/gtest.h>

#include "engine/engine.hpp"
#include "engine/runtime/world.hpp"

using namespace rt;

namespace {

struct Tweens : testing::Test {
  World world;
  Ref<Node> box = spawn("Box");
  std::vector<std::string> calls;
  std::function<void()> record(std::string name) {
    return [this, name] { calls.push_back(name); };
  }
  float x() const { return box->local.position.x; }
};
using Log = std::vector<std::string>;

TEST_F(Tweens, MovesAndEnds) {
  move_local(box, {10, 0, 0}, 1).ease(Ease::linear).delay(0.5).then(record("there"));
  // After the 0.5 s delay, half of the one-second move is done: 5 of 10.
  world.run(1s);
  EXPECT_NEAR(x(), 5, 0.2);
  EXPECT_EQ(calls, Log());
  box->activate(false);  // goes on while hidden
  world.run(1s);
  EXPECT_EQ(x(), 10);
  EXPECT_EQ(calls, Log{"there"});
}

TEST(Easing, EachCurveLeadsFromTheStartToTheEnd) {
  // An out curve is its in curve turned round: in_quad(0.2) = 0.04 and out_quad(0.8) = 0.96 add up
  // to 1. Linear and the in_out curves are their own mirror image.
  constexpr std::pair<Ease, Ease> mirrored[]{
      {Ease::in_quad, Ease::out_quad},          {Ease::in_cubic, Ease::out_cubic},
      {Ease::in_quart, Ease::out_quart},        {Ease::in_sine, Ease::out_sine},
      {Ease::in_back, Ease::out_back},          {Ease::in_bounce, Ease::out_bounce},
      {Ease::in_expo, Ease::out_expo},          {Ease::linear, Ease::linear},
      {Ease::in_out_quad, Ease::in_out_quad},   {Ease::in_out_cubic, Ease::in_out_cubic},
      {Ease::in_out_quart, Ease::in_out_quart}, {Ease::in_out_sine, Ease::in_out_sine},
      {Ease::in_out_back, Ease::in_out_back}};
  for (const auto& [in, out] : mirrored) {
    SCOPED_TRACE(int(in));
    for (const float part : {0.f, 0.2f, 0.4f, 0.6f, 0.8f, 1.f})
      EXPECT_NEAR(eased(in, part), 1 - eased(out, 1 - part), 1e-4f);
    EXPECT_NEAR(eased(in, 0), 0, 1e-3f);
    EXPECT_NEAR(eased(in, 1), 1, 1e-3f);
    if (in != out) EXPECT_LT(eased(in, 0.3f), 0.2f) << "it begins slowly";
  }
}

TEST_F(Tweens, GameTimeAndRealTime) {
  time_scale(0);
  world.run(100ms);
  // Different axes, so the second doesn't replace the first. With game time stopped, just the one
  // in real time gets anywhere.
  move_local(box, {10, 0, 0}, 1, x_axis);
  move_local(box, {0, 10, 0}, 1, y_axis).real_time();
  world.run(2s);
  EXPECT_EQ(box->local.position, (Vector3{0, 10, 0}));
}

TEST_F(Tweens, TheNewestOneWins) {
  move_local(box, {10, 0, 0}, 1);
  move_local(box, {-10, 0, 0}, 1);
  world.run(2s);
  EXPECT_EQ(x(), -10);
}

TEST_F(Tweens, ASequenceReturnsTheWayItCame) {
  sequence()
      .add(move_local(box, {10, 0, 0}, 1).ease(Ease::linear))
      .add(move_local(box, {20, 0, 0}, 1).ease(Ease::linear))
      .loops(2, Loop::ping_pong);
  // The second loop plays the whole sequence backwards, so the steps undo each other in reverse
  // order: 20 to 10, then 10 to 0.
  for (const float expected : {10, 20, 10, 0}) {
    world.run(1s);
    EXPECT_NEAR(x(), expected, 0.3f);
  }
  world.run(1s);
  EXPECT_EQ(x(), 0);
}

TEST_F(Tweens, CanBeKilledOrCompleted) {
  auto killed_tween = move_local(box, {10, 0, 0}, 1).ease(Ease::linear).id("camera").then(record("killed"));
  world.run(500ms);
  kill_tweens("camera");
  EXPECT_FALSE(killed_tween.running());
  world.run(1s);
  EXPECT_NEAR(x(), 5, 0.2);

  auto completed_tween = move_local(box, {20, 0, 0}, 1).then(record("complete"));
  completed_tween.complete();
  // Completing twice must call back once.
  completed_tween.complete();
  EXPECT_EQ(x(), 20);
  EXPECT_EQ(calls, Log{"complete"});

  // None of these may log "gone", neither after kill_tweens nor after the box is destroyed. A
  // sequence that moves the box ends with it, too.
  move_local(box, {0, 0, 0}, 1).then(record("gone"));
  sequence().add(move_local(box, {0, 0, 0}, 1)).call(record("gone"));
  EXPECT_TRUE(is_tweening(box));
  kill_tweens(box);
  EXPECT_FALSE(is_tweening(box));
  world.run(2s);
  EXPECT_EQ(x(), 20);
  move_local(box, {0, 0, 0}, 1).then(record("gone"));
  sequence().add(move_local(box, {0, 0, 0}, 0.1)).call(record("gone")).add(scale_to(box, 2, 0.1));
  box->destroy_now();
  world.run(2s);
  EXPECT_EQ(calls, Log{"complete"});
  EXPECT_TRUE(world.errors.empty());
}

TEST_F(Tweens, AnEndlessOneStopsWhereItIs) {
  auto endless_tween = move_local(box, {10, 0, 0}, 1).ease(Ease::linear).loops(endless).then(record("complete"));
  // Two and a half loops: an endless tween has no end to jump to, so complete leaves x near 5 and
  // calls nothing.
  world.run(2500ms);
  endless_tween.complete();
  EXPECT_FALSE(endless_tween.exists());
  EXPECT_NEAR(x(), 5, 0.3);
  EXPECT_EQ(calls, Log());
}

TEST_F(Tweens, LoopBackAndForthOrAddUp) {
  // The callback comes between loops: two loops have one turn.
  move_local(box, {10, 0, 0}, 1).ease(Ease::linear).loops(2, Loop::ping_pong).each_loop(record("turn"));
  world.run(1500ms);
  EXPECT_NEAR(x(), 5, 0.2);
  world.run(1s);
  EXPECT_EQ(x(), 0);
  EXPECT_EQ(calls, Log{"turn"});
  move_local(box, {10, 0, 0}, 1).loops(3, Loop::accumulate);
  world.run(4s);
  EXPECT_FLOAT_EQ(x(), 30);
}

TEST_F(Tweens, SequencesRunInOrderAndAgain) {
  auto whole_sequence = sequence()
                            .call(record("begin"))
                            .add(move_local(box, {10, 0, 0}, 1))
                            .with(scale_to(box, 2, 0.5))
                            .wait(0.5)
                            .call(record("moved"))
                            .add(move_local(box, {0, 0, 0}, 1).then(record("back")));
  // 1 for the move, with the scaling beside it, 0.5 for the wait and 1 for the way back.
  EXPECT_DOUBLE_EQ(whole_sequence.length(), 2.5);
  // The move is over but the wait lasts until 1.5 s, so "moved" is still to come.
  world.run(1400ms);
  EXPECT_EQ(x(), 10);
  EXPECT_EQ(box->local.scale.x, 2);
  EXPECT_EQ(calls, Log{"begin"});
  world.run(1200ms);
  EXPECT_EQ(x(), 0);
  EXPECT_EQ(calls, (Log{"begin", "moved", "back"}));

  calls.clear();
  whole_sequence.restart();
  EXPECT_EQ(box->local.scale.x, 1);
  world.run(3s);
  EXPECT_EQ(calls, (Log{"begin", "moved", "back"}));
}

TEST_F(Tweens, OneLongFrameSkipsNothing) {
  auto whole_sequence = sequence().add(move_local(box, {10, 0, 0}, 0.1)).call(record("a")).wait(0.1).call(record("b"));
  whole_sequence.loops(2);
  // Both loops last 0.4 s together and fit into this single frame; their callbacks must still come
  // one by one, in order.
  world.step(5s);
  EXPECT_EQ(calls, (Log{"a", "b", "a", "b"}));
  EXPECT_EQ(x(), 10);
}

TEST_F(Tweens, PunchAndShakeComeToRest) {
  punch_scale(box, {0.3f, 0.3f, 0}, 0.5);
  shake_move(box, {5, 5, 0}, 0.5);
  world.run(100ms);
  EXPECT_NE(box->local.scale.x, 1);
  EXPECT_NE(x(), 0);
  world.run(1s);
  EXPECT_NEAR(box->local.scale.x, 1, 1e-5);
  EXPECT_NEAR(x(), 0, 1e-5);
}

TEST_F(Tweens, QuickTapsLeaveNothingDeformed) {
  const Placement before = box->local;
  // A new tap comes 130 ms into a swing of 500 ms. Taking the deformed box as the new rest value
  // would add up from tap to tap.
  for (int tap = 0; tap < 5; ++tap) {
    punch_scale(box, {0.3f, 0.3f, 0}, 0.5);
    shake_move(box, {5, 5, 0}, 0.5);
    world.run(130ms);
    if (tap == 2) kill_tweens(box);  // in the middle of a swing
  }
  world.run(1s);
  EXPECT_EQ(box->local.scale, before.scale);
  EXPECT_EQ(box->local.position, before.position);
  box->local.scale = {2, 2, 2};  // changed from outside: this is the new rest value
  punch_scale(box, {0.3f, 0.3f, 0}, 0.5);
  world.run(1s);
  EXPECT_EQ(box->local.scale, (Vector3{2, 2, 2}));
}

TEST_F(Tweens, PathsPassEveryPoint) {
  float highest = 0;
  // The path starts at the box and leads through the given points. The highest frame may miss the
  // top a little, hence the tolerance of 0.1.
  move_along(box, {{5, 5, 0}, {10, 0, 0}}, 1).ease(Ease::linear).each_frame([&] {
    highest = std::max(highest, box->local.position.y);
  });
  world.run(2s);
  EXPECT_NEAR(highest, 5, 0.1);
  EXPECT_NEAR(x(), 10, 1e-4);
}

}  // namespace
