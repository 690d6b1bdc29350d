#include "engine/render/painter.hpp"

#include <algorithm>
#include <limits>
#include <optional>
#include <span>

#include "engine/render/ahead.hpp"
#include "engine/render/passes.hpp"
#include "engine/render/shaders.hpp"
#include "engine/render/unseen.hpp"

namespace rt {

namespace gl {

Palette::Palette(bool software)
    : software(software),
      flat(shaders::flat_vertex, shaders::flat_fragment, ""),
      shapes(shaders::flat_vertex, shaders::flat_fragment, "#define SHAPES\n") {
  pictures.anisotropic = !software;
}

void states(bool depth_test, bool depth_write, bool culls, bool blends) {
  auto turn = [](GLenum what, bool on) { on ? glEnable(what) : glDisable(what); };
  turn(GL_DEPTH_TEST, depth_test), turn(GL_CULL_FACE, culls), turn(GL_BLEND, blends);
  glDepthMask(depth_write);
  glDisable(GL_SCISSOR_TEST);
}
void blend(Blend how) { glBlendFunc(GL_ONE, how == Blend::add ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA); }

}  // namespace gl

using namespace gl;

namespace {
void clear_screen() {
  states(true, true, false, false);
  glClearColor(0.02f, 0.04f, 0.18f, 1);  // night blue, which is easy on the eye between two scenes
  glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}
}  // namespace

struct Painter::Parts : Palette {
  EffectsPass effects{*this};
  WorldPass world{*this, effects};
  InterfacePass interface{*this, effects};

  // Drawing all of a scene for the first time takes long. While something covers the scene, each quiet frame draws a
  // little more of it, so that nobody waits when the cover goes.
  static constexpr int all_tried_out = 10;
  int tried_out = all_tried_out;

  explicit Parts(bool software) : Palette(software) {}

  void draw_onto_screen() const {
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(0, 0, width, height);
  }
  void keep_screen(const TexturePtr& into) { interface.keep_screen(into); }

  bool is_shown(const TexturePtr& texture) const {
    return std::ranges::any_of(frame->interface_list.commands, [&](auto& c) { return c.texture == texture; }) ||
           std::ranges::any_of(frame->items, [&](auto& item) { return item.material->texture == texture; });
  }
  void draw_textures() {  // of cameras that don't draw onto the screen
    for (const Sight& view : frame->views) {
      if (!view.target || (!is_shown(view.target) && !pictures.makes_target(view.target))) continue;
      const GLuint into = pictures.target(view.target).frame;
      glBindFramebuffer(GL_FRAMEBUFFER, into);
      glViewport(0, 0, view.target->width, view.target->height);
      world.draw(view, world.eye_of(view, true, view.target->height), false);
      if (software) glFinish();  // otherwise it would keep memory for all of them at once
    }
  }

  // Cameras and canvases share one order of depth: each view is drawn over the canvases behind it.
  void paint(const Frame& what, int w, int h, bool patient) {
    allowance.begin(patient);
    frame = &what, width = w, height = h;
    pictures.sweep(width <= 720);
    world.find_seen();
    const auto order = interface.seen();
    const auto cover =
        std::ranges::find_if(order.rbegin(), order.rend(), [&](auto* command) { return interface.covers(*command); });
    const bool covered = cover != order.rend();
    const auto first = covered ? std::prev(cover.base()) : order.begin();
    const float hidden_depth = covered ? (*cover)->depth : std::numeric_limits<float>::lowest();
    ask_for({first, order.end()}, hidden_depth, true);
    if (!allowance.all_there && !patient) return;  // drawing an incomplete frame would only fill the driver's memory
    interface.upload();
    draw_textures();
    interface.shows({}, what.interface_list.canvas);
    draw({first, order.end()}, hidden_depth, covered);
    if (patient) return;
    if (covered) ask_for({order.begin(), first}, hidden_depth, false);  // it may be seen soon
    if (allowance.all_there && allowance.left()) world.prepare(), pictures.prepare();
  }

  // Draws what is above that depth.
  void draw(std::span<const InterfaceCommand* const> commands, float hidden_depth, bool covered) {
    auto next = commands.begin();
    std::optional<Eye> eye;
    const auto draw_interface_below = [&](float depth) {
      for (; next != commands.end() && (*next)->depth < depth; ++next) interface.draw(**next, eye ? &*eye : nullptr);
    };
    draw_onto_screen();  // a canvas may be behind all cameras
    const bool tries = covered && tried_out < all_tried_out && !allowance.patient() && wanted_soon().empty();
    if (tries) ++tried_out;
    if (!covered) tried_out = all_tried_out;
    bool cleared = covered;
    if (covered) clear_screen();
    for (const Sight& view : frame->views) {
      if (view.target) continue;
      draw_interface_below(view.depth);
      eye = world.eye_of(view, false, height);
      const bool hidden = view.depth <= hidden_depth;
      if (hidden && !tries) continue;
      const bool shadows = frame->shadows && view.orthographic <= 0 && view.layers;
      if (shadows) world.draw_shadows(*eye);
      draw_onto_screen();
      if (!cleared && view.clear != Clear::sky && view.clear != Clear::color) clear_screen();
      cleared = true;
      const bool whole = allowance.all_there;
      world.draw(view, *eye, shadows, hidden ? float(tried_out) / all_tried_out : 1);
      if (hidden) allowance.all_there = whole;
    }
    draw_onto_screen();
    if (!cleared) clear_screen();
    draw_interface_below(unseen);
  }

  // Requests the pictures of these commands. With `seen_now` it adds those of the views above that depth, otherwise
  // those of all other views.
  void ask_for(std::span<const InterfaceCommand* const> commands, float depth, bool seen_now) {
    const auto ask = [&](const TexturePtr& picture) { seen_now ? void(pictures.get(picture)) : pictures.ask(picture); };
    for (auto* command : commands)
      if (command->keep) pictures.screen_copy(command->texture, {width, height});
    for (auto* command : commands) {
      ask(command->texture);
      if (command->place >= 0 || !pictures.may_be_too_small(command->texture)) continue;
      pictures.is_drawn(command->texture, interface.width_of_picture(*command));
      ask(command->texture);
    }
    for (const Sight& view : frame->views)
      if ((view.target || view.depth > depth) == seen_now) world.each_texture(world.eye_of(view, false, height), ask);
  }

  // Draws what is below an unseen canvas. `paint` must have set the frame.
  Texture picture(Vector2 from, Vector2 to, int w, int h) {
    GLuint into = 0, surface = 0;
    glGenFramebuffers(1, &into), glGenTextures(1, &surface);
    glBindTexture(GL_TEXTURE_2D, surface);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, w, h, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    glBindFramebuffer(GL_FRAMEBUFFER, into);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, surface, 0);
    const int screen_width = std::exchange(width, w), screen_height = std::exchange(height, h);
    glViewport(0, 0, w, h);
    clear_screen();
    interface.shows(from, to - from);
    for (auto& command : frame->interface_list.commands)
      if (command.depth >= unseen) interface.draw(command, nullptr);
    Texture made = read(w, h);
    width = screen_width, height = screen_height;
    draw_onto_screen();
    glDeleteFramebuffers(1, &into), glDeleteTextures(1, &surface);
    return made;
  }

  static Texture read(int width, int height) {
    Texture picture;
    picture.width = width, picture.height = height;
    picture.pixels.resize(std::size_t(width) * height);
    std::vector<std::uint32_t> rows(picture.pixels.size());
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, rows.data());
    for (int y = 0; y < height; ++y)
      for (int x = 0; x < width; ++x)
        picture.pixels[std::size_t(y) * width + x] = rows[std::size_t(height - 1 - y) * width + x] | 0xff000000;
    return picture;
  }
};

Painter::Painter(bool software) : parts_(std::make_unique<Parts>(software)) {}
Painter::~Painter() = default;
bool Painter::paint(const Frame& frame, int width, int height, bool patient) {
  parts_->paint(frame, width, height, patient);
  return parts_->allowance.all_there;
}

bool Painter::fetch() {
  parts_->allowance.begin(false);
  const bool meshes = parts_->meshes.fetch();  // a separate line, so that both make progress
  return parts_->pictures.fetch() && meshes;
}

std::size_t Painter::picture_bytes() const { return parts_->pictures.bytes(); }
void Painter::scene_begins() { parts_->pictures.scene_begins(), parts_->tried_out = 0; }
void Painter::make_room(const TexturePtr& into) { parts_->pictures.screen_copy(into, {into->width, into->height}); }
void Painter::keep(const TexturePtr& into) {
  parts_->allowance.begin(true);
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
  parts_->keep_screen(into);
}
void Painter::give(const TexturePtr& from, const TexturePtr& to) { parts_->pictures.give(from, to); }
Texture Painter::read_screen(int width, int height) { return Parts::read(width, height); }
Texture Painter::picture(Vector2 from, Vector2 to, int width, int height) {
  return parts_->picture(from, to, width, height);
}

}  // namespace rt
