// Fills the renderer's list with what the interface shows.
#include "engine/render/interface_list.hpp"
#include "engine/runtime/world.hpp"
#include "engine/ui/interface.hpp"
#include "engine/ui/text_layout.hpp"

namespace rt {

namespace {

// In the element's own units with its pivot at (0, 0), except where bounds_of() and
// visible_bounds() have turned it into interface space.
struct Area {
  Vector2 from, to;
};

}  // namespace

// Turns each visited element into vertices, indices and commands, appended in drawing order.
// Points are transformed before they are stored, so a command holds only what its triangles share:
// texture, clip, depth, greyness and fades. depth and canvas_index belong to the canvas being
// visited, the InheritedState to the element and what is below it.
struct InterfacePainter : InterfaceWalk {
  InterfaceList& list;
  float depth = 0;
  int canvas_index = -1;  // of a canvas in the world; -1: on the screen
  explicit InterfacePainter(InterfaceList& list) : list(list) {}

  bool canvas(const Canvas& canvas) override {
    depth = canvas.depth;
    canvas_index = -1;
    if (canvas.in_world) {
      // Taken before the push, so it is the index of the matrix added next.
      canvas_index = int(list.canvas_matrices.size());
      list.canvas_matrices.push_back(canvas.node().matrix());
    }
    return true;
  }

  void element(Node& node, const std::vector<Component*>& components, InheritedState& state) override {
    Rect* rect = nullptr;
    for (Component* c : components)
      if (auto* r = detail::as<Rect>(c)) rect = r;
    // The pivot is the origin: a size of 200 x 100 with a pivot of (0.5, 0.5) runs from (-100,
    // -50) to (100, 50).
    Vector2 size = rect->size(), from = -(rect->pivot() * size);
    Area area{from, from + size};
    // Reads what the parent left for this element and at once sets what its children inherit. They
    // are rows only if this node is the list's content; they are grid cells only if draw() finds a
    // Grid here.
    const bool is_cell = std::exchange(state.is_grid_cell, false),
               is_row = std::exchange(state.is_list_row, &node == state.list);
    // The cell is widened by its own size on each side, since its content may reach beyond it. One
    // of 100 x 100 is skipped once the 300 x 300 around it is out of view, and everything below it
    // is skipped, too.
    if (is_cell && is_clipped_away({area.from - size, area.to + size}, state)) {
      state.skips_children = true;
      return;
    }
    if (state.list && (is_cell || is_row)) state.alpha *= edge_visibility(area, state);
    // First, because the button's own picture shrinks and fades, too, wherever the file names it.
    for (Component* c : components)
      if (auto* button = detail::as<Button>(c); button && c->is_enabled()) shrink_pressed(*button, area, state);
    // The order of the components matters, because draw() changes the state: a Mask clips those
    // after it, and a Scroll fades its edges only if a clip is already set.
    for (Component* c : components)
      if (c->is_enabled()) draw(c, area, state);
    // Alpha plays no part here, so a fully transparent element still takes touches. The bounds
    // include the shrinking of a pressed button and the element's own Mask. Outside the clip they
    // are inverted, with lower above upper, and contain no point.
    if (state.touchable && canvas_index < 0 && std::ranges::any_of(components, takes_touches)) {
      const auto [lower, upper] = visible_bounds(area, state);
      list.touch_areas.push_back({&node, lower, upper});
    }
  }

  void draw(Component* c, Area area, InheritedState& state) {
    if (auto* mask = detail::as<Mask>(c))
      clip({area.from, {std::lerp(area.from.x, area.to.x, mask->shown), area.to.y}}, state);
    if (detail::as<Grid>(c)) state.is_grid_cell = true;
    // Only upright lists get hidden rows and faded edges; edge_visibility() and fade_list_edges()
    // look at heights alone.
    if (auto* scroll = detail::as<Scroll>(c); scroll && !scroll->horizontal && scroll->content) {
      state.list = &scroll->content->node();
      fade_list_edges(*scroll, state);
    }
    // Mask, Grid and Scroll come before this test, because they draw nothing themselves but change
    // the state for what is below.
    if (state.alpha <= 0) return;
    if (auto* picture = detail::as<Picture>(c)) {
      if (!is_clipped_away(area, state)) draw_picture(*picture, area, state);
    } else if (auto* label = detail::as<Label>(c)) {
      const Vector2 margin{label->size, label->size};  // for outline and shadow
      // Only a label that fits is sure to stay near its area. The text of another may run far past
      // it, so it is drawn even when the area itself is out of view.
      if (!label->fits || !is_clipped_away({area.from - margin, area.to + margin}, state))
        draw_label(*label, area, state);
    } else if (auto* blur = detail::as<Blur>(c)) {
      // One command for each pass, without triangles. command() never merges into it, so it keeps
      // its place between what is drawn before and after it.
      for (int i = 0; i < blur->passes; ++i) {
        auto& command = list.commands.emplace_back();
        command.blur = true;
        command.depth = depth;
      }
    } else if (auto* snapshot = detail::as<Snapshot>(c); snapshot && snapshot->into) {
      auto& command = list.commands.emplace_back();
      command.copies_screen = true;
      command.depth = depth;
      command.texture = snapshot->into;
    }
  }

  static void shrink_pressed(Button& button, Area area, InheritedState& state) {
    float target = button.is_down_ && button.usable && button.shrinks ? 1 : 0;
    // Moves by a limited step for each painted frame: 0, 0.34, 0.68, 1 when pressed, so three
    // frames down, and five frames of 0.2 back up.
    button.press_amount_ += std::clamp(target - button.press_amount_, -0.2f, 0.34f);
    if (!button.usable) state.grey = 1;
    if (button.press_amount_ <= 0) return;
    float scale = 1 - 0.07f * button.press_amount_;
    // Scaling works around the pivot, so this shift keeps the middle in place. With the middle at
    // 100 and a scale of 0.93 it is 7, and 100 * 0.93 + 7 is 100 again.
    Vector2 middle = (area.from + area.to) * 0.5f * (1 - scale);
    state.transform = state.transform * Placement{{middle.x, middle.y, 0}, {}, {scale, scale, 1}}.matrix();
  }
  // The upright rectangle around an area that may be rotated.
  static Area bounds_of(Area area, const InheritedState& state) {
    // All four corners count, since after a rotation any of them may be the outermost. A square of
    // 100 turned by 45 degrees gets bounds about 141 wide, so tests against the clip err towards
    // drawing.
    const Vector3 a = state.transform.point({area.from.x, area.from.y, 0}),
                  b = state.transform.point({area.to.x, area.from.y, 0}),
                  c = state.transform.point({area.to.x, area.to.y, 0}),
                  d = state.transform.point({area.from.x, area.to.y, 0});
    return {{std::min({a.x, b.x, c.x, d.x}), std::min({a.y, b.y, c.y, d.y})},
            {std::max({a.x, b.x, c.x, d.x}), std::max({a.y, b.y, c.y, d.y})}};
  }
  // Most of a long list is outside its window.
  static bool is_clipped_away(Area area, const InheritedState& state) {
    // Without a Mask above it nothing is left out, not even what lies beyond the screen.
    if (!state.clipped) return false;
    const auto [from, to] = bounds_of(area, state);
    return to.y < state.clip_from.y || from.y > state.clip_to.y || to.x < state.clip_from.x || from.x > state.clip_to.x;
  }
  // A list may come to rest anywhere. A sliver of a row at its edge is hidden, and a larger part fades in.
  static float edge_visibility(Area area, const InheritedState& state) {
    const float low = state.transform.point({area.from.x, area.from.y, 0}).y,
                high = state.transform.point({area.to.x, area.to.y, 0}).y, height = high - low;
    constexpr float min_row_height = 30;  // smaller ones only keep a place free
    // Negative for a row wholly outside the window; the clamp at the end makes that 0.
    const float visible_height = std::min(high, state.clip_to.y) - std::max(low, state.clip_from.y);
    if (!state.clipped || height < min_row_height || visible_height >= height) return 1;
    // A row of 200 in a window of 1200 is measured against its own height: hidden up to 50 visible
    // units, half faded in at 70, complete from 90. A row of 1000 is measured against a quarter of
    // the window, 300, and is complete from 135, so a tall row doesn't stay faint while it fills
    // much of the list.
    const float full_height = std::min(height, (state.clip_to.y - state.clip_from.y) / 4);
    return std::clamp((visible_height / full_height - 0.25f) / 0.2f, 0.0f, 1.0f);
  }
  static Area visible_bounds(Area area,
                             const InheritedState& state) {  // the part of those surroundings that isn't clipped
    auto [from, to] = bounds_of(area, state);
    if (state.clipped) {
      from = {std::max(from.x, state.clip_from.x), std::max(from.y, state.clip_from.y)};
      to = {std::min(to.x, state.clip_to.x), std::min(to.y, state.clip_to.y)};
    }
    return {from, to};
  }
  static void clip(Area area, InheritedState& state) {
    // Must come before the clip is replaced: it cuts the area with the clip from above, so nested
    // masks can only narrow it. A rotated mask clips to its upright bounds.
    const auto [from, to] = visible_bounds(area, state);
    state.clipped = true;
    state.clip_from = from;
    // If nothing is left, the clip becomes a rectangle without width or height instead of an
    // inverted one.
    state.clip_to = {std::max(from.x, to.x), std::max(from.y, to.y)};
  }
  // Fades a list out at an edge where it continues.
  static void fade_list_edges(const Scroll& list, InheritedState& state) {
    if (!state.clipped) return;
    // A window of 600 fades over at most 50 units; from 768 on it is 64.
    const float low = state.clip_from.y, high = state.clip_to.y, max_fade = std::min((high - low) / 12, 64.f);
    // The fade is as long as the content that continues past the edge, up to max_fade. With 20
    // units left to scroll it covers 20, and at the end of the list it is gone, so it never covers
    // the last row at rest.
    const float below = std::clamp(low - list.content->point({0, 0}).y, 0.f, max_fade),
                above = std::clamp(list.content->point({1, 1}).y - high, 0.f, max_fade);
    std::ranges::copy(std::initializer_list<float>{low, below, high, above}, state.fades);
  }

  // ---- shapes

  InterfaceCommand& command(const TexturePtr& texture, const InheritedState& state, bool shape) {
    float clip[4] = {state.clip_from.x, state.clip_from.y, state.clip_to.x, state.clip_to.y};
    // Neighbours that look alike share a command. Only the last one is tried, because joining an
    // earlier one would put this element behind what was drawn in between. The clip counts only if
    // one is set, as its numbers mean nothing otherwise.
    if (!list.commands.empty()) {
      auto& last = list.commands.back();
      if (last.texture == texture && last.clipped == state.clipped && last.depth == depth &&
          last.matrix_index == canvas_index && last.grey == state.grey && last.shape == shape && !last.blur &&
          !last.copies_screen && (!state.clipped || std::equal(clip, clip + 4, last.clip)) &&
          std::ranges::equal(state.fades, last.fades))
        return last;
    }
    auto& added = list.commands.emplace_back();
    added.texture = texture;
    // A command is one unbroken run of indices, from first on, count long. So triangles may be
    // added only to the last command, and callers finish with it before they ask for another.
    added.first = std::uint32_t(list.indices.size());
    added.clipped = state.clipped;
    added.depth = depth;
    added.matrix_index = canvas_index;
    added.grey = state.grey;
    added.shape = shape;
    std::copy(clip, clip + 4, added.clip);
    std::ranges::copy(state.fades, added.fades);
    return added;
  }
  void add_triangle(InterfaceCommand& command, std::uint32_t a, std::uint32_t b, std::uint32_t c) {
    list.indices.insert(list.indices.end(), {a, b, c});
    command.count += 3;
  }
  std::uint32_t add_vertex(const InheritedState& state, Vector2 point, Vector2 texture_point, std::uint32_t color,
                           float edge = 0) {
    // Transformed here, so elements with different places, turns and sizes can share a command.
    Vector3 world_point = state.transform.point({point.x, point.y, 0});
    list.vertices.push_back({world_point.x, world_point.y, texture_point.x, texture_point.y, color, edge});
    return std::uint32_t(list.vertices.size() - 1);
  }
  void add_quad(InterfaceCommand& command, const InheritedState& state, Area area, Area texture_area,
                std::uint32_t color, float edge = 0) {
    auto a = add_vertex(state, area.from, texture_area.from, color, edge);
    auto b = add_vertex(state, {area.to.x, area.from.y}, {texture_area.to.x, texture_area.from.y}, color, edge);
    auto c = add_vertex(state, area.to, texture_area.to, color, edge);
    auto d = add_vertex(state, {area.from.x, area.to.y}, {texture_area.from.x, texture_area.to.y}, color, edge);
    // Two triangles share the diagonal from a to c, and with it two of the four vertices.
    add_triangle(command, a, b, c);
    add_triangle(command, a, c, d);
  }

  // ---- pictures

  static Area filled_part(const Picture& picture, Area area) {
    // The edge opposite to fill_from moves: filled from the left to 0.25, an area 400 wide keeps
    // its left 100 units.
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

  void draw_picture(const Picture& picture, Area area, const InheritedState& state) {
    float alpha = picture.color.a * state.alpha;
    if (alpha <= 0 || area.to.x <= area.from.x || area.to.y <= area.from.y) return;
    // No size yet, so its picture needn't be loaded.
    if (length(state.transform.right) <= 0 || length(state.transform.up) <= 0) return;
    // A texture set directly goes before the name. A name is first looked up in
    // translated_pictures and used as it stands if it has no entry there.
    TexturePtr drawn_texture = picture.texture;
    if (!drawn_texture && !picture.picture.empty()) {
      const auto translated = translated_pictures.find(picture.picture);
      drawn_texture = texture(translated == translated_pictures.end() ? picture.picture : translated->second);
    }
    std::uint32_t color = pack_color(picture.color.with_alpha(alpha));
    if (picture.keeps_shape && drawn_texture && drawn_texture->width && drawn_texture->height) {
      Vector2 available = area.to - area.from, middle = (area.from + area.to) * 0.5f;
      // A texture of 200 x 100 in an area of 300 x 300 gets the smaller scale, 1.5, and is drawn
      // as 300 x 150 in the middle. The area is replaced, so a partial fill is measured on the
      // picture and not on the element.
      float scale = std::min(available.x / float(drawn_texture->width), available.y / float(drawn_texture->height));
      Vector2 half = Vector2{float(drawn_texture->width), float(drawn_texture->height)} * (scale / 2);
      area = {middle - half, middle + half};
    }
    const bool in_circle = picture.fill_from == FillFrom::circle || picture.round;
    auto& target = command(drawn_texture, state, picture.silhouette && !in_circle);
    if (in_circle) return draw_sector(target, picture, area, state, color);
    Area visible = filled_part(picture, area);
    // Textures set directly, and those without a border, are stretched as a whole. Texture rows
    // run downwards while y goes up, so the lower left corner takes (0, 1).
    if (picture.texture || !drawn_texture || !drawn_texture->width || !drawn_texture->border)
      return draw_part(target, picture, state, area, {{0, 1}, {1, 0}}, visible, color);
    const auto& border = *drawn_texture->border;
    Vector2 size = area.to - area.from, pixels{float(drawn_texture->width), float(drawn_texture->height)};
    // A lower element shrinks the picture; a narrow one leaves out some of its middle.
    float scale = std::min({1.f, size.x / (border.left + border.right), size.y / pixels.y});
    // size.x / scale is the element's width in pixels of the picture. With 300 pixels and a width
    // of 200 at scale 1, a sixth is cut from either side of the middle column, 100 pixels in all,
    // and the rest keeps its proportions. A wider element cuts nothing and stretches the middle
    // instead.
    float cut_from_middle = std::max(0.f, (pixels.x - size.x / scale) / pixels.x / 2);
    float x[4] = {area.from.x, area.from.x + border.left * scale, area.to.x - border.right * scale, area.to.x};
    float y[4] = {area.from.y, area.from.y + border.bottom * scale, area.to.y - border.top * scale, area.to.y};
    float u[4] = {0, border.left / pixels.x, 1 - border.right / pixels.x, 1};
    float v[4] = {1, 1 - border.bottom / pixels.y, border.top / pixels.y, 0};
    for (int i = 0; i < 3; ++i)
      for (int k = 0; k < 3; ++k) {
        // Only the middle column needs the cut. The scale already makes the picture no higher than
        // the element, so the middle row can stretch but is never squeezed.
        float inset = i == 1 ? cut_from_middle : 0;
        draw_part(target, picture, state, {{x[i], y[k]}, {x[i + 1], y[k + 1]}},
                  {{u[i] + inset, v[k]}, {u[i + 1] - inset, v[k + 1]}}, visible, color);
      }
  }

  // Draws the visible part of the area, with the matching part of the picture.
  void draw_part(InterfaceCommand& command, const Picture& picture, const InheritedState& state, Area area,
                 Area texture_area, Area visible, std::uint32_t color) {
    Area drawn_area{{std::max(area.from.x, visible.from.x), std::max(area.from.y, visible.from.y)},
                    {std::min(area.to.x, visible.to.x), std::min(area.to.y, visible.to.y)}};
    // Also keeps texture_point_at() from dividing by 0: where the two borders take up the whole
    // width, the middle column has none.
    if (drawn_area.from.x >= drawn_area.to.x || drawn_area.from.y >= drawn_area.to.y) return;
    auto texture_point_at = [&](Vector2 at) {
      // Measured on the uncut area, so a partly filled picture is cut off and not squeezed: the
      // first 100 of 400 units show the first quarter of the texture area.
      Vector2 part = at - area.from, size = area.to - area.from;
      return texture_area.from + (texture_area.to - texture_area.from) * Vector2{part.x / size.x, part.y / size.y} +
             picture.scroll;
    };
    add_quad(command, state, drawn_area, {texture_point_at(drawn_area.from), texture_point_at(drawn_area.to)}, color,
             picture.silhouette ? 0.5f : 0);
    // A slope up to 0.001, about 0.06 degrees, counts as upright.
    const bool is_rotated = std::abs(state.transform.right.y) > 1e-3f * std::abs(state.transform.right.x);
    if (is_rotated && !picture.silhouette &&
        canvas_index < 0)  // for a canvas in the world, the size of a pixel isn't known
      soften_edges(command, state, drawn_area, visible, texture_point_at, color,
                   pack_color(picture.color.with_alpha(0)));
  }

  // Rotated pictures fade over a pixel at their outer edges, which would be jagged otherwise.
  template <typename Inside>
  void soften_edges(InterfaceCommand& command, const InheritedState& state, Area drawn_area, Area full_area,
                    const Inside& texture_point_at, std::uint32_t color, std::uint32_t faded) {
    const float unit_length = distance(state.transform.point({1, 0, 0}), state.transform.point({0, 0, 0}));
    if (unit_length <= 0) return;
    // In the element's own units. Dividing by its scale and the canvas' keeps the fade equally
    // wide on the screen, however large the element is drawn.
    const float edge_width = 1.2f / (unit_length * canvas_scale());
    const Vector2 a = drawn_area.from, b{drawn_area.to.x, drawn_area.from.y}, c = drawn_area.to,
                  d{drawn_area.from.x, drawn_area.to.y};
    // A strip along one edge. Its outer vertices repeat the texture points of the inner ones, so
    // the picture's border colour continues outwards while only its alpha falls to 0.
    const auto add_edge = [&](Vector2 from, Vector2 until, Vector2 out) {
      const auto first = add_vertex(state, from, texture_point_at(from), color),
                 second = add_vertex(state, until, texture_point_at(until), color),
                 third = add_vertex(state, until + out, texture_point_at(until), faded),
                 fourth = add_vertex(state, from + out, texture_point_at(from), faded);
      add_triangle(command, first, second, third);
      add_triangle(command, first, third, fourth);
    };
    // Only edges on the outline of the whole visible area fade. The nine parts of a bordered
    // picture also meet inside it, and fading there would show as seams.
    if (drawn_area.from.y <= full_area.from.y) add_edge(a, b, {0, -edge_width});
    if (drawn_area.to.x >= full_area.to.x) add_edge(b, c, {edge_width, 0});
    if (drawn_area.to.y >= full_area.to.y) add_edge(c, d, {0, edge_width});
    if (drawn_area.from.x <= full_area.from.x) add_edge(d, a, {-edge_width, 0});
  }

  void draw_sector(InterfaceCommand& command, const Picture& picture, Area area, const InheritedState& state,
                   std::uint32_t color) {
    // Must stay a multiple of 8, so that the corners of a square fall on the end of a segment: the
    // first is at an eighth of a turn, 6 of 48. Otherwise they would be cut off.
    constexpr int segments = 48;
    // A round picture that fills from a side is drawn as a full circle, whatever its fill is.
    float fill = picture.fill_from == FillFrom::circle ? std::clamp(picture.fill, 0.f, 1.f) : 1;
    if (fill <= 0) return;
    Vector2 half = (area.to - area.from) * 0.5f, middle = area.from + half;
    // A round edge fades over about a pixel, or it would be jagged.
    const float unit_length = distance(state.transform.point({1, 0, 0}), state.transform.point({0, 0, 0}));
    const float edge_width = picture.round && unit_length > 0 && canvas_index < 0 ? 0.8f / unit_length : 0;
    const std::uint32_t faded = pack_color(picture.color.with_alpha(0));
    struct Corner {
      std::uint32_t inner, outer;
    };
    auto corner = [&](float turn) -> Corner {  // clockwise from the top, to the edge of the square or circle
      Vector2 direction{sine(turn * 360), cosine(turn * 360)};
      // On a square the ray is lengthened until it meets the side: at 45 degrees both parts are
      // about 0.707, and a reach of 1.414 leads to the corner (1, 1). A round one keeps 1 and
      // becomes an ellipse if the area isn't square.
      float reach = picture.round ? 1 : 1 / std::max(std::abs(direction.x), std::abs(direction.y));
      const Vector2 edge = direction * reach,
                    in_picture = Vector2{0.5f + edge.x / 2, 0.5f - edge.y / 2} + picture.scroll;
      // The fade lies half inside and half outside the true edge, so the circle doesn't seem to
      // grow. Without a fade, one vertex serves as inner and outer.
      const auto inner = add_vertex(state, middle + edge * half - direction * edge_width, in_picture, color);
      return {inner, edge_width > 0
                         ? add_vertex(state, middle + edge * half + direction * edge_width, in_picture, faded)
                         : inner};
    };
    auto center = add_vertex(state, middle, Vector2{0.5f, 0.5f} + picture.scroll, color);
    // Rounded up, with the last corner held at fill: 0.3 needs 14.4 segments, so 15 are drawn and
    // the last ends at exactly 0.3 of a turn.
    int count = std::max(1, int(std::ceil(fill * segments)));
    auto last = corner(0);
    for (int i = 1; i <= count; ++i) {
      auto next = corner(std::min(float(i) / segments, fill));
      add_triangle(command, center, last.inner, next.inner);
      if (edge_width > 0) {
        add_triangle(command, last.inner, last.outer, next.outer);
        add_triangle(command, last.inner, next.outer, next.inner);
      }
      last = next;
    }
  }

  // ---- texts

  void draw_label(const Label& label, Area area, const InheritedState& state) {
    if (label.text.empty() || label.color.a * state.alpha <= 0) return;
    Vector2 available = area.to - area.from;
    float size = label.size;
    auto text = lay_out_to_fit(available, label, size);
    // Negative if the text is larger than its area. Centred text that is 100 too wide then starts
    // 50 left of the area and ends 50 right of it; text aligned left runs out on the right only.
    Vector2 spare = available - text.size;
    Vector2 origin{area.from.x + spare.x * (label.align == Align::left    ? 0
                                            : label.align == Align::right ? 1
                                                                          : 0.5f),
                   area.to.y - spare.y * (label.upright == VerticalAlign::top      ? 0
                                          : label.upright == VerticalAlign::bottom ? 1
                                                                                   : 0.5f)};
    Font& label_font = font(label.font);
    // Before the atlas is fetched and before a quad reads a glyph's place in it, so that one
    // command can serve the whole text.
    for (auto& letter : text.letters) label_font.draw(*letter.glyph);
    auto& target = command(label_font.atlas(), state, true);
    auto draw_letters = [&](float edge, Vector2 shift, const Color* color) {
      for (auto& letter : text.letters) {
        auto& glyph = *letter.glyph;
        // Nothing to draw, as for a space.
        if (glyph.low == glyph.high) continue;
        Vector2 pen = origin + Vector2{letter.x, letter.y} + shift;
        Color letter_color = color ? *color : letter.color;
        // The letter's own alpha counts for its outline, too. At 0.5 the letter is drawn with 0.5
        // but its outline with only an eighth of its alpha.
        float alpha = letter.color.a * state.alpha;
        // Outlines overlap each other, which shows when they are translucent. So they fade first.
        letter_color.a = color ? color->a * alpha * alpha * alpha : alpha;
        add_quad(target, state, {pen + glyph.low * letter.size, pen + glyph.high * letter.size},
                 {glyph.picture_low, glyph.picture_high}, pack_color(letter_color), edge);
      }
    };
    if (label.outline_width > 0) {
      float edge = 0.5f - std::min(label.outline_width, 0.24f) / Font::outline_unit;
      // From back to front: shadow, outline, letters. The shadow is the outline moved down by a
      // part of the font size, so a label without an outline has none.
      if (label.shadow > 0) draw_letters(edge, {0, -label.shadow * size}, &label.outline);
      draw_letters(edge, {}, &label.outline);
    }
    draw_letters(0.5f, {}, nullptr);
  }
};

namespace {

// Initialized for its side effect: it registers the function that installs this painter when a
// World is created.
const bool joined = World::on_create([](World&) {
  fill_interface = [](InterfaceList& list) {
    list.frame = now().frame;
    list.canvas = canvas_size();
    // A new painter for each list, so depth and canvas_index start afresh. What must last from
    // frame to frame, like a button's press_amount_, is kept in the components.
    InterfacePainter(list).run();
  };
});

}  // namespace
}  // namespace rt
