#include <algorithm>
#include <bit>

#include "engine/render/passes.hpp"
#include "engine/render/unseen.hpp"

namespace rt::gl {

EffectsPass::EffectsPass(Palette& palette) : palette_(palette) {
  glGenVertexArrays(1, &array_);
  glGenBuffers(1, &buffer_);
  bind();
  attribute(position, 3, GL_FLOAT, sizeof(QuadVertex), offsetof(QuadVertex, at));
  attribute(uv, 2, GL_FLOAT, sizeof(QuadVertex), offsetof(QuadVertex, u));
  attribute(color, 4, GL_UNSIGNED_BYTE, sizeof(QuadVertex), offsetof(QuadVertex, color));
}
void EffectsPass::bind() const {
  glBindVertexArray(array_);
  glBindBuffer(GL_ARRAY_BUFFER, buffer_);
}

// ---- quads

void EffectsPass::begin(Program& program, const Matrix4& to_screen) {
  states(true, false, false, true);
  program.use();
  glUniformMatrix4fv(program["to_screen"], 1, false, to_screen.m.data());
  glUniform1f(program["grey"], 0);
  glUniform4f(program["fades"], -1e5f, 1, 1e5f, 1);  // no fading
  bind();
  glVertexAttrib1f(edge, 0);
}
// `a` and `b` are at one end, `c` and `d` at the other.
void EffectsPass::add(Vector3 a, Vector3 b, Vector3 c, Vector3 d, std::uint32_t first, std::uint32_t second) {
  const QuadVertex corners[4] = {{a, 0, 0, first}, {b, 0, 1, first}, {c, 1, 0, second}, {d, 1, 1, second}};
  for (int i : {0, 1, 2, 2, 1, 3}) quads_.push_back(corners[i]);
}
void EffectsPass::flush(const Material& material) {
  if (quads_.empty()) return;
  const bool whole = palette_.allowance.all_there;
  const GLuint surface = palette_.pictures.get(material.texture);
  palette_.allowance.all_there = whole;  // a missing spark doesn't make the picture incomplete
  surface ? draw(palette_.flat, surface, material.color, material.blend) : quads_.clear();
}
void EffectsPass::draw(Program& program, GLuint surface, Color c, Blend how) {
  glBindTexture(GL_TEXTURE_2D, surface);
  glUniform4f(program["tint"], c.r, c.g, c.b, c.a);
  blend(how);
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(quads_.size() * sizeof(QuadVertex)), quads_.data(), GL_STREAM_DRAW);
  glDrawArrays(GL_TRIANGLES, 0, GLsizei(quads_.size()));
  quads_.clear();
}

// ---- trails and particles

void EffectsPass::draw(const Eye& eye) {
  constexpr int world_layer = 1;  // all effects are in it; the menu's camera, in front of the match, leaves it out
  const Frame& frame = *palette_.frame;
  if (!(eye.layers & world_layer) || (frame.ribbons.empty() && frame.sparks.empty())) return;
  begin(palette_.flat, eye.to_screen);
  draw_trails(eye);
  draw_sparks(eye);
}
void EffectsPass::draw_trails(const Eye& eye) {
  for (const Ribbon& ribbon : palette_.frame->ribbons) {
    auto color_at = [&](float age) { return packed(lerp(ribbon.head, ribbon.tail, age)); };
    Vector3 before;
    for (std::size_t i = 0; i < ribbon.points.size(); ++i) {
      const auto [at, age] = ribbon.points[i];
      const Vector3 along =
          ribbon.points[std::min(i + 1, ribbon.points.size() - 1)].first - ribbon.points[i ? i - 1 : 0].first;
      const Vector3 side = normalized(cross(along, eye.at - at)) * (ribbon.width / 2 * (1 - 0.8f * age));
      if (i) {
        const auto [last, last_age] = ribbon.points[i - 1];
        add(last + before, last - before, at + side, at - side, color_at(last_age), color_at(age));
      }
      before = side;
    }
    for (auto& q : quads_) q.u = 0.5f;  // along the middle of a soft dot, which gives soft edges
    flush(*ribbon.material);
  }
}
void EffectsPass::draw_sparks(const Eye& eye) {
  const Frame& frame = *palette_.frame;
  int material = -1;
  for (const Spark& s : frame.sparks) {
    if (s.material != material) {
      if (material >= 0) flush(*frame.spark_materials[material]);
      material = s.material;
    }
    // The ground, at height 0, would cut a particle in two. So it is drawn nearer to the eye, and smaller to match.
    const Vector3 to_eye = eye.at - s.at;
    const float away = length(to_eye), size = std::min(s.size, s.largest * away), lowest = s.at.y - size / 2;
    const float above_ground = lowest < 0 && eye.at.y > 0 ? -lowest / (eye.at.y - lowest) : 0;
    const float nearer = size > 0.5f ? std::max(0.5f * size / away, above_ground) : above_ground,
                half = size / 2 * (1 - nearer);
    const Vector3 at = s.at + to_eye * nearer;
    const float c = cosine(s.turn) * half, n = sine(s.turn) * half;
    Vector3 x = eye.right * c + eye.up * n, y = (eye.up * c - eye.right * n) * s.thin;
    if (dot(s.along, s.along) > 0) x = normalized(cross(s.along, eye.at - s.at)) * (s.size / 2), y = s.along / 2;
    const auto color = packed(s.color);
    add(at - x + y, at - x - y, at + x + y, at + x - y, color, color);
  }
  if (material >= 0) flush(*frame.spark_materials[material]);
}

// Tries out sparks, trails and names over heads with each kind of picture that the screen shows, hidden behind whatever
// is nearer.
bool EffectsPass::rehearse() {
  Pictures& pictures = palette_.pictures;
  const auto try_out = [&](Program& program, GLuint surface, Blend how) {
    begin(program, nowhere);
    add({}, {}, {}, {}, 0, 0);
    draw(program, surface, {}, how);
  };
  if (rehearsed_.empty())
    for (const GLuint shining : {pictures.sample(), pictures.get(make_texture(2, 2))})
      try_out(palette_.flat, shining, Blend::add);
  for (auto& command : palette_.frame->interface_list.commands) {
    if (!command.texture || command.depth >= unseen || !pictures.has(*command.texture)) continue;
    const Texture& picture = *command.texture;
    Program& program = palette_.program(command);
    const bool wide = std::has_single_bit(unsigned(picture.width)),
               high = std::has_single_bit(unsigned(picture.height));
    if (!rehearsed_.insert(wide | high << 1 | picture.file.empty() << 2 | (&program == &palette_.shapes) << 3).second)
      continue;
    return try_out(program, pictures.get(command.texture), Blend::blend), true;
  }
  return false;
}

}  // namespace rt::gl
