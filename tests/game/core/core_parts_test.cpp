// Small parts of the core: timers, countries and scrolling lists.
#include "game/core/asset_provider.hpp"
#include "game/core/sprite_data_manager.hpp"
#include "game/core/timer_system.hpp"
#include "game/core/ui_extensions.hpp"
#include "tests/game/game_test.hpp"

namespace game {

namespace {

struct Timers : GameTest {
  Timers() { world.now.utc = std::chrono::floor<std::chrono::seconds>(world.now.utc); }  // timers count whole seconds
  Ref<TimerSystem> load() {
    EXPECT_EQ(world.load("Timers", R"(<scene>
      <node name="Labels"> <node name="0"><Label/></node> <node name="1"><Label/></node> </node>
      <node name="Timers">
        <TimerSystem timerText="Labels/*"> <duration minute="10" second="50" ShouldShowHour="1"/> <duration minute="1" second="5"/> </TimerSystem>
      </node></scene>)"),
              std::vector<std::string>());
    world.run(50ms);
    return find_any<TimerSystem>();
  }
  void minimise_for(RealTime time) {
    world.signal(World::Signal::paused);
    world.now.utc += std::chrono::duration_cast<std::chrono::system_clock::duration>(time);
    world.signal(World::Signal::resumed);
  }
};

TEST_F(Timers, GoOnWhileTheGameIsAway) {
  auto timers = load();
  EXPECT_EQ(timers->timerText[0]->text, "0 : 10 : 50");
  EXPECT_EQ(timers->timerText[1]->text, "1 : 5");
  minimise_for(55s);
  EXPECT_EQ(timers->timerText[0]->text, "0 : 9 : 55");
  EXPECT_EQ(timers->timerText[1]->text, "0 : 10");
  world.run(3500ms);
  EXPECT_EQ(timers->timerText[0]->text, "0 : 9 : 52") << "one countdown, not the old one too";
  minimise_for(60s);
  EXPECT_EQ(timers->durationsCurrent[1].isCompleted, 1);
  EXPECT_EQ(timers->durationsCurrent[0].isCompleted, 0);
  timers->ReStartTimer();
  EXPECT_EQ(timers->timerText[1]->text, "1 : 5");

  world.signal(World::Signal::quitting);  // closing the window saves the timers, too
  world.unload("Timers");
  world.now.utc += 10s;
  EXPECT_EQ(load()->timerText[1]->text, "0 : 55");
  minimise_for(48h);
  for (auto& timer : find_any<TimerSystem>()->durationsCurrent) EXPECT_EQ(timer.isCompleted, 1);
}

TEST(Countries, UnknownOnesUseTheDefault) {
  CountryData countries{read_table<CountryDataStruct>("countries")};
  EXPECT_EQ(countries.countryDataStructs.size(), 10u);
  EXPECT_EQ(countries.GetCountryFlagSprite("NZ"), "ui/flag_NZ");
  EXPECT_EQ(countries.GetCountryFlagSprite("nz"), "ui/flag_IN");
  EXPECT_EQ(countries.GetCountryName("India"), countries.GetCountryName("IN"));
  countries.countryDataStructs.push_back({"XX", "", "Nowhere"});
  EXPECT_EQ(countries.GetCountryFlagSprite("XX"), "ui/flag_IN");
  EXPECT_EQ(countries.GetCountryName("XX"), "Nowhere");
}

struct Lists : GameTest {};

TEST_F(Lists, AnItemIsCentredAsFarAsPossible) {
  EXPECT_EQ(world.load("List", R"(<scene><node name="Canvas"><Canvas/>
    <node name="List" size="400, 300"><Scroll content="Content"/>
      <node name="Content" anchor="top" pivot="0.5, 1" size="400, 1300">
        <node name="First" anchor="top" at="0, -50" size="400, 100"/>
        <node name="Middle" anchor="top" at="0, -650" size="400, 100"/>
        <node name="Last" anchor="bottom" at="0, 50" size="400, 100"/>
      </node></node></node></scene>)"),
            std::vector<std::string>());
  world.run(50ms);
  const auto list = find_any<Scroll>();
  const auto centring_position = [&](const char* item) {
    return UIExtensions::ScrollToCentre(*list, find_node(item)->get<Rect>());
  };
  EXPECT_NEAR(centring_position("First"), 1, 0.01);
  EXPECT_NEAR(centring_position("Middle"), 0.5, 0.01);
  EXPECT_NEAR(centring_position("Last"), 0, 0.01);
  list->content->size({400, 300});
  world.run(50ms);
  EXPECT_EQ(UIExtensions::NormalizeScrollDistance(*list, 1, 50), 0) << "no room to scroll";
}

TEST_F(Lists, APictureNumberPastTheEndGivesTheLastOne) {
  const SpriteDataSo pictures{.stadiumSprites = {"a", "b"}};
  EXPECT_EQ(pictures.GetStadiumSprite(0), "a");
  EXPECT_EQ(pictures.GetStadiumSprite(2), "b");
}

}  // namespace

}  // namespace game
