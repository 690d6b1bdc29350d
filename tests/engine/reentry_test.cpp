// Game code that destroys, moves or starts objects from within the hooks, calls and scene changes of others.
#include <gtest/gtest.h>

#include "engine/engine.hpp"
#include "engine/runtime/world.hpp"
#include "engine/storage/files.hpp"

using namespace rt;

namespace {

using Log = std::vector<std::string>;
Log& event_log = initially();

struct Reentry : testing::Test {
  World world;
};

// The hooks log before they run their callback, so an entry marks when a hook begins, even if the
// callback destroys the object or sets off further hooks.
struct Actor : Component {
  std::function<void(Actor&)> on_disabled, on_destroyed, on_call;
  int steps = 0;
  void enabled() override { event_log.push_back("+" + node().name); }
  void disabled() override {
    event_log.push_back("-" + node().name);
    if (on_disabled) on_disabled(*this);
  }
  void destroyed() override {
    event_log.push_back("x" + node().name);
    if (on_destroyed) on_destroyed(*this);
  }
  // Unlike the hooks, this has no check for an empty function, so `on_call` must be set before a
  // call comes due.
  void Call() { on_call(*this); }
  // Never finishes by itself: it counts one step at its start and one more each time it is
  // resumed.
  Routine Count() {
    for (;;) {
      ++steps;
      co_await next_frame;
    }
  }
};

Ref<Actor> spawn_actor(const char* name, Ref<Node> parent = {}) { return spawn(name, parent)->add<Actor>(); }

TEST_F(Reentry, ADelayedCallMayDestroyItsObjectAndFail) {
  auto doomed = spawn_actor("Doomed"), other = spawn_actor("Other");
  int calls = 0;
  doomed->on_call = [](Actor& self) {
    self.node().destroy_now();
    // Using the node after its destruction is the failure that should end up as the one entry in
    // `world.errors`, while the second call, due at the same time, still runs.
    self.node().name = "gone";
  };
  other->on_call = [&](Actor&) { ++calls; };
  after(0.01, {doomed, &Actor::Call});
  after(0.01, {other, &Actor::Call});
  EXPECT_NO_THROW(world.step(20ms));
  EXPECT_EQ(calls, 1);
  EXPECT_EQ(world.errors.size(), 1);
}

TEST_F(Reentry, EveryObjectIsDestroyedOnce) {
  auto parent = spawn_actor("P"), child = spawn_actor("C", &parent->node());
  child->on_disabled = [&](Actor& self) { self.remove(); };
  // The parent is destroyed while its own `activate(false)` is still on the call stack, two hooks
  // further out.
  child->on_destroyed = [&](Actor&) { parent->node().destroy_now(); };
  event_log.clear();
  parent->node().activate(false);
  // `-P` appears once: the parent is already disabled when the child's hook destroys it, so only
  // `xP` follows.
  EXPECT_EQ(event_log, (Log{"-P", "-C", "xC", "xP"}));
  EXPECT_FALSE(parent);
  world.step(1ms);
  EXPECT_EQ(world.errors, Log());
}

TEST_F(Reentry, NothingStartsOnADyingObject) {
  auto dying = spawn_actor("D"), sibling = dying->node().add<Actor>();
  auto new_parent = spawn("Rescue"), icon = spawn("Icon", &dying->node());
  // Keeps the component readable after its destruction, for the checks on `steps` and `lifetime()`
  // at the end.
  Held<Actor> keeps_memory(dying.get());
  dying->on_destroyed = [&](Actor& self) { self.start(self.Count()); };
  sibling->on_disabled = [&](Actor& self) {
    dying->enable(false);
    // Enabling again during destruction must not run `enabled()`, which would put a `+D` in the
    // log.
    dying->enable(true);
    EXPECT_ANY_THROW(self.node().add<Actor>());
    EXPECT_ANY_THROW(icon->parent(new_parent));
    EXPECT_ANY_THROW(new_parent->parent(&self.node()));
  };
  event_log.clear();
  dying->node().destroy_now();
  world.run(50ms);
  // Both actors sit on the node `D`, hence the equal pairs.
  EXPECT_EQ(event_log, (Log{"-D", "-D", "xD", "xD"}));
  // The routine started in `on_destroyed` may run up to its first `co_await`, but no later frame
  // may resume it.
  EXPECT_LE(keeps_memory->steps, 1);
  EXPECT_TRUE(keeps_memory->lifetime().stop_requested());
  EXPECT_EQ(new_parent->child_count(), 0);
}

TEST_F(Reentry, AChildMovedAwayInTimeSurvives) {
  auto panel = spawn("Panel"), survivor = spawn("Stays");
  auto icon = spawn_actor("Icon", panel);
  panel->destroy();
  // `destroy()` leaves time until the next step, unlike `destroy_now()`, so the icon can still
  // leave the panel.
  icon->node().parent(survivor);
  world.step(1ms);
  ASSERT_TRUE(icon);
  event_log.clear();
  icon->node().activate(false);
  icon->node().activate(true);
  EXPECT_EQ(event_log, (Log{"-Icon", "+Icon"}));
}

TEST_F(Reentry, ObjectsAreFoundAndShownInTreeOrder) {
  auto top = spawn_actor("1"), second = spawn_actor("2", &top->node());
  spawn_actor("3", &second->node());
  spawn_actor("4", &top->node());
  auto twin = spawn("2", {});  // same name, but without the wanted child
  // Puts the twin first, so a search that gave up at the first node named `2` would miss `2/3`.
  twin->index(0);
  top->node().activate(false);
  event_log.clear();
  top->node().activate(true);
  // Depth first: `3`, a child of `2`, comes before `4`, the next child of `1`.
  EXPECT_EQ(event_log, (Log{"+1", "+2", "+3", "+4"}));
  EXPECT_TRUE(find_node("2/3"));
}

struct SceneReentry : Reentry {
  // The path also serves as the scene's identity, compared with `scene()` and `active_scene()`.
  std::string path(const std::string& name) { return player_folder() + "/" + name + ".xml"; }
  std::string scene(const std::string& name, const std::string& content = "") {
    replace_file(path(name), "<scene>" + content + "</scene>");
    return path(name);
  }
};

TEST_F(SceneReentry, AHookMayUnloadAnotherScene) {
  load_scene(scene("one"));
  load_scene(scene("two"), LoadMode::keep_others);
  world.step(1ms);
  auto leaving = spawn_actor("Leaving");
  // New objects go to the active scene, still `one` after the additional load. The hook below
  // therefore unloads a different scene from the one its object is in.
  ASSERT_EQ(leaving->node().scene(), path("one"));
  leaving->on_destroyed = [&](Actor&) { world.unload(path("two")); };
  load_scene(scene("three"));
  EXPECT_NO_THROW(world.step(1ms));
  EXPECT_EQ(active_scene(), path("three"));
}

TEST_F(SceneReentry, NewObjectsBelongToALoadedScene) {
  load_scene(scene("menu"));
  load_scene(scene("match"), LoadMode::keep_others);
  world.step(1ms);
  ASSERT_EQ(active_scene(), path("menu"));
  unload_scene(path("menu"));
  world.step(1ms);
  EXPECT_EQ(active_scene(), path("match"));
  EXPECT_EQ(spawn("New")->scene(), path("match"));
}

TEST_F(SceneReentry, AFileThatIncludesItselfIsReported) {
  scene("loop", "<node name='A'><include file='" + path("loop") + "'/></node>");
  EXPECT_EQ(check_scene_file(path("loop")).size(), 1);
  EXPECT_FALSE(instantiate(path("loop")));
  load_scene(path("loop"));
  EXPECT_NO_THROW(world.step(1ms));
  EXPECT_EQ(world.errors.size(), 1);
}

TEST_F(Reentry, AllWaitersGetATasksResult) {
  auto slow = [](bool fails) -> Task<std::string> {
    co_await delay(1ms);
    if (fails) throw RefusedState("no");
    // The text has 36 characters, more than common libraries store inside a string, so moving the
    // result out for the first waiter would leave the second an empty one.
    co_return std::string("a text too long for the small buffer");
  };
  auto log_result = [](Task<std::string> task) -> Task<> {
    try {
      event_log.push_back(co_await task);
    } catch (const RefusedState& e) { event_log.push_back(e.what()); }
  };
  // `fails` and `task` go out of scope before the world runs; the coroutines keep their own copies
  // because they take parameters by value.
  for (bool fails : {false, true}) {
    auto task = slow(fails);
    log_result(task);
    log_result(task);
  }
  world.run(50ms);
  const std::string text = "a text too long for the small buffer";
  EXPECT_EQ(event_log, (Log{text, text, "no", "no"}));
  // An exception that the waiters catch must not be reported as an error as well.
  EXPECT_EQ(world.errors, Log());
}

}  // namespace
