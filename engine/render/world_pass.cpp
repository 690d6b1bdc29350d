/*
 * Draws a frame's items for one camera after another, with shadows from the sun.
 * find_visible_items chooses a mesh and a bounding ball for each item; eye_of turns a camera into
 * an Eye with a stamp of its own. draw_shadows then fills the shadow map and sets sun_eye_, so it
 * must come before the draw that uses shadows. Programs are compiled for each set of Feature bits
 * when first needed, or ahead of time by prepare. The visible items point into the frame, so its
 * item list must not change until they are found anew.
 */
#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <tuple>

#include "engine/render/passes.hpp"
#include "engine/render/preload.hpp"
#include "engine/render/shaders.hpp"

namespace rt::gl {

namespace {
// The bits follow the order of the names in defines(): glossy is 1 << 5 and belongs to names[5]. A
// new feature needs its bit, its name at the same place and a higher loop limit there.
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

// SMOOTH is left out for software rendering, which then reads the shadow map once per pixel
// instead of four times. Features of 5, skinned and shadowed, define SKINNED and SHADOWED.
std::string defines(int features, bool software) {
  const char* names[] = {"SKINNED", "CUT", "SHADOWED", "SOFT", "PLAIN", "GLOSSY", "CLEAR", "DEPTH", "MATTE"};
  std::string text = software ? "" : "#define SMOOTH\n";
  for (int i = 0; i < 9; ++i)
    if (features & 1 << i) text += std::string("#define ") + names[i] + "\n";
  return text + "#define SHADOW_BIAS 0.0011\n";
}

// Each group of four is one row, so the vertex shader gets a coordinate from a single dot product.
// With w = 1 the origin is added, and with w = 0, for normals, it drops out.
std::array<float, 12> rows_of(const Matrix& m) {  // as shaders expect it
  return {m.right.x,   m.up.x,     m.forward.x, m.origin.x, m.right.y,   m.up.y,
          m.forward.y, m.origin.y, m.right.z,   m.up.z,     m.forward.z, m.origin.z};
}
void set(GLint location, Vector3 v) { glUniform3f(location, v.x, v.y, v.z); }
void set(GLint location, Color c) { glUniform3f(location, c.r, c.g, c.b); }

// The mesh must have no height, and its right and forward axes no slope. Turning it about the
// vertical keeps it flat.
bool lies_flat(const GpuMesh& mesh, const Matrix& transform) {
  return mesh.low.y == mesh.high.y && std::abs(transform.right.y) + std::abs(transform.forward.y) < 0.001f;
}

constexpr int shadow_map_size = 1024;
// Unit 0 is made active again because the surface pictures are bound without choosing a unit.
void bind_shadows(GLuint map) {
  glActiveTexture(GL_TEXTURE1);
  glBindTexture(GL_TEXTURE_2D, map);
  glActiveTexture(GL_TEXTURE0);
}
}  // namespace

WorldPass::WorldPass(RenderContext& context, EffectsPass& effects) : context_(context), effects_(effects) {
  glGenTextures(1, &shadow_map_);
  glBindTexture(GL_TEXTURE_2D, shadow_map_);
  glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT16, shadow_map_size, shadow_map_size, 0, GL_DEPTH_COMPONENT,
               GL_UNSIGNED_SHORT, nullptr);
  // With the compare mode, a lookup returns how far the given depth passes the test, not the depth
  // itself; sampler2DShadow requires this.
  const std::pair<GLenum, GLint> settings[] = {{GL_TEXTURE_MIN_FILTER, GL_LINEAR},
                                               {GL_TEXTURE_MAG_FILTER, GL_LINEAR},
                                               {GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE},
                                               {GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE},
                                               {GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE},
                                               {GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL}};
  for (auto [setting, value] : settings) glTexParameteri(GL_TEXTURE_2D, setting, value);
  glGenFramebuffers(1, &shadow_frame_);
  glBindFramebuffer(GL_FRAMEBUFFER, shadow_frame_);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, shadow_map_, 0);
}

// ---- what is seen

const GpuMesh& WorldPass::far_variant(const DrawItem& item) {
  // If the variant turns out to be the plain mesh itself, there is no mirrored coarse one, and the
  // item falls back to "_far".
  Meshes& meshes = context_.meshes;
  if (item.transform.mirrored())
    if (auto& mesh = meshes.variant(item.mesh, "_mirrored_far"); &mesh != &meshes.get(item.mesh)) return mesh;
  return meshes.variant(item.mesh, "_far");
}

void WorldPass::find_visible_items() {
  visible_items_.clear();
  Meshes& meshes = context_.meshes;
  for (const DrawItem& item : context_.frame->items) {
    const GpuMesh& mesh = item.transform.mirrored() ? meshes.variant(item.mesh, "_mirrored") : meshes.get(item.mesh);
    if (!mesh.indices) continue;
    const Matrix& m = item.transform;
    // The longest axis, so that the ball still encloses an item that is stretched unevenly.
    const float scale = std::max({length(m.right), length(m.up), length(m.forward)});
    // Without bones the ball comes from the mesh's box: one of 2 by 2 by 1 has a diagonal of 3 and
    // so a radius of 1.5. A pose can leave that box, so a figure gets a fixed ball around a point
    // of its first bone. Only figures have a separate coarse mesh.
    if (item.bones < 0)
      visible_items_.push_back(
          {&item, &mesh, &mesh, m.point((mesh.low + mesh.high) / 2), scale * distance(mesh.low, mesh.high) / 2});
    else
      visible_items_.push_back({&item, &mesh, &far_variant(item),
                                m.point(context_.frame->bones[item.bones][0].point({0, 1, 0})),  // near the hips
                                scale * 1.8f});
  }
}

Eye WorldPass::eye_of(const CameraView& view, bool flipped, int height) {
  const Matrix& transform = view.transform;
  Matrix4 projection = view.orthographic > 0 ? orthographic(view.orthographic * view.aspect, view.orthographic,
                                                            view.near_plane, view.far_plane)
                                             : perspective(view.fov, view.aspect, view.near_plane, view.far_plane);
  // Adding a multiple of w to x and y moves the finished picture without changing the perspective.
  // The screen is 2 wide in these units, so an `aside` of 0.25 moves it by a quarter of its width.
  for (int i = 0; i < 4; ++i) {
    projection.m[i * 4] += 2 * view.aside * projection.m[i * 4 + 3];
    projection.m[i * 4 + 1] += 2 * view.shift * projection.m[i * 4 + 3];
  }
  // Comes after the shift, so that the shift is turned over too. It also reverses the winding of
  // triangles, which draw makes up for with glFrontFace.
  if (flipped)
    for (int i = 0; i < 4; ++i) projection.m[i * 4 + 1] *= -1;
  // The tangent of half the field of view, from degrees: 60 gives 0.577. At a height of 1080
  // pixels, a length of 1 at distance 1 then covers 540 / 0.577 = 935 pixels. An orthographic eye
  // gets 1e9 instead, so that distance doesn't select the coarse mesh.
  const float half = view.orthographic > 0 ? 0 : std::tan(view.fov * std::numbers::pi_v<float> / 360);
  return {projection * transform.inverse(),
          transform.origin,
          transform.right,
          transform.up,
          flipped,
          view.layers,
          ++last_view_id_,
          half > 0 ? height / 2 / half : 1e9f,
          half};
}
// Takes the six planes of the view from the rows of the matrix, w plus or minus x, y or z. The
// normals aren't of length 1, so the radius is scaled by their length instead. A ball just outside
// a corner may still pass, which costs a draw but loses nothing.
bool Eye::is_visible(Vector3 center, float radius) const {
  const auto& m = to_screen.m;
  for (int side = 0; side < 6; ++side) {
    const float sign = side % 2 ? 1.f : -1.f;
    const int axis = side / 2;
    const Vector3 normal{m[3] + sign * m[axis], m[7] + sign * m[4 + axis], m[11] + sign * m[8 + axis]};
    if (dot(normal, center) + m[15] + sign * m[12 + axis] < -radius * length(normal)) return false;
  }
  return true;
}
bool WorldPass::is_in(const VisibleItem& visible, const Eye& eye) {
  // `layers` has one bit per layer: with a value of 8, only items of layer 3 are seen.
  return (eye.layers >> visible.item->layer & 1) && eye.is_visible(visible.center, visible.radius);
}
// A picture is passed once for each item that uses it, so the receiver has to cope with repeats.
void WorldPass::for_each_texture(const Eye& eye, const std::function<void(const TexturePtr&)>& call) const {
  for (const VisibleItem& visible : visible_items_)
    if (is_in(visible, eye)) call(visible.item->material->texture);
}

// ---- programs

Program& WorldPass::program(int features) {
  const auto found = programs_.find(features);
  if (found != programs_.end()) return found->second;
  // Compiling wakes the shader compiler again, so prepare has to release it once more. Callers
  // hold on to the returned reference while asking for other programs, so elements of programs_
  // must stay where they are.
  compiler_released_ = false;
  return programs_
      .try_emplace(features, shaders::world_vertex, shaders::world_fragment, defines(features, context_.software))
      .first->second;
}
int WorldPass::features_of(const DrawItem& item, const GpuMesh& mesh, bool depth, bool shadows) const {
  const Material& m = *item.material;
  // A figure whose mesh carries no weights is drawn without bones.
  int features = item.bones >= 0 && mesh.skinned ? skinned : 0;
  if (m.blend == Blend::cut) features |= cut;
  // For depth, only bones and holes matter. Returning here lets all other materials share a
  // program.
  if (depth) return features | depth_only;
  // Unlit surfaces already carry their alpha in the painted colour, so they need no clear variant.
  if (m.shading == Shading::plain) return features | unlit;
  if (m.blend == Blend::blend || m.blend == Blend::add || item.opacity < 1) features |= clear_surface;
  if (m.shading == Shading::soft) return features | soft;
  // A gloss of 0 gives matte, and one above 0.3 a highlight; between them the light is computed
  // per pixel without a highlight. A solid unskinned item with neither gloss nor metal that
  // receives shadows has 256 + 4 = 260.
  if (m.gloss > 0.3f || m.metal > 0) features |= glossy;
  if (m.gloss <= 0) features |= matte;
  return shadows && item.receives_shadow ? features | shadowed : features;
}

// Drivers finish a program only when it first draws something, and again for another way to blend or another kind of
// target. Together that took half a second when a match first appeared. So each one is tried out in advance, one at a
// time.
void WorldPass::prepare() {
  static constexpr WarmUp variants[] = {{matte | shadowed},
                                        {matte | shadowed, DrawMode::normal, true},
                                        {matte | cut},
                                        {matte},
                                        {unlit},
                                        {unlit, DrawMode::blended},
                                        {unlit, DrawMode::blended, true},
                                        {unlit, DrawMode::normal, true},
                                        {0, DrawMode::normal, true},
                                        {skinned, DrawMode::to_texture},
                                        {skinned, DrawMode::to_texture, true},
                                        {0, DrawMode::to_texture, true},
                                        {glossy, DrawMode::to_texture, true},
                                        {skinned | clear_surface | shadowed, DrawMode::see_through},
                                        {skinned | clear_surface | shadowed, DrawMode::see_through, true},
                                        {clear_surface | shadowed, DrawMode::see_through, true},
                                        {skinned | soft},
                                        {soft},
                                        {skinned | soft | clear_surface, DrawMode::see_through}};
  // These variants must stay last, since they are left out by shortening the count. Of 19 entries,
  // 16 are tried without them. If preloads_soft_shading is switched on later, the counter simply
  // goes on to the rest.
  constexpr std::size_t soft_variant_count = 3;  // at the end
  if (warmed_up_ < std::size(variants) - (preloads_soft_shading ? 0 : soft_variant_count))
    return warm_up(variants[warmed_up_++]);
  if (effects_.warm_up()) return;
  // It uses much memory; the next program starts it again.
  if (!std::exchange(compiler_released_, true)) glReleaseShaderCompiler();
}
// Draws a triangle outside the picture, with the same blending, depth and target as a real one
// would have. If the real drawing changes its states, this has to follow, or the driver does its
// work again at the first real use.
void WorldPass::warm_up(const WarmUp& variant) {
  const GpuMesh& mesh = context_.meshes.get("quad");
  Pictures& pictures = context_.pictures;
  const bool blends = variant.mode == DrawMode::blended || variant.mode == DrawMode::see_through;
  Program& p = program(variant.features);
  set_states(true, !blends, true, blends);
  set_blend(Blend::blend);
  p.use();
  glUniformMatrix4fv(p["to_screen"], 1, false, off_screen.m.data());
  // to_screen now holds the matrix that moves everything off the screen. Forgetting the view makes
  // begin_view send the right one next time.
  p.view_id = 0;
  bind_shadows(shadow_map_);
  if (variant.mode == DrawMode::to_texture)
    glBindFramebuffer(GL_FRAMEBUFFER, pictures.target(camera_texture(2, 2)).frame);
  glBindTexture(GL_TEXTURE_2D, variant.is_untextured ? pictures.white() : pictures.sample());
  glBindVertexArray(mesh.array);
  const auto draw = [] { glDrawElements(GL_TRIANGLES, 3, GL_UNSIGNED_SHORT, nullptr); };
  // Follows the two passes that a translucent figure takes in the real drawing, marking included.
  if (variant.mode == DrawMode::see_through) {
    mark_surface(draw);
    glDepthFunc(GL_LEQUAL);
  }
  if (variant.mode == DrawMode::blended) glEnable(GL_POLYGON_OFFSET_FILL);
  draw();
  // Puts back what the modes above may have changed, so that the next drawing starts from the
  // usual depth test and the main target.
  glDisable(GL_POLYGON_OFFSET_FILL);
  glDepthFunc(GL_LESS);
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

// ---- drawing

void WorldPass::begin_view(Program& p, const Eye& eye) {
  // Uniforms stay with their program, so the values of a view are sent once per program and stamp.
  // That holds only if light and sun_eye_ don't change between draws with the same eye.
  if (p.view_id == eye.stamp) return;
  p.view_id = eye.stamp;
  const Frame& frame = *context_.frame;
  glUniformMatrix4fv(p["to_screen"], 1, false, eye.to_screen.m.data());
  glUniformMatrix4fv(p["to_shadow"], 1, false, sun_eye_.to_screen.m.data());
  const Color& s = frame.light.sun;
  set(p["eye"], eye.position);
  set(p["to_sun"], frame.to_sun);
  set(p["sun"], Color{s.r * frame.sun_strength, s.g * frame.sun_strength, s.b * frame.sun_strength, 1});
  set(p["sky"], frame.light.sky);
  set(p["ground"], frame.light.ground);
  set(p["haze"], frame.light.haze);
  glUniform1f(p["haze_density"], frame.light.haze_density);
}
void WorldPass::use(Program& p, const Material& material, GLuint surface, float opacity) {
  glBindTexture(GL_TEXTURE_2D, surface);
  const Color& c = material.color;
  glUniform4f(p["tint"], c.r, c.g, c.b, c.a * opacity);
  // Only the fraction is kept, as a long scrolling offset would lose precision: 7.25 becomes 0.25,
  // and -0.25 becomes 0.75. A repeating picture looks the same.
  glUniform2f(p["picture_offset"], material.offset.x - std::floor(material.offset.x),
              material.offset.y - std::floor(material.offset.y));
  glUniform1f(p["gloss"], material.gloss);
  glUniform1f(p["metal"], material.metal);
}
// Three rows per bone, as the vertex shader multiplies its bone numbers by 3. Its array has 87
// places, so bone_count can't exceed 29 without enlarging it.
void WorldPass::use(Program& p, const Bones& bones) {
  std::array<float, bone_count * 12> rows;
  for (int i = 0; i < bone_count; ++i) std::ranges::copy(rows_of(bones[i]), rows.begin() + i * 12);
  glUniform4fv(p["bones"], bone_count * 3, rows.data());
}

Matrix WorldPass::transform_for(const VisibleItem& visible, const Eye& eye) {  // see MeshRenderer::least and ::behind
  Matrix transform = visible.item->transform;
  if (visible.item->min_height <= 0 && visible.item->behind <= 0) return transform;
  // Twice the top of the mesh is taken as its height, so its origin should be in its middle. An
  // item with min_height needs a top above 0, because the height divides below.
  const float eye_distance = distance(visible.center, eye.position),
              height = 2 * visible.mesh->high.y * length(transform.up);
  // Grows the item until it fills at least min_height of the picture. With min_height 0.05,
  // half_height 0.5, a distance of 40 and a height of 1, growth is 0.05 * 2 * 0.5 * 40 = 2. An
  // orthographic eye has a half_height of 0, so nothing grows there.
  const float growth = std::max(1.f, visible.item->min_height * 2 * eye.half_height * eye_distance / height);
  transform.right = transform.right * growth;
  transform.up = transform.up * growth;
  transform.forward = transform.forward * growth;
  // It moves nearer to the eye by as much as it has grown into the ground, and shrinks to match, so it looks the same.
  const float nearer_factor = std::max(0.5f, 1 - 10 * (growth - 1) * visible.mesh->high.y / eye_distance);
  // For a growth of 2, a top of 0.5 and a distance of 40, nearer_factor is 1 - 5 / 40 = 0.875: the
  // item comes 5 nearer and is scaled by 1.75 in all. `behind` then moves it away by that part of
  // half its grown height, without changing its scale.
  const float distance_factor = nearer_factor + visible.item->behind * growth * height / 2 / eye_distance;
  transform.right = transform.right * nearer_factor;
  transform.up = transform.up * nearer_factor;
  transform.forward = transform.forward * nearer_factor;
  transform.origin += (visible.center - eye.position) * (distance_factor - 1);
  return transform;
}

// Draws the items in the given order and changes program, material and bones only where they
// differ from the item before, so neighbours that share them are cheap. Opacity is sent together
// with the material; items that share a material but differ in opacity therefore need separate
// calls when they are painted.
void WorldPass::draw(const std::vector<VisibleItem>& items, const Eye& eye, bool depth, bool shadows) {
  // Pixels from the middle to the edge, below which the coarse mesh is used. If this were larger, hair would pierce the
  // coarse helmets.
  constexpr float min_detail_pixels = 55;
  const Material* material = nullptr;
  const Program* last_program = nullptr;
  int bones = -1;
  for (const VisibleItem& visible : items) {
    const DrawItem& item = *visible.item;
    Program& p = program(features_of(item, *visible.mesh, depth, shadows));
    if (&p != last_program) {
      p.use();
      begin_view(p, eye);
      last_program = &p;
      // Material and bones are uniforms of a program, so another program has to receive them
      // again.
      material = nullptr;
      bones = -1;
    }
    if (item.material.get() != material) {
      const GLuint surface = context_.pictures.get(item.material->texture);
      // The item is left out if there is no picture to draw it with. `material` keeps its old
      // value, so the next item with this material asks again.
      if (!surface) continue;
      material = item.material.get();
      use(p, *material, surface, item.opacity);
    }
    if (item.bones >= 0 && item.bones != bones) use(p, context_.frame->bones[bones = item.bones]);
    // Shadows take the real size and place, as the growth depends on the eye of the camera.
    glUniform4fv(p["place"], 3, rows_of(depth ? item.transform : transform_for(visible, eye)).data());
    // A mirrored item and a flipped eye each reverse the winding, and together they cancel out.
    // Ordinary meshes have clockwise fronts.
    glFrontFace(item.transform.mirrored() != eye.flipped ? GL_CCW : GL_CW);
    // The ball's radius in pixels decides. For a figure of radius 1.8 and 935 pixels per unit, the
    // coarse mesh takes over at a distance of about 935 * 1.8 / 55 = 30.6. Shadows use it at any
    // distance.
    const GpuMesh& mesh =
        depth || eye.pixels * visible.radius / distance(visible.center, eye.position) < min_detail_pixels
            ? *visible.far
            : *visible.mesh;
    glBindVertexArray(mesh.array);
    glDrawElements(GL_TRIANGLES, mesh.indices, GL_UNSIGNED_SHORT, nullptr);
  }
}

void WorldPass::draw_shadows(const Eye& eye) {  // from the light, a square around the figures in this view
  const Frame& frame = *context_.frame;
  std::vector<VisibleItem> casters;
  Vector3 low{1e9f, 1e9f, 1e9f}, high = -low;
  for (const VisibleItem& visible : visible_items_) {
    // Large things would stretch the map until the figures' shadows became coarse, and blended
    // ones would cast solid shadows.
    if (!visible.item->casts_shadow || visible.radius > 6 || visible.item->material->blend == Blend::blend ||
        visible.item->material->blend == Blend::add)
      continue;
    // The extra 1 keeps figures just outside the picture, whose shadows may reach into it.
    if (!eye.is_visible(visible.center, visible.radius + 1) ||
        distance(visible.center, eye.position) > frame.shadow_distance)
      continue;
    casters.push_back(visible);
    low = {std::min(low.x, visible.center.x), std::min(low.y, visible.center.y), std::min(low.z, visible.center.z)};
    high = {std::max(high.x, visible.center.x), std::max(high.y, visible.center.y), std::max(high.z, visible.center.z)};
  }
  glBindFramebuffer(GL_FRAMEBUFFER, shadow_frame_);
  glViewport(0, 0, shadow_map_size, shadow_map_size);
  set_states(true, true, true, false);
  glClear(GL_DEPTH_BUFFER_BIT);
  // Half the diagonal between the outermost centres plus 3 for the figures themselves, rounded up
  // to an even number: 10 gives 8, and 12 gives 10. These coarse steps keep the texel size from
  // changing with each movement, which would make edges flicker. Without casters the map is still
  // cleared and the eye still set, so nothing old remains.
  const float half_width = casters.empty() ? 8 : std::clamp(std::ceil(distance(low, high) / 4 + 1.5f) * 2, 4.f, 24.f);
  const Vector3 center = casters.empty() ? Vector3{} : (low + high) / 2;
  Matrix light = Placement{{}, Quaternion::look_rotation(-frame.to_sun)}.matrix();
  const float texel = 2 * half_width / shadow_map_size;  // moving by whole texels keeps the edges still
  Vector3 c = light.inverse().point(center);
  // The light stands 30 before the centre. With planes at 1 and 70, casters from 29 before it to
  // 40 behind it are caught.
  c = {std::round(c.x / texel) * texel, std::round(c.y / texel) * texel, c.z - 30};
  light.origin = light.point(c);
  sun_eye_ = {orthographic(half_width, half_width, 1, 70) * light.inverse(),
              light.origin,
              light.right,
              light.up,
              false,
              -1,
              ++last_view_id_};
  // Reading a texture while drawing into it is undefined.
  bind_shadows(0);  // it is the target now
  const bool was_complete = context_.budget.is_complete;
  draw(casters, sun_eye_, true, false);
  context_.budget.is_complete = was_complete;  // a shadow from outside the picture may appear once its figure is loaded
  bind_shadows(shadow_map_);
}

// The sky is cleared to the colour of the haze, so distant things fade into it without an edge. A
// background is premultiplied by its alpha. With any other value of `clear` than these three, the
// view is drawn over what is there. glClear heeds the write masks, so the states are set first.
void WorldPass::clear(const CameraView& view) const {
  set_states(true, true, false, false);
  const Color c = view.clear == Clear::sky ? context_.frame->light.haze : view.background;
  if (view.clear == Clear::sky || view.clear == Clear::color) {
    glClearColor(c.r * c.a, c.g * c.a, c.b * c.a, view.clear == Clear::sky ? 1 : c.a);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
  } else if (view.clear == Clear::depth) glClear(GL_DEPTH_BUFFER_BIT);
}

// Only the front of a translucent figure should be visible. So the nearest surface is marked before it is painted.
void WorldPass::mark_surface(const std::function<void()>& draw) {
  // Any offset would put the marks at another depth than the surface painted afterwards. That
  // surface then lies exactly at the marked depth, so the caller must paint with GL_LEQUAL;
  // GL_LESS would reject all of it. Depth writing stays off when this returns.
  glDisable(GL_POLYGON_OFFSET_FILL);
  glColorMask(false, false, false, false);
  glDepthMask(true);
  draw();
  glColorMask(true, true, true, true);
  glDepthMask(false);
}
// Marks all remaining translucent parts with the same bones at once, so that a body doesn't shine
// through its own clothes.
void WorldPass::draw_surface(std::span<const VisibleItem> remaining, const Eye& eye, bool shadows) {
  std::vector<VisibleItem> parts;
  for (const VisibleItem& visible : remaining)
    if (visible.item->opacity < 1 && visible.item->bones == remaining.front().item->bones) parts.push_back(visible);
  mark_surface([&] { draw(parts, eye, false, shadows); });
}

void WorldPass::draw(const CameraView& view, const Eye& eye, bool shadows, float fraction) {
  clear(view);
  std::vector<VisibleItem> solid, translucent;
  for (const VisibleItem& visible : visible_items_) {
    if (!is_in(visible, eye)) continue;
    const Blend mode = visible.item->material->blend;
    const bool is_solid = visible.item->opacity >= 1 && (mode == Blend::solid || mode == Blend::cut);
    (is_solid ? solid : translucent).push_back(visible);
  }
  // What covers others comes first, the sky last.
  std::ranges::stable_sort(solid, {}, [](const VisibleItem& s) { return s.radius > 3 ? s.radius : 0; });
  // Draws only the first part of the sorted solid items, and nothing translucent: 200 items with a
  // fraction of 0.25 leave 50.
  if (fraction < 1) {
    solid.resize(std::size_t(float(solid.size()) * fraction));
    translucent.clear();
  }
  draw(solid, eye, false, shadows);
  set_states(true, false, true, true);
  const auto is_small = [](const VisibleItem& s) { return s.radius < 2; };
  // Marks on the ground are drawn first: wide ones, then small ones, each from low to high. The rest is drawn from far
  // to near.
  std::ranges::stable_sort(translucent, {}, [&](const VisibleItem& s) {
    // false sorts before true, so flat marks precede the rest and wide ones precede small ones.
    // The negative distance puts the farthest first.
    return lies_flat(*s.mesh, s.item->transform) ? std::tuple(false, is_small(s), s.center.y)
                                                 : std::tuple(true, true, -distance(s.center, eye.position));
  });
  // Negative values pull a surface towards the eye in the depth test, without moving it in the
  // picture.
  glPolygonOffset(-1, -4);
  const DrawItem* last_figure = nullptr;
  for (auto next = translucent.begin(); next != translucent.end(); ++next) {
    const VisibleItem& visible = *next;
    if (visible.item->opacity < 1) {
      // Sorting by distance may put another figure's part between two parts of this one. Its
      // remaining parts are then marked again when its turn comes back.
      if (!last_figure || visible.item->bones != last_figure->bones)
        draw_surface({next, translucent.end()}, eye, shadows);
      last_figure = visible.item;
      glDepthFunc(GL_LEQUAL);
      set_blend(Blend::blend);
      // One item per call, so that each gets its own opacity.
      draw({visible}, eye, false, shadows);
      glDepthFunc(GL_LESS);
      continue;
    }
    // Small ones are shadows and marks, which may be slightly below the pitch.
    is_small(visible) ? glEnable(GL_POLYGON_OFFSET_FILL) : glDisable(GL_POLYGON_OFFSET_FILL);
    set_blend(visible.item->material->blend);
    draw({visible}, eye, false, shadows);
  }
  glDisable(GL_POLYGON_OFFSET_FILL);
  // Effects come last, so they blend over the finished solid and translucent items.
  effects_.draw(eye);
}

}  // namespace rt::gl
