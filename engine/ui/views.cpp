#include "engine/ui/views.hpp"

#include <deque>

#include "engine/render/roll.hpp"
#include "engine/runtime/errors.hpp"
#include "engine/runtime/world.hpp"
#include "engine/storage/files.hpp"
#include "engine/ui/interface.hpp"
#include "engine/ui/text_field.hpp"
#include "engine/ui/touch.hpp"

namespace rt {

SCENE_FIELDS(View, category, name, covers, fade, shown, hidden, &View::open, &View::close)

// ---- views

void View::created() {
  enrol(this);
  if (name.empty()) name = node().name;
}

bool View::showing() const {
  const auto group = node().get<Group>();
  return !fades_away_ && node().shown() && !(covers && group && group->covered);
}

void View::cover(bool on) {
  if (!covers) return node().activate(!on);
  auto group = node().get<Group>();
  (group ? group : node().add<Group>())->covered = on;
}

void View::show(bool at_once) {
  fades_away_ = false;
  cover(false);
  if (auto group = node().get<Group>()) {
    kill_tweens(Ref<Object>(group));
    if (at_once) group->alpha = 1;
    else fade_to(group, 1, fade).real_time();
  }
  shown();
}

void View::hide(bool at_once) {
  if (!showing()) {
    if (at_once && std::exchange(fades_away_, false)) cover(true);
    return;
  }
  auto group = node().get<Group>();
  if (group) kill_tweens(Ref<Object>(group));
  fades_away_ = group && !at_once;
  if (fades_away_) fade_to(group, 0, fade).real_time(), cover_when_faded();
  else cover(true);
  hidden();
}
// Not done by the tween: the end of a match kills all tweens, and the view would take touches forever.
Task<> View::cover_when_faded() {
  co_await delay(std::chrono::duration_cast<Real>(std::chrono::duration<double>(fade)));
  if (alive() && std::exchange(fades_away_, false)) cover(true);
}

Ref<View> find_view(std::string_view category, std::string_view name) {
  for (auto& view : roll<View>())
    if (view && view->category == category && view->name == name) return view;
  return {};
}
void show_view(std::string_view category, std::string_view name, bool at_once) {
  if (auto view = find_view(category, name)) view->show(at_once);
  else log(Level::warning, "no view " + std::string(category) + "/" + std::string(name));
}
void hide_view(std::string_view category, std::string_view name, bool at_once) {
  if (auto view = find_view(category, name)) view->hide(at_once);
}
std::vector<Ref<View>> open_views(std::string_view category) {
  struct Open : InterfaceWalk {
    std::string_view category;
    std::vector<Ref<View>> views;
    void element(Node&, const std::vector<Component*>& components, Seen&) override {
      for (Component* c : components)
        if (auto* view = detail::as<View>(c); view && view->category == category && view->showing())
          views.push_back(view);
    }
  } open;
  open.category = category;
  if (std::ranges::any_of(roll<View>(), [&](auto& one) { return one && one->category == category && one->showing(); }))
    open.run();
  return open.views;
}

// ---- what lies above all scenes

Ref<Node> interface_layer(Above layer) {
  static constexpr const char* names[] = {"PopUps", "Toasts", "Blockers"};
  const char* name = names[int(layer)];
  auto& root = World::current().root;
  if (auto known = root->find(name)) return known;
  auto made = spawn(name, root.get());
  auto rect = made->add<Rect>();
  rect->anchor({{0, 0}, {1, 1}});
  rect->pivot({0, 0});
  auto canvas = made->add<Canvas>();
  canvas->depth = 1000, canvas->order = 1 + int(layer);
  return made;
}

namespace {
struct PopUps : Object {
  struct Waiting {
    std::string name;
    std::function<void(const Ref<Node>&)> opened;
  };
  std::deque<Waiting> waiting;
  std::vector<Ref<Node>> open;  // wherever they are in the tree by now
  void open_next() {
    std::erase_if(open, [](auto& pop_up) { return !pop_up; });
    if (waiting.empty() || !open.empty()) return;
    auto next = std::move(waiting.front());
    waiting.pop_front();
    auto made = open_pop_up(next.name);
    if (made && next.opened) next.opened(made);
  }
};
Ref<PopUps> pop_ups;
const bool joined = World::with_each([](World& world) {
  delete pop_ups.get();
  pop_ups = new PopUps;
  world.layout += {pop_ups, &PopUps::open_next};
});
std::string file_of(std::string_view pop_up) { return "views/popups/" + std::string(pop_up); }
bool has_file(std::string_view pop_up) {
  const bool found = read_whole_file(shipped("data/" + file_of(pop_up) + ".xml")).has_value();
  if (!found) log(Level::error, "There is no pop-up '" + std::string(pop_up) + "'");
  return found;
}
}  // namespace

Ref<Node> open_pop_up(std::string_view name) {
  if (!has_file(name)) return {};
  auto made = make(file_of(name), interface_layer(Above::pop_ups));
  if (!made) return {};
  made->name = name;
  pop_ups->open.push_back(made);
  return made;
}
bool queue_pop_up(std::string_view name, std::function<void(const Ref<Node>&)> opened) {
  if (!has_file(name)) return false;
  pop_ups->waiting.push_back({std::string(name), std::move(opened)});
  return true;
}
bool withdraw_pop_up(std::string_view name) {
  return std::erase_if(pop_ups->waiting, [&](auto& one) { return one.name == name; }) > 0;
}
Ref<Node> pop_up(std::string_view name) {
  for (auto& open : pop_ups->open)
    if (open && open->name == name) return open;
  return {};
}
Ref<Node> top_pop_up() {
  const auto last =
      std::find_if(pop_ups->open.rbegin(), pop_ups->open.rend(), [](auto& open) { return open && open->active(); });
  return last == pop_ups->open.rend() ? Ref<Node>() : *last;
}
void close_pop_up(std::string_view name) {
  if (auto open = pop_up(name)) open->destroy();
}

void close_pop_ups_but(std::initializer_list<std::string_view> names) {
  const auto stays = [&](const std::string& name) { return std::ranges::find(names, name) != names.end(); };
  std::erase_if(pop_ups->waiting, [&](auto& one) { return !stays(one.name); });
  for (auto& open : std::vector(pop_ups->open))
    if (open && !stays(open->name)) open->destroy_now();
}
void close_all_pop_ups() { close_pop_ups_but({}); }

namespace {
struct Taken : InterfaceWalk {  // what a message across the screen would cover: buttons, fields, words and pictures
  const Rect& message;
  Ref<Node> messages = interface_layer(Above::toasts);
  using Heights = std::vector<std::pair<float, float>>;
  Heights heights, touched;  // only those of buttons and fields
  bool all = false;          // a touch anywhere does something, as in a show or a panel that lies open over a screen
  explicit Taken(const Rect& message) : message(message) {}

  bool canvas(const Canvas& canvas) override { return !canvas.in_world && &canvas.node() != messages.get(); }
  void element(Node&, const std::vector<Component*>& components, Seen& seen) override {
    const Rect* rect = nullptr;
    bool matters = false, hides = false, is_button = false, is_field = false;
    for (Component* c : components) {
      if (auto* r = detail::as<Rect>(c)) rect = r;
      if (!c->enabled_now()) continue;
      if (auto* label = detail::as<Label>(c)) matters |= !label->text.empty() && label->color.a > 0;
      if (auto* picture = detail::as<Picture>(c)) {
        hides |= picture->touchable && picture->color.a > 0.4f;
        matters |= (picture->keeps_shape || picture->texture) && picture->color.a > 0.4f;
      }
      is_button |= detail::as<Button>(c) != nullptr;
      is_field |= detail::as<TextField>(c) != nullptr;
      matters |= is_button || is_field;
    }
    const Vector2 low = rect->point({0, 0}), high = rect->point({1, 1}), middle = rect->center();
    const bool whole_screen = low.y < 1 && high.y > canvas_size().y - 1;
    if (hides && whole_screen && seen.alpha > 0.9f) heights.clear(), touched.clear(), all = false;
    all |= is_button && whole_screen && seen.touchable;
    if (seen.clipped && (middle.y < seen.clip_from.y || middle.y > seen.clip_to.y)) return;
    for (Component* c : components)
      if (detail::as<Mask>(c)) seen.clipped = true, seen.clip_from = low, seen.clip_to = high;
    constexpr float hardly = 8;
    const bool beside = high.x < message.point({0, 0}).x + hardly || low.x > message.point({1, 1}).x - hardly;
    if (!matters || whole_screen || beside || seen.alpha <= 0.1f) return;
    heights.emplace_back(low.y, high.y);
    if (is_button || is_field) touched.emplace_back(low.y, high.y);
  }
};
struct Place {
  float height;
  bool free;
};
// Takes its usual place if that is free, otherwise its present one, otherwise the lowest free one. If no place is free,
// it covers words or pictures, as low as possible, and a button only at last. Players look at the upper part of the
// screen.
Place place_for(const Rect& message) {
  Taken taken(message);
  taken.run();
  const float now = message.at().y, low = message.point({0, 0}).y - now, size = message.size().y;
  const auto find = [&](const Taken::Heights& hidden) -> std::optional<float> {
    const auto is_free = [&](float y) {
      constexpr float air = 12;
      return std::ranges::none_of(
          hidden, [&](auto& one) { return one.first < low + y + size + air && one.second > low + y - air; });
    };
    if (is_free(message.home().y)) return message.home().y;
    if (is_free(now)) return now;
    for (float y = message.home().y; low + y + size < canvas_size().y * 0.6f; y += 10)
      if (is_free(y)) return y;
    return {};
  };
  if (const auto free = find(taken.heights)) return {*free, !taken.all};
  return {find(taken.touched).value_or(message.home().y), false};
}

// Not done by a tween: the end of a match kills all tweens, and the message would stay forever.
Task<> withdraw(Ref<Node> message, Real shown) {
  const Ref<Node> layer = message->parent();
  const Real began = now().real, end = began + shown;
  const Real stays = shown > 3s ? Real(1500ms) : shown;  // a short one stays to its end
  bool was_free = false;
  for (; now().real < end; co_await delay(std::min(end - now().real, Real(150ms)))) {
    // What opens together with a message appears a moment later.
    if (!message) co_return;
    if (layer->children().back() != message) {  // the newest one moves them all, and goes first
      was_free = true;
      continue;
    }
    const auto [height, free] = place_for(*message->get<Rect>());
    if (was_free && !free && now().real > began + stays) break;  // the player has gone on to something else
    was_free |= free;
    if (const float by = height - message->get<Rect>()->at().y; by != 0)
      for (const auto& one : layer->children())
        slide_y(one->get<Rect>(), one->get<Rect>()->at().y + by, 0.12).real_time();
  }
  if (message) fade_to(message->get<Group>(), 0, 0.3).real_time();
  co_await delay(300ms);
  if (message) message->destroy();
}
}  // namespace

void toast(std::string text, double seconds) {
  auto layer = interface_layer(Above::toasts);
  for (auto& older : layer->children())
    // That text is still shown.
    if (auto said = older->get_all<Label>(); !said.empty() && said.front()->text == text) return;
  for (auto& older : layer->children()) {  // moves up to make room
    auto rect = older->get<Rect>();
    if (rect) slide_y(rect, rect->at().y + 120, 0.15).real_time();
  }
  auto made = make("views/toast", layer);
  if (!made) return;
  auto labels = made->get_all<Label>();
  if (!labels.empty()) labels.front()->text = std::move(text);
  if (auto rect = made->get<Rect>()) rect->at({rect->at().x, place_for(*rect).height});
  auto group = made->get<Group>();
  if (!group) group = made->add<Group>();
  group->alpha = 0, group->touchable = false;
  fade_to(group, 1, 0.15).real_time();
  withdraw(made, std::chrono::duration_cast<Real>(std::chrono::duration<double>(0.15 + seconds)));
}

void end_toasts() {
  for (auto& one : std::vector(interface_layer(Above::toasts)->children())) one->destroy();
}

}  // namespace rt
