/*
 * Draws the interface of a frame: all triangles go into one buffer, and each command then draws
 * its range of indices. upload must come before draw, and the commands from visible_commands are
 * meant to be drawn in that order, because a blur or a screen copy takes in what is already there.
 * set_visible_area chooses the part of the canvas that fills the target, and draw, clip and
 * set_fades convert with it. The questions about size and coverage only read the frame's lists.
 */
#include <algorithm>
#include <cmath>

#include "engine/render/offscreen_picture.hpp"
#include "engine/render/passes.hpp"
#include "engine/render/shaders.hpp"

namespace rt::gl {

InterfacePass::InterfacePass(RenderContext& context, const EffectsPass& quads) : context_(context), quads_(quads) {
  glGenVertexArrays(1, &array_);
  glBindVertexArray(array_);
  glGenBuffers(2, buffers_);
  glBindBuffer(GL_ARRAY_BUFFER, buffers_[0]);
  // Bound while the array is bound, so the array remembers it. upload relies on this.
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers_[1]);
  set_attribute(position, 2, GL_FLOAT, sizeof(InterfaceVertex), offsetof(InterfaceVertex, x));
  set_attribute(uv, 2, GL_FLOAT, sizeof(InterfaceVertex), offsetof(InterfaceVertex, u));
  set_attribute(color, 4, GL_UNSIGNED_BYTE, sizeof(InterfaceVertex), offsetof(InterfaceVertex, color));
  set_attribute(edge, 1, GL_FLOAT, sizeof(InterfaceVertex), offsetof(InterfaceVertex, edge));
}

void InterfacePass::set_visible_area(Vector2 from, Vector2 size) {
  from_ = from;
  size_ = size;
}

void InterfacePass::upload() {
  const InterfaceList& list = context_.frame->interface_list;
  // Selects the index buffer too, which is why only the vertex buffer is bound below. Without this
  // line the indices would go into the buffer of another array.
  glBindVertexArray(array_);
  glBindBuffer(GL_ARRAY_BUFFER, buffers_[0]);
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(list.vertices.size() * sizeof(InterfaceVertex)), list.vertices.data(),
               GL_STREAM_DRAW);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(list.indices.size() * 4), list.indices.data(), GL_STREAM_DRAW);
}

std::vector<const InterfaceCommand*> InterfacePass::visible_commands() const {
  std::vector<const InterfaceCommand*> order;
  for (auto& command : context_.frame->interface_list.commands)
    if (command.depth < offscreen_depth && is_on_screen(command)) order.push_back(&command);
  // Commands of equal depth must keep their order in the list, since later ones are painted over
  // earlier ones.
  std::ranges::stable_sort(order, {}, &InterfaceCommand::depth);
  return order;
}

// In pixels: the width at which the command draws the whole picture.
float InterfacePass::width_of_picture(const InterfaceCommand& c) const {
  const InterfaceList& list = context_.frame->interface_list;
  float width = 1e6f;  // measured at a frame's corners, because the rest stretches
  // Looks at the first edge of each triangle and takes the smallest result, which stretched parts
  // can't lower. If an edge of 54 units shows a quarter of the picture, the whole is 216 units
  // wide, or 108 pixels where a canvas of 1080 units fills 540 pixels. Edges with hardly any
  // change in u are skipped, as they would divide by almost nothing.
  for (std::uint32_t i = c.first; i + 3 <= c.first + c.count; i += 3) {
    const InterfaceVertex &a = list.vertices[list.indices[i]], &b = list.vertices[list.indices[i + 1]];
    if (const float texture_share = std::abs(b.u - a.u); texture_share > 0.01f)
      width = std::min(width, std::abs(b.x - a.x) / texture_share);
  }
  return width * float(context_.width) / list.canvas.x;
}

bool InterfacePass::is_on_screen(const InterfaceCommand& c) const {
  // Only pictures drawn by cameras are measured; other commands count as on screen.
  const bool shows_camera = c.texture && c.texture->is_camera_target && !c.copies_screen;
  if (!shows_camera || c.matrix_index >= 0 || c.depth >= offscreen_depth) return true;
  const InterfaceList& list = context_.frame->interface_list;
  // The limits start inside out, so a command without indices ends up as not on screen.
  Vector2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
  for (std::uint32_t i = c.first; i < c.first + c.count; ++i) {
    const InterfaceVertex& v = list.vertices[list.indices[i]];
    low = {std::min(low.x, v.x), std::min(low.y, v.y)};
    high = {std::max(high.x, v.x), std::max(high.y, v.y)};
  }
  return low.x < list.canvas.x && high.x > 0 && low.y < list.canvas.y && high.y > 0;
}

// Says yes only to a plain opaque rectangle over the whole canvas. Another shape gets a no, even
// if its pieces cover everything together.
bool InterfacePass::covers_screen(const InterfaceCommand& c) const {
  if (c.clipped || c.matrix_index >= 0 || c.blur || !c.texture || !c.texture->opaque) return false;
  const InterfaceList& list = context_.frame->interface_list;
  const auto reaches_corner = [&](std::uint32_t vertex, bool right, bool top) {  // and is opaque there
    const InterfaceVertex& v = list.vertices[vertex];
    return (right ? v.x >= list.canvas.x - 0.5f : v.x <= 0.5f) && (top ? v.y >= list.canvas.y - 0.5f : v.y <= 0.5f) &&
           v.color >> 24 == 255;
  };
  // Steps by one triangle, as the rectangle may start at any of them, but needs six indices ahead.
  // They must run a, b, c, a, c, d around the corners, starting at the lower or the upper left.
  for (std::uint32_t i = c.first; i + 6 <= c.first + c.count; i += 3) {
    const std::uint32_t* quad = &list.indices[i];
    for (const bool top : {false, true})  // a copy of the screen is upside down
      if (reaches_corner(quad[0], false, top) && reaches_corner(quad[1], true, top) &&
          reaches_corner(quad[2], true, !top) && quad[3] == quad[0] && quad[4] == quad[2] &&
          reaches_corner(quad[5], false, !top))
        return true;
  }
  return false;
}

void InterfacePass::draw(const InterfaceCommand& command, const Eye* eye) {
  if (command.blur) return blur_screen();
  if (command.copies_screen) return copy_screen(command.texture);
  const bool in_world = command.matrix_index >= 0;
  // Without a texture this is the white pixel, so the vertex colour shows alone. An id of 0 means
  // not loaded yet, and the command is left out.
  const GLuint surface = context_.pictures.get(command.texture);
  if ((in_world && !eye) || !surface) return;
  set_states(in_world, false, false, true);
  set_blend(Blend::blend);
  // Maps the visible area to -1 to 1. With from_.x = 540 and size_.x = 540, x = 540 becomes 2 - 1
  // - 2 = -1, and x = 1080 becomes 4 - 1 - 2 = 1.
  const Matrix4 canvas{{2 / size_.x, 0, 0, 0, 0, 2 / size_.y, 0, 0, 0, 0, 1, 0, -1 - 2 * from_.x / size_.x,
                        -1 - 2 * from_.y / size_.y, 0, 1}};
  const Matrix4 matrix =
      in_world ? eye->to_screen * context_.frame->interface_list.canvas_matrices.at(command.matrix_index) : canvas;
  Program& program = context_.program(command);
  program.use();
  glUniformMatrix4fv(program["to_screen"], 1, false, matrix.m.data());
  glUniform4f(program["tint"], 1, 1, 1, 1);
  glUniform1f(program["grey"], command.grey);
  if (command.clipped) clip(command.clip);
  set_fades(program, command);
  glBindTexture(GL_TEXTURE_2D, surface);
  glBindVertexArray(array_);
  // The offset is in bytes, and each index has 4.
  glDrawElements(GL_TRIANGLES, GLsizei(command.count), GL_UNSIGNED_INT,
                 reinterpret_cast<void*>(command.first * std::size_t(4)));
}
void InterfacePass::clip(const float (&edges)[4]) const {
  const float x = context_.width / size_.x, y = context_.height / size_.y;
  // Each edge is rounded by itself and the size taken from the difference, so that neighbouring
  // areas meet without a gap. At half scale, 101 to 203 becomes 51 to 102, a width of 51. OpenGL
  // refuses negative sizes, hence the lower limit of 0.
  const int left = int(std::round((edges[0] - from_.x) * x)), bottom = int(std::round((edges[1] - from_.y) * y));
  glEnable(GL_SCISSOR_TEST);
  glScissor(left, bottom, std::max(0, int(std::round((edges[2] - from_.x) * x)) - left),
            std::max(0, int(std::round((edges[3] - from_.y) * y)) - bottom));
}
void InterfacePass::set_fades(Program& program, const InterfaceCommand& command) const {
  const float y = context_.height / size_.y, no_fade = 1e5f;
  const auto [low, below, high, above] = command.fades;
  // Passes each edge in pixels, with the share of the fade per pixel. At half scale a fade of 50
  // units starting at 100 gives 50 and 1 / 25. Without a fade the edge lies far outside the
  // screen, and 1 avoids dividing by zero.
  glUniform4f(program["fades"], below > 0 ? (low - from_.y) * y : -no_fade, below > 0 ? 1 / (below * y) : 1,
              above > 0 ? (high - from_.y) * y : no_fade, above > 0 ? 1 / (above * y) : 1);
}

// ---- what was drawn so far, blurred or kept

static constexpr int blurred_width = 270, blurred_height = 480;
void InterfacePass::make_blur() {
  blur_ = std::make_unique<Program>(shaders::flat_vertex, shaders::blur_fragment, "");
  glGenTextures(3, blur_pictures_);
  glGenFramebuffers(2, blur_frames_);
  for (int i = 0; i < 3; ++i) {
    glBindTexture(GL_TEXTURE_2D, blur_pictures_[i]);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, blurred_width, blurred_height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    for (GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
      glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
    for (GLenum wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, wrap, GL_CLAMP_TO_EDGE);
    // The third picture only receives the copy of the screen and is never drawn into, so it needs
    // no framebuffer.
    if (i == 2) continue;
    glBindFramebuffer(GL_FRAMEBUFFER, blur_frames_[i]);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, blur_pictures_[i], 0);
  }
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
}
void InterfacePass::blur_screen() {
  if (!blur_) make_blur();
  const int width = context_.width, height = context_.height;
  Program& blur = *blur_;
  set_states(false, false, false, false);
  glBindTexture(GL_TEXTURE_2D, blur_pictures_[2]);
  // Reads from the framebuffer that is bound, and gives the picture the size of the screen in
  // place of its first one.
  glCopyTexImage2D(GL_TEXTURE_2D, 0, GL_RGB, 0, 0, width, height, 0);
  blur.use();
  const Matrix4 identity{{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}};
  glUniformMatrix4fv(blur["to_screen"], 1, false, identity.m.data());
  quads_.bind();
  const QuadVertex corners[] = {
      {{-1, -1, 0}, 0, 0, 0}, {{1, -1, 0}, 1, 0, 0}, {{-1, 1, 0}, 0, 1, 0}, {{1, 1, 0}, 1, 1, 0}};
  glBufferData(GL_ARRAY_BUFFER, sizeof corners, corners, GL_STREAM_DRAW);
  // Picture 2 goes into 0, then 0 into 1, then 1 onto the screen with a reach of 0. No pass reads
  // the picture it draws into. The last one also leaves the screen's framebuffer and viewport set
  // for the commands that follow.
  for (int pass = 0; pass < 3; ++pass) {  // horizontally, vertically, and back onto the screen
    glBindFramebuffer(GL_FRAMEBUFFER, pass == 2 ? 0 : blur_frames_[pass]);
    glViewport(0, 0, pass == 2 ? width : blurred_width, pass == 2 ? height : blurred_height);
    glUniform2f(blur["reach"], pass == 0 ? 1.5f / blurred_width : 0, pass == 1 ? 1.5f / blurred_height : 0);
    glBindTexture(GL_TEXTURE_2D, blur_pictures_[pass == 0 ? 2 : pass - 1]);
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
  }
}
void InterfacePass::copy_screen(const TexturePtr& into) {
  const int width = context_.width, height = context_.height;
  // Must be bound here, because screen_copy can return a texture it already had without binding
  // it. Its size equals the screen's, so the copy fits exactly.
  glBindTexture(GL_TEXTURE_2D, context_.pictures.screen_copy(into, {width, height}));
  glCopyTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, 0, 0, width, height);
  // covers_screen asks for this.
  into->opaque = true;
}

}  // namespace rt::gl
