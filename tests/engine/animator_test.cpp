/*
 * Plays generated clips in a bare World and checks which events arrive, which state is active and
 * where the node stands. The state machines are short XML texts, written to files because an
 * animator loads its machine by name. Clips made by walk move their node one metre a second, so
 * its z tells the time within the clip. A trigger takes effect in the next step, which is why many
 * tests make a step of 0s before they measure time.
 */
#include "engine/animation/animator.hpp"

#include <gmock/gmock.h>

#include <filesystem>

#include "engine/runtime/world.hpp"
#include "engine/storage/files.hpp"

using namespace rt;
using testing::ElementsAre;

namespace {

// A clip event calls the method of its name, and each method adds a word to the list. The two
// references are empty unless a test sets them; they let an event hide a node or trigger another
// animator while the animators are being stepped.
struct Listener : Component {
  std::vector<std::string> events;
  Ref<Node> node_to_hide;
  Ref<Animator> animator_to_trigger;
  void Contact() {
    events.push_back("contact");
    if (animator_to_trigger) animator_to_trigger->trigger("Go");
  }
  void Stumps() {
    events.push_back("stumps");
    if (node_to_hide) node_to_hide->activate(false);
  }
  void End() { events.push_back("end"); }
  void Say(std::string text) { events.push_back(text); }
  SCENE_CLASS(Listener)
};
SCENE_FIELDS(Listener, &Listener::Contact, &Listener::Stumps, &Listener::End, &Listener::Say)

struct BrokenListener : Component {
  // Only Contact exists here, so of the four events of "flight" exactly one throws.
  void Contact() { throw RefusedState("oops"); }
  SCENE_CLASS(BrokenListener)
};
SCENE_FIELDS(BrokenListener, &BrokenListener::Contact)

struct TestHook : StateHook {
  // Null until a test points it to its own list, so the other tests run with a silent hook. All
  // hooks of an animator may share one list, which then shows the order of exits and entries
  // across states.
  std::vector<std::string>* log = nullptr;
  void on_enter(Animator&, const StateInfo& s) override {
    if (log) log->push_back("> " + s.name);
  }
  void on_exit(Animator&, const StateInfo& s) override {
    if (log) log->push_back("< " + s.name);
  }
  STATE_HOOK(TestHook)
};

ClipPtr walk(std::string name, int frames, std::vector<ClipEvent> events = {}) {  // one metre a second along z
  return moving_clip(std::move(name), frames, std::move(events), "",
                     [](float t) { return Placement{{0, 0, t}, {}, {1, 1, 1}}; });
}
// Initialising this constant registers the bank before any test runs, so the XML can name
// "test/flight" and "test/short". The events of "flight" are not listed by time, but the tests
// expect them by frame. Unknown names give an empty pointer.
const bool is_bank_registered = register_clip_bank("test", [](std::string_view name) -> ClipPtr {
  if (name == "flight")
    return walk("flight", 95, {{95, "End"}, {40, "Contact"}, {47, "Stumps"}, {60, "Say", "bounce"}});
  if (name == "short") return walk("short", 30);
  return {};
});

struct AnimatorTest : testing::Test {
  World world;
  Ref<Node> ball = spawn("Ball");
  Ref<Listener> listener = ball->add<Listener>();
  // The rules outside the states apply in whichever state is active, and their order in the text
  // decides between two that fit. The rule inside Short has no condition and is followed when the
  // clip ends.
  Ref<Animator> animator = add_animator(ball, R"(<animator>
      <state name="Idle"/>
      <state name="Flight" slot="0_1_17" clip="test/flight" hook="TestHook"/>
      <state name="Short" clip="test/short" hook="TestHook"> <go to="Idle"/> </state>
      <go on="Deliver" to="Flight"/> <go on="Go" to="Short"/> <go when="level > 2" to="Idle"/>
    </animator>)");

  // Each call writes a new numbered file, so no two machines of a run share one. The machine's
  // name is the file's path as seen from data/animators, without the ending.
  static Ref<Animator> add_animator(Ref<Node> node, const std::string& xml) {
    static int count = 0;
    const std::string file = player_folder() + "/animator" + std::to_string(++count);
    const std::string name = std::filesystem::relative(file, installed_path("data/animators"));
    replace_file(file + ".xml", xml);
    auto made = node->add<Animator>();
    made->use_machine(name);
    return made;
  }
};
const std::vector<std::string> all_events = {"contact", "stumps", "bounce", "end"};

TEST_F(AnimatorTest, EventsComeOnceInOrderAtAnySpeed) {
  // The extremes matter: at speed 60 a frame of 5s passes the whole clip at once, and at speed 0.3
  // the clip needs 95 / 30 / 0.3 = 10.6 of the 20 seconds. Each round starts Flight again from its
  // finished state.
  for (RealTime frame : {RealTime(1s) / 240, RealTime(1s) / 60, RealTime(1s) / 7, RealTime(5s)})
    for (float speed : {.3f, 1.f, 2.37f, 60.f}) {
      listener->events.clear();
      animator->speed = speed;
      animator->trigger("Deliver");
      world.run(20s, frame);
      EXPECT_EQ(listener->events, all_events) << speed;
    }
  EXPECT_TRUE(world.errors.empty());
}

TEST_F(AnimatorTest, AFailingListenerDoesNotStopTheOthers) {
  auto other = spawn("Other");
  // Added before the Listener, on the same node. Its exception must end up in world.errors while
  // the Listener still gets that event and all later ones.
  other->add<BrokenListener>();
  auto other_listener = other->add<Listener>();
  auto other_animator = add_animator(other, "<animator><state name='Flight' clip='test/flight'/></animator>");
  other_animator->play("Flight");
  world.run(4s);
  EXPECT_EQ(other_listener->events, all_events);
  EXPECT_EQ(world.errors.size(), 1);
}

TEST_F(AnimatorTest, StartingMidClipSkipsOnlyEarlierEvents) {
  // The start is exactly frame 47, where Stumps lies: an event at the starting point still counts,
  // while Contact at frame 40 is over.
  animator->play("Flight", 47.f / 95);
  world.run(4s);
  EXPECT_THAT(listener->events, ElementsAre("stumps", "bounce", "end"));
}

TEST_F(AnimatorTest, AHiddenObjectStopsItsAnimation) {
  listener->node_to_hide = ball;
  animator->trigger("Deliver");
  world.step(0s);
  world.step(1800ms);  // past the stumps and 54 frames in one step
  EXPECT_THAT(listener->events, ElementsAre("contact", "stumps"));
  const float part = animator->progress();
  animator->speed = 2;
  world.run(5s);
  EXPECT_EQ(animator->progress(), part) << "its position stays readable";
  EXPECT_EQ(listener->events.size(), 2);

  listener->node_to_hide = {};
  ball->activate(true);
  world.run(3s);
  EXPECT_EQ(listener->events.size(), 2) << "the old clip doesn't continue";
  animator->trigger("Deliver");
  world.step(0s);
  EXPECT_EQ(animator->progress(), 0);
  // At speed 2 this covers 3.4 seconds of the clip, enough for all four events. At speed 1 it
  // would end at frame 51, after only two.
  world.run(1700ms);
  EXPECT_EQ(listener->events.size(), 2 + 4) << "the speed set while hidden counts";
}

TEST_F(AnimatorTest, ASwappedClipKeepsItsPosition) {
  animator->trigger("Deliver");
  world.step(0s);
  world.run(1s);
  const float part = animator->progress();
  // Progress is a fraction of the length, so about 30 / 95 stays the same number but now means
  // frame 60 of 190. The next second then adds 30 of 190 frames.
  animator->clip("0_1_17", walk("longer", 190));
  EXPECT_FLOAT_EQ(animator->clip()->length, 190 / 30.f) << "at once";
  EXPECT_EQ(animator->progress(), part);
  world.run(1s);
  EXPECT_NEAR(animator->progress(), part + 30 / 190.f, 1e-4);
  EXPECT_NEAR(ball->position().z, animator->progress() * 190 / 30, 1e-3);
}

TEST_F(AnimatorTest, ANewClipsLengthIsKnownAtOnce) {  // swap, read the length, set the speed, trigger
  animator->clip("0_1_17", walk("stroke", 60));
  // 60 frames last 2 seconds, so the speed is 0.4 * 2 / 0.5 = 1.6, and half a second then covers
  // 0.8 of the 2 seconds.
  animator->speed = .4f * animator->clip("0_1_17")->length / .5f;  // its contact, at 40 %, in half a second
  animator->trigger("Deliver");
  world.step(0s);
  EXPECT_TRUE(animator->is_in("Flight"));
  world.run(500ms);
  EXPECT_NEAR(animator->progress(), .4f, 1e-3);
}

TEST_F(AnimatorTest, AClipStartedByAnEventShowsItsFirstPoseAtOnce) {
  auto third_ball = spawn("Ball 3");
  // A place the clip never sets, so the later comparison with zero proves that its first pose was
  // applied.
  third_ball->local.position = {9, 9, 9};
  auto third_animator = add_animator(
      third_ball,
      R"(<animator><state name="Rest"/><state name="Fly" clip="test/short" hook="TestHook"/> <go on="Go" to="Fly"/></animator>)");
  std::vector<std::string> log;
  for (auto& hook : third_animator->hooks<TestHook>()) hook->log = &log;
  listener->animator_to_trigger = third_animator;
  animator->trigger("Deliver");
  world.step(0s);
  // Ends at frame 39.5, just before Contact. The 50ms after it pass frame 40, and the new clip
  // must still stand at its beginning after that step.
  world.step(RealTime(39'500ms) / 30);
  EXPECT_TRUE(third_animator->is_in("Rest"));
  world.step(50ms);
  EXPECT_TRUE(third_animator->is_in("Fly"));
  EXPECT_EQ(third_animator->progress(), 0);
  EXPECT_EQ(third_ball->position(), Vector3()) << "the clip's beginning";
  EXPECT_THAT(log, ElementsAre("> Fly"));
}

TEST_F(AnimatorTest, StatesFollowTheirRules) {
  std::vector<std::string> log;
  for (auto& hook : animator->hooks<TestHook>()) hook->log = &log;
  animator->trigger("Deliver");
  animator->trigger("Go");  // the first rule of the file plays, the other trigger waits
  world.step(0s);
  EXPECT_TRUE(animator->is_in("Flight"));
  world.step(10ms);
  EXPECT_TRUE(animator->is_in("Short"));
  world.run(500ms);
  // Half a second into a clip of one second. Were Short not started again, it would be over after
  // the 900ms below; started again, it ends within the 200ms after that. The log shows this as an
  // exit and an entry of the same state.
  animator->trigger("Go");  // into the same state
  world.run(900ms);
  EXPECT_TRUE(animator->is_in("Short"));
  world.run(200ms);
  EXPECT_TRUE(animator->is_in("Idle"));
  EXPECT_THAT(log, ElementsAre("> Flight", "< Flight", "> Short", "< Short", "> Short", "< Short"));
  animator->trigger("Deliver");
  world.run(10ms);
  animator->set("level", 3);
  world.run(10ms);
  EXPECT_TRUE(animator->is_in("Idle"));
}

TEST_F(AnimatorTest, AChangeOfClipsLosesNoTime) {
  auto runner = add_animator(spawn("Runner"), R"(<animator>
      <state name="Run" clip="test/short"> <go to="Fly"/> </state> <state name="Fly" clip="test/flight"/></animator>)");
  world.step(1500ms);  // a slow frame
  // Run uses up 1 of the 1.5 seconds, and the remaining half second is 15 frames of Fly.
  EXPECT_NEAR(runner->progress(), 15 / 95.f, 1e-4);
}

TEST_F(AnimatorTest, SpeedZeroHoldsAndAChangeMakesNoJump) {
  animator->trigger("Deliver");
  world.step(0s);
  world.run(1s);
  animator->speed = 0;
  world.run(1s);
  EXPECT_NEAR(ball->position().z, 1, 1e-4);
  // The held second must not be made up for: after 1 metre at speed 1, a second at half speed adds
  // only 0.5.
  animator->speed = .5f;
  world.run(1s);
  EXPECT_NEAR(ball->position().z, 1.5f, 1e-4);
}

TEST_F(AnimatorTest, APoseIsBlendedIntoTheNext) {
  const auto jumper = spawn("Jumper");
  const auto blending = add_animator(jumper, R"(<animator> <state name="Low" slot="low" clip="test/short"/>
      <state name="High" slot="high" clip="test/short"/> <go on="Go" to="High" blend="0.2"/></animator>)");
  // The two poses stand still at heights 0 and 1, so the height seen later is the share of the new
  // pose. With 300 frames neither clip ends during the test.
  for (const float height : {0.f, 1.f})
    blending->clip(height > 0 ? "high" : "low",
                   moving_clip("still", 300, {}, "", [=](float) { return Placement{{0, height, 0}, {}, {1, 1, 1}}; }));
  blending->trigger("Go");
  world.step(0s);
  float last_height = 0;
  // The blend takes 0.2 seconds, or 20 of these frames, so frame 10 is its middle. The height may
  // never fall back or pass 1, and must be exactly 1 at the end.
  for (int frame = 1; frame <= 60; ++frame) {
    world.step(10ms);
    const float height = jumper->position().y;
    EXPECT_GE(height, last_height);
    EXPECT_LE(height, 1);
    if (frame == 10) EXPECT_NEAR(height, 0.5f, 0.1f);
    last_height = height;
  }
  EXPECT_EQ(last_height, 1);
}

TEST_F(AnimatorTest, WhatAHandHoldsMovesWithIt) {
  const auto hand = spawn("Hand", ball), bat = spawn("Bat", hand);
  const auto clip = moving_clip("swing", 95, {}, "Hand", [](float t) { return Placement{{0, 0, t}, {}, {1, 1, 1}}; });
  // A ClipPtr points to a constant clip, hence the cast. The flag is set before the animator
  // receives the clip.
  std::const_pointer_cast<Clip>(clip)->is_pose_lazy = true;
  animator->clip("0_1_17", clip);
  animator->trigger("Deliver");
  world.step(0s);
  for (int second = 1; second <= 2; ++second) {
    world.run(1s);
    EXPECT_NEAR(bat->position().z, second, 1e-3) << "although nobody asked for the hand's place";
  }
}

}  // namespace
