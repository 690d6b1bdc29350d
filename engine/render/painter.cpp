/*
 * Draws a frame with OpenGL from back to front and leaves out what an opaque canvas hides. `Parts`
 * owns the three passes and is itself the context they share, so they see the frame, size and
 * budget that `paint` sets. `paint` finds what is visible, requests its pictures and gives up
 * before drawing if something is missing; `load_missing` then goes on loading. Otherwise it draws
 * the textures of cameras first, then views and canvases by depth.
 */
#include "engine/render/painter.hpp"

#include <algorithm>
#include <limits>
#include <optional>
#include <span>

#include "engine/render/offscreen_picture.hpp"
#include "engine/render/passes.hpp"
#include "engine/render/preload.hpp"
#include "engine/render/shaders.hpp"

namespace rt {

namespace gl {

RenderContext::RenderContext(bool software)
    : software(software),
      flat(shaders::flat_vertex, shaders::flat_fragment, ""),
      shapes(shaders::flat_vertex, shaders::flat_fragment, "#define SHAPES\n") {
  pictures.anisotropic = !software;
}

void set_states(bool depth_test, bool depth_write, bool culls, bool blends) {
  auto set_capability = [](GLenum capability, bool on) { on ? glEnable(capability) : glDisable(capability); };
  set_capability(GL_DEPTH_TEST, depth_test);
  set_capability(GL_CULL_FACE, culls);
  set_capability(GL_BLEND, blends);
  glDepthMask(depth_write);
  // A scissor rectangle left by earlier drawing would cut off what follows, even a clear.
  glDisable(GL_SCISSOR_TEST);
}
// The source isn't multiplied by its alpha here, so colours must arrive premultiplied. With alpha
// 0.25, normal blending keeps 0.75 of what is behind, and `add` keeps all of it.
void set_blend(Blend mode) { glBlendFunc(GL_ONE, mode == Blend::add ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA); }

}  // namespace gl

using namespace gl;

namespace {
void clear_screen() {
  // The depth mask must be on, because glClear leaves the depth buffer alone without it.
  set_states(true, true, false, false);
  glClearColor(0.02f, 0.04f, 0.18f, 1);  // night blue, which is easy on the eye between two scenes
  glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}
}  // namespace

struct Painter::Parts : RenderContext {
  EffectsPass effects{*this};
  WorldPass world{*this, effects};
  InterfacePass interface{*this, effects};

  // Drawing all of a scene for the first time takes long. While something covers the scene, each quiet frame draws a
  // little more of it, so that nobody waits when the cover goes.
  static constexpr int warm_up_steps = 10;
  // Starts at the end, so nothing warms up until `on_scene_start` sets it to 0.
  int warm_up_step = warm_up_steps;

  explicit Parts(bool software) : RenderContext(software) {}

  void bind_screen() const {
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(0, 0, width, height);
  }
  void copy_screen(const TexturePtr& into) { interface.copy_screen(into); }

  bool is_shown(const TexturePtr& texture) const {
    const auto shows = [&](auto& c) { return c.texture == texture && interface.is_on_screen(c); };
    return std::ranges::any_of(frame->interface_list.commands, shows) ||
           std::ranges::any_of(frame->items, [&](auto& item) { return item.material->texture == texture; });
  }
  void draw_textures() {        // of cameras that don't draw onto the screen
    bool is_preparing = false;  // one step in each frame, because new memory takes long to fill
    for (const CameraView& view : frame->views) {
      if (!view.target) continue;
      if (!is_shown(view.target)) {
        // A false from `prepare_target` ends this for the frame: this view and all later unseen
        // ones are skipped. After a true, even an unseen view is drawn. Views whose texture is
        // shown never wait.
        if (!is_preparing) is_preparing = !pictures.prepare_target(view.target);
        if (is_preparing) continue;
      }
      const GLuint into = pictures.target(view.target).frame;
      glBindFramebuffer(GL_FRAMEBUFFER, into);
      glViewport(0, 0, view.target->width, view.target->height);
      world.draw(view, world.eye_of(view, true, view.target->height), false);
      if (software) glFinish();  // otherwise it would keep memory for all of them at once
    }
  }

  // Cameras and canvases share one order of depth: each view is drawn over the canvases behind it.
  void paint(const Frame& new_frame, int w, int h, bool must_be_complete) {
    budget.begin(must_be_complete);
    frame = &new_frame;
    width = w;
    height = h;
    pictures.free_unused(width <= 720);
    world.find_visible_items();
    const auto order = interface.visible_commands();
    // Searches from the front, so the frontmost cover counts. If B and C of A, B, C, D cover the
    // screen, it finds C; `base()` is then D, and one step back is C again, so C and D are drawn.
    const auto cover = std::ranges::find_if(order.rbegin(), order.rend(),
                                            [&](auto* command) { return interface.covers_screen(*command); });
    const bool covered = cover != order.rend();
    const auto first_visible = covered ? std::prev(cover.base()) : order.begin();
    const float hidden_depth = covered ? (*cover)->depth : std::numeric_limits<float>::lowest();
    request_pictures({first_visible, order.end()}, hidden_depth, true);
    if (!budget.is_complete && !must_be_complete)
      return;  // drawing an incomplete frame would only fill the driver's memory
    interface.upload();
    draw_textures();
    // `paint_unseen_interface` leaves another area behind, so the whole canvas is set again for
    // each frame.
    interface.set_visible_area({}, new_frame.interface_list.canvas);
    draw({first_visible, order.end()}, hidden_depth, covered);
    if (must_be_complete) return;
    if (covered) request_pictures({order.begin(), first_visible}, hidden_depth, false);  // it may be seen soon
    if (budget.is_complete && budget.has_time_left()) {
      world.prepare();
      pictures.preload();
    }
  }

  // Draws what is above that depth.
  void draw(std::span<const InterfaceCommand* const> commands, float hidden_depth, bool covered) {
    auto next = commands.begin();
    std::optional<Eye> eye;
    // `next` only moves forward, so each command is drawn once, which relies on commands and views
    // being sorted by depth. A canvas at the same depth as a view is drawn over it. Elements get
    // the eye of the last view that was reached, or none before the first.
    const auto draw_interface_below = [&](float depth) {
      for (; next != commands.end() && (*next)->depth < depth; ++next) interface.draw(**next, eye ? &*eye : nullptr);
    };
    bind_screen();  // a canvas may be behind all cameras
    const bool warms_up = covered && warm_up_step < warm_up_steps && !budget.is_unlimited() && preload_queue().empty();
    if (warms_up) ++warm_up_step;
    // Without a cover the scene is drawn in full anyway, so no warm-up is left to do.
    if (!covered) warm_up_step = warm_up_steps;
    bool cleared = covered;
    if (covered) clear_screen();
    for (const CameraView& view : frame->views) {
      if (view.target) continue;
      draw_interface_below(view.depth);
      eye = world.eye_of(view, false, height);
      // A hidden view is no higher than the cover, which therefore isn't drawn yet and will paint
      // over whatever the warm-up leaves.
      const bool is_hidden = view.depth <= hidden_depth;
      if (is_hidden && !warms_up) continue;
      const bool shadows = frame->shadows && view.orthographic <= 0 && view.layers;
      if (shadows) world.draw_shadows(*eye);
      // `draw_shadows` may leave another framebuffer and viewport behind.
      bind_screen();
      if (!cleared && view.clear != Clear::sky && view.clear != Clear::color) clear_screen();
      cleared = true;
      // What a hidden view still lacks mustn't make the visible picture count as incomplete, so
      // the flag is put back afterwards.
      const bool was_complete = budget.is_complete;
      world.draw(view, *eye, shadows, is_hidden ? float(warm_up_step) / warm_up_steps : 1);
      if (is_hidden) budget.is_complete = was_complete;
    }
    bind_screen();
    // Only reached uncleared if no view was drawn, and then no canvas was either, so nothing is
    // lost.
    if (!cleared) clear_screen();
    draw_interface_below(offscreen_depth);
  }

  // Requests the pictures of these commands. With `is_visible` it adds those of the views above that depth, otherwise
  // those of all other views.
  void request_pictures(std::span<const InterfaceCommand* const> commands, float depth, bool is_visible) {
    const auto request = [&](const TexturePtr& picture) {
      is_visible ? void(pictures.get(picture)) : pictures.request(picture);
    };
    for (auto* command : commands)
      if (command->copies_screen) pictures.screen_copy(command->texture, {width, height});
    for (auto* command : commands) {
      request(command->texture);
      if (command->matrix_index >= 0 || !pictures.may_be_too_small(command->texture)) continue;
      pictures.note_drawn_width(command->texture, interface.width_of_picture(*command));
      // Asked again, because the first request came before the drawn width was noted.
      request(command->texture);
    }
    for (const CameraView& view : frame->views)
      if ((view.target || view.depth > depth) == is_visible)
        world.for_each_texture(world.eye_of(view, false, height), request);
  }

  // Draws what is below an unseen canvas. `paint` must have set the frame.
  Texture paint_unseen_interface(Vector2 from, Vector2 to, int w, int h) {
    GLuint into = 0, surface = 0;
    glGenFramebuffers(1, &into);
    glGenTextures(1, &surface);
    glBindTexture(GL_TEXTURE_2D, surface);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, w, h, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    glBindFramebuffer(GL_FRAMEBUFFER, into);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, surface, 0);
    // The passes take the size of the picture from the shared context, so it is swapped for this
    // drawing and must be put back.
    const int screen_width = std::exchange(width, w), screen_height = std::exchange(height, h);
    glViewport(0, 0, w, h);
    clear_screen();
    interface.set_visible_area(from, to - from);
    for (auto& command : frame->interface_list.commands)
      if (command.depth >= offscreen_depth) interface.draw(command, nullptr);
    // Reads from the framebuffer bound above, so it must come before the screen is bound again and
    // the surface is deleted.
    Texture picture = read(w, h);
    width = screen_width;
    height = screen_height;
    // Needs the restored size for its viewport.
    bind_screen();
    glDeleteFramebuffers(1, &into);
    glDeleteTextures(1, &surface);
    return picture;
  }

  // Reads whatever framebuffer is bound at the moment; the caller has to see to that.
  static Texture read(int width, int height) {
    Texture picture;
    picture.width = width;
    picture.height = height;
    picture.pixels.resize(std::size_t(width) * height);
    std::vector<std::uint32_t> rows(picture.pixels.size());
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, rows.data());
    // OpenGL delivers the lowest row first, but the picture starts with the top one: with a height
    // of 3, row 0 comes from row 2. The mask sets the alpha byte on little-endian processors, so
    // the result is opaque.
    for (int y = 0; y < height; ++y)
      for (int x = 0; x < width; ++x)
        picture.pixels[std::size_t(y) * width + x] = rows[std::size_t(height - 1 - y) * width + x] | 0xff000000;
    return picture;
  }
};

Painter::Painter(bool software) : parts_(std::make_unique<Parts>(software)) {}
Painter::~Painter() = default;
bool Painter::paint(const Frame& frame, int width, int height, bool must_be_complete) {
  parts_->paint(frame, width, height, must_be_complete);
  return parts_->budget.is_complete;
}

bool Painter::load_missing() {
  parts_->budget.begin(false);
  const bool meshes = parts_->meshes.load_missing();  // a separate line, so that both make progress
  // True only if both have nothing left to do; the pictures get their turn even if meshes are
  // missing.
  return parts_->pictures.load_missing() && meshes;
}

std::size_t Painter::picture_bytes() const { return parts_->pictures.bytes(); }
void Painter::on_scene_start() {
  parts_->pictures.on_scene_start();
  // Lets the next covered frames draw the new scene in growing parts, from a tenth up to all of
  // it.
  parts_->warm_up_step = 0;
}
void Painter::reserve_copy(const TexturePtr& into) { parts_->pictures.screen_copy(into, {into->width, into->height}); }
void Painter::copy_screen(const TexturePtr& into) {
  parts_->budget.begin(true);
  // The copy is meant to come from the screen, whatever framebuffer was bound last.
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
  parts_->copy_screen(into);
}
void Painter::move_content(const TexturePtr& from, const TexturePtr& to) { parts_->pictures.move_content(from, to); }
Texture Painter::read_screen(int width, int height) { return Parts::read(width, height); }
Texture Painter::paint_unseen_interface(Vector2 from, Vector2 to, int width, int height) {
  return parts_->paint_unseen_interface(from, to, width, height);
}

}  // namespace rt
