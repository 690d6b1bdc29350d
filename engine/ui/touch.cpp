#include "engine/ui/touch.hpp"

#include <algorithm>
#include <map>
#include <optional>

#include "engine/input/touches.hpp"
#include "engine/render/camera.hpp"
#include "engine/render/interface_list.hpp"
#include "engine/render/roll.hpp"
#include "engine/ui/interface.hpp"
#include "engine/ui/notch.hpp"
#include "engine/ui/text_field.hpp"
#include "engine/ui/views.hpp"

namespace rt {

// ---- the canvas

float canvas_scale() {  // the canvas is never narrower or lower than at rest, so nothing is cut off or overlaps
  Vector2 pixels = screen_size();
  return std::min(pixels.x / 1080, pixels.y / 1920);
}
Vector2 canvas_size() { return screen_size() / canvas_scale(); }
// The system doesn't report it, but all phones of this shape have one.
float notch() { return canvas_size().y > 2200 ? 180 : 0; }
Vector2 from_top(float down) { return {canvas_size().x / 2, canvas_size().y - notch() - down}; }
Vector2 Touch::pixels() const { return at * canvas_scale(); }

// ---- what is where

void Canvas::created() { enrol(this); }

void InterfaceWalk::run() {
  std::multimap<std::pair<float, int>, Canvas*> tops;
  for (auto& canvas : roll<Canvas>())
    if (canvas && canvas->enabled_now() && !(canvas->node().parent() && canvas->node().parent()->get_above<Canvas>()))
      tops.emplace(std::pair(canvas->depth, canvas->order), canvas.get());
  for (auto& [order, top] : tops) {
    if (!canvas(*top)) continue;
    auto above = top->node().parent();
    Matrix place = top->in_world ? top->node().local.matrix().inverse() : above ? above->matrix() : Matrix();
    visit(top->node(), {.place = place}, true);
    while (!later_.empty()) {
      auto next = later_.extract(later_.begin()).mapped();
      visit(*next.node, next.seen, true);
    }
  }
}

void InterfaceWalk::visit(Node& node, Seen seen, bool top) {
  auto components = node.components();
  Rect* rect = nullptr;
  for (Component* c : components) {
    if (auto* canvas = detail::as<Canvas>(c)) {
      if (!canvas->enabled_now()) return;
      if (canvas->order && !top) return void(later_.emplace(canvas->order, Later{&node, seen}));
    } else if (auto* group = detail::as<Group>(c)) {
      if (group->covered) return;
      seen.alpha *= group->alpha;
      seen.touchable &= group->touchable;
    } else if (auto* r = detail::as<Rect>(c)) rect = r;
  }
  if (rect) rect->refresh();
  seen.place = seen.place * node.local.matrix();
  if (rect) element(node, components, seen);
  if (seen.away || !node.child_count()) return;
  for (auto& child : node.children())
    if (child->shown()) visit(*child, seen, false);
}

bool takes_touches(Component* c) {
  if (!c->enabled_now()) return false;
  const auto* picture = detail::as<Picture>(c);
  return (picture && picture->touchable) || detail::as<Touchable>(c);
}

namespace {

struct Search : InterfaceWalk {
  Vector2 at;
  Ref<Node> found;

  bool canvas(const Canvas& canvas) override { return !canvas.in_world; }
  void element(Node& node, const std::vector<Component*>& components, Seen& seen) override {
    auto inside = [&] { return node.get<Rect>()->contains(at); };
    for (Component* c : components) {
      if (!c->enabled_now()) continue;
      if (detail::as<Mask>(c) && !inside()) seen.touchable = false;
      if (!seen.touchable) return;
      if (takes_touches(c) && inside()) found = &node;
    }
  }
};

struct Finger {
  Touch touch;
  std::vector<Ref<Component>> chain;  // the touched element's Touchables, then those above it
  Ref<Component> pressed, dragging;
  bool inside = true;
};

struct Fingers : Object {
  std::map<int, Finger> all;
  Ref<Object> clicked;  // the last clicked element, and in which frame
  std::uint64_t clicked_in = 0;
  std::optional<Real> lifted;  // when a finger was last lifted
};
Ref<Fingers> fingers;

// While the next picture is being read, the player touches what the last one shows. The touch counts if the same
// element is still there, with two exceptions:
// - A second press, because the player hasn't seen yet what the first one did.
// - A press on a button as large as the screen, because that refers to everything on the screen.
bool still_means(const InterfaceList& seen, Vector2 part_of_window) {
  const Ref<Node> there = element_at(part_of_window * canvas_size());
  const auto touched = std::ranges::find_if(
      seen.touched.rbegin(), seen.touched.rend(), [at = part_of_window * seen.canvas](const TouchedPlace& place) {
        return at.x >= place.from.x && at.y >= place.from.y && at.x <= place.to.x && at.y <= place.to.y;
      });
  if (!there || touched == seen.touched.rend() || touched->element != Ref<Object>(there)) return false;
  if (fingers->clicked == touched->element && fingers->clicked_in >= seen.frame) return false;
  const auto button = there->get_above<Button>();
  const auto area = button ? rect_of(&button->node()) : Ref<Rect>();
  return !area || !area->contains({1, 1}) || !area->contains(canvas_size() - Vector2{1, 1});
}

const bool joined = World::with_each([](World&) {
  delete fingers.get();
  fingers = new Fingers;
  on_touch = [](WindowTouch window) {
    constexpr TouchEvent events[] = {TouchEvent::down, TouchEvent::drag, TouchEvent::up};
    if (window.kind == WindowTouch::down && window.seen && !still_means(*window.seen, window.at)) return;
    touch(events[window.kind], window.at * canvas_size());
  };
  on_wheel = [](Vector2 at, float lines) {
    auto under = element_at(at * canvas_size());
    if (auto scroll = under ? under->get_above<Scroll>() : Ref<Scroll>()) scroll->roll(lines * -90);
  };
});

template <class R, class... A>
R tell(const Ref<Component>& who, R (Touchable::*what)(A...), const Touch& touch) {
  try {
    if (who) return (dynamic_cast<Touchable&>(*who).*what)(touch);
  } catch (...) { World::current().report("a touch"); }
  return R();
}

bool below(const Ref<Node>& node, const Ref<Node>& top) {
  for (Ref<Node> n = node; n; n = n->parent())
    if (n == top) return true;
  return false;
}

void lift(Finger& finger, bool clicks) {
  fingers->lifted = now().real;
  auto& touch = finger.touch;
  auto pressed = finger.pressed, dragging = finger.dragging;
  constexpr float trembles = 30;
  const bool taps = clicks && distance(touch.at, touch.from) < trembles;
  bool stayed = !dragging || dragging == pressed;
  clicks = clicks && stayed && touch.target && below(element_at(touch.at), pressed ? &pressed->node() : touch.target);
  if (dragging && dragging != pressed) tell(dragging, &Touchable::touch_up, touch);
  if (pressed) tell(pressed, &Touchable::touch_up, touch);
  if (clicks) fingers->clicked = touch.target, fingers->clicked_in = now().frame;
  if (clicks)
    for (auto& who : finger.chain)
      if (tell(who, &Touchable::touch_click, touch)) return;
  if (taps) tapped_nothing()();
}

}  // namespace

Event<>& tapped_nothing() {
  static Event<>& event = initially();
  return event;
}

Ref<Node> element_at(Vector2 at) {
  Search search;
  search.at = at;
  search.run();
  return search.found;
}

static void come_down(Vector2 at, int id) {
  if (fingers->all.contains(id)) touch(TouchEvent::up, at, id);
  Finger& finger = fingers->all[id];
  finger.touch = {.at = at, .from = at, .finger = id, .target = element_at(at)};
  if (auto field = TextField::writing(); field && !below(finger.touch.target, &field->node())) field->leave();
  for (Ref<Node> n = finger.touch.target; n; n = n->parent())
    for (Component* c : n->components())
      if (c->enabled_now() && detail::as<Touchable>(c)) finger.chain.push_back(c);
  auto told = finger;  // its calls may end the touch
  for (auto& who : told.chain)
    if (tell(who, &Touchable::touch_down, told.touch)) {
      if (fingers->all.contains(id)) fingers->all[id].pressed = who;
      return;
    }
}

static void move(Finger& finger, Vector2 at) {
  finger.touch.moved = at - finger.touch.at;
  finger.touch.at = at;
  if (finger.touch.moved == Vector2{}) return;
  if (finger.dragging) tell(finger.dragging, &Touchable::touch_drag, finger.touch);
  else
    for (auto& who : finger.chain) {
      if (!who || distance(at, finger.touch.from) < dynamic_cast<Touchable&>(*who).drag_from()) continue;
      if (!tell(who, &Touchable::touch_drag, finger.touch)) continue;
      finger.dragging = who, finger.touch.dragged = true;
      break;
    }
  if (!finger.pressed) return;
  const bool inside =
      rect_of(&finger.pressed->node())->contains(at) && (!finger.dragging || finger.dragging == finger.pressed);
  if (inside != finger.inside)
    tell(finger.pressed, inside ? &Touchable::touch_enter : &Touchable::touch_leave, finger.touch);
  finger.inside = inside;
}

void touch(TouchEvent what, Vector2 at, int id) {
  if (what == TouchEvent::down) return come_down(at, id);
  const auto known = fingers->all.find(id);
  if (known == fingers->all.end()) return;
  Finger finger = known->second;
  move(finger, at);
  if (what == TouchEvent::up) {
    fingers->all.erase(id);
    lift(finger, true);
  } else if (fingers->all.contains(id)) fingers->all[id] = finger;
}

void drop_touches() {
  for (auto& [id, finger] : std::exchange(fingers->all, {})) lift(finger, false);
}

Real untouched() {
  if (!fingers->all.empty()) return Real{};
  return fingers->lifted ? now().real - *fingers->lifted : Real::max();
}

// ---- for scripts

bool reachable(const Node& node) {
  auto rect = node.get<Rect>();
  return rect && node.active() && below(element_at(rect->center()), const_cast<Node*>(&node));
}

Ref<Button> front_button(std::string_view tag) {
  struct Tagged : InterfaceWalk {
    std::string_view tag;
    std::vector<Ref<Button>> found;
    void element(Node& node, const std::vector<Component*>&, Seen&) override {
      if (node.tag == tag)
        if (auto button = node.get<Button>(); button && button->usable) found.push_back(button);
    }
  } all;
  all.tag = tag;
  all.run();
  while (!all.found.empty() && !reachable(all.found.back()->node())) all.found.pop_back();
  return all.found.empty() ? Ref<Button>() : all.found.back();
}

// "Panel/Accept" is the end of the path of each Accept in a Panel.
static bool ends_path(const Ref<Node>& node, std::string_view name) {
  const auto cut = name.rfind('/');
  if (!node || node->name != name.substr(cut + 1)) return false;
  return cut == name.npos || ends_path(node->parent(), name.substr(0, cut));
}

// Kept for the next call, because a script that waits for an element asks in each frame.
static const std::vector<Ref<Node>>& all_named(std::string_view name) {
  static std::vector<Ref<Node>> named;
  static std::string asked;
  static std::uint64_t searched = 0;
  if (std::exchange(searched, detail::tree_changes) == detail::tree_changes && asked == name) return named;
  asked = name;
  named.clear();
  std::vector<Node*> views;
  for (auto& view : roll<View>())
    if (view && view->name == name) views.push_back(&view->node());
  for (Node* node : every_node())
    if (ends_path(node, name) || std::ranges::find(views, node) != views.end()) named.push_back(node);
  return named;
}

Ref<Node> find_element(std::string_view name) {
  const auto& named = all_named(name);
  struct Shown : InterfaceWalk {
    const std::vector<Ref<Node>>& named;
    Ref<Node> found;
    explicit Shown(const std::vector<Ref<Node>>& named) : named(named) {}
    void element(Node& node, const std::vector<Component*>&, Seen&) override {
      if (!found && std::ranges::find(named, &node) != named.end()) found = &node;
    }
  } shown(named);
  if (named.size() > 1 && std::ranges::any_of(named, [](auto& one) { return one->active(); })) shown.run();
  return shown.found || named.empty() ? shown.found : named.front();
}

}  // namespace rt
