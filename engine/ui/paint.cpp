// Fills the renderer's list with what the interface shows.
#include "engine/render/interface_list.hpp"
#include "engine/runtime/world.hpp"
#include "engine/ui/interface.hpp"
#include "engine/ui/text_layout.hpp"

namespace rt {

namespace {

struct Area {
  Vector2 from, to;
};

}  // namespace

struct InterfacePainter : InterfaceWalk {
  InterfaceList& list;
  float depth = 0;
  int place = -1;  // of a canvas in the world; -1: on the screen
  explicit InterfacePainter(InterfaceList& list) : list(list) {}

  bool canvas(const Canvas& canvas) override {
    depth = canvas.depth, place = -1;
    if (canvas.in_world) place = int(list.places.size()), list.places.push_back(canvas.node().matrix());
    return true;
  }

  void element(Node& node, const std::vector<Component*>& components, Seen& seen) override {
    Rect* rect = nullptr;
    for (Component* c : components)
      if (auto* r = detail::as<Rect>(c)) rect = r;
    Vector2 size = rect->size(), from = -(rect->pivot() * size);
    Area area{from, from + size};
    const bool cell = std::exchange(seen.cell, false), row = std::exchange(seen.row, &node == seen.list);
    if (cell && clipped_away({area.from - size, area.to + size}, seen)) return void(seen.away = true);
    if (seen.list && (cell || row)) seen.alpha *= as_far_as_it_peeks(area, seen);
    // First, because the button's own picture shrinks and fades, too, wherever the file names it.
    for (Component* c : components)
      if (auto* button = detail::as<Button>(c); button && c->enabled_now()) press(*button, area, seen);
    for (Component* c : components)
      if (c->enabled_now()) show(c, area, seen);
    if (seen.touchable && place < 0 && std::ranges::any_of(components, takes_touches)) {
      const auto [from, to] = window(area, seen);
      list.touched.push_back({&node, from, to});
    }
  }

  void show(Component* c, Area area, Seen& seen) {
    if (detail::as<Mask>(c)) clip(area, seen);
    if (detail::as<Grid>(c)) seen.cell = true;
    if (auto* scroll = detail::as<Scroll>(c); scroll && !scroll->horizontal && scroll->content)
      seen.list = &scroll->content->node(), fade(*scroll, seen);
    if (seen.alpha <= 0) return;
    if (auto* picture = detail::as<Picture>(c)) {
      if (!clipped_away(area, seen)) paint(*picture, area, seen);
    } else if (auto* label = detail::as<Label>(c)) {
      const Vector2 around{label->size, label->size};  // for outline and shadow
      if (!label->fits || !clipped_away({area.from - around, area.to + around}, seen)) write(*label, area, seen);
    } else if (auto* blur = detail::as<Blur>(c)) {
      for (int i = 0; i < blur->passes; ++i) {
        auto& softened = list.commands.emplace_back();
        softened.blur = true, softened.depth = depth;
      }
    } else if (auto* snapshot = detail::as<Snapshot>(c); snapshot && snapshot->into) {
      auto& kept = list.commands.emplace_back();
      kept.keep = true, kept.depth = depth, kept.texture = snapshot->into;
    }
  }

  static void press(Button& button, Area area, Seen& seen) {
    float to = button.down_ && button.usable && button.shrinks ? 1 : 0;
    button.pressed_ += std::clamp(to - button.pressed_, -0.2f, 0.34f);
    if (!button.usable) seen.grey = 1;
    if (button.pressed_ <= 0) return;
    float scale = 1 - 0.07f * button.pressed_;
    Vector2 middle = (area.from + area.to) * 0.5f * (1 - scale);
    seen.place = seen.place * Placement{{middle.x, middle.y, 0}, {}, {scale, scale, 1}}.matrix();
  }
  // The upright rectangle around an area that may be rotated.
  static Area surroundings(Area area, const Seen& seen) {
    const Vector3 a = seen.place.point({area.from.x, area.from.y, 0}),
                  b = seen.place.point({area.to.x, area.from.y, 0}), c = seen.place.point({area.to.x, area.to.y, 0}),
                  d = seen.place.point({area.from.x, area.to.y, 0});
    return {{std::min({a.x, b.x, c.x, d.x}), std::min({a.y, b.y, c.y, d.y})},
            {std::max({a.x, b.x, c.x, d.x}), std::max({a.y, b.y, c.y, d.y})}};
  }
  // Most of a long list is outside its window.
  static bool clipped_away(Area area, const Seen& seen) {
    if (!seen.clipped) return false;
    const auto [from, to] = surroundings(area, seen);
    return to.y < seen.clip_from.y || from.y > seen.clip_to.y || to.x < seen.clip_from.x || from.x > seen.clip_to.x;
  }
  // A list may come to rest anywhere. A sliver of a row at its edge is hidden, and a larger part fades in.
  static float as_far_as_it_peeks(Area area, const Seen& seen) {
    const float low = seen.place.point({area.from.x, area.from.y, 0}).y,
                high = seen.place.point({area.to.x, area.to.y, 0}).y, height = high - low;
    constexpr float no_row = 30;  // smaller ones only keep a place free
    const float shown = std::min(high, seen.clip_to.y) - std::max(low, seen.clip_from.y);
    if (!seen.clipped || height < no_row || shown >= height) return 1;
    const float whole = std::min(height, (seen.clip_to.y - seen.clip_from.y) / 4);
    return std::clamp((shown / whole - 0.25f) / 0.2f, 0.0f, 1.0f);
  }
  static Area window(Area area, const Seen& seen) {  // the part of those surroundings that isn't clipped
    auto [from, to] = surroundings(area, seen);
    if (seen.clipped) {
      from = {std::max(from.x, seen.clip_from.x), std::max(from.y, seen.clip_from.y)};
      to = {std::min(to.x, seen.clip_to.x), std::min(to.y, seen.clip_to.y)};
    }
    return {from, to};
  }
  static void clip(Area area, Seen& seen) {
    const auto [from, to] = window(area, seen);
    seen.clipped = true, seen.clip_from = from, seen.clip_to = {std::max(from.x, to.x), std::max(from.y, to.y)};
  }
  // Fades a list out at an edge where it continues.
  static void fade(const Scroll& list, Seen& seen) {
    if (!seen.clipped) return;
    const float low = seen.clip_from.y, high = seen.clip_to.y, most = std::min((high - low) / 12, 64.f);
    const float below = std::clamp(low - list.content->point({0, 0}).y, 0.f, most),
                above = std::clamp(list.content->point({1, 1}).y - high, 0.f, most);
    std::ranges::copy(std::initializer_list<float>{low, below, high, above}, seen.fades);
  }

  // ---- shapes

  InterfaceCommand& command(const TexturePtr& texture, const Seen& seen, bool shape) {
    float clip[4] = {seen.clip_from.x, seen.clip_from.y, seen.clip_to.x, seen.clip_to.y};
    if (!list.commands.empty()) {
      auto& last = list.commands.back();
      if (last.texture == texture && last.clipped == seen.clipped && last.depth == depth && last.place == place &&
          last.grey == seen.grey && last.shape == shape && !last.blur && !last.keep &&
          (!seen.clipped || std::equal(clip, clip + 4, last.clip)) && std::ranges::equal(seen.fades, last.fades))
        return last;
    }
    auto& made = list.commands.emplace_back();
    made.texture = texture, made.first = std::uint32_t(list.indices.size()), made.clipped = seen.clipped;
    made.depth = depth, made.place = place, made.grey = seen.grey, made.shape = shape;
    std::copy(clip, clip + 4, made.clip);
    std::ranges::copy(seen.fades, made.fades);
    return made;
  }
  void triangle(InterfaceCommand& to, std::uint32_t a, std::uint32_t b, std::uint32_t c) {
    list.indices.insert(list.indices.end(), {a, b, c});
    to.count += 3;
  }
  std::uint32_t vertex(const Seen& seen, Vector2 at, Vector2 in_picture, std::uint32_t color, float edge = 0) {
    Vector3 there = seen.place.point({at.x, at.y, 0});
    list.vertices.push_back({there.x, there.y, in_picture.x, in_picture.y, color, edge});
    return std::uint32_t(list.vertices.size() - 1);
  }
  void quad(InterfaceCommand& to, const Seen& seen, Area area, Area in_picture, std::uint32_t color, float edge = 0) {
    auto a = vertex(seen, area.from, in_picture.from, color, edge);
    auto b = vertex(seen, {area.to.x, area.from.y}, {in_picture.to.x, in_picture.from.y}, color, edge);
    auto c = vertex(seen, area.to, in_picture.to, color, edge);
    auto d = vertex(seen, {area.from.x, area.to.y}, {in_picture.from.x, in_picture.to.y}, color, edge);
    triangle(to, a, b, c), triangle(to, a, c, d);
  }

  // ---- pictures

  static Area filled(const Picture& picture, Area area) {
    float fill = std::clamp(picture.fill, 0.f, 1.f);
    Vector2 size = area.to - area.from;
    switch (picture.fill_from) {
      case FillFrom::left:
        area.to.x = area.from.x + size.x * fill;
        break;
      case FillFrom::right:
        area.from.x = area.to.x - size.x * fill;
        break;
      case FillFrom::bottom:
        area.to.y = area.from.y + size.y * fill;
        break;
      case FillFrom::top:
        area.from.y = area.to.y - size.y * fill;
        break;
      default:
        break;
    }
    return area;
  }

  void paint(const Picture& picture, Area area, const Seen& seen) {
    float alpha = picture.color.a * seen.alpha;
    if (alpha <= 0 || area.to.x <= area.from.x || area.to.y <= area.from.y) return;
    // No size yet, so its picture needn't be loaded.
    if (length(seen.place.right) <= 0 || length(seen.place.up) <= 0) return;
    TexturePtr shown = picture.texture;
    if (!shown && !picture.picture.empty()) {
      const auto read = words_in_pictures.find(picture.picture);
      shown = texture(read == words_in_pictures.end() ? picture.picture : read->second);
    }
    std::uint32_t color = packed(picture.color.with_alpha(alpha));
    if (picture.keeps_shape && shown && shown->width && shown->height) {
      Vector2 room = area.to - area.from, middle = (area.from + area.to) * 0.5f;
      float scale = std::min(room.x / float(shown->width), room.y / float(shown->height));
      Vector2 half = Vector2{float(shown->width), float(shown->height)} * (scale / 2);
      area = {middle - half, middle + half};
    }
    const bool in_circle = picture.fill_from == FillFrom::circle || picture.round;
    auto& to = command(shown, seen, picture.silhouette && !in_circle);
    if (in_circle) return sector(to, picture, area, seen, color);
    Area visible = filled(picture, area);
    if (picture.texture || !shown || !shown->width || !shown->border)
      return part(to, picture, seen, area, {{0, 1}, {1, 0}}, visible, color);
    const auto& border = *shown->border;
    Vector2 size = area.to - area.from, pixels{float(shown->width), float(shown->height)};
    // A lower element shrinks the picture; a narrow one leaves out some of its middle.
    float fits = std::min({1.f, size.x / (border.left + border.right), size.y / pixels.y});
    float spare = std::max(0.f, (pixels.x - size.x / fits) / pixels.x / 2);
    float x[4] = {area.from.x, area.from.x + border.left * fits, area.to.x - border.right * fits, area.to.x};
    float y[4] = {area.from.y, area.from.y + border.bottom * fits, area.to.y - border.top * fits, area.to.y};
    float u[4] = {0, border.left / pixels.x, 1 - border.right / pixels.x, 1};
    float v[4] = {1, 1 - border.bottom / pixels.y, border.top / pixels.y, 0};
    for (int i = 0; i < 3; ++i)
      for (int k = 0; k < 3; ++k) {
        float cut = i == 1 ? spare : 0;
        part(to, picture, seen, {{x[i], y[k]}, {x[i + 1], y[k + 1]}}, {{u[i] + cut, v[k]}, {u[i + 1] - cut, v[k + 1]}},
             visible, color);
      }
  }

  // Draws the visible part of the area, with the matching part of the picture.
  void part(InterfaceCommand& to, const Picture& picture, const Seen& seen, Area area, Area in_picture, Area visible,
            std::uint32_t color) {
    Area cut{{std::max(area.from.x, visible.from.x), std::max(area.from.y, visible.from.y)},
             {std::min(area.to.x, visible.to.x), std::min(area.to.y, visible.to.y)}};
    if (cut.from.x >= cut.to.x || cut.from.y >= cut.to.y) return;
    auto inside = [&](Vector2 at) {
      Vector2 part = at - area.from, size = area.to - area.from;
      return in_picture.from + (in_picture.to - in_picture.from) * Vector2{part.x / size.x, part.y / size.y} +
             picture.scroll;
    };
    quad(to, seen, cut, {inside(cut.from), inside(cut.to)}, color, picture.silhouette ? 0.5f : 0);
    const bool turned = std::abs(seen.place.right.y) > 1e-3f * std::abs(seen.place.right.x);
    if (turned && !picture.silhouette && place < 0)  // for a canvas in the world, the size of a pixel isn't known
      soften(to, seen, cut, visible, inside, color, packed(picture.color.with_alpha(0)));
  }

  // Rotated pictures fade over a pixel at their outer edges, which would be jagged otherwise.
  template <typename Inside>
  void soften(InterfaceCommand& to, const Seen& seen, Area part, Area whole, const Inside& inside, std::uint32_t color,
              std::uint32_t faded) {
    const float unit = distance(seen.place.point({1, 0, 0}), seen.place.point({0, 0, 0}));
    if (unit <= 0) return;
    const float soft = 1.2f / (unit * canvas_scale());
    const Vector2 a = part.from, b{part.to.x, part.from.y}, c = part.to, d{part.from.x, part.to.y};
    const auto edge = [&](Vector2 from, Vector2 until, Vector2 out) {
      const auto first = vertex(seen, from, inside(from), color), second = vertex(seen, until, inside(until), color),
                 third = vertex(seen, until + out, inside(until), faded),
                 fourth = vertex(seen, from + out, inside(from), faded);
      triangle(to, first, second, third), triangle(to, first, third, fourth);
    };
    if (part.from.y <= whole.from.y) edge(a, b, {0, -soft});
    if (part.to.x >= whole.to.x) edge(b, c, {soft, 0});
    if (part.to.y >= whole.to.y) edge(c, d, {0, soft});
    if (part.from.x <= whole.from.x) edge(d, a, {-soft, 0});
  }

  void sector(InterfaceCommand& to, const Picture& picture, Area area, const Seen& seen, std::uint32_t color) {
    constexpr int pieces = 48;
    float fill = picture.fill_from == FillFrom::circle ? std::clamp(picture.fill, 0.f, 1.f) : 1;
    if (fill <= 0) return;
    Vector2 half = (area.to - area.from) * 0.5f, middle = area.from + half;
    // A round edge fades over about a pixel, or it would be jagged.
    const float unit = distance(seen.place.point({1, 0, 0}), seen.place.point({0, 0, 0}));
    const float soft = picture.round && unit > 0 && place < 0 ? 0.8f / unit : 0;
    const std::uint32_t faded = packed(picture.color.with_alpha(0));
    struct Corner {
      std::uint32_t inner, outer;
    };
    auto corner = [&](float turn) -> Corner {  // clockwise from the top, to the edge of the square or circle
      Vector2 way{sine(turn * 360), cosine(turn * 360)};
      float reach = picture.round ? 1 : 1 / std::max(std::abs(way.x), std::abs(way.y));
      const Vector2 edge = way * reach, in_picture = Vector2{0.5f + edge.x / 2, 0.5f - edge.y / 2} + picture.scroll;
      const auto inner = vertex(seen, middle + edge * half - way * soft, in_picture, color);
      return {inner, soft > 0 ? vertex(seen, middle + edge * half + way * soft, in_picture, faded) : inner};
    };
    auto center = vertex(seen, middle, Vector2{0.5f, 0.5f} + picture.scroll, color);
    int count = std::max(1, int(std::ceil(fill * pieces)));
    auto last = corner(0);
    for (int i = 1; i <= count; ++i) {
      auto next = corner(std::min(float(i) / pieces, fill));
      triangle(to, center, last.inner, next.inner);
      if (soft > 0) triangle(to, last.inner, last.outer, next.outer), triangle(to, last.inner, next.outer, next.inner);
      last = next;
    }
  }

  // ---- texts

  void write(const Label& label, Area area, const Seen& seen) {
    if (label.text.empty() || label.color.a * seen.alpha <= 0) return;
    Vector2 room = area.to - area.from;
    float size = label.size;
    auto text = lay_out_in(room, label, size);
    Vector2 left = room - text.size;
    Vector2 origin{area.from.x + left.x * (label.align == Align::left    ? 0
                                           : label.align == Align::right ? 1
                                                                         : 0.5f),
                   area.to.y - left.y * (label.upright == Upright::top      ? 0
                                         : label.upright == Upright::bottom ? 1
                                                                            : 0.5f)};
    Font& drawn = font(label.font);
    for (auto& letter : text.letters) drawn.draw(*letter.glyph);
    auto& to = command(drawn.atlas(), seen, true);
    auto letters = [&](float edge, Vector2 shift, const Color* color) {
      for (auto& letter : text.letters) {
        auto& glyph = *letter.glyph;
        if (glyph.low == glyph.high) continue;
        Vector2 pen = origin + Vector2{letter.x, letter.y} + shift;
        Color shown = color ? *color : letter.color;
        float alpha = letter.color.a * seen.alpha;
        // Outlines overlap each other, which shows when they are translucent. So they fade first.
        shown.a = color ? color->a * alpha * alpha * alpha : alpha;
        quad(to, seen, {pen + glyph.low * letter.size, pen + glyph.high * letter.size},
             {glyph.picture_low, glyph.picture_high}, packed(shown), edge);
      }
    };
    if (label.outline_width > 0) {
      float edge = 0.5f - std::min(label.outline_width, 0.24f) / Font::outline_unit;
      if (label.shadow > 0) letters(edge, {0, -label.shadow * size}, &label.outline);
      letters(edge, {}, &label.outline);
    }
    letters(0.5f, {}, nullptr);
  }
};

namespace {

const bool joined = World::with_each([](World&) {
  fill_interface = [](InterfaceList& list) {
    list.frame = now().frame, list.canvas = canvas_size();
    InterfacePainter(list).run();
  };
});

}  // namespace
}  // namespace rt
