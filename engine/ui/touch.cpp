/*
 * Finds the interface element under a point and turns presses, movements and lifts into calls on
 * Touchable components. InterfaceWalk goes through the canvases from back to front, and the
 * searches here derive from it and pick what they need from the elements it passes. A press stores
 * a finger with the chain of components above the touched element; movements and the lift then go
 * to that chain and not to whatever lies under the finger later. Fingers are kept in one object
 * per world. Handlers may start or end touches themselves, so the code works on copies and looks
 * fingers up again after calls.
 */
#include "engine/ui/touch.hpp"

#include <algorithm>
#include <map>
#include <optional>

#include "engine/input/touches.hpp"
#include "engine/render/camera.hpp"
#include "engine/render/instances.hpp"
#include "engine/render/interface_list.hpp"
#include "engine/ui/interface.hpp"
#include "engine/ui/notch.hpp"
#include "engine/ui/text_field.hpp"
#include "engine/ui/views.hpp"

namespace rt {

// ---- the canvas

float canvas_scale() {  // the canvas is never narrower or lower than at rest, so nothing is cut off or overlaps
  // The smaller ratio wins. A screen of 1536 x 2048 gives min(1.42, 1.07) = 1.07, so the canvas is
  // 1440 x 1920 units: wider than at rest, but not lower.
  Vector2 pixels = screen_size();
  return std::min(pixels.x / 1080, pixels.y / 1920);
}
Vector2 canvas_size() { return screen_size() / canvas_scale(); }
// The system doesn't report it, but all phones of this shape have one.
float notch_height() { return canvas_size().y > 2200 ? 180 : 0; }
// Heights count upwards from the lower edge. On a canvas of 1080 x 2400 the notch takes 180, so
// from_top(100) is (540, 2120).
Vector2 from_top(float down) { return {canvas_size().x / 2, canvas_size().y - notch_height() - down}; }
Vector2 Touch::pixels() const { return at * canvas_scale(); }

// ---- what is where

void Canvas::created() { register_instance(this); }

// Visits what lies behind first, so a search that keeps the last match gets the frontmost one.
// Canvases are sorted by depth, then by order; those equal in both stay in the sequence in which
// they were found.
void InterfaceWalk::run() {
  std::multimap<std::pair<float, int>, Canvas*> top_canvases;
  // A canvas inside another one is left out here, because the visit of the outer one reaches it.
  // Starting from it as well would visit its elements twice.
  for (auto& canvas : instances<Canvas>())
    if (canvas && canvas->is_enabled() && !(canvas->node().parent() && canvas->node().parent()->get_above<Canvas>()))
      top_canvases.emplace(std::pair(canvas->depth, canvas->order), canvas.get());
  for (auto& [order, top] : top_canvases) {
    if (!canvas(*top)) continue;
    auto parent = top->node().parent();
    // visit() multiplies by the node's own matrix. For a canvas in the world the inverse cancels
    // that, so its elements get positions relative to the canvas itself.
    Matrix transform = top->in_world ? top->node().local.matrix().inverse() : parent ? parent->matrix() : Matrix();
    visit(top->node(), {.transform = transform}, true);
    while (!deferred_.empty()) {
      // Taken out before the visit, because a canvas nested in this one may add further entries
      // meanwhile.
      auto deferred = deferred_.extract(deferred_.begin()).mapped();
      visit(*deferred.node, deferred.state, true);
    }
  }
}

// The state is a copy, so what a node changes reaches its children but not its siblings. Alpha
// multiplies on the way down: a group of 0.5 inside another of 0.5 gives 0.25. Once `touchable` is
// off, no group below turns it on again.
void InterfaceWalk::visit(Node& node, InheritedState state, bool is_top) {
  auto components = node.components();
  Rect* rect = nullptr;
  for (Component* c : components) {
    if (auto* canvas = detail::as<Canvas>(c)) {
      if (!canvas->is_enabled()) return;
      // A nested canvas with an order waits until the rest of its top canvas is done, so it lies
      // in front of that. is_top keeps it from being put off again when its turn comes.
      if (canvas->order && !is_top) {
        deferred_.emplace(canvas->order, DeferredCanvas{&node, state});
        return;
      }
    } else if (auto* group = detail::as<Group>(c)) {
      if (group->covered) return;
      state.alpha *= group->alpha;
      state.touchable &= group->touchable;
    } else if (auto* r = detail::as<Rect>(c)) rect = r;
  }
  if (rect) rect->refresh();
  state.transform = state.transform * node.local.matrix();
  if (rect) element(node, components, state);
  // element() gets the state by reference and may have changed it: it can end the descent here or
  // hand new values to the children.
  if (state.skips_children || !node.child_count()) return;
  for (auto& child : node.children())
    if (child->shown()) visit(*child, state, false);
}

// A touchable picture counts even without a handler. It then stops touches from reaching what lies
// behind it.
bool takes_touches(Component* c) {
  if (!c->is_enabled()) return false;
  const auto* picture = detail::as<Picture>(c);
  return (picture && picture->touchable) || detail::as<Touchable>(c);
}

namespace {

struct TouchSearch : InterfaceWalk {
  Vector2 at;
  Ref<Node> found;

  bool canvas(const Canvas& canvas) override { return !canvas.in_world; }
  // Each match replaces the one before, so the frontmost element remains. A mask that hides the
  // point turns touches off for everything below it too, because the children inherit this state.
  void element(Node& node, const std::vector<Component*>& components, InheritedState& state) override {
    auto inside = [&] { return node.get<Rect>()->contains(at); };
    for (Component* c : components) {
      if (!c->is_enabled()) continue;
      if (const auto* mask = detail::as<Mask>(c); mask && mask->hides(at)) state.touchable = false;
      if (!state.touchable) return;
      if (takes_touches(c) && inside()) found = &node;
    }
  }
};

// Exists from the press to the lift. `pressed` took the down and `dragging` took the drag; they
// can be the same component, different ones or null. `inside` is what `pressed` was last told by
// enter or leave.
struct Finger {
  Touch touch;
  std::vector<Ref<Component>> chain;  // the touched element's Touchables, then those above it
  Ref<Component> pressed, dragging;
  bool inside = true;
};

struct Fingers : Object {
  std::map<int, Finger> by_id;
  Ref<Object> clicked;  // the last clicked element, and in which frame
  std::uint64_t clicked_frame = 0;
  std::optional<RealTime> last_lift_time;  // when a finger was last lifted
};
Ref<Fingers> fingers;

// While the next picture is being read, the player touches what the last one shows. The touch counts if the same
// element is still there, with two exceptions:
// - A second press, because the player hasn't seen yet what the first one did.
// - A press on a button as large as the screen, because that refers to everything on the screen.
bool is_still_target(const InterfaceList& shown_list, Vector2 window_point) {
  const Ref<Node> element = element_at(window_point * canvas_size());
  // Searched from the end, because the areas drawn last lie in front.
  const auto touched = std::ranges::find_if(shown_list.touch_areas.rbegin(), shown_list.touch_areas.rend(),
                                            [at = window_point * shown_list.canvas](const TouchArea& place) {
                                              return at.x >= place.from.x && at.y >= place.from.y &&
                                                     at.x <= place.to.x && at.y <= place.to.y;
                                            });
  if (!element || touched == shown_list.touch_areas.rend() || touched->element != Ref<Object>(element)) return false;
  // After a click in frame 50, a press on the same element is dropped while the picture shown is
  // from frame 50 or before. From frame 51 on it counts.
  if (fingers->clicked == touched->element && fingers->clicked_frame >= shown_list.frame) return false;
  const auto button = element->get_above<Button>();
  const auto area = button ? rect_of(&button->node()) : Ref<Rect>();
  return !area || !area->contains({1, 1}) || !area->contains(canvas_size() - Vector2{1, 1});
}

// Each new world starts with fresh Fingers, so no touch or click from the last world carries over.
const bool joined = World::on_create([](World&) {
  delete fingers.get();
  fingers = new Fingers;
  on_touch = [](WindowTouch window) {
    // window.kind is used as the index, so the sequence here must match the values of WindowTouch.
    constexpr TouchEvent events[] = {TouchEvent::down, TouchEvent::drag, TouchEvent::up};
    // Only the press is checked. If it is dropped, no finger is stored, and touch() ignores the
    // drags and the lift that follow.
    if (window.kind == WindowTouch::down && window.shown_list && !is_still_target(*window.shown_list, window.at))
      return;
    touch(events[window.kind], window.at * canvas_size());
  };
  on_wheel = [](Vector2 at, float lines) {
    auto element = element_at(at * canvas_size());
    if (auto scroll = element ? element->get_above<Scroll>() : Ref<Scroll>()) scroll->scroll_by(lines * -90);
  };
});

template <class R, class... A>
R call_touchable(const Ref<Component>& component, R (Touchable::*handler)(A...), const Touch& touch) {
  // An exception in a handler is reported and counts as "not taken", so the touch still runs to
  // its end for the other components. The same goes for a component that has been destroyed in the
  // meantime.
  try {
    if (component) return (dynamic_cast<Touchable&>(*component).*handler)(touch);
  } catch (...) { World::current().report_exception("a touch"); }
  return R();
}

// A node counts as below itself.
bool is_below(const Ref<Node>& node, const Ref<Node>& top) {
  for (Ref<Node> n = node; n; n = n->parent())
    if (n == top) return true;
  return false;
}

void lift_finger(Finger& finger, bool can_click) {
  fingers->last_lift_time = now().real;
  auto& touch = finger.touch;
  auto pressed = finger.pressed, dragging = finger.dragging;
  constexpr float tap_tolerance = 30;
  // From (100, 100) to (120, 120) is about 28 units and still a tap; to (125, 120) is about 32 and
  // no longer one.
  const bool is_tap = can_click && distance(touch.at, touch.from) < tap_tolerance;
  bool is_undragged = !dragging || dragging == pressed;
  // Decided before the touch_up calls, because these may move or remove elements. A click needs
  // the finger to end on the pressed component's element or below it, and no other component may
  // have taken the drag.
  can_click = can_click && is_undragged && touch.target &&
              is_below(element_at(touch.at), pressed ? &pressed->node() : touch.target);
  if (dragging && dragging != pressed) call_touchable(dragging, &Touchable::touch_up, touch);
  if (pressed) call_touchable(pressed, &Touchable::touch_up, touch);
  if (can_click) {
    // Stored before the handlers run. is_still_target() compares the next press with it.
    fingers->clicked = touch.target;
    fingers->clicked_frame = now().frame;
  }
  // Goes upwards from the touched element until a component takes the click. That one also
  // prevents the background tap.
  if (can_click)
    for (auto& component : finger.chain)
      if (call_touchable(component, &Touchable::touch_click, touch)) return;
  if (is_tap) on_background_tap()();
}

}  // namespace

Event<>& on_background_tap() {
  static Event<>& event = initially();
  return event;
}

Ref<Node> element_at(Vector2 at) {
  TouchSearch search;
  search.at = at;
  search.run();
  return search.found;
}

static void begin_touch(Vector2 at, int id) {
  // A second press of a finger that is still down first ends the old touch, so its components get
  // their touch_up.
  if (fingers->by_id.contains(id)) touch(TouchEvent::up, at, id);
  Finger& finger = fingers->by_id[id];
  finger.touch = {.at = at, .from = at, .finger = id, .target = element_at(at)};
  // Touching anything outside the focused text field, even an empty place, takes the focus from
  // it.
  if (auto field = TextField::focused_field(); field && !is_below(finger.touch.target, &field->node()))
    field->release_focus();
  for (Ref<Node> n = finger.touch.target; n; n = n->parent())
    for (Component* c : n->components())
      if (c->is_enabled() && detail::as<Touchable>(c)) finger.chain.push_back(c);
  auto touched = finger;  // its calls may end the touch
  for (auto& component : touched.chain)
    if (call_touchable(component, &Touchable::touch_down, touched.touch)) {
      // The handler may have released the touch. Without this check the index operator would bring
      // back a finger that nobody lifts.
      if (fingers->by_id.contains(id)) fingers->by_id[id].pressed = component;
      return;
    }
}

static void drag_finger(Finger& finger, Vector2 at) {
  // Must come before `at` is overwritten, as it is the difference between the two.
  finger.touch.moved = at - finger.touch.at;
  finger.touch.at = at;
  if (finger.touch.moved == Vector2{}) return;
  if (finger.dragging) call_touchable(finger.dragging, &Touchable::touch_drag, finger.touch);
  else
    for (auto& component : finger.chain) {
      // Each component has its own threshold. After 10 units one with drag_from() 0 is asked,
      // while one with 30 above it still waits. The first to accept keeps the drag until the lift.
      if (!component || distance(at, finger.touch.from) < dynamic_cast<Touchable&>(*component).drag_from()) continue;
      if (!call_touchable(component, &Touchable::touch_drag, finger.touch)) continue;
      finger.dragging = component;
      finger.touch.dragged = true;
      break;
    }
  if (!finger.pressed) return;
  // Once another component has the drag, the pressed one counts as left even with the finger still
  // on it. A button in a list that starts to scroll gets touch_leave this way, and later no click.
  const bool inside =
      rect_of(&finger.pressed->node())->contains(at) && (!finger.dragging || finger.dragging == finger.pressed);
  if (inside != finger.inside)
    call_touchable(finger.pressed, inside ? &Touchable::touch_enter : &Touchable::touch_leave, finger.touch);
  finger.inside = inside;
}

void touch(TouchEvent event, Vector2 at, int id) {
  if (event == TouchEvent::down) return begin_touch(at, id);
  const auto found = fingers->by_id.find(id);
  if (found == fingers->by_id.end()) return;
  // A copy, because handlers may change the map during the calls. It is written back only if the
  // finger is still there.
  Finger finger = found->second;
  drag_finger(finger, at);
  if (event == TouchEvent::up) {
    // Removed before the lift, so a handler that calls release_touches() doesn't lift this finger
    // a second time.
    fingers->by_id.erase(id);
    lift_finger(finger, true);
  } else if (fingers->by_id.contains(id)) fingers->by_id[id] = finger;
}

void release_touches() {
  // The map is emptied first, so touches that handlers begin meanwhile go into the new map and
  // don't disturb the loop.
  for (auto& [id, finger] : std::exchange(fingers->by_id, {})) lift_finger(finger, false);
}

RealTime time_since_touch() {
  // Zero while a finger is down, and the longest possible time if none has been lifted yet in this
  // world.
  if (!fingers->by_id.empty()) return RealTime{};
  return fingers->last_lift_time ? now().real - *fingers->last_lift_time : RealTime::max();
}

// ---- for scripts

bool is_reachable(const Node& node) {
  // Only the centre is tested: an element covered there isn't reachable, even if its edges are
  // free. A touch that lands on something below the node counts as reaching it.
  auto rect = node.get<Rect>();
  return rect && node.active() && is_below(element_at(rect->center()), const_cast<Node*>(&node));
}

Ref<Button> front_button(std::string_view tag) {
  struct Tagged : InterfaceWalk {
    std::string_view tag;
    std::vector<Ref<Button>> found;
    void element(Node& node, const std::vector<Component*>&, InheritedState&) override {
      if (node.tag == tag)
        if (auto button = node.get<Button>(); button && button->usable) found.push_back(button);
    }
  } search;
  search.tag = tag;
  // The walk collects from back to front, so the candidates are tried from the end until one can
  // be reached.
  search.run();
  while (!search.found.empty() && !is_reachable(search.found.back()->node())) search.found.pop_back();
  return search.found.empty() ? Ref<Button>() : search.found.back();
}

// "Panel/Accept" is the end of the path of each Accept in a Panel.
static bool matches_path_end(const Ref<Node>& node, std::string_view name) {
  // For "Panel/Accept" the node must be named "Accept" and its direct parent "Panel". Without a
  // slash, npos + 1 is 0, and the whole name is compared.
  const auto slash = name.rfind('/');
  if (!node || node->name != name.substr(slash + 1)) return false;
  return slash == name.npos || matches_path_end(node->parent(), name.substr(0, slash));
}

// Kept for the next call, because a script that waits for an element asks in each frame.
static const std::vector<Ref<Node>>& elements_named(std::string_view name) {
  static std::vector<Ref<Node>> elements;
  static std::string last_name;
  static std::uint64_t searched_tree_version = 0;
  // The stored result holds only for the same name in an unchanged tree. The returned list is
  // shared, so a call with another name overwrites it.
  if (std::exchange(searched_tree_version, detail::tree_version) == detail::tree_version && last_name == name)
    return elements;
  last_name = name;
  elements.clear();
  // A view is also found by its own name, which may differ from that of its node.
  std::vector<Node*> views;
  for (auto& view : instances<View>())
    if (view && view->name == name) views.push_back(&view->node());
  for (Node* node : every_node())
    if (matches_path_end(node, name) || std::ranges::find(views, node) != views.end()) elements.push_back(node);
  return elements;
}

Ref<Node> find_element(std::string_view name) {
  const auto& named = elements_named(name);
  struct ShownSearch : InterfaceWalk {
    const std::vector<Ref<Node>>& named;
    Ref<Node> found;
    explicit ShownSearch(const std::vector<Ref<Node>>& named) : named(named) {}
    void element(Node& node, const std::vector<Component*>&, InheritedState&) override {
      if (!found && std::ranges::find(named, &node) != named.end()) found = &node;
    }
  } search(named);
  // The walk is needed only to choose among several matches, and takes the first shown one it
  // meets. If it meets none, the first of the list is returned, which may be hidden.
  if (named.size() > 1 && std::ranges::any_of(named, [](auto& one) { return one->active(); })) search.run();
  return search.found || named.empty() ? search.found : named.front();
}

}  // namespace rt
