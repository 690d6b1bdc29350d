#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <tuple>

#include "engine/render/ahead.hpp"
#include "engine/render/passes.hpp"
#include "engine/render/shaders.hpp"

namespace rt::gl {

namespace {
enum Feature {
  skinned = 1,
  cut = 2,
  shadowed = 4,
  soft = 8,
  unlit = 16,
  glossy = 32,
  clear_surface = 64,
  depth_only = 128,
  matte = 256
};

std::string defines(int features, bool software) {
  const char* names[] = {"SKINNED", "CUT", "SHADOWED", "SOFT", "PLAIN", "GLOSSY", "CLEAR", "DEPTH", "MATTE"};
  std::string text = software ? "" : "#define SMOOTH\n";
  for (int i = 0; i < 9; ++i)
    if (features & 1 << i) text += std::string("#define ") + names[i] + "\n";
  return text + "#define SHADOW_BIAS 0.0011\n";
}

std::array<float, 12> rows_of(const Matrix& m) {  // as shaders expect it
  return {m.right.x,   m.up.x,     m.forward.x, m.origin.x, m.right.y,   m.up.y,
          m.forward.y, m.origin.y, m.right.z,   m.up.z,     m.forward.z, m.origin.z};
}
void set(GLint place, Vector3 v) { glUniform3f(place, v.x, v.y, v.z); }
void set(GLint place, Color c) { glUniform3f(place, c.r, c.g, c.b); }

bool lies_flat(const MeshOnCard& mesh, const Matrix& place) {
  return mesh.low.y == mesh.high.y && std::abs(place.right.y) + std::abs(place.forward.y) < 0.001f;
}

constexpr int shadow_side = 1024;
void bind_shadows(GLuint map) {
  glActiveTexture(GL_TEXTURE1);
  glBindTexture(GL_TEXTURE_2D, map);
  glActiveTexture(GL_TEXTURE0);
}
}  // namespace

WorldPass::WorldPass(Palette& palette, EffectsPass& effects) : palette_(palette), effects_(effects) {
  glGenTextures(1, &shadow_map_);
  glBindTexture(GL_TEXTURE_2D, shadow_map_);
  glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT16, shadow_side, shadow_side, 0, GL_DEPTH_COMPONENT,
               GL_UNSIGNED_SHORT, nullptr);
  const std::pair<GLenum, GLint> settings[] = {{GL_TEXTURE_MIN_FILTER, GL_LINEAR},
                                               {GL_TEXTURE_MAG_FILTER, GL_LINEAR},
                                               {GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE},
                                               {GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE},
                                               {GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE},
                                               {GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL}};
  for (auto [what, value] : settings) glTexParameteri(GL_TEXTURE_2D, what, value);
  glGenFramebuffers(1, &shadow_frame_);
  glBindFramebuffer(GL_FRAMEBUFFER, shadow_frame_);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, shadow_map_, 0);
}

// ---- what is seen

const MeshOnCard& WorldPass::far_twin(const Item& item) {
  Meshes& meshes = palette_.meshes;
  if (item.place.mirrored())
    if (auto& mesh = meshes.twin(item.mesh, "_mirrored_far"); &mesh != &meshes.get(item.mesh)) return mesh;
  return meshes.twin(item.mesh, "_far");
}

void WorldPass::find_seen() {
  seen_.clear();
  Meshes& meshes = palette_.meshes;
  for (const Item& item : palette_.frame->items) {
    const MeshOnCard& mesh = item.place.mirrored() ? meshes.twin(item.mesh, "_mirrored") : meshes.get(item.mesh);
    if (!mesh.indices) continue;
    const Matrix& m = item.place;
    const float scale = std::max({length(m.right), length(m.up), length(m.forward)});
    if (item.bones < 0)
      seen_.push_back(
          {&item, &mesh, &mesh, m.point((mesh.low + mesh.high) / 2), scale * distance(mesh.low, mesh.high) / 2});
    else
      seen_.push_back({&item, &mesh, &far_twin(item),
                       m.point(palette_.frame->bones[item.bones][0].point({0, 1, 0})),  // near the hips
                       scale * 1.8f});
  }
}

Eye WorldPass::eye_of(const Sight& view, bool flipped, int height) {
  const Matrix& place = view.place;
  Matrix4 projection = view.orthographic > 0 ? parallel(view.orthographic * view.aspect, view.orthographic,
                                                        view.near_plane, view.far_plane)
                                             : perspective(view.fov, view.aspect, view.near_plane, view.far_plane);
  for (int i = 0; i < 4; ++i) {
    projection.m[i * 4] += 2 * view.aside * projection.m[i * 4 + 3];
    projection.m[i * 4 + 1] += 2 * view.shift * projection.m[i * 4 + 3];
  }
  if (flipped)
    for (int i = 0; i < 4; ++i) projection.m[i * 4 + 1] *= -1;
  const float half = view.orthographic > 0 ? 0 : std::tan(view.fov * std::numbers::pi_v<float> / 360);
  return {projection * place.inverse(),        place.origin, place.right, place.up, flipped, view.layers, ++stamps_,
          half > 0 ? height / 2 / half : 1e9f, half};
}
bool Eye::sees(Vector3 center, float radius) const {
  const auto& m = to_screen.m;
  for (int side = 0; side < 6; ++side) {
    const float sign = side % 2 ? 1.f : -1.f;
    const int axis = side / 2;
    const Vector3 normal{m[3] + sign * m[axis], m[7] + sign * m[4 + axis], m[11] + sign * m[8 + axis]};
    if (dot(normal, center) + m[15] + sign * m[12 + axis] < -radius * length(normal)) return false;
  }
  return true;
}
bool WorldPass::is_in(const Seen& one, const Eye& eye) {
  return (eye.layers >> one.item->layer & 1) && eye.sees(one.center, one.radius);
}
void WorldPass::each_texture(const Eye& eye, const std::function<void(const TexturePtr&)>& call) const {
  for (const Seen& one : seen_)
    if (is_in(one, eye)) call(one.item->material->texture);
}

// ---- programs

Program& WorldPass::program(int features) {
  const auto found = programs_.find(features);
  if (found != programs_.end()) return found->second;
  compiler_released_ = false;
  return programs_
      .try_emplace(features, shaders::world_vertex, shaders::world_fragment, defines(features, palette_.software))
      .first->second;
}
int WorldPass::features_of(const Item& item, const MeshOnCard& mesh, bool depth, bool shadows) const {
  const Material& m = *item.material;
  int features = item.bones >= 0 && mesh.skinned ? skinned : 0;
  if (m.blend == Blend::cut) features |= cut;
  if (depth) return features | depth_only;
  if (m.shading == Shading::plain) return features | unlit;
  if (m.blend == Blend::blend || m.blend == Blend::add || item.opacity < 1) features |= clear_surface;
  if (m.shading == Shading::soft) return features | soft;
  if (m.gloss > 0.3f || m.metal > 0) features |= glossy;
  if (m.gloss <= 0) features |= matte;
  return shadows && item.receives_shadow ? features | shadowed : features;
}

// Drivers finish a program only when it first draws something, and again for another way to blend or another kind of
// target. Together that took half a second when a match first appeared. So each one is tried out in advance, one at a
// time.
void WorldPass::prepare() {
  static constexpr Rehearsal needed[] = {{matte | shadowed},
                                         {matte | cut},
                                         {matte},
                                         {unlit},
                                         {unlit, Way::blended},
                                         {unlit, Way::usual, true},
                                         {0, Way::usual, true},
                                         {skinned, Way::onto_picture},
                                         {skinned, Way::onto_picture, true},
                                         {0, Way::onto_picture, true},
                                         {glossy, Way::onto_picture, true},
                                         {skinned | clear_surface | shadowed, Way::looked_through},
                                         {skinned | clear_surface | shadowed, Way::looked_through, true},
                                         {skinned | soft},
                                         {soft},
                                         {skinned | soft | clear_surface, Way::looked_through}};
  constexpr std::size_t soft_ones = 3;  // at the end
  if (rehearsed_ < std::size(needed) - (soft_shading_soon ? 0 : soft_ones)) return rehearse(needed[rehearsed_++]);
  if (effects_.rehearse()) return;
  // It uses much memory; the next program starts it again.
  if (!std::exchange(compiler_released_, true)) glReleaseShaderCompiler();
}
void WorldPass::rehearse(const Rehearsal& what) {
  const MeshOnCard& mesh = palette_.meshes.get("quad");
  Pictures& pictures = palette_.pictures;
  const bool blends = what.way == Way::blended || what.way == Way::looked_through;
  Program& p = program(what.features);
  states(true, !blends, true, blends);
  blend(Blend::blend);
  p.use();
  glUniformMatrix4fv(p["to_screen"], 1, false, nowhere.m.data());
  p.stamp = 0;
  bind_shadows(shadow_map_);
  if (what.way == Way::onto_picture) glBindFramebuffer(GL_FRAMEBUFFER, pictures.target(camera_texture(2, 2)).frame);
  glBindTexture(GL_TEXTURE_2D, what.bare ? pictures.white() : pictures.sample());
  glBindVertexArray(mesh.array);
  const auto draw = [] { glDrawElements(GL_TRIANGLES, 3, GL_UNSIGNED_SHORT, nullptr); };
  if (what.way == Way::looked_through) mark_surface(draw), glDepthFunc(GL_LEQUAL);
  if (what.way == Way::blended) glEnable(GL_POLYGON_OFFSET_FILL);
  draw();
  glDisable(GL_POLYGON_OFFSET_FILL), glDepthFunc(GL_LESS);
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

// ---- drawing

void WorldPass::begin_view(Program& p, const Eye& eye) {
  if (p.stamp == eye.stamp) return;
  p.stamp = eye.stamp;
  const Frame& frame = *palette_.frame;
  glUniformMatrix4fv(p["to_screen"], 1, false, eye.to_screen.m.data());
  glUniformMatrix4fv(p["to_shadow"], 1, false, sun_eye_.to_screen.m.data());
  const Color& s = frame.light.sun;
  set(p["eye"], eye.at), set(p["to_sun"], frame.to_sun);
  set(p["sun"], Color{s.r * frame.sun_strength, s.g * frame.sun_strength, s.b * frame.sun_strength, 1});
  set(p["sky"], frame.light.sky), set(p["ground"], frame.light.ground), set(p["haze"], frame.light.haze);
  glUniform1f(p["haze_density"], frame.light.haze_density);
}
void WorldPass::use(Program& p, const Material& material, GLuint surface, float opacity) {
  glBindTexture(GL_TEXTURE_2D, surface);
  const Color& c = material.color;
  glUniform4f(p["tint"], c.r, c.g, c.b, c.a * opacity);
  const Vector2 offset{material.offset.x - std::floor(material.offset.x),
                       material.offset.y - std::floor(material.offset.y)};
  glUniform4f(p["picture"], offset.x, offset.y, material.tiling.x, material.tiling.y);
  glUniform1f(p["gloss"], material.gloss), glUniform1f(p["metal"], material.metal);
}
void WorldPass::use(Program& p, const Bones& bones) {
  std::array<float, bone_count * 12> rows;
  for (int i = 0; i < bone_count; ++i) std::ranges::copy(rows_of(bones[i]), rows.begin() + i * 12);
  glUniform4fv(p["bones"], bone_count * 3, rows.data());
}

Matrix WorldPass::place_for(const Seen& one, const Eye& eye) {  // see MeshRenderer::least and ::behind
  Matrix place = one.item->place;
  if (one.item->least <= 0 && one.item->behind <= 0) return place;
  const float away = distance(one.center, eye.at), high = 2 * one.mesh->high.y * length(place.up);
  const float larger = std::max(1.f, one.item->least * 2 * eye.half_height * away / high);
  place.right = place.right * larger, place.up = place.up * larger, place.forward = place.forward * larger;
  // It moves nearer to the eye by as much as it has grown into the ground, and shrinks to match, so it looks the same.
  const float near = std::max(0.5f, 1 - 10 * (larger - 1) * one.mesh->high.y / away);
  const float farther = near + one.item->behind * larger * high / 2 / away;
  place.right = place.right * near, place.up = place.up * near, place.forward = place.forward * near;
  place.origin += (one.center - eye.at) * (farther - 1);
  return place;
}

void WorldPass::draw(const std::vector<Seen>& items, const Eye& eye, bool depth, bool shadows) {
  // Pixels from the middle to the edge, below which the coarse mesh is used. If this were larger, hair would pierce the
  // coarse helmets.
  constexpr float small = 55;
  const Material* material = nullptr;
  const Program* last = nullptr;
  int bones = -1;
  for (const Seen& one : items) {
    const Item& item = *one.item;
    Program& p = program(features_of(item, *one.mesh, depth, shadows));
    if (&p != last) p.use(), begin_view(p, eye), last = &p, material = nullptr, bones = -1;
    if (item.material.get() != material) {
      const GLuint surface = palette_.pictures.get(item.material->texture);
      if (!surface) continue;
      material = item.material.get();
      use(p, *material, surface, item.opacity);
    }
    if (item.bones >= 0 && item.bones != bones) use(p, palette_.frame->bones[bones = item.bones]);
    glUniform4fv(p["place"], 3, rows_of(depth ? item.place : place_for(one, eye)).data());
    glFrontFace(item.place.mirrored() != eye.flipped ? GL_CCW : GL_CW);
    const MeshOnCard& mesh =
        depth || eye.pixels * one.radius / distance(one.center, eye.at) < small ? *one.far : *one.mesh;
    glBindVertexArray(mesh.array);
    glDrawElements(GL_TRIANGLES, mesh.indices, GL_UNSIGNED_SHORT, nullptr);
  }
}

void WorldPass::draw_shadows(const Eye& eye) {  // from the light, a square around the figures in this view
  const Frame& frame = *palette_.frame;
  std::vector<Seen> casters;
  Vector3 low{1e9f, 1e9f, 1e9f}, high = -low;
  for (const Seen& one : seen_) {
    if (!one.item->casts_shadow || one.radius > 6 || one.item->material->blend == Blend::blend ||
        one.item->material->blend == Blend::add)
      continue;
    if (!eye.sees(one.center, one.radius + 1) || distance(one.center, eye.at) > frame.shadow_distance) continue;
    casters.push_back(one);
    low = {std::min(low.x, one.center.x), std::min(low.y, one.center.y), std::min(low.z, one.center.z)};
    high = {std::max(high.x, one.center.x), std::max(high.y, one.center.y), std::max(high.z, one.center.z)};
  }
  glBindFramebuffer(GL_FRAMEBUFFER, shadow_frame_);
  glViewport(0, 0, shadow_side, shadow_side);
  states(true, true, true, false);
  glClear(GL_DEPTH_BUFFER_BIT);
  const float reach = casters.empty() ? 8 : std::clamp(std::ceil(distance(low, high) / 4 + 1.5f) * 2, 4.f, 24.f);
  const Vector3 center = casters.empty() ? Vector3{} : (low + high) / 2;
  Matrix light = Placement{{}, Quaternion::looking(-frame.to_sun)}.matrix();
  const float texel = 2 * reach / shadow_side;  // moving by whole texels keeps the edges still
  Vector3 c = light.inverse().point(center);
  c = {std::round(c.x / texel) * texel, std::round(c.y / texel) * texel, c.z - 30};
  light.origin = light.point(c);
  sun_eye_ = {
      parallel(reach, reach, 1, 70) * light.inverse(), light.origin, light.right, light.up, false, -1, ++stamps_};
  bind_shadows(0);  // it is the target now
  const bool whole = palette_.allowance.all_there;
  draw(casters, sun_eye_, true, false);
  palette_.allowance.all_there = whole;  // a shadow from outside the picture may appear once its figure is loaded
  bind_shadows(shadow_map_);
}

void WorldPass::clear(const Sight& view) const {
  states(true, true, false, false);
  const Color c = view.clear == Clear::sky ? palette_.frame->light.haze : view.background;
  if (view.clear == Clear::sky || view.clear == Clear::color) {
    glClearColor(c.r * c.a, c.g * c.a, c.b * c.a, view.clear == Clear::sky ? 1 : c.a);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
  } else if (view.clear == Clear::depth) glClear(GL_DEPTH_BUFFER_BIT);
}

// Only the front of a translucent figure should be visible. So the nearest surface is marked before it is painted.
void WorldPass::mark_surface(const std::function<void()>& draw) {
  glDisable(GL_POLYGON_OFFSET_FILL);
  glColorMask(false, false, false, false), glDepthMask(true);
  draw();
  glColorMask(true, true, true, true), glDepthMask(false);
}
void WorldPass::draw_surface(std::span<const Seen> from_first, const Eye& eye, bool shadows) {
  std::vector<Seen> parts;
  for (const Seen& one : from_first)
    if (one.item->opacity < 1 && one.item->bones == from_first.front().item->bones) parts.push_back(one);
  mark_surface([&] { draw(parts, eye, false, shadows); });
}

void WorldPass::draw(const Sight& view, const Eye& eye, bool shadows, float part) {
  clear(view);
  std::vector<Seen> solid, clear_ones;
  for (const Seen& one : seen_) {
    if (!is_in(one, eye)) continue;
    const Blend how = one.item->material->blend;
    const bool whole = one.item->opacity >= 1 && (how == Blend::solid || how == Blend::cut);
    (whole ? solid : clear_ones).push_back(one);
  }
  // What covers others comes first, the sky last.
  std::ranges::stable_sort(solid, {}, [](const Seen& s) { return s.radius > 3 ? s.radius : 0; });
  if (part < 1) solid.resize(std::size_t(float(solid.size()) * part)), clear_ones.clear();
  draw(solid, eye, false, shadows);
  states(true, false, true, true);
  const auto is_small = [](const Seen& s) { return s.radius < 2; };
  // Marks on the ground are drawn first: wide ones, then small ones, each from low to high. The rest is drawn from far
  // to near.
  std::ranges::stable_sort(clear_ones, {}, [&](const Seen& s) {
    return lies_flat(*s.mesh, s.item->place) ? std::tuple(false, is_small(s), s.center.y)
                                             : std::tuple(true, true, -distance(s.center, eye.at));
  });
  glPolygonOffset(-1, -4);
  const Item* figure = nullptr;
  for (auto now = clear_ones.begin(); now != clear_ones.end(); ++now) {
    const Seen& one = *now;
    if (one.item->opacity < 1) {
      if (!figure || one.item->bones != figure->bones) draw_surface({now, clear_ones.end()}, eye, shadows);
      figure = one.item;
      glDepthFunc(GL_LEQUAL);
      blend(Blend::blend);
      draw({one}, eye, false, shadows);
      glDepthFunc(GL_LESS);
      continue;
    }
    // Small ones are shadows and marks, which may be slightly below the pitch.
    is_small(one) ? glEnable(GL_POLYGON_OFFSET_FILL) : glDisable(GL_POLYGON_OFFSET_FILL);
    blend(one.item->material->blend);
    draw({one}, eye, false, shadows);
  }
  glDisable(GL_POLYGON_OFFSET_FILL);
  effects_.draw(eye);
}

}  // namespace rt::gl
