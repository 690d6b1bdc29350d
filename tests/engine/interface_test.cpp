/*
 * Builds small interfaces from XML, works them with touches, keys and script steps, and checks
 * places, reactions and what would be drawn. The fixture wraps each test's content in a canvas of
 * 1080 by 1920 units with its origin at the lower left. Attributes such as
 * clicked="Canvas.Hear(back)" call Ear on that canvas, which writes to event_log, so the log shows
 * what reacted and in which order. Drawing is checked without a window, by filling an
 * InterfaceList and reading its vertices and clip rectangles.
 */
#include "engine/ui/interface.hpp"

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/engine.hpp"
#include "engine/input/keys.hpp"
#include "engine/input/touches.hpp"
#include "engine/render/interface_list.hpp"
#include "engine/runtime/world.hpp"
#include "engine/script/script.hpp"
#include "engine/storage/files.hpp"
#include "engine/ui/moving_picture.hpp"
#include "engine/ui/strip.hpp"
#include "engine/ui/text_field.hpp"
#include "engine/ui/text_layout.hpp"
#include "engine/ui/views.hpp"

using namespace rt;

namespace {

using Log = std::vector<std::string>;
Log& event_log = initially();

// Writes down each touch it gets, with the x of a drag, so a test can see that drags arrive even
// from outside its area.
struct SwipeArea : Component, Touchable {
  bool touch_down(const Touch&) override {
    event_log.push_back(node().name + " down");
    return true;
  }
  bool touch_drag(const Touch& touch) override {
    event_log.push_back(node().name + " drag " + decimal(touch.at.x));
    return true;
  }
  void touch_up(const Touch&) override { event_log.push_back(node().name + " up"); }
  SCENE_CLASS(SwipeArea)
};
SCENE_FIELDS(SwipeArea)

struct Ear : Component {
  void Hear(std::string what) { event_log.push_back(what); }
  SCENE_CLASS(Ear)
};
SCENE_FIELDS(Ear, &Ear::Hear)

struct Interface : testing::Test {
  World world;

  // The content goes inside the canvas node, so it must consist of complete nodes. The short run
  // afterwards lets rows, scrolls and other layouts settle before a test measures them.
  void load(const std::string& content) {
    auto problems = world.load("S", R"xml(<scene><node name="Canvas" anchor="fill" pivot="0, 0"><Canvas/><Ear/>)xml" +
                                        content + "</node></scene>");
    EXPECT_EQ(problems, Log());
    world.run(50ms);
  }
  // The named element must exist and have a Rect, since neither result is checked.
  static Rect& rect(std::string_view name) { return *find_element(name)->get<Rect>(); }
  // Touches the place and not the element: if something else lies in front of the centre, that
  // gets the touch. The tests of covered elements depend on this.
  void click(std::string_view name) {
    touch(TouchEvent::down, rect(name).center());
    touch(TouchEvent::up, rect(name).center());
  }
};

TEST_F(Interface, PlacesFollowAnchorsAndPivots) {
  load(R"xml(
    <node name="Top" anchor="wide top" pivot="0.5, 1" size="-80, 200"><node name="Inner" anchor="right" at="-50, 0" size="100, 100"/></node>
    <node name="Free" at="10, 20" size="100, 50"/>)xml");
  // With a wide anchor the width is relative to the parent, 1080 - 80 = 1000, while the height is
  // absolute. The left edge is then at (1080 - 1000) / 2 = 40 and the lower one at 1920 - 200 =
  // 1720.
  EXPECT_EQ(rect("Top").size(), (Vector2{1000, 200}));
  EXPECT_EQ(rect("Top").point({0, 0}), (Vector2{40, 1720}));
  EXPECT_EQ(rect("Inner").center(), (Vector2{990, 1820}));
  rect("Top").size({500, 200});  // children anchored to its edge follow at once
  // Top is now 500 wide around x = 540, so its right edge is at 790, and Inner's centre lies 50 to
  // the left of it.
  EXPECT_EQ(rect("Inner").center(), (Vector2{740, 1820}));
  EXPECT_EQ(rect("Free").center(), (Vector2{550, 980}));

  rect("Free").node().position({100, 100, 0});  // moving the node moves the element
  // The element's place is counted from the middle of the canvas: 100 - 540 = -440 and 100 - 960 =
  // -860.
  EXPECT_EQ(rect("Free").at(), (Vector2{-440, -860}));
  rect("Free").node().parent(find_element("Top"));  // moves from one panel to another
  EXPECT_EQ(rect("Free").center(), (Vector2{100, 100}));
  // Without the second argument a node keeps its place on the screen when it changes parents. With
  // false it keeps its offset, and so lands relative to the new parent's centre.
  rect("Free").node().parent(find_element("Inner"), false);
  EXPECT_EQ(rect("Free").center(), rect("Inner").center() + rect("Free").at());
}

TEST_F(Interface, TheFrontElementTakesTheTouch) {
  load(R"xml(
    <node name="Back" size="400, 400"><Button clicked="Canvas.Hear(back)"/></node>
    <node name="Front" at="100, 0" size="100, 100"><Button clicked="Canvas.Hear(front)"/></node>
    <node name="Empty" size="1000, 1000"/>)xml");
  click("Front");
  click("Back");
  EXPECT_EQ(event_log, (Log{"front", "back"}));
  // An unusable button still takes the touch, so the larger one behind it doesn't react.
  find_element("Front")->get<Button>()->usable = false;
  click("Front");  // no effect, and the element behind isn't touched either
  EXPECT_EQ(event_log.size(), 2);

  touch(TouchEvent::down, rect("Back").center());
  touch(TouchEvent::up, {5, 5});  // moved away: no click
  EXPECT_EQ(event_log.size(), 2);
  click("Back");
  EXPECT_EQ(event_log.size(), 3);
}

TEST_F(Interface, TransparentAndCoveredElements) {
  load(R"xml(
    <node name="Veil" size="400, 400"><Group alpha="0"/><Button clicked="Canvas.Hear(unseen)"/></node>
    <node name="Panel" at="0, 600" size="400, 400"><Group/><View covers="true"/><Spinner/><Button clicked="Canvas.Hear(panel)"/></node>)xml");
  click("Veil");  // opacity 0 still takes touches
  find_view("", "Panel")->hide(true);
  auto before = rect("Panel").node().local.rotation;
  // Must not reach the button: the log at the end holds "panel" once, from the click after the
  // view is shown again.
  click("Panel");
  world.run(100ms);
  EXPECT_FALSE(before == rect("Panel").node().local.rotation) << "covered elements keep running";
  show_view("", "Panel", true);
  click("Panel");
  EXPECT_EQ(event_log, (Log{"unseen", "panel"}));
}

TEST_F(Interface, AViewCanReturnOrEndWhileItFadesOut) {
  load(R"xml(<node name="Panel" size="400, 400"><Group/><View covers="true" fade="0.3"/><Button/></node>)xml");
  const auto panel = find_view("", "Panel");
  // Stops 100ms into a fade of 0.3 seconds, when the view is on its way out but can still be
  // touched.
  const auto hide_slowly = [&] {
    panel->hide();
    world.run(100ms);
    EXPECT_TRUE(is_reachable(panel->node()));
  };
  hide_slowly();
  panel->show();
  // Well past the end of the fade, so a fade that had not been cancelled by show would have hidden
  // the panel by now.
  world.run(1s);
  EXPECT_TRUE(panel->is_shown() && is_reachable(panel->node()));
  hide_slowly();
  // Hiding at once must also work when a slow hide has already begun, and must not wait for it.
  panel->hide(true);
  EXPECT_FALSE(is_reachable(panel->node())) << "it would take touches, unseen";
}

TEST_F(Interface, TheFrontViewHasTheBackButton) {
  load(R"xml(
    <node name="Below" anchor="fill"><View category="Menu"/><Picture touchable="true"/>
      <node name="Leave" tag="back" size="100, 100"><Button/></node></node>
    <node name="Above" anchor="fill" active="false"><View category="Menu"/><Picture touchable="true"/>
      <node name="Away" tag="back" at="300, 0" size="100, 100"><Button/></node></node>)xml");
  // The views are listed from back to front, so the last one is in front. The list must not be
  // empty here.
  const auto front_view = [] { return open_views("Menu").back()->name; };
  const auto back_button_name = [] { return front_button("back") ? front_button("back")->node().name : "none"; };
  EXPECT_EQ(front_view(), "Below");
  EXPECT_EQ(back_button_name(), "Leave");
  show_view("Menu", "Above", true);
  EXPECT_EQ(front_view(), "Above");
  EXPECT_EQ(back_button_name(), "Away");
  find_element("Away")->get<Button>()->usable = false;
  EXPECT_EQ(back_button_name(), "none") << "covered views offer no back button";
  EXPECT_TRUE(open_views("Other").empty());
}

TEST_F(Interface, TheTouchedElementKeepsTheDrag) {
  load(R"xml(<node name="Area" size="200, 200"><SwipeArea/></node>)xml");
  touch(TouchEvent::down, {540, 960});
  touch(TouchEvent::drag, {900, 960});
  // Far outside the area, which only reaches from 440 to 640. An end at a new place is reported as
  // a drag to that place first, and then as the end.
  touch(TouchEvent::up, {1000, 960});
  EXPECT_EQ(event_log, (Log{"Area down", "Area drag 900", "Area drag 1000", "Area up"}));
}

TEST_F(Interface, WindowAndScriptTouchesAreTheSame) {
  load(R"xml(<node name="Play" at="100, 200" size="200, 200"><Button clicked="Canvas.Hear(play)"/></node>)xml");
  // A touch from the window comes as a fraction of its size. The button's centre is at 540 + 100
  // and 960 + 200, divided here by the canvas's width and height.
  Vector2 part{640 / 1080.f, 1160 / 1920.f};
  on_touch({WindowTouch::down, part});
  on_touch({WindowTouch::up, part});
  click("Play");
  EXPECT_EQ(event_log, (Log{"play", "play"}));
}

TEST_F(Interface, ASliderFollowsTheFingerBeyondItsEnds) {
  load(
      R"xml(<node name="Volume" size="400, 60"><Slider to="10" whole="true" knob="Knob" changed="Canvas.Hear(moved)"/><node name="Knob" size="50, 50"/></node>)xml");
  auto slider = find_element("Volume")->get<Slider>();
  touch(TouchEvent::down, rect("Volume").center());
  // The slider runs from 0 to 10 over 400 units, so its middle means 5. A finger at x = 1079 is
  // far beyond its right end, at 740, and gives 10.
  EXPECT_EQ(slider->value, 5);
  touch(TouchEvent::drag, {1079, 100});
  EXPECT_EQ(slider->value, 10);
  EXPECT_EQ(rect("Knob").center().x, rect("Volume").point({1, 0}).x);
  touch(TouchEvent::up, {1079, 100});
  // One call for 5 and one for 10. Lifting the finger at the same place changes nothing and adds
  // no third.
  EXPECT_EQ(event_log, (Log{"moved", "moved"}));
}

TEST_F(Interface, ATextFieldOwnsTheKeyboard) {
  load(R"xml(
    <node name="Name" at="0, 300" size="600, 90"><TextField label="Name/Text" hint="" longest="8" refused=",'" confirmed="Canvas.Hear(confirmed)"/>
      <node name="Text" size="500, 60"><Label/></node></node>
    <node name="Other" size="200, 200"><Button clicked="Canvas.Hear(other)"/></node>)xml");
  // Tells whether the game sees the key. It asks after a short run and before the release, as a
  // released key is no longer held.
  auto press = [&](const char* key) {
    press_key(key);
    world.run(20ms);
    const bool reached_game = key_pressed(key) || key_held(key);
    press_key(key, false);
    return reached_game;
  };
  EXPECT_TRUE(press("a"));
  on_text("lost");  // no text field is active
  click("Name");
  EXPECT_FALSE(press("a"));
  // Escape still reaches the game while the field has the keyboard, unlike letters.
  EXPECT_TRUE(press("escape"));
  on_text("O'N😀eil, कि1234");
  auto field = find_element("Name")->get<TextField>();
  EXPECT_EQ(field->text, "ONeil कि")
      << "refused characters, those without a glyph and those after the eighth are dropped";
  // Each backspace removes one code point: the vowel sign, then its consonant, then the blank.
  press("backspace");
  press("backspace");
  press("backspace");
  EXPECT_EQ(field->text, "ONeil");
  // Of this text only 1 and 2 may arrive: the line break, the refused comma and the byte that is
  // not valid UTF-8 are dropped.
  get_clipboard = [] { return std::string("\n1,2\xff"); };
  press_key("left ctrl");
  EXPECT_FALSE(press("v"));
  press_key("left ctrl", false);
  EXPECT_FALSE(press("v"));  // writes a letter, which comes as text
  // Taken back because it is not part of the world, and a later test would otherwise paste this
  // text too.
  get_clipboard = {};
  EXPECT_EQ(field->text, "ONeil12") << "pasted text passes the same check";

  press_key("return");
  world.run(20ms);
  EXPECT_EQ(event_log, (Log{"confirmed"}));
  // No release came in between, so this is a repetition of the key that confirmed the text. The
  // game must not take it for a new press; only the press after the release counts.
  press_key("return");  // the key repeats while held
  world.run(20ms);
  EXPECT_FALSE(key_pressed("return"));
  press_key("return", false);
  EXPECT_TRUE(press("return"));

  click("Name");
  click("Other");
  EXPECT_FALSE(field->has_focus());
  click("Name");
  // Hiding the field while it has the focus must give the keyboard back, or the game would get no
  // more letters.
  find_element("Name")->activate(false);
  EXPECT_FALSE(are_keys_redirected());
}

TEST_F(Interface, ADropDownShowsWhatWasChosen) {
  load(R"xml(
    <node name="Choice" at="0, 300" size="600, 90"><DropDown chosen="1" label="Choice/Text" list="Choice/List" rows="Choice/List" changed="Canvas.Hear(changed)"/>
      <node name="Text" size="500, 60"><Label/></node>
      <node name="List" at="0, -200" size="600, 300">
        <node name="0" at="0, 100" size="600, 90"><Button clicked="Choice.choose(0)"/><node name="Text"><Label text="One"/></node></node>
        <node name="1" size="600, 90"><Button clicked="Choice.choose(1)"/><node name="Text"><Label text="Two"/></node></node>
      </node></node>)xml");
  // The chosen number counts the rows from 0, so 1 is the second, and the label takes over that
  // row's text.
  EXPECT_EQ(text_of(*find_element("Choice")), "Two");
  EXPECT_FALSE(find_element("Choice/List")->shown());
  click("Choice");
  EXPECT_TRUE(find_element("Choice/List")->shown());
  click("List/0");
  EXPECT_EQ(text_of(*find_element("Choice")), "One");
  EXPECT_FALSE(find_element("Choice/List")->shown());
  // Only the choice is reported; opening the list is not.
  EXPECT_EQ(event_log, (Log{"changed"}));
}

TEST_F(Interface, ToastsComeAndGo) {
  for (int taps = 0; taps < 2; ++taps) show_toast("Saved", 0.5);
  // The same text shown twice in a row makes one toast, not a pile of two.
  EXPECT_EQ(interface_layer(Layer::toasts)->child_count(), 1);
  world.run(300ms);
  EXPECT_EQ(text_of(*find_element("Toast(Clone)")), "Saved");
  kill_all_tweens();  // as the end of a match does
  world.run(1s);
  EXPECT_FALSE(find_element("Toast(Clone)"));
}

TEST_F(Interface, AToastMakesRoomForANewElement) {
  load(R"xml(<node name="Free" anchor="bottom" at="0, 250" size="500, 120" active="false"><Button/></node>)xml");
  show_toast("Not enough coins", 2);
  world.run(20ms);
  find_element("Free")->activate(true);
  world.run(500ms);
  // The button appears where the toast stands, so the toast must have moved until its lower edge
  // is above the button's upper one.
  EXPECT_GE(find_element("Toast(Clone)")->get<Rect>()->point({0, 0}).y, rect("Free").point({0, 1}).y);
}

TEST_F(Interface, AToastAmongButtonsHidesAsLittleAsPossible) {
  load(R"xml(<node><node name="Add" anchor="bottom" at="0, 250" size="900, 120"><Button/></node>
    <node name="List" anchor="bottom" pivot="0.5, 0" at="0, 390" size="900, 1300"><Button/></node></node>)xml");
  show_toast("Friend removed", 2);
  world.run(300ms);
  const Rect& toast = *find_element("Toast(Clone)")->get<Rect>();
  // The buttons cover 190 to 310 and 390 to 1690, so only a gap of 80 units is free. The toast may
  // overlap both a little: its lower edge must be at 250 or above, its upper edge at 440 or below.
  EXPECT_GE(toast.point({0, 0}).y, rect("Add").center().y) << "partly in the gap between the two";
  EXPECT_LE(toast.point({0, 1}).y, rect("List").point({0, 0}).y + 50);
}

TEST_F(Interface, AToastMovesOnlyToAFreePlace) {
  load(R"xml(
    <node name="Show" anchor="fill" active="false"><Button/><node name="Thing" anchor="bottom" at="0, 250" size="500, 120"><Button/></node></node>)xml");
  const auto show = find_element("Show");
  show_toast("Said before the show", 9);
  world.run(2s);
  show->activate(true);
  world.run(1s);
  // The button of Show fills the canvas and leaves no free place to move to. The toast therefore
  // goes after 3 seconds, although it was shown for 9.
  EXPECT_FALSE(find_element("Toast(Clone)"));

  show_toast("Said in it", 5);
  // A toast that starts while no place is free is shown all the same and stays; this is checked
  // after 4 of its 5 seconds.
  world.run(4s);
  ASSERT_TRUE(find_element("Toast(Clone)"));
  EXPECT_GE(find_element("Toast(Clone)")->get<Rect>()->point({0, 0}).y, rect("Thing").point({0, 1}).y);
}

TEST_F(Interface, ScrollingMovesPastTheEndAndBack) {
  load(R"xml(<node name="List" size="400, 400"><Mask/><Scroll content="Rows"/>
    <node name="Rows" anchor="wide top" pivot="0.5, 1" size="0, 0"><Row down="true" gap="10" hugs="true"/>
      <node name="A" size="380, 390"><Button clicked="Canvas.Hear(a)"/></node>
      <node name="B" size="380, 390"><Button/></node><node name="C" size="380, 390" ><Button/></node></node></node>)xml");
  auto scroll = find_element("List")->get<Scroll>();
  scroll->position({0, 1});
  world.run(20ms);
  // Three rows of 390 and two gaps of 10. The window shows 400 of them, which leaves 790 to
  // scroll.
  EXPECT_EQ(rect("Rows").size().y, 1190);
  EXPECT_EQ(scroll->position().y, 1);
  click("A");
  touch(TouchEvent::down, {540, 960});
  // The list is at its top, so pulling the finger down moves the content past its end. The steps
  // in between give the drag a real duration.
  for (float y = 960; y > 800; y -= 10) {
    touch(TouchEvent::drag, {540, y});
    world.step(16ms);
  }
  EXPECT_GT(scroll->overshoot().y * -1 + 0, -1000);
  EXPECT_NE(scroll->overshoot().y, 0);
  touch(TouchEvent::up, {540, 800});
  world.run(2s);
  EXPECT_EQ(scroll->overshoot().y, 0);
  EXPECT_EQ(event_log, Log{"a"}) << "a drag that ends on a button doesn't click it";
  scroll->position({0, 1});
  scroll->scroll_by(300);
  EXPECT_EQ(rect("Rows").at().y, 300) << "the wheel shows what is further down";
  scroll->show(rect("C").node().get<Rect>());
  // Position 0 is the lower end and 1 the upper. The last row ends at 1190, so it is only seen
  // whole with the list scrolled all the way.
  EXPECT_EQ(scroll->position().y, 0);
}

TEST_F(Interface, AFlickTurnsToTheNextPanel) {
  load(R"xml(<node name="Panels" size="1000, 400"><Picture touchable="true"/><Strip/>
    <node name="A" size="1000, 400"/><node name="B" size="1000, 400"/><node name="C" size="1000, 400"/></node>)xml");
  const auto strip = find_element("Panels")->get<Strip>();
  // Drags evenly over the given number of 16ms frames, then waits until the strip has settled and
  // returns the panel it rests on.
  const auto panel_after_drag = [&](float distance, int frames) {
    touch(TouchEvent::down, {540, 960});
    for (int i = 1; i <= frames; ++i) {
      touch(TouchEvent::drag, {540 + distance * float(i) / float(frames), 960});
      world.step(16ms);
    }
    touch(TouchEvent::up, {540 + distance, 960});
    world.run(1s);
    return strip->position();
  };
  // 200 units are a fifth of a panel, too little to turn by distance alone. Over 60 frames that is
  // about 208 units a second and the strip goes back; over 6 frames it is ten times as fast and
  // turns.
  EXPECT_EQ(panel_after_drag(-200, 60), 0) << "too slow for its length";
  EXPECT_EQ(panel_after_drag(-200, 6), 1);
  EXPECT_EQ(panel_after_drag(200, 6), 0);
  strip->draggable = false;
  EXPECT_EQ(panel_after_drag(-600, 6), 0);
}

TEST_F(Interface, PanelsFollowTheFingerAndResistBeyondTheEnds) {
  load(R"xml(<node name="Panels" size="1000, 400"><Picture touchable="true"/><Strip/>
    <node name="A" size="1000, 400"/><node name="B" size="1000, 400"/></node>)xml");
  const auto strip = find_element("Panels")->get<Strip>();
  constexpr struct {
    int panel;
    float drag, expected;
  } cases[]{{0, -100, 0.1f}, {0, 100, -0.03f}, {1, 100, 0.9f}, {1, -100, 1.03f}};
  // Between two panels the strip follows the finger exactly, 100 of 1000 units being 0.1 panel.
  // Beyond the first and last it moves only three tenths as far, hence 0.03.
  for (const auto& [panel, drag, expected] : cases) {
    // Goes there at once, so that the movement left over from the last case has no part in the
    // next.
    strip->go_to(panel, true);
    touch(TouchEvent::down, {540, 960});
    touch(TouchEvent::drag, {540 + drag, 960});
    EXPECT_NEAR(strip->position(), expected, 0.001f);
    touch(TouchEvent::up, {540 + drag, 960});
  }
}

TEST_F(Interface, AListOnlyMovesAfterATouch) {
  load(R"xml(<node name="List" size="400, 400"><Picture touchable="true"/><Scroll content="Rows"/>
    <node name="Rows" anchor="wide top" pivot="0.5, 1" size="0, 0"><Row down="true" hugs="true"/>
      <node name="A" size="380, 100"/><node name="B" size="380, 700"/></node></node>)xml");
  const auto scroll = find_element("List")->get<Scroll>();
  // 0 shows the top of the list, and larger values show what is further down. Negative values mean
  // it was pulled past its top.
  const auto rows_y = [&] { return scroll->content->at().y; };
  const auto drag = [&](float from, float to) {
    for (float y = from; y > to; y -= 20) {
      touch(TouchEvent::drag, {540, y});
      world.step(16ms);
    }
  };
  const auto pull = [&] {
    touch(TouchEvent::down, {540, 1100});
    drag(1100, 800);
    touch(TouchEvent::up, {540, 800});
  };
  world.run(50ms);
  scroll->position({0, 0});
  world.run(50ms);
  // The rows are 100 + 700 high and the window 400, so the lower end is at 400.
  EXPECT_EQ(rows_y(), 400);
  // The remaining 100 units leave nothing to scroll. The list must jump to its top without a
  // visible spring, since no finger moved it.
  find_element("B")->activate(false);  // the remaining row fits the window
  world.run(50ms);
  EXPECT_EQ(rows_y(), 0) << "at once";

  pull();
  EXPECT_LT(rows_y(), -50);
  // The finger moved by 300, but past the end the content follows only in part.
  EXPECT_GT(rows_y(), -200) << "it resists";
  world.run(100ms);
  EXPECT_LT(rows_y(), -1) << "it springs back visibly";
  world.run(2s);
  EXPECT_EQ(rows_y(), 0);

  touch(TouchEvent::down, {540, 1100});
  drag(1100, 950);
  // The hidden list gets neither the rest of the drag nor a proper end of it, so it has to forget
  // the touch by itself.
  find_element("List")->activate(false);  // under the finger, as when a pull refreshes the friends
  drag(950, 800);
  touch(TouchEvent::up, {540, 800});
  find_element("List")->activate(true);
  world.run(20ms);
  EXPECT_EQ(rows_y(), 0) << "it doesn't go on moving when it is shown again";
}

TEST_F(Interface, ASnappingListMovesCardByCard) {
  load(R"xml(<node name="List" size="400, 400"><Picture touchable="true"/>
    <Scroll content="Cards" horizontal="true" vertical="false" rests_every="300"/>
    <node name="Cards" anchor="left" pivot="0, 0.5" size="1300, 400"/></node>)xml");
  const auto scroll = find_element("List")->get<Scroll>();
  const auto settled_card = [&] {
    world.run(3s);
    // The content is 1300 wide and the window 400, so position 1 means 900 units, or three cards
    // of 300. The result is therefore a card number from 0 to 3.
    return scroll->position().x * 900 / 300;
  };
  const auto drag = [&](float distance_x) {
    touch(TouchEvent::down, {600, 960});
    for (int i = 1; i <= 20; ++i) {
      touch(TouchEvent::drag, {600 + distance_x * float(i) / 20, 960});
      world.step(50ms);
    }
    // Holding the finger still for half a second takes the speed out of the drag, so only its
    // distance decides: 200 is more than half a card and moves on, 100 is less and goes back.
    for (int i = 0; i < 10; ++i) {
      touch(TouchEvent::drag, {600 + distance_x, 960});
      world.step(50ms);
    }
    touch(TouchEvent::up, {600 + distance_x, 960});
  };
  drag(-200);
  EXPECT_NEAR(settled_card(), 1, 0.01f);
  drag(-100);
  EXPECT_NEAR(settled_card(), 1, 0.01f) << "not half the way";
  // A turn of the wheel goes one whole card on although 90 is less than half of one. At the last
  // card, 3, it stays there.
  for (const auto& [wheel_steps, next] : {std::pair{90.f, 2.f}, {90.f, 3.f}, {90.f, 3.f}, {-90.f, 2.f}}) {
    scroll->scroll_by(wheel_steps);
    EXPECT_NEAR(settled_card(), next, 0.01f);
  }
  scroll->position({1, 0});
  scroll->scroll_by(90);
  world.step(16ms);
  world.step(16ms);
  EXPECT_LT(scroll->overshoot().x, -5) << "it springs back visibly";
}

TEST_F(Interface, AListFadesAtItsEndsAndHidesBarelyVisibleRows) {
  load(R"xml(<node name="List" size="400, 400"><Mask/><Scroll content="Rows"/>
    <node name="Rows" anchor="wide top" pivot="0.5, 1" size="0, 0"><Row down="true" gap="10" hugs="true"/>
      <node name="A" size="380, 370"><Picture/></node><node name="B" size="380, 370"><Picture/></node></node></node>)xml");
  // The rows and their gap are 750 high and the window 400. At position 1 only 20 units of the
  // second row are inside, so it isn't drawn, and at position 0 the same holds for the first. In
  // the middle both show 195 units and are drawn.
  const struct {
    float position;
    std::size_t rows;
    bool below, above;
  } cases[]{{1, 1, true, false}, {0.5f, 2, true, true}, {0, 1, false, true}};
  for (const auto& [position, rows, below, above] : cases) {
    find_element("List")->get<Scroll>()->position({0, position});
    world.run(20ms);
    InterfaceList list;
    fill_interface(list);
    // A plain picture has four vertices, so this is the number of rows drawn. The fades at index 1
    // and 3 belong to the lower and the upper edge and are set only where the list goes on.
    EXPECT_EQ(list.vertices.size() / 4, rows) << position;
    EXPECT_EQ(list.commands.at(0).fades[1] > 0, below) << position;
    EXPECT_EQ(list.commands.at(0).fades[3] > 0, above) << position;
  }
}

TEST_F(Interface, ARotatedMaskShowsItsWholeContent) {
  load(R"xml(<node name="Card" size="400, 400" rotation="0, 0, -45"><Mask/>
    <node name="Face" size="300, 300"><Picture/></node></node>)xml");
  InterfaceList list;
  fill_interface(list);
  const auto& [left, low, right, high] = list.commands.at(0).clip;
  // The clip rectangle has upright sides, so it must enclose the turned square, whose diagonal is
  // about 566. A side of 400 would cut off its corners.
  EXPECT_GT(right - left, 400);
  EXPECT_GT(high - low, 400);
}

TEST_F(Interface, ARevealedMaskLeavesItsContentInPlace) {
  load(R"xml(<node name="Plate" size="400, 100"><Mask/>
    <node name="Score" anchor="right" pivot="1, 0.5" size="300, 60"><Picture touchable="true"/></node></node>)xml");
  // Gives the right side of the clip rectangle, or that of the rightmost vertex. Comparing the two
  // shows whether the mask moved while its content stood still.
  const auto right_edge = [](bool clipped) {
    InterfaceList list;
    fill_interface(list);
    return clipped ? list.commands.at(0).clip[2] : std::ranges::max(list.vertices, {}, &InterfaceVertex::x).x;
  };
  const float picture = right_edge(false), mask = right_edge(true);
  reveal(find_element("Plate")->get<Mask>(), 1).ease(Ease::linear);
  world.run(500ms);
  EXPECT_EQ(right_edge(false), picture);
  // After half the time 200 of the 400 units are open. The middle of Score lies 250 units from the
  // left edge, so it can't be touched yet.
  EXPECT_NEAR(right_edge(true), mask - 200, 10);
  EXPECT_FALSE(is_reachable(*find_element("Score"))) << "its middle can't be seen yet";
  world.run(600ms);
  EXPECT_EQ(right_edge(true), mask);
  EXPECT_TRUE(is_reachable(*find_element("Score")));
}

TEST_F(Interface, AScriptWritesJsonAndNamesTheButtonsInReach) {
  load(R"xml(<node name="Name" at="0, 300" size="600, 90"><TextField label="Name/Text" hint=""/>
      <node name="Text" size="500, 60"><Label/></node></node>
    <node name="Other" size="200, 200"><Button/></node>)xml");
  click("Name");
  // A brace within a quoted text and a nested object: the step must pass on the rest of its line
  // unchanged.
  const std::string json = R"({"a": {"b": "} "}, "c": 1})";
  run_step("type " + json);
  EXPECT_EQ(find_element("Name")->get<TextField>()->text, json);
  run_step("tap Nowhere");
  world.run(20ms);
  // Takes the errors out and leaves the list empty, so the expected one doesn't stay behind in the
  // world.
  EXPECT_EQ(std::exchange(world.errors, {}), Log{"task: There is no such element. In reach: Canvas/Other (Nowhere)"});
}

TEST_F(Interface, AMaskShowsNothingOutsideTheMaskAroundIt) {
  load(R"xml(<node name="Page" size="400, 100"><Mask/>
    <node name="Row" size="900, 60"><Mask/> <node name="Text" size="800, 60"><Picture/></node></node></node>)xml");
  const auto page = find_element("Page")->get<Rect>();
  InterfaceList list;
  fill_interface(list);
  const auto& clip = list.commands.at(0).clip;
  // Row is wider than Page on both sides, so the clip rectangle must be the part the two masks
  // share, which ends at Page's edges.
  EXPECT_EQ(clip[0], page->point({0, 0}).x);
  EXPECT_EQ(clip[2], page->point({1, 1}).x);
}

TEST_F(Interface, ARotatedPictureInTheWorldIsClippedAtItsEdges) {
  load(R"xml(<node name="Pin" size="30, 24" scale="0.01" rotation="0, 0, 30"><Picture/></node>)xml");
  find_element("Canvas")->get<Canvas>()->in_world = true;
  InterfaceList list;
  fill_interface(list);
  const Vector3 middle = find_element("Pin")->position();
  // At this scale the picture is 0.3 by 0.24, and its corners are 0.19 from the middle. The
  // corners of an upright rectangle around the turned picture would be 0.26 away, so the limit
  // tells the two apart.
  for (const auto& vertex : list.vertices) EXPECT_LT(distance({vertex.x, vertex.y, middle.z}, middle), 0.2f);
}

TEST_F(Interface, OnlyTimesHaveGapsAfterTheirUnits) {
  load(R"xml(<node name="Text" size="900, 90"><Label size="40" fits="false"/></node>)xml");
  const auto width = [label = find_element("Text")->get<Label>()](const char* text) {
    label->text = text;
    return label->text_size().x;
  };
  // With a letter in front, "3H0M" is no time and has no gap. Taking away that letter's width
  // leaves the plain width, and the time must be wider than that.
  EXPECT_GT(width("3H0M"), width("i3H0M") - width("i") + 5);
  EXPECT_GT(width("in 3H0M"), width("in i3H0M") - width("i") + 5);
  // A code with digits and capitals in it must not be spaced like a time, so it is as wide as its
  // two parts.
  EXPECT_NEAR(width("EMTni2K2jbo"), width("EMTni2K") + width("2jbo"), 3);
}

TEST_F(Interface, HiddenElementsLeaveTheRow) {
  load(R"xml(<node name="Row" size="600, 100"><Row gap="20"/>
    <node name="A" size="100, 100"/><node name="B" size="100, 100"/><node name="C" size="100, 100"/></node>)xml");
  EXPECT_EQ(rect("B").center().x, 540);
  rect("B").node().activate(false);
  world.run(20ms);
  // A and C are now neighbours: one width of 100 and one gap of 20 between their centres, with no
  // empty place for B.
  EXPECT_EQ(rect("C").center().x - rect("A").center().x, 120);
}

TEST_F(Interface, AGridHasAsManyColumnsAsFit) {
  load(R"xml(<node name="Grid" size="320, 100"><Grid columns="0" cell="100, 40" gap="10, 10"/>
    <node name="A" size="100, 40"/><node name="B" size="100, 40"/><node name="C" size="100, 40"/></node>)xml");
  // Three columns need 3 * 100 + 2 * 10 = 320. A width smaller by only a rounding error still has
  // three, 310 has two, and even 50 keeps one.
  const struct {
    float width;
    int columns;
  } cases[]{{320, 3}, {319.9998f, 3}, {310, 2}, {50, 1}};  // the second case is a rounded screen width
  for (const auto& [width, columns] : cases) {
    SCOPED_TRACE(width);
    rect("Grid").size({width, 100});
    world.run(50ms);
    const float first = rect("A").center().y;
    // A is in the first row in any case and gives the 1; B and C add one each if they are at the
    // same height.
    EXPECT_EQ((rect("B").center().y == first) + (rect("C").center().y == first) + 1, columns);
  }
}

TEST_F(Interface, AnIncompleteRowOfAGridHasItsPlace) {
  load(R"xml(<node name="Grid" size="300, 100"><Grid columns="3" cell="80, 40" gap="50, 10"/>
    <node name="A" size="80, 40"/><node name="B" size="80, 40"/></node>)xml");
  constexpr struct {
    Place place;
    float left_gap, right_gap;
  } cases[]{{Place::center, 45, 45}, {Place::start, 0, 90}, {Place::end, 90, 0}};
  for (const auto& [place, left_gap, right_gap] : cases) {
    SCOPED_TRACE(int(place));
    find_element("Grid")->get<Grid>()->place = place;
    world.run(50ms);
    EXPECT_EQ(rect("A").point({0, 0}).x - rect("Grid").point({0, 0}).x, left_gap);
    EXPECT_EQ(rect("Grid").point({1, 0}).x - rect("B").point({1, 0}).x, right_gap);
  }
}

// Each character has its letter, so a line ends where `y` changes.
TEST_F(Interface, EvenLinesBreakAtPunctuation) {
  load(R"xml(<node name="Says" size="690, 144"><Label size="50" wraps="true" even="true"/></node>)xml");
  const auto label = find_element("Says")->get<Label>();
  constexpr struct {
    const char *text, *to_come;
    std::size_t letters_of_first_line;  // with blanks; 0: all fit
  } cases[]{{"The ring was on the left: swipe left!", "", 25},
            {"The ring", " was on the left: swipe left!", 25},
            {"Good! A touch later, and it's a six, isn't it?", "", 20},
            {"Swipe left!", "", 0}};
  for (auto& [text, to_come, expected] : cases) {
    // The text still to be typed counts for the line breaks too, so the second case breaks at the
    // same letter as the first.
    label->text = text;
    label->untyped_text = to_come;
    float size = label->size;
    const auto letters = lay_out_to_fit(rect("Says").size(), *label, size).letters;
    // Counts the letters at the height of the first one. If that is all of them, there is a single
    // line, which the table writes as 0.
    std::size_t first = 0;
    while (first < letters.size() && letters[first].y == letters[0].y) ++first;
    EXPECT_EQ(first == letters.size() ? 0 : first, expected) << text;
    if (*to_come) EXPECT_EQ(letters.back().color.a, 0) << "it is typed later";
  }
}

TEST_F(Interface, TypedLettersDoNotMove) {
  load(R"xml(<node name="Says" size="690, 144"><Label size="50" wraps="true" even="true"/></node>)xml");
  const auto label = find_element("Says")->get<Label>();
  const auto letter_layout = [&] {
    float size = label->size;
    return lay_out_to_fit(rect("Says").size(), *label, size).letters;
  };
  for (const std::string text :
       {"पहली गेंद रुकी रहेगी। हरे हिस्से पर उँगली चलाएँ!", "把他的卡牌拖到远处的三柱门上，就是那三根柱子！",
        "Lovely! Now <color=#ffcc00>swipe</color> to the right."}) {
    label->text = text;
    label->untyped_text = "";
    // The complete text is the reference. Each typed part must give as many letters, at the same
    // places, with the rest transparent.
    const auto full_layout = letter_layout();
    // Stops before a tag, so that none is cut in two. A text without tags runs to its end, as find
    // then returns the largest number.
    for (std::size_t typed = 1; typed < text.find('<') && typed < text.size(); ++typed) {
      // In UTF-8 each byte after a character's first has 10 as its upper bits. Cutting only before
      // a first byte keeps both halves valid.
      if ((text[typed] & 0xc0) == 0x80) continue;  // within a character
      label->text = text.substr(0, typed);
      label->untyped_text = text.substr(typed);
      const auto typed_layout = letter_layout();
      ASSERT_EQ(typed_layout.size(), full_layout.size()) << label->text;
      for (std::size_t i = 0; i < full_layout.size(); ++i)
        ASSERT_TRUE(typed_layout[i].x == full_layout[i].x && typed_layout[i].y == full_layout[i].y)
            << label->text << ", letter " << i;
      EXPECT_EQ(typed_layout.front().color.a, 1) << label->text;
      EXPECT_EQ(typed_layout.back().color.a, 0) << label->text;
    }
  }
}

TEST_F(Interface, TextsFitTheirElement) {
  load(
      R"xml(<node name="Name" size="200, 60"><Label text="&lt;color=#ff0000&gt;A very long name&lt;/color&gt; of a player" size="50"/></node>)xml");
  EXPECT_GT(rect("Name").node().get<Label>()->text_size().x, 300);
  EXPECT_EQ(text_of(*find_element("Name")), "A very long name of a player");
  InterfaceList list;
  fill_interface(list);
  ASSERT_FALSE(list.vertices.empty());
  // At its full size the text is wider than 300, but the element covers only 440 to 640. The
  // vertices must stay within that and 10 units on either side, so the text was made smaller.
  for (auto& v : list.vertices) EXPECT_TRUE(v.x > 430 && v.x < 650) << v.x;
}

TEST_F(Interface, AFilmRunsInRealTimeAndLoops) {
  load(R"xml(<node name="Film" size="200, 200"><Picture/><MovingPicture film="lessons/BowlingTutGif"/></node>)xml");
  auto film = find_element("Film")->get<MovingPicture>();
  ASSERT_TRUE(film->playing());
  auto shown_pixels = [&] { return find_element("Film")->get<Picture>()->texture->pixels; };
  // Started afresh, so that the picture taken next is certainly the first of the film.
  film->stop();
  film->restart();
  const auto first = shown_pixels();
  time_scale(0);
  world.run(2s);
  EXPECT_NE(shown_pixels(), first);
  // Together with the 2 seconds before, this is the film's length and 0.03 seconds: one whole
  // round and a moment into the next, where the first picture is shown again.
  world.run(RealTime(std::chrono::duration_cast<RealTime>(std::chrono::duration<double>(film->seconds() - 1.97))));
  EXPECT_EQ(shown_pixels(), first);
  film->node().activate(false);
  film->node().activate(true);
  EXPECT_TRUE(film->playing());
}

TEST_F(Interface, ADamagedFilmEndsWhereTheDamageBegins) {
  const auto whole = installed_path("assets/lessons/batting.gif");
  const auto damaged = std::filesystem::path(player_folder()) / "damaged.gif";
  // A copy left over from an interrupted run is overwritten; otherwise copying would fail.
  std::filesystem::copy_file(whole, damaged, std::filesystem::copy_options::overwrite_existing);
  std::filesystem::resize_file(damaged, std::filesystem::file_size(whole) / 2);
  Gif film(damaged);
  Texture picture = *make_texture(film.width(), film.height());
  int frames = 0;
  while (film.next(picture) > 0) ++frames;
  // The pictures before the cut must still come, and the loop must end there. The shorter running
  // time shows that the end was found at the cut.
  EXPECT_GT(frames, 3);
  EXPECT_LT(film.seconds(), Gif(whole).seconds());
  std::filesystem::remove(damaged);
}

}  // namespace
