// Game code that destroys, moves or starts objects from within the hooks, calls and scene changes of others.
#include <gtest/gtest.h>

#include "engine/engine.hpp"
#include "engine/runtime/world.hpp"
#include "engine/storage/files.hpp"

namespace {

using Log = std::vector<std::string>;
Log& heard = initially();

struct Reentry : testing::Test {
  World world;
};

struct Actor : Component {
  std::function<void(Actor&)> at_disabled, at_destroyed, when_called;
  int steps = 0;
  void enabled() override { heard.push_back("+" + node().name); }
  void disabled() override {
    heard.push_back("-" + node().name);
    if (at_disabled) at_disabled(*this);
  }
  void destroyed() override {
    heard.push_back("x" + node().name);
    if (at_destroyed) at_destroyed(*this);
  }
  void Call() { when_called(*this); }
  Routine Count() {
    for (;;) ++steps, co_await next_frame;
  }
};

Ref<Actor> actor(const char* name, Ref<Node> parent = {}) { return spawn(name, parent)->add<Actor>(); }

TEST_F(Reentry, ADelayedCallMayDestroyItsObjectAndFail) {
  auto doomed = actor("Doomed"), other = actor("Other");
  int calls = 0;
  doomed->when_called = [](Actor& self) {
    self.node().destroy_now();
    self.node().name = "gone";
  };
  other->when_called = [&](Actor&) { ++calls; };
  after(0.01, {doomed, &Actor::Call});
  after(0.01, {other, &Actor::Call});
  EXPECT_NO_THROW(world.step(20ms));
  EXPECT_EQ(calls, 1);
  EXPECT_EQ(world.errors.size(), 1);
}

TEST_F(Reentry, EveryObjectIsDestroyedOnce) {
  auto parent = actor("P"), child = actor("C", &parent->node());
  child->at_disabled = [&](Actor& self) { self.remove(); };
  child->at_destroyed = [&](Actor&) { parent->node().destroy_now(); };
  heard.clear();
  parent->node().activate(false);
  EXPECT_EQ(heard, (Log{"-P", "-C", "xC", "xP"}));
  EXPECT_FALSE(parent);
  world.step(1ms);
  EXPECT_EQ(world.errors, Log());
}

TEST_F(Reentry, NothingStartsOnADyingObject) {
  auto dying = actor("D"), sibling = dying->node().add<Actor>();
  auto rescue = spawn("Rescue"), icon = spawn("Icon", &dying->node());
  Held<Actor> memory(dying.get());
  dying->at_destroyed = [&](Actor& self) { self.start(self.Count()); };
  sibling->at_disabled = [&](Actor& self) {
    dying->enable(false), dying->enable(true);
    EXPECT_ANY_THROW(self.node().add<Actor>());
    EXPECT_ANY_THROW(icon->parent(rescue));
    EXPECT_ANY_THROW(rescue->parent(&self.node()));
  };
  heard.clear();
  dying->node().destroy_now();
  world.run(50ms);
  EXPECT_EQ(heard, (Log{"-D", "-D", "xD", "xD"}));
  EXPECT_LE(memory->steps, 1);
  EXPECT_TRUE(memory->lifetime().stop_requested());
  EXPECT_EQ(rescue->child_count(), 0);
}

TEST_F(Reentry, AChildMovedAwayInTimeSurvives) {
  auto panel = spawn("Panel"), stays = spawn("Stays");
  auto icon = actor("Icon", panel);
  panel->destroy();
  icon->node().parent(stays);
  world.step(1ms);
  ASSERT_TRUE(icon);
  heard.clear();
  icon->node().activate(false), icon->node().activate(true);
  EXPECT_EQ(heard, (Log{"-Icon", "+Icon"}));
}

TEST_F(Reentry, ObjectsAreFoundAndShownInTreeOrder) {
  auto top = actor("1"), second = actor("2", &top->node());
  actor("3", &second->node()), actor("4", &top->node());
  auto twin = spawn("2", {});  // same name, but without the wanted child
  twin->index(0);
  top->node().activate(false);
  heard.clear();
  top->node().activate(true);
  EXPECT_EQ(heard, (Log{"+1", "+2", "+3", "+4"}));
  EXPECT_TRUE(find_node("2/3"));
}

struct SceneReentry : Reentry {
  std::string path(const std::string& name) { return player_folder() + "/" + name + ".xml"; }
  std::string scene(const std::string& name, const std::string& content = "") {
    replace_file(path(name), "<scene>" + content + "</scene>");
    return path(name);
  }
};

TEST_F(SceneReentry, AHookMayUnloadAnotherScene) {
  load_scene(scene("one")), load_scene(scene("two"), Over::others);
  world.step(1ms);
  auto leaving = actor("Leaving");
  ASSERT_EQ(leaving->node().scene(), path("one"));
  leaving->at_destroyed = [&](Actor&) { world.unload(path("two")); };
  load_scene(scene("three"));
  EXPECT_NO_THROW(world.step(1ms));
  EXPECT_EQ(active_scene(), path("three"));
}

TEST_F(SceneReentry, NewObjectsBelongToALoadedScene) {
  load_scene(scene("menu")), load_scene(scene("match"), Over::others);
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
  EXPECT_FALSE(make(path("loop")));
  load_scene(path("loop"));
  EXPECT_NO_THROW(world.step(1ms));
  EXPECT_EQ(world.errors.size(), 1);
}

TEST_F(Reentry, AllWaitersGetATasksResult) {
  auto slow = [](bool fails) -> Task<std::string> {
    co_await delay(1ms);
    if (fails) throw RefusedState("no");
    co_return std::string("a text too long for the small buffer");
  };
  auto ask = [](Task<std::string> task) -> Task<> {
    try {
      heard.push_back(co_await task);
    } catch (const RefusedState& e) { heard.push_back(e.what()); }
  };
  for (bool fails : {false, true}) {
    auto task = slow(fails);
    ask(task), ask(task);
  }
  world.run(50ms);
  const std::string text = "a text too long for the small buffer";
  EXPECT_EQ(heard, (Log{text, text, "no", "no"}));
  EXPECT_EQ(world.errors, Log());
}

}  // namespace
