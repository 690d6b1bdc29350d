/*
 * Runs a bowler, a ball and a view together and compares what they write to the shared event_log.
 * Events in the bowler's clip call DemoBowler, whose release wakes the ball and starts its flight,
 * and the flight's own events then call DemoBall. The log has to be cleared before each run,
 * because it is compared as a whole. The second test uses the view to set routines, delayed calls
 * and tasks against a paused clock and a hidden node.
 */
#include <gtest/gtest.h>

#include "engine/animation/animator.hpp"
#include "engine/engine.hpp"
#include "engine/runtime/world.hpp"
#include "engine/ui/widgets.hpp"

using namespace rt;

// A small match: a bowler runs in, the clip releases the ball, the ball passes bat and stumps, and a view counts. It
// must work the same at any frame length.
namespace {

struct DemoView : Component {
  Ref<Label> label;
  int released = 0;
  // Writes before it waits, so the label shows "1" without any time passing. The loop has no end
  // of its own and runs until the routine is stopped.
  Routine Count() {
    for (;;) {
      label->text = std::to_string(++released);
      co_await seconds(1);
    }
  }
  void Show() { label->text = "released"; }
  SCENE_CLASS(DemoView)
};
SCENE_FIELDS(DemoView, label)

std::vector<std::string>& event_log = initially();
Event<>& released = initially();

struct DemoBall : Component {
  void AtContactFrame() {
    event_log.push_back("contact");
    node().activate(false);  // hit by the bat, the ball stops here and never reaches the stumps
  }
  void AtStumpFrame() { event_log.push_back("stumps"); }
  void AtKeeperFrame() { event_log.push_back("keeper"); }
  SCENE_CLASS(DemoBall)
};
SCENE_FIELDS(DemoBall, &DemoBall::AtContactFrame, &DemoBall::AtStumpFrame, &DemoBall::AtKeeperFrame)

struct DemoBowler : Component {
  Ref<Node> ball;
  Ref<Animator> ball_clip;
  void RunupSound() {
    // Repeated steps leave one entry, so the log doesn't depend on how many sounds a run-up has.
    // After a pause they are noted again.
    if (event_log.empty() || event_log.back() != "steps") event_log.push_back("steps");
  }
  void PauseMethod() { event_log.push_back("pause"); }
  void BallRelease() {
    event_log.push_back("release");
    // The ball is inactive in the scene and again after each hit, and a hidden node's animation
    // doesn't run, so it is woken before its clip is set and triggered.
    ball->activate(true);
    // Contact and stumps are a single frame apart, so a long step passes both at once. Even then
    // hiding the ball at frame 40 must keep frame 41 from being reported. At frame 40 the ball has
    // come to z = 12 - 9 * 40 / 30 = 0.
    ball_clip->clip("0_1_17",
                    moving_clip("flight", 95, {{40, "AtContactFrame"}, {41, "AtStumpFrame"}, {61, "AtKeeperFrame"}}, "",
                                [](float seconds) { return Placement{{0, 1, 12 - 9 * seconds}}; }));
    ball_clip->trigger("Deliver");
    released();
  }
  void RunupEnd() { event_log.push_back("end"); }
  SCENE_CLASS(DemoBowler)
};
SCENE_FIELDS(DemoBowler, ball, ball_clip, &DemoBowler::RunupSound, &DemoBowler::PauseMethod, &DemoBowler::BallRelease,
             &DemoBowler::RunupEnd)

struct Demonstration : testing::Test {
  World world;
  void SetUp() override {
    // Loading returns the list of problems, which must be empty. Both fields of the bowler name
    // the node "Ball": one receives the node, the other its Animator.
    EXPECT_EQ(world.load("Demo", R"(<scene>
      <node name="Bowler"><Animator states="bowler"/><DemoBowler ball="Ball" ball_clip="Ball"/><include file="templates/skeleton"/></node>
      <node name="Ball" active="false"><Animator states="ball2"/><DemoBall/></node>
      <node name="Canvas"><Canvas/><node name="View" size="400, 100"><DemoView label="View/Text"/><node name="Text"><Label/></node></node></node>
    </scene>)"),
              std::vector<std::string>());
  }
};

TEST_F(Demonstration, WorksAtAnyFrameLength) {
  for (RealTime frame : {RealTime(1s) / 60, RealTime(1s) / 7, RealTime(700ms)}) {
    event_log.clear();
    find_node("Bowler")->get<Animator>()->trigger("Runup");
    world.run(14s, frame);
    // "stumps" and "keeper" must be missing at each frame length, and "end" comes after the hit
    // because the bowler's clip goes on.
    EXPECT_EQ(event_log, (std::vector<std::string>{"steps", "pause", "steps", "release", "contact", "end"}))
        << frame.count();
  }
  EXPECT_TRUE(world.errors.empty());
}

TEST_F(Demonstration, RoutinesCallsAndTasksWaitIndependently) {
  auto view = find_any<DemoView>();
  view->start(view->Count());
  after(2, {view, &DemoView::Show});
  view->node().activate(false);  // ends the routine, not the delayed call
  time_scale(0);
  bool reconnected = false;
  // The flag comes as an argument because arguments are kept in the coroutine's own frame. A
  // capture would live in the lambda object, which would then have to outlive the task.
  auto reconnect = [](bool* done) -> Task<> {
    co_await delay(500ms);
    *done = true;
  };
  reconnect(&reconnected);
  world.run(1s);
  EXPECT_TRUE(reconnected) << "tasks continue while the match is paused";
  // The delayed call waits in scaled time: the second at scale 0 doesn't count towards its 2
  // seconds, but the 2.5 seconds at scale 1 are enough.
  EXPECT_EQ(view->label->text, "1");
  time_scale(1);
  world.run(2500ms);
  EXPECT_EQ(view->label->text, "released");
  // Still 1, as hiding the node ended the routine after its first round.
  EXPECT_EQ(view->released, 1);
}

}  // namespace
