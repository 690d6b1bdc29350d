/*
 * Draws trails and particles as textured quads that turn towards the eye. begin() sets the states
 * and the program, add() collects corners in quads_, and flush() or the lower draw() uploads them
 * and empties the list, once for each run of the same material. warm_up() sends quads without any
 * area down the same path, at most one a call, and returns false when it found nothing to do.
 */
#include <algorithm>
#include <bit>

#include "engine/render/offscreen_picture.hpp"
#include "engine/render/passes.hpp"

namespace rt::gl {

EffectsPass::EffectsPass(RenderContext& context) : context_(context) {
  glGenVertexArrays(1, &array_);
  glGenBuffers(1, &buffer_);
  // The vertex array stores the layout together with the buffer bound at that time, so both are
  // bound before the attributes are set.
  bind();
  set_attribute(position, 3, GL_FLOAT, sizeof(QuadVertex), offsetof(QuadVertex, position));
  set_attribute(uv, 2, GL_FLOAT, sizeof(QuadVertex), offsetof(QuadVertex, u));
  set_attribute(color, 4, GL_UNSIGNED_BYTE, sizeof(QuadVertex), offsetof(QuadVertex, color));
}
void EffectsPass::bind() const {
  glBindVertexArray(array_);
  glBindBuffer(GL_ARRAY_BUFFER, buffer_);
}

// ---- quads

void EffectsPass::begin(Program& program, const Matrix4& to_screen) {
  set_states(true, false, false, true);
  program.use();
  glUniformMatrix4fv(program["to_screen"], 1, false, to_screen.m.data());
  glUniform1f(program["grey"], 0);
  glUniform4f(program["fades"], -1e5f, 1, 1e5f, 1);  // no fading
  bind();
  // The constructor sets up no array for `edge`, so this constant serves each vertex. It isn't
  // stored in the vertex array and has to be set again here.
  glVertexAttrib1f(edge, 0);
}
// `a` and `b` are at one end, `c` and `d` at the other.
void EffectsPass::add(Vector3 a, Vector3 b, Vector3 c, Vector3 d, std::uint32_t first, std::uint32_t second) {
  const QuadVertex corners[4] = {{a, 0, 0, first}, {b, 0, 1, first}, {c, 1, 0, second}, {d, 1, 1, second}};
  // Two triangles, a b c and c b d, which share the edge from b to c.
  for (int i : {0, 1, 2, 2, 1, 3}) quads_.push_back(corners[i]);
}
void EffectsPass::flush(const Material& material) {
  if (quads_.empty()) return;
  const bool was_complete = context_.budget.is_complete;
  const GLuint surface = context_.pictures.get(material.texture);
  context_.budget.is_complete = was_complete;  // a missing particle doesn't make the picture incomplete
  // Without a surface the quads still have to go, or they would be drawn with the next material's
  // picture.
  surface ? draw(context_.flat, surface, material.color, material.blend) : quads_.clear();
}
void EffectsPass::draw(Program& program, GLuint surface, Color c, Blend mode) {
  glBindTexture(GL_TEXTURE_2D, surface);
  glUniform4f(program["tint"], c.r, c.g, c.b, c.a);
  set_blend(mode);
  // New storage for each draw, so the driver needn't wait until an earlier one has finished with
  // the buffer.
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(quads_.size() * sizeof(QuadVertex)), quads_.data(), GL_STREAM_DRAW);
  glDrawArrays(GL_TRIANGLES, 0, GLsizei(quads_.size()));
  quads_.clear();
}

// ---- trails and particles

void EffectsPass::draw(const Eye& eye) {
  constexpr int world_layer = 1;  // all effects are in it; the menu's camera, in front of the match, leaves it out
  const Frame& frame = *context_.frame;
  if (!(eye.layers & world_layer) || (frame.ribbons.empty() && frame.particles.empty())) return;
  begin(context_.flat, eye.to_screen);
  draw_trails(eye);
  draw_particles(eye);
}
void EffectsPass::draw_trails(const Eye& eye) {
  for (const Ribbon& ribbon : context_.frame->ribbons) {
    auto color_at = [&](float age) { return pack_color(lerp(ribbon.head, ribbon.tail, age)); };
    Vector3 last_side;
    for (std::size_t i = 0; i < ribbon.points.size(); ++i) {
      const auto [position, age] = ribbon.points[i];
      // The direction runs from the previous point to the next one; at either end the point itself
      // stands in for the missing neighbour.
      const Vector3 along =
          ribbon.points[std::min(i + 1, ribbon.points.size() - 1)].first - ribbon.points[i ? i - 1 : 0].first;
      // Across both the trail and the line of sight, so the ribbon faces the eye. A width of 0.14
      // gives 0.07 on each side at age 0 and 0.014 at age 1.
      const Vector3 half_width =
          normalized(cross(along, eye.position - position)) * (ribbon.width / 2 * (1 - 0.8f * age));
      if (i) {
        const auto [last_position, last_age] = ribbon.points[i - 1];
        add(last_position + last_side, last_position - last_side, position + half_width, position - half_width,
            color_at(last_age), color_at(age));
      }
      last_side = half_width;
    }
    for (auto& q : quads_) q.u = 0.5f;  // along the middle of a soft dot, which gives soft edges
    flush(*ribbon.material);
  }
}
void EffectsPass::draw_particles(const Eye& eye) {
  const Frame& frame = *context_.frame;
  int material = -1;
  for (const DrawnParticle& s : frame.particles) {
    if (!eye.is_visible(s.position, s.size * std::max(1.f, s.height_factor) + length(s.along))) continue;
    // Only neighbours with the same material share a draw, so the order of the particles decides
    // how many draws there are.
    if (s.material != material) {
      if (material >= 0) flush(*frame.particle_materials[material]);
      material = s.material;
    }
    // The ground, at height 0, would cut a particle in two. So it is drawn nearer to the eye, and smaller to match.
    const Vector3 to_eye = eye.position - s.position;
    const float eye_distance = length(to_eye), size = std::min(s.size, s.max_relative_size * eye_distance),
                lowest = s.position.y - size / 2;
    // The part of the way to the eye at which the lower edge reaches height 0: with the eye at 3
    // and the edge at -0.2 it is 0.2 / 3.2 = 0.0625. Shrinking by the same part keeps its size on
    // the screen.
    const float above_ground = lowest < 0 && eye.position.y > 0 ? -lowest / (eye.position.y - lowest) : 0;
    // Those larger than 0.5 come nearer by at least half their size: size 1 at distance 4 gives
    // 0.125.
    const float nearer = size > 0.5f ? std::max(0.5f * size / eye_distance, above_ground) : above_ground,
                half = size / 2 * (1 - nearer);
    const Vector3 position = s.position + to_eye * nearer;
    const float c = cosine(s.angle) * half, n = sine(s.angle) * half;
    Vector3 x = eye.right * c + eye.up * n, y = (eye.up * c - eye.right * n) * s.height_factor;
    if (dot(s.along, s.along) > 0) {
      // A streak lies along its flight, so its angle and height_factor no longer count.
      x = normalized(cross(s.along, eye.position - s.position)) * (s.size / 2);
      y = s.along / 2;
    }
    const auto color = pack_color(s.color);
    add(position - x + y, position - x - y, position + x + y, position + x - y, color, color);
  }
  if (material >= 0) flush(*frame.particle_materials[material]);
}

// Tries out particles and trails, then names over heads with each kind of picture that the screen shows, one at a time
// and hidden behind whatever is nearer.
bool EffectsPass::warm_up() {
  Pictures& pictures = context_.pictures;
  const auto draw_unseen = [&](Program& program, GLuint surface, Blend mode) {
    begin(program, off_screen);
    // All corners are the same point, so the draw call is made but no pixel is filled.
    add({}, {}, {}, {}, 0, 0);
    draw(program, surface, {}, mode);
  };
  switch (warmed_up_effects_++) {
    case 0:
      draw_unseen(context_.flat, pictures.sample(), Blend::add);
      return true;
    case 1:
      draw_unseen(context_.flat, pictures.get(make_texture(2, 2)), Blend::add);
      return true;
    case 2:
      draw_unseen(context_.flat, pictures.sample(), Blend::blend);
      return true;
    case 3:
      draw_unseen(context_.flat, pictures.white(), Blend::blend);
      return true;
  }
  for (auto& command : context_.frame->interface_list.commands) {
    if (!command.texture || command.depth >= offscreen_depth || !pictures.has(*command.texture)) continue;
    const Texture& picture = *command.texture;
    Program& program = context_.program(command);
    const bool wide = std::has_single_bit(unsigned(picture.width)),
               high = std::has_single_bit(unsigned(picture.height));
    // One bit for each property: a 256 x 128 picture without a file is 1 + 2 + 4 = 7, and 8 is
    // added if the shapes program draws it.
    const int kind = wide | high << 1 | picture.file.empty() << 2 | (&program == &context_.shapes) << 3;
    // A kind is only noted when it first turns up; a later call that meets it again makes the
    // trial draw.
    if (shown_.insert(kind).second) return true;  // this frame took long enough, because it shows the first of its kind
    if (!warmed_up_.insert(kind).second) continue;
    draw_unseen(program, pictures.get(command.texture), Blend::blend);
    return true;
  }
  return false;
}

}  // namespace rt::gl
