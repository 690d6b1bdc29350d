// Arranges the children of rows and grids in every frame. This also happens without a window, because scripts touch
// them.
#include <functional>
#include <map>

#include "engine/render/roll.hpp"
#include "engine/runtime/world.hpp"
#include "engine/ui/widgets.hpp"

namespace rt {

SCENE_FIELDS(Row, down, gap, start, end, place, hugs)
SCENE_FIELDS(Grid, columns, cell, gap, margin, hugs, place)

namespace {
struct Item {
  Rect* rect;
  Vector2 size;
};
std::vector<Item> in_order(Node& node) {
  std::vector<Item> all;
  for (auto& child : node.children())
    if (auto rect = child->shown() ? child->get<Rect>() : Ref<Rect>(); rect && !rect->free)
      all.push_back({rect.get(), rect->size()});
  return all;
}
// Puts the middle of an element at a point relative to its parent's lower left.
void put(const Item& item, Vector2 parents_pivot, Vector2 middle) {
  const Vector2 at = middle - parents_pivot + (item.rect->pivot() - Vector2{0.5f, 0.5f}) * item.size;
  item.rect->node().local.position.x = at.x, item.rect->node().local.position.y = at.y;
}
float first(Place place, float room) { return place == Place::start ? 0 : place == Place::end ? room : room / 2; }
}  // namespace

void Row::created() { enrol(this); }
void Grid::created() { enrol(this); }

void Row::arrange() {
  auto all = in_order(node());
  const auto along = [&](Vector2 size) { return down ? size.y : size.x; };
  float length = start + end + gap * float(std::max<std::size_t>(all.size(), 1) - 1);
  for (auto& item : all) length += along(item.size);
  Vector2 size = rect().size();
  if (hugs && along(size) != length) {
    (down ? size.y : size.x) = length;
    rect().size(size);
    for (auto& item : all) item.size = item.rect->size();
  }
  const Vector2 pivot = rect().pivot() * size;
  float at = first(place, along(size) - length) + start;
  for (auto& item : all) {
    const float middle = at + along(item.size) / 2;
    put(item, pivot, down ? Vector2{size.x / 2, size.y - middle} : Vector2{middle, size.y / 2});
    at += along(item.size) + gap;
  }
}

// Without a number of columns there are as many as fit, spread over the whole width.
void Grid::arrange() {
  const auto all = in_order(node());
  Vector2 size = rect().size(), gap = this->gap;
  int columns = this->columns;
  if (!columns) {
    columns = std::max(1, int((size.x + gap.x + 0.5f) / (cell.x + gap.x)));  // a width may have been rounded down
    if (columns > 1) gap.x = (size.x - float(columns) * cell.x) / float(columns - 1);
  }
  const int rows = (int(all.size()) + columns - 1) / columns;
  if (hugs) {
    size.y = 2 * margin + float(rows) * cell.y + gap.y * float(std::max(rows - 1, 0));
    rect().size(size);
  }
  const Vector2 pivot = rect().pivot() * size;
  for (int i = 0; i < int(all.size()); ++i) {
    const int row = i / columns, in_row = std::min(columns, int(all.size()) - row * columns);
    const float length = float(in_row) * cell.x + gap.x * float(in_row - 1);
    all[std::size_t(i)].rect->size(cell);
    put({all[std::size_t(i)].rect, cell}, pivot,
        {first(place, size.x - length) + float(i % columns) * (cell.x + gap.x) + cell.x / 2,
         size.y - margin - float(row) * (cell.y + gap.y) - cell.y / 2});
  }
}

// ---- all of them, the outer ones first

namespace {
struct Layout : Object {
  static int depth(const Component& c) {
    int above = 0;
    for (auto node = c.node().parent(); node; node = node->parent()) ++above;
    return above;
  }
  void run() {
    std::multimap<int, std::function<void()>> outer_first;
    const auto add = [&](const auto& all) {
      for (auto& one : all)
        if (one && one->enabled_now()) outer_first.emplace(depth(*one), [&] { one->arrange(); });
    };
    add(roll<Row>()), add(roll<Grid>());
    for (auto& [depth, arrange] : outer_first) arrange();
  }
};
Ref<Layout> layout;
const bool joined = World::with_each([](World& world) {
  delete layout.get();
  layout = new Layout;
  world.layout += {layout, &Layout::run};
});
}  // namespace

}  // namespace rt
