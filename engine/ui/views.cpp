/*
 * Shows and hides views, and manages the pop-ups and short messages that lie above all scenes. A
 * view is hidden through its Group or by deactivating its node, with or without a fade. Queued
 * pop-ups wait in one object per world, and a step in the world's layout opens the next when no
 * other is open. A message looks for a height where it covers little, pushes the older ones up,
 * and is then moved and removed by a task. These tasks run in real time and check after each wait
 * whether their element still exists.
 */
#include "engine/ui/views.hpp"

#include <deque>

#include "engine/render/instances.hpp"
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
  register_instance(this);
  // A view without a name takes that of its node, so find_view() can find it.
  if (name.empty()) name = node().name;
}

bool View::is_shown() const {
  const auto group = node().get<Group>();
  // A view that is fading out already counts as hidden, although it can still be seen.
  return !is_fading_out_ && node().shown() && !(covers && group && group->covered);
}

void View::set_covered(bool on) {
  // There are two ways to hide. With `covers` the node stays active, and the walk through the
  // interface stops at its covered Group, which is added if missing. Otherwise the node itself is
  // switched off.
  if (!covers) return node().activate(!on);
  auto group = node().get<Group>();
  (group ? group : node().add<Group>())->covered = on;
}

void View::show(bool at_once) {
  // Cleared first, so a cover_after_fade() that is still waiting finds nothing to do and doesn't
  // hide the view again.
  is_fading_out_ = false;
  set_covered(false);
  if (auto group = node().get<Group>()) {
    // A fade-out still running would work against the new fade. The new one starts from the alpha
    // reached so far, so the view doesn't flicker.
    kill_tweens(group);
    if (at_once) group->alpha = 1;
    else fade_to(group, 1, fade).real_time();
  }
  shown();
}

void View::hide(bool at_once) {
  if (!is_shown()) {
    // Already hidden or on its way. With at_once a running fade is cut short, but hidden() isn't
    // called again, because it was called when the fade began.
    if (at_once && std::exchange(is_fading_out_, false)) set_covered(true);
    return;
  }
  auto group = node().get<Group>();
  if (group) kill_tweens(group);
  // Without a Group there is no alpha to fade, so the view disappears at once.
  is_fading_out_ = group && !at_once;
  if (is_fading_out_) {
    fade_to(group, 0, fade).real_time();
    cover_after_fade();
  } else {
    set_covered(true);
  }
  // Called when the fade starts, not when it ends.
  hidden();
}
// Not done by the tween: the end of a match kills all tweens, and the view would take touches forever.
Task<> View::cover_after_fade() {
  co_await delay(std::chrono::duration_cast<RealTime>(std::chrono::duration<double>(fade)));
  // During the wait the view may have been destroyed, shown again or hidden at once. The flag is
  // still set only if the fade is to be completed.
  if (alive() && std::exchange(is_fading_out_, false)) set_covered(true);
}

Ref<View> find_view(std::string_view category, std::string_view name) {
  // The first match counts, whether it is shown or not.
  for (auto& view : instances<View>())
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
// Lists the views from back to front, so the last one is in front. Only those the walk reaches are
// included: the view's node needs a Rect, and no covered group or disabled canvas may lie above
// it.
std::vector<Ref<View>> open_views(std::string_view category) {
  struct OpenViewSearch : InterfaceWalk {
    std::string_view category;
    std::vector<Ref<View>> views;
    void element(Node&, const std::vector<Component*>& components, InheritedState&) override {
      for (Component* c : components)
        if (auto* view = detail::as<View>(c); view && view->category == category && view->is_shown())
          views.push_back(view);
    }
  } search;
  search.category = category;
  // Saves the walk through the whole interface when no view of this category is open.
  if (std::ranges::any_of(instances<View>(),
                          [&](auto& one) { return one && one->category == category && one->is_shown(); }))
    search.run();
  return search.views;
}

// ---- what lies above all scenes

Ref<Node> interface_layer(Layer layer) {
  // Indexed by the value of Layer, so both must keep the same sequence.
  static constexpr const char* names[] = {"PopUps", "Toasts", "Blockers"};
  const char* name = names[int(layer)];
  auto& root = World::current().root;
  // A layer is made when first asked for and found by its name afterwards.
  if (auto existing = root->find(name)) return existing;
  auto layer_node = spawn(name, root.get());
  auto rect = layer_node->add<Rect>();
  rect->anchor({{0, 0}, {1, 1}});
  rect->pivot({0, 0});
  auto canvas = layer_node->add<Canvas>();
  // Canvases are sorted by depth first, so the layers lie above those with less than 1000. Among
  // themselves the order decides: 1 for "PopUps", 2 for "Toasts" and 3 for "Blockers".
  canvas->depth = 1000;
  canvas->order = 1 + int(layer);
  return layer_node;
}

namespace {
struct PopUps : Object {
  struct Queued {
    std::string name;
    std::function<void(const Ref<Node>&)> on_opened;
  };
  std::deque<Queued> queued;
  std::vector<Ref<Node>> open;  // wherever they are in the tree by now
  void open_next() {
    std::erase_if(open, [](auto& pop_up) { return !pop_up; });
    // Pop-ups opened directly are in `open` too, so they also hold back the queue.
    if (queued.empty() || !open.empty()) return;
    // Taken out of the queue before it is opened, because on_opened may queue further pop-ups. If
    // opening fails, the entry is dropped, and the next one gets its turn at the next layout.
    auto next = std::move(queued.front());
    queued.pop_front();
    auto opened = open_pop_up(next.name);
    if (opened && next.on_opened) next.on_opened(opened);
  }
};
Ref<PopUps> pop_ups;
const bool joined = World::on_create([](World& world) {
  delete pop_ups.get();
  pop_ups = new PopUps;
  // The queue advances during layout, so a pop-up queued now opens there and not inside the
  // caller.
  world.layout += {pop_ups, &PopUps::open_next};
});
std::string file_of(std::string_view pop_up) { return "views/popups/" + std::string(pop_up); }
bool has_file(std::string_view pop_up) {
  const bool found = read_whole_file(installed_path("data/" + file_of(pop_up) + ".xml")).has_value();
  if (!found) log(Level::error, "There is no pop-up '" + std::string(pop_up) + "'");
  return found;
}
}  // namespace

// Opens at once, whatever else is open or queued. Returns null if the file is missing or can't be
// instantiated.
Ref<Node> open_pop_up(std::string_view name) {
  if (!has_file(name)) return {};
  auto opened = instantiate(file_of(name), interface_layer(Layer::pop_ups));
  if (!opened) return {};
  // find_pop_up() and close_pop_up() compare this name, so it must be the one the caller used.
  opened->name = name;
  pop_ups->open.push_back(opened);
  return opened;
}
bool queue_pop_up(std::string_view name, std::function<void(const Ref<Node>&)> on_opened) {
  // Checked now, so the caller learns of a wrong name at once. True means queued, not yet opened.
  if (!has_file(name)) return false;
  pop_ups->queued.push_back({std::string(name), std::move(on_opened)});
  return true;
}
bool unqueue_pop_up(std::string_view name) {
  // Removes all waiting entries of that name; one that is already open stays.
  return std::erase_if(pop_ups->queued, [&](auto& one) { return one.name == name; }) > 0;
}
Ref<Node> find_pop_up(std::string_view name) {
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
  if (auto open = find_pop_up(name)) open->destroy();
}

void close_pop_ups_except(std::initializer_list<std::string_view> names) {
  const auto is_kept = [&](const std::string& name) { return std::ranges::find(names, name) != names.end(); };
  std::erase_if(pop_ups->queued, [&](auto& one) { return !is_kept(one.name); });
  // Goes through a copy, because destroying a pop-up may run code that opens or closes others and
  // so changes the list.
  for (auto& open : std::vector(pop_ups->open))
    if (open && !is_kept(open->name)) open->destroy_now();
}
void close_all_pop_ups() { close_pop_ups_except({}); }

namespace {
struct OccupiedAreas
    : InterfaceWalk {  // what a message across the screen would cover: buttons, fields, words and pictures
  const Rect& message;
  Ref<Node> messages = interface_layer(Layer::toasts);
  using Heights = std::vector<std::pair<float, float>>;
  Heights heights, touched_heights;  // only those of buttons and fields
  bool touch_anywhere = false;  // a touch anywhere does something, as in a show or a panel that lies open over a screen
  explicit OccupiedAreas(const Rect& message) : message(message) {}

  // Messages don't count as obstacles, or each would try to avoid itself and the others.
  bool canvas(const Canvas& canvas) override { return !canvas.in_world && &canvas.node() != messages.get(); }
  void element(Node&, const std::vector<Component*>& components, InheritedState& state) override {
    const Rect* rect = nullptr;
    bool is_occupied = false, is_opaque = false, is_button = false, is_field = false;
    for (Component* c : components) {
      if (auto* r = detail::as<Rect>(c)) rect = r;
      if (!c->is_enabled()) continue;
      if (auto* label = detail::as<Label>(c)) is_occupied |= !label->text.empty() && label->color.a > 0;
      if (auto* picture = detail::as<Picture>(c)) {
        is_opaque |= picture->touchable && picture->color.a > 0.4f;
        is_occupied |= (picture->keeps_shape || picture->texture) && picture->color.a > 0.4f;
      }
      is_button |= detail::as<Button>(c) != nullptr;
      is_field |= detail::as<TextField>(c) != nullptr;
      is_occupied |= is_button || is_field;
    }
    const Vector2 low = rect->point({0, 0}), high = rect->point({1, 1}), middle = rect->center();
    // Only the height is compared. On a canvas 1920 high, the element must begin below 1 and end
    // above 1919.
    const bool whole_screen = low.y < 1 && high.y > canvas_size().y - 1;
    // The walk goes from back to front, so an opaque picture over the whole screen hides all that
    // was collected before it.
    if (is_opaque && whole_screen && state.alpha > 0.9f) {
      heights.clear();
      touched_heights.clear();
      touch_anywhere = false;
    }
    touch_anywhere |= is_button && whole_screen && state.touchable;
    // Judged by the middle of the element: a list row scrolled out of its mask covers nothing that
    // the player can see.
    if (state.clipped && (middle.y < state.clip_from.y || middle.y > state.clip_to.y)) return;
    for (Component* c : components)
      if (detail::as<Mask>(c)) {
        // Set after the check above, so a mask is judged by the area around it, and its own area
        // applies to its children.
        state.clipped = true;
        state.clip_from = low;
        state.clip_to = high;
      }
    constexpr float min_overlap = 8;
    const bool is_beside =
        high.x < message.point({0, 0}).x + min_overlap || low.x > message.point({1, 1}).x - min_overlap;
    // A background as high as the screen is left out, because with it no height would ever be
    // free.
    if (!is_occupied || whole_screen || is_beside || state.alpha <= 0.1f) return;
    heights.emplace_back(low.y, high.y);
    if (is_button || is_field) touched_heights.emplace_back(low.y, high.y);
  }
};
struct Place {
  float height;
  bool free;
};
// Takes its usual place if that is free, otherwise its present one, otherwise the lowest free one. If no place is free,
// it covers words or pictures rather than buttons and fields, and as little as possible. Players look at the upper part
// of the screen.
Place find_place(const Rect& message) {
  OccupiedAreas occupied(message);
  occupied.run();
  // `low` is the lower edge relative to the position, so low + y is the lower edge when the
  // message stands at y.
  const float current_y = message.at().y, low = message.point({0, 0}).y - current_y, size = message.size().y;
  std::vector<float> places{message.initial_position().y, current_y};
  // With a canvas 1920 high the top edge must stay below 1152. A message 100 high with `low` -50
  // and a usual place of 300 tries 300, 310 and so on up to 1100.
  for (float y = places.front(); low + y + size < canvas_size().y * 0.6f; y += 10) places.push_back(y);
  const auto hidden_height = [&](const OccupiedAreas::Heights& areas, float y) {
    constexpr float margin = 12;
    float sum = 0;
    for (const auto& [from, to] : areas)
      sum += std::max(0.f, std::min(to, low + y + size + margin) - std::max(from, low + y - margin));
    return sum;
  };
  const auto best_place = [&](const OccupiedAreas::Heights& areas) {
    // Among equals min_element returns the first, so the sequence in `places` is the order of
    // preference.
    return *std::ranges::min_element(places, {}, [&](float y) { return hidden_height(areas, y); });
  };
  const float place = best_place(occupied.heights);
  if (hidden_height(occupied.heights, place) == 0) return {place, !occupied.touch_anywhere};
  return {best_place(occupied.touched_heights), false};
}

// The newest message stands at this height, and each older one above the next.
void stack_toasts(const Ref<Node>& layer, float height, double seconds) {
  const auto& toasts = layer->children();
  // The newest is the last child, so the loop runs backwards. From 300 the messages stand at 300,
  // 420, 540 and so on.
  for (auto toast = toasts.rbegin(); toast != toasts.rend(); ++toast, height += 120)
    slide_y((*toast)->get<Rect>(), height, seconds).real_time();
}

// Not done by a tween: the end of a match kills all tweens, and the message would stay forever.
Task<> move_and_remove(Ref<Node> message, RealTime duration) {
  const Ref<Node> layer = message->parent();
  const RealTime started_at = now().real, ends_at = started_at + duration;
  // A message of 5 seconds may go after 1.5 if its place is no longer free; one of 2 seconds stays
  // for its full time.
  const RealTime min_duration = duration > 3s ? RealTime(1500ms) : duration;  // a short one stays to its end
  bool was_free = false;
  for (; now().real < ends_at; co_await delay(std::min(ends_at - now().real, RealTime(150ms)))) {
    // What opens together with a message appears a moment later.
    if (!message) co_return;
    if (layer->children().back() != message) {  // the newest one moves them all, and goes first
      was_free = true;
      continue;
    }
    const auto [height, free] = find_place(*message->get<Rect>());
    // Leaves early only if it has had a free place before. A message that had none from the start
    // stays until its time is up.
    if (was_free && !free && now().real > started_at + min_duration) break;  // the player has gone on to something else
    was_free |= free;
    if (height != message->get<Rect>()->at().y) stack_toasts(layer, height, 0.12);
  }
  if (message) fade_to(message->get<Group>(), 0, 0.3).real_time();
  co_await delay(300ms);
  // Checked again, because the message may have been removed during the fade.
  if (message) message->destroy();
}
}  // namespace

void show_toast(std::string text, double seconds) {
  auto layer = interface_layer(Layer::toasts);
  // A repeated text adds no second message, and doesn't prolong the first.
  for (auto& older : layer->children())
    // That text is still shown.
    if (auto labels = older->get_all<Label>(); !labels.empty() && labels.front()->text == text) return;
  auto message = instantiate("views/toast", layer);
  if (!message) return;
  auto labels = message->get_all<Label>();
  if (!labels.empty()) labels.front()->text = std::move(text);
  const auto rect = message->get<Rect>();
  // Set directly, so the new message appears in its place while the older ones slide up.
  rect->y(find_place(*rect).height);
  stack_toasts(layer, rect->at().y, 0.15);  // makes room
  auto group = message->get<Group>();
  if (!group) group = message->add<Group>();
  group->alpha = 0;
  // Touches go through the message to what lies behind it.
  group->touchable = false;
  fade_to(group, 1, 0.15).real_time();
  // The fade-in is added on top: 2 seconds become 2.15.
  move_and_remove(message, std::chrono::duration_cast<RealTime>(std::chrono::duration<double>(0.15 + seconds)));
}

void remove_toasts() {
  // A copy, so that removing messages can't disturb the loop over the layer's children.
  for (auto& one : std::vector(interface_layer(Layer::toasts)->children())) one->destroy();
}

}  // namespace rt
