#include <algorithm>
#include <cmath>

#include "engine/render/passes.hpp"
#include "engine/render/shaders.hpp"
#include "engine/render/unseen.hpp"

namespace rt::gl {

InterfacePass::InterfacePass(Palette& palette, const EffectsPass& quads) : palette_(palette), quads_(quads) {
  glGenVertexArrays(1, &array_);
  glBindVertexArray(array_);
  glGenBuffers(2, buffers_);
  glBindBuffer(GL_ARRAY_BUFFER, buffers_[0]);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers_[1]);
  attribute(position, 2, GL_FLOAT, sizeof(InterfaceVertex), offsetof(InterfaceVertex, x));
  attribute(uv, 2, GL_FLOAT, sizeof(InterfaceVertex), offsetof(InterfaceVertex, u));
  attribute(color, 4, GL_UNSIGNED_BYTE, sizeof(InterfaceVertex), offsetof(InterfaceVertex, color));
  attribute(edge, 1, GL_FLOAT, sizeof(InterfaceVertex), offsetof(InterfaceVertex, edge));
}

void InterfacePass::shows(Vector2 from, Vector2 size) { from_ = from, size_ = size; }

void InterfacePass::upload() {
  const InterfaceList& list = palette_.frame->interface_list;
  glBindVertexArray(array_);
  glBindBuffer(GL_ARRAY_BUFFER, buffers_[0]);
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(list.vertices.size() * sizeof(InterfaceVertex)), list.vertices.data(),
               GL_STREAM_DRAW);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(list.indices.size() * 4), list.indices.data(), GL_STREAM_DRAW);
}

std::vector<const InterfaceCommand*> InterfacePass::seen() const {
  std::vector<const InterfaceCommand*> order;
  for (auto& command : palette_.frame->interface_list.commands)
    if (command.depth < unseen) order.push_back(&command);
  std::ranges::stable_sort(order, {}, &InterfaceCommand::depth);
  return order;
}

float InterfacePass::width_of_picture(const InterfaceCommand& c) const {
  const InterfaceList& list = palette_.frame->interface_list;
  float width = 1e6f;  // measured at a frame's corners, because the rest stretches
  for (std::uint32_t i = c.first; i + 3 <= c.first + c.count; i += 3) {
    const InterfaceVertex &a = list.vertices[list.indices[i]], &b = list.vertices[list.indices[i + 1]];
    if (const float part = std::abs(b.u - a.u); part > 0.01f) width = std::min(width, std::abs(b.x - a.x) / part);
  }
  return width * float(palette_.width) / list.canvas.x;
}

bool InterfacePass::covers(const InterfaceCommand& c) const {
  if (c.clipped || c.place >= 0 || c.blur || !c.texture || !c.texture->opaque) return false;
  const InterfaceList& list = palette_.frame->interface_list;
  const auto is_at = [&](std::uint32_t corner, bool right, bool top) {
    const InterfaceVertex& v = list.vertices[corner];
    return (right ? v.x >= list.canvas.x - 0.5f : v.x <= 0.5f) && (top ? v.y >= list.canvas.y - 0.5f : v.y <= 0.5f) &&
           v.color >> 24 == 255;
  };
  for (std::uint32_t i = c.first; i + 6 <= c.first + c.count; i += 3) {
    const std::uint32_t* quad = &list.indices[i];
    for (const bool top : {false, true})  // a copy of the screen is upside down
      if (is_at(quad[0], false, top) && is_at(quad[1], true, top) && is_at(quad[2], true, !top) && quad[3] == quad[0] &&
          quad[4] == quad[2] && is_at(quad[5], false, !top))
        return true;
  }
  return false;
}

void InterfacePass::draw(const InterfaceCommand& command, const Eye* eye) {
  if (command.blur) return blur_screen();
  if (command.keep) return keep_screen(command.texture);
  const bool in_world = command.place >= 0;
  const GLuint surface = palette_.pictures.get(command.texture);
  if ((in_world && !eye) || !surface) return;
  states(in_world, false, false, true);
  blend(Blend::blend);
  const Matrix4 canvas{{2 / size_.x, 0, 0, 0, 0, 2 / size_.y, 0, 0, 0, 0, 1, 0, -1 - 2 * from_.x / size_.x,
                        -1 - 2 * from_.y / size_.y, 0, 1}};
  const Matrix4 matrix = in_world ? eye->to_screen * palette_.frame->interface_list.places.at(command.place) : canvas;
  Program& program = palette_.program(command);
  program.use();
  glUniformMatrix4fv(program["to_screen"], 1, false, matrix.m.data());
  glUniform4f(program["tint"], 1, 1, 1, 1);
  glUniform1f(program["grey"], command.grey);
  if (command.clipped) clip(command.clip);
  fade(program, command);
  glBindTexture(GL_TEXTURE_2D, surface);
  glBindVertexArray(array_);
  glDrawElements(GL_TRIANGLES, GLsizei(command.count), GL_UNSIGNED_INT,
                 reinterpret_cast<void*>(command.first * std::size_t(4)));
}
void InterfacePass::clip(const float (&edges)[4]) const {
  const float x = palette_.width / size_.x, y = palette_.height / size_.y;
  const int left = int(std::round((edges[0] - from_.x) * x)), bottom = int(std::round((edges[1] - from_.y) * y));
  glEnable(GL_SCISSOR_TEST);
  glScissor(left, bottom, std::max(0, int(std::round((edges[2] - from_.x) * x)) - left),
            std::max(0, int(std::round((edges[3] - from_.y) * y)) - bottom));
}
void InterfacePass::fade(Program& program, const InterfaceCommand& command) const {
  const float y = palette_.height / size_.y, far = 1e5f;
  const auto [low, below, high, above] = command.fades;
  glUniform4f(program["fades"], below > 0 ? (low - from_.y) * y : -far, below > 0 ? 1 / (below * y) : 1,
              above > 0 ? (high - from_.y) * y : far, above > 0 ? 1 / (above * y) : 1);
}

// ---- what was drawn so far, blurred or kept

static constexpr int blurred_width = 270, blurred_height = 480;
void InterfacePass::make_blur() {
  blur_ = std::make_unique<Program>(shaders::flat_vertex, shaders::blur_fragment, "");
  glGenTextures(3, blur_pictures_), glGenFramebuffers(2, blur_frames_);
  for (int i = 0; i < 3; ++i) {
    glBindTexture(GL_TEXTURE_2D, blur_pictures_[i]);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, blurred_width, blurred_height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    for (GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
      glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
    for (GLenum wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, wrap, GL_CLAMP_TO_EDGE);
    if (i == 2) continue;
    glBindFramebuffer(GL_FRAMEBUFFER, blur_frames_[i]);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, blur_pictures_[i], 0);
  }
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
}
void InterfacePass::blur_screen() {
  if (!blur_) make_blur();
  const int width = palette_.width, height = palette_.height;
  Program& blur = *blur_;
  states(false, false, false, false);
  glBindTexture(GL_TEXTURE_2D, blur_pictures_[2]);
  glCopyTexImage2D(GL_TEXTURE_2D, 0, GL_RGB, 0, 0, width, height, 0);
  blur.use();
  const Matrix4 whole{{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}};
  glUniformMatrix4fv(blur["to_screen"], 1, false, whole.m.data());
  quads_.bind();
  const QuadVertex corners[] = {
      {{-1, -1, 0}, 0, 0, 0}, {{1, -1, 0}, 1, 0, 0}, {{-1, 1, 0}, 0, 1, 0}, {{1, 1, 0}, 1, 1, 0}};
  glBufferData(GL_ARRAY_BUFFER, sizeof corners, corners, GL_STREAM_DRAW);
  for (int pass = 0; pass < 3; ++pass) {  // horizontally, vertically, and back onto the screen
    glBindFramebuffer(GL_FRAMEBUFFER, pass == 2 ? 0 : blur_frames_[pass]);
    glViewport(0, 0, pass == 2 ? width : blurred_width, pass == 2 ? height : blurred_height);
    glUniform2f(blur["reach"], pass == 0 ? 1.5f / blurred_width : 0, pass == 1 ? 1.5f / blurred_height : 0);
    glBindTexture(GL_TEXTURE_2D, blur_pictures_[pass == 0 ? 2 : pass - 1]);
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
  }
}
void InterfacePass::keep_screen(const TexturePtr& into) {
  const int width = palette_.width, height = palette_.height;
  glBindTexture(GL_TEXTURE_2D, palette_.pictures.screen_copy(into, {width, height}));
  glCopyTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, 0, 0, width, height);
  into->opaque = true;
}

}  // namespace rt::gl
