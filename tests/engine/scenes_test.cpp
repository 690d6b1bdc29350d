#include <gtest/gtest.h>

#include <filesystem>

#include "engine/engine.hpp"
#include "engine/runtime/world.hpp"
#include "engine/storage/files.hpp"

using namespace rt;

namespace {

using Log = std::vector<std::string>;
Log& event_log = initially();

enum class Side { off, leg };
constexpr std::string_view names_of(Side) { return "off, leg"; }

struct Prize {
  int coins = 1;
  std::string kind = "plain";
  SCENE_RECORD(coins, kind)
};

struct Keeper {
  Ref<Node> of;
  SCENE_RECORD(of)
};

struct Shelf : Component {
  Ref<Node> inside, outside;
  Keeper keeper;
  Vector3 size{1, 1, 1};
  Color paint;
  Side side = Side::off;
  std::vector<float> marks;
  std::vector<Prize> prizes;
  Event<float> moved;
  Event<> opened;
  void Note(std::string text) { event_log.push_back(node().name + " " + text); }
  void Level(float level) { event_log.push_back(node().name + " " + decimal(level)); }
  void Open() { event_log.push_back(node().name + " open"); }
  void created() override { event_log.push_back("created " + node().name); }
  void destroyed() override { event_log.push_back("destroyed " + node().name); }
  SCENE_CLASS(Shelf)
};
SCENE_FIELDS(Shelf, inside, outside, size, paint, side, marks, prizes, keeper, moved, opened, &Shelf::Note,
             &Shelf::Level, &Shelf::Open)

struct TallShelf : Shelf {
  int boards = 0;
  SCENE_CLASS(TallShelf)
};
SCENE_FIELDS_OF(TallShelf, Shelf, boards)

struct Scenes : testing::Test {
  World world;
};

TEST_F(Scenes, ReadFieldsOfEveryKind) {
  auto problems = world.load("S", R"(<scene><node name="Room" position="1, 2, 3" scale="2">
    <TallShelf boards="3" inside="Box" outside="Far" size="1, 2.5, -3" paint="#ff000080" side="leg" marks="1, 2.5"
        moved="Room.Level, Room.Open" opened="Room.Note(a, b), Room.Open">
      <prizes coins="5"/><prizes kind="gold"/>
    </TallShelf><node name="Box"/></node><node name="Far"/></scene>)");
  EXPECT_EQ(problems, Log());
  auto shelf = find_any<TallShelf>();
  EXPECT_EQ(shelf->boards, 3);
  EXPECT_EQ(shelf->size, (Vector3{1, 2.5f, -3}));
  EXPECT_EQ(shelf->side, Side::leg);
  EXPECT_EQ(shelf->prizes.size(), 2);
  EXPECT_EQ(shelf->prizes[0].coins, 5);
  EXPECT_EQ(shelf->prizes[1].coins, 1);
  EXPECT_EQ(shelf->inside->position(), (Vector3{1, 2, 3}));
  event_log.clear();
  shelf->moved(2.5f);
  shelf->opened();
  EXPECT_EQ(event_log, (Log{"Room 2.5", "Room open", "Room a, b", "Room open"}));
}

TEST_F(Scenes, ACopyRefersToItself) {
  world.load(
      "S",
      R"(<scene><node name="A"><Shelf inside="In" outside="Out" size="9, 9, 9" opened="A.Open"/><node name="In"/></node><node name="Out"/></scene>)");
  auto original = find_any<Shelf>();
  event_log.clear();
  auto twin = copy(&original->node())->get<Shelf>();
  EXPECT_EQ(event_log, Log{"created A(Clone)"});
  EXPECT_EQ(twin->node().name, "A(Clone)");
  EXPECT_EQ(twin->size, original->size);
  EXPECT_EQ(twin->inside->parent(), Ref<Node>(&twin->node()));
  EXPECT_EQ(twin->outside, original->outside);
  event_log.clear();
  twin->opened();
  EXPECT_EQ(event_log, Log{"A(Clone) open"});
}

TEST_F(Scenes, ACopysEventsCallTheCopyWithTheirArguments) {
  world.load("S", R"xml(<scene><node name="A"><Shelf inside="" outside="" moved="A.Note(x), A.Open, Out.Note(y)">
    <keeper of="In"/></Shelf><node name="In"/></node><node name="Out"><Shelf inside="" outside=""/></node></scene>)xml");
  auto original = find_any<Shelf>();
  auto twin = copy(&original->node())->get<Shelf>();
  EXPECT_EQ(twin->keeper.of->parent(), Ref<Node>(&twin->node()));
  original->node().destroy_now();
  event_log.clear();
  twin->moved(1);
  EXPECT_EQ(event_log, (Log{"A(Clone) x", "A(Clone) open", "Out y"}));
}

struct SceneChanges : Scenes {
  std::string path(const std::string& name) { return player_folder() + "/" + name + ".xml"; }
  void write_file(const std::string& name, const std::string& xml) { replace_file(path(name), xml); }
};

TEST_F(SceneChanges, TemplatesCanBeOverridden) {
  write_file(
      "card",
      R"(<template name="Card" tag="card"><Shelf inside="In" outside="" size="1, 1, 1"/><node name="In"><Shelf inside="" outside=""/></node></template>)");
  write_file("list", "<scene><node name='First' template='" + path("card") +
                         "'><Shelf size='5, 5, 5'/><node name='In'><Shelf side='leg'/></node></node></scene>");
  load_scene(path("list"));
  EXPECT_FALSE(find_any<Shelf>()) << "scenes change between frames";
  world.step(1ms);
  EXPECT_EQ(world.errors, Log());
  auto card = find_node("First")->get<Shelf>();
  EXPECT_EQ(card->size, (Vector3{5, 5, 5}));
  EXPECT_EQ(card->inside->get<Shelf>()->side, Side::leg);
  EXPECT_EQ(find_all<Shelf>().size(), 2);
  auto made = instantiate(path("card"), find_node("First"));
  EXPECT_EQ(made->name, "Card(Clone)");
  EXPECT_EQ(made->get<Shelf>()->inside->parent(), made);
  EXPECT_FALSE(instantiate("templates/none"));
}

TEST_F(SceneChanges, ScenesReloadAndWaitForActivation) {
  write_file("a", "<scene><node name='A'><Shelf inside='' outside=''/></node></scene>");
  write_file("b", "<scene><node name='B'><Shelf inside='' outside=''/></node></scene>");
  load_scene(path("a"));
  world.step(1ms);
  find_node("A")->keep_across_scenes();
  spawn("Loose")->add<Shelf>();
  auto load = load_scene_later(path("b"), LoadMode::keep_others, false);
  world.step(1ms);
  world.step(1ms);
  EXPECT_FLOAT_EQ(load->progress, 0.9f);
  EXPECT_FALSE(find_node("B"));
  load->may_activate = true;
  world.step(1ms);
  EXPECT_TRUE(load->done);
  EXPECT_EQ(active_scene(), path("a"));
  event_log.clear();
  load_scene(path("a"));
  world.step(1ms);
  EXPECT_EQ(event_log, (Log{"destroyed Loose", "destroyed B", "created A"}));  // the kept object survives
  EXPECT_EQ(find_all<Shelf>().size(), 2);
}

TEST_F(SceneChanges, AWaitingSceneReadsItsFilesMeanwhile) {  // so it appears without a pause
  write_file("part", "<template name='Part'><Shelf inside='' outside=''/></template>");
  write_file("row", "<template name='Row'><node name='Its' template='" + path("part") + "'/></template>");
  write_file("hall", "<scene><node name='First' template='" + path("row") + "'/></scene>");
  const auto load = load_scene_later(path("hall"), LoadMode::replace_all, false);
  for (int frame = 0; frame < 3; ++frame) world.step(1ms);
  for (const char* file : {"row", "part"}) std::filesystem::remove(path(file));
  load->may_activate = true;
  world.step(1ms);
  EXPECT_EQ(world.errors, Log());
  EXPECT_TRUE(find_any<Shelf>());
}

TEST_F(Scenes, TheTreeCanBeRearranged) {
  auto a = spawn("A"), b = spawn("B"), child = spawn("Child", a), other = spawn("Other", b);
  a->local.position = {1, 0, 0};
  b->local.position = {0, 5, 0};
  child->parent(b);
  EXPECT_EQ(child->position(), (Vector3{1, 0, 0}));
  child->index(0);
  EXPECT_EQ(other->index(), 1);
  child->index(99);
  EXPECT_EQ(child->index(), 1);
  EXPECT_THROW(b->parent(child), RefusedState);
  EXPECT_THROW(b->child(2), KeyNotFound);
  b->activate(false);
  EXPECT_TRUE(child->shown());
  EXPECT_FALSE(child->active());
  auto shelf = a->add<Shelf>();
  shelf->remove();
  EXPECT_FALSE(shelf);
  EXPECT_FALSE(a->get<Shelf>());
}

struct Waiter : Component {
  Routine Real() {
    co_await real_seconds(0.5);
    event_log.push_back("real");
  }
  Routine Fixed() {
    for (int i = 0; i < 3; ++i) {
      co_await next_fixed_step;
      event_log.push_back(decimal(float(now().delta)));
    }
  }
  void Late() { event_log.push_back("late"); }
  void Early() { event_log.push_back("early"); }
};

TEST_F(Scenes, WaitsAndEventsFollowClocksAndRanks) {
  auto waiter = spawn("W")->add<Waiter>();
  time_scale(0);
  waiter->start(waiter->Real());
  world.run(600ms);
  EXPECT_EQ(event_log, Log{"real"});
  time_scale(1);
  event_log.clear();
  waiter->start(waiter->Fixed());
  world.step(1ms);
  world.step(45ms);  // two steps of 0.02 s
  EXPECT_EQ(event_log, (Log{"0.02", "0.02"}));
  event_log.clear();
  Event<> event;
  event.add({waiter, &Waiter::Late}, 1);
  event += {waiter, &Waiter::Early};
  event();
  EXPECT_EQ(event_log, (Log{"early", "late"}));
  SafeCallback<int> answer(waiter, [](int n) { event_log.push_back(std::to_string(n)); });
  waiter->node().destroy_now();
  answer(5);  // the waiting object is gone
  EXPECT_EQ(event_log.size(), 2);
}

}  // namespace
