#include "engine/render/painter.hpp"

#include <algorithm>
#include <bit>
#include <limits>
#include <map>
#include <numbers>
#include <set>

#include "engine/render/ahead.hpp"
#include "engine/render/gl.hpp"
#include "engine/render/shaders.hpp"
#include "engine/render/unseen.hpp"

namespace rt {

using namespace gl;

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

struct Seen {  // an item with what is needed to leave it out or to order it
  const Item* item;
  const MeshOnCard *mesh, *far;  // far: with fewer triangles, for shadows and where it looks small
  Vector3 center;
  float radius;
};

struct Eye {  // a view, ready to draw from
  Matrix4 to_screen;
  Vector3 at, right, up;
  bool flipped = false;  // pictures for textures stand on their head, so that their first row is the top one
  int layers = -1;
  unsigned long stamp = 0;
  float pixels = 0;       // of a metre at a metre's distance
  float half_height = 0;  // of the picture, in metres at a metre's distance

  bool sees(Vector3 center, float radius) const {
    const auto& m = to_screen.m;
    for (int side = 0; side < 6; ++side) {
      const float sign = side % 2 ? 1.f : -1.f;
      const int axis = side / 2;
      const Vector3 normal{m[3] + sign * m[axis], m[7] + sign * m[4 + axis], m[11] + sign * m[8 + axis]};
      if (dot(normal, center) + m[15] + sign * m[12 + axis] < -radius * length(normal)) return false;
    }
    return true;
  }
};

std::array<float, 12> rows_of(const Matrix& m) {  // as shaders take it
  return {m.right.x,   m.up.x,     m.forward.x, m.origin.x, m.right.y,   m.up.y,
          m.forward.y, m.origin.y, m.right.z,   m.up.z,     m.forward.z, m.origin.z};
}
void set(GLint place, Vector3 v) { glUniform3f(place, v.x, v.y, v.z); }
void set(GLint place, Color c) { glUniform3f(place, c.r, c.g, c.b); }
}  // namespace

struct Painter::Parts {
  bool software;
  Allowance allowance;
  Pictures pictures{allowance};
  Meshes meshes{allowance};
  std::map<int, Program> programs;
  Program flat{shaders::flat_vertex, shaders::flat_fragment, ""};
  std::unique_ptr<Program> blur;
  const Frame* frame = nullptr;
  int width = 0, height = 0;
  Vector2 part_from, part_size;  // of the interface, which fills them
  unsigned long stamps = 0;
  Eye sun_eye;
  std::vector<Seen> seen;

  static constexpr int shadow_side = 1024;
  GLuint shadow_map = 0, shadow_frame = 0, quad_array = 0, quad_buffer = 0, interface_array = 0, interface_buffers[2]{};
  GLuint blur_pictures[3]{}, blur_frames[2]{};  // the last picture: the screen as it was

  explicit Parts(bool software) : software(software) {
    pictures.anisotropic = !software;
    make_shadow_map();
    make_buffers();
  }

  void make_shadow_map() {
    glGenTextures(1, &shadow_map);
    glBindTexture(GL_TEXTURE_2D, shadow_map);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT16, shadow_side, shadow_side, 0, GL_DEPTH_COMPONENT,
                 GL_UNSIGNED_SHORT, nullptr);
    const std::pair<GLenum, GLint> settings[] = {{GL_TEXTURE_MIN_FILTER, GL_LINEAR},
                                                 {GL_TEXTURE_MAG_FILTER, GL_LINEAR},
                                                 {GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE},
                                                 {GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE},
                                                 {GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE},
                                                 {GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL}};
    for (auto [what, value] : settings) glTexParameteri(GL_TEXTURE_2D, what, value);
    glGenFramebuffers(1, &shadow_frame);
    glBindFramebuffer(GL_FRAMEBUFFER, shadow_frame);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, shadow_map, 0);
  }

  void make_buffers() {
    auto attribute = [](Attribute which, int parts, GLenum type, int stride, std::size_t offset) {
      glEnableVertexAttribArray(which);
      glVertexAttribPointer(which, parts, type, type == GL_UNSIGNED_BYTE, stride, reinterpret_cast<void*>(offset));
    };
    glGenVertexArrays(1, &quad_array);
    glBindVertexArray(quad_array);
    glGenBuffers(1, &quad_buffer);
    glBindBuffer(GL_ARRAY_BUFFER, quad_buffer);
    attribute(position, 3, GL_FLOAT, sizeof(QuadVertex), offsetof(QuadVertex, at));
    attribute(uv, 2, GL_FLOAT, sizeof(QuadVertex), offsetof(QuadVertex, u));
    attribute(color, 4, GL_UNSIGNED_BYTE, sizeof(QuadVertex), offsetof(QuadVertex, color));
    glGenVertexArrays(1, &interface_array);
    glBindVertexArray(interface_array);
    glGenBuffers(2, interface_buffers);
    glBindBuffer(GL_ARRAY_BUFFER, interface_buffers[0]);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, interface_buffers[1]);
    attribute(position, 2, GL_FLOAT, sizeof(InterfaceVertex), offsetof(InterfaceVertex, x));
    attribute(uv, 2, GL_FLOAT, sizeof(InterfaceVertex), offsetof(InterfaceVertex, u));
    attribute(color, 4, GL_UNSIGNED_BYTE, sizeof(InterfaceVertex), offsetof(InterfaceVertex, color));
    attribute(edge, 1, GL_FLOAT, sizeof(InterfaceVertex), offsetof(InterfaceVertex, edge));
  }

  // Each pass says itself what it needs: nothing is left over from the one before.
  static void states(bool depth_test, bool depth_write, bool culls, bool blends) {
    auto turn = [](GLenum what, bool on) { on ? glEnable(what) : glDisable(what); };
    turn(GL_DEPTH_TEST, depth_test), turn(GL_CULL_FACE, culls), turn(GL_BLEND, blends);
    glDepthMask(depth_write);
    glDisable(GL_SCISSOR_TEST);
  }
  static void blend(Blend how) { glBlendFunc(GL_ONE, how == Blend::add ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA); }

  // ---- the world

  const MeshOnCard& far_twin(const Item& item) {
    if (item.place.mirrored())
      if (auto& mesh = meshes.twin(item.mesh, "_mirrored_far"); &mesh != &meshes.get(item.mesh)) return mesh;
    return meshes.twin(item.mesh, "_far");
  }

  void find_seen() {
    seen.clear();
    for (const Item& item : frame->items) {
      const MeshOnCard& mesh = item.place.mirrored() ? meshes.twin(item.mesh, "_mirrored") : meshes.get(item.mesh);
      if (!mesh.indices) continue;
      const Matrix& m = item.place;
      const float scale = std::max({length(m.right), length(m.up), length(m.forward)});
      if (item.bones < 0)
        seen.push_back(
            {&item, &mesh, &mesh, m.point((mesh.low + mesh.high) / 2), scale * distance(mesh.low, mesh.high) / 2});
      else
        seen.push_back({&item, &mesh, &far_twin(item), m.point(frame->bones[item.bones][0].point({0, 1, 0})),
                        scale * 1.8f});  // about the hips
    }
  }

  Program& program(int features) {
    const auto found = programs.find(features);
    if (found != programs.end()) return found->second;
    compiler_released = false;
    return programs.try_emplace(features, shaders::world_vertex, shaders::world_fragment, defines(features, software))
        .first->second;
  }

  // What a match draws with, one after the other in quiet frames. Drivers finish a program when something is drawn with
  // it, and once more for another way to blend: in all that took half a second when a match was first seen.
  void prepare_program() {
    static constexpr struct {
      int features;
      bool bare = false, blends = false;
    } needed[] = {
        {matte | shadowed}, {matte | cut}, {matte},          {unlit}, {unlit, false, true}, {unlit, true}, {0, true},
        {skinned},          {glossy},      {skinned | soft}, {soft}};
    constexpr std::size_t soft_ones = 2;  // at the end
    if (rehearsed < std::size(needed) - (soft_shading_soon ? 0 : soft_ones)) {
      const auto [features, bare, blends] = needed[rehearsed++];
      return rehearse(program(features), bare, blends);
    }
    if (rehearse_quads()) return;
    if (!std::exchange(compiler_released, true)) glReleaseShaderCompiler();  // it keeps much; the next program wakes it
  }
  std::size_t rehearsed = 0;
  std::set<int> rehearsed_pictures;
  bool compiler_released = false;

  static constexpr Matrix4 nowhere{{0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 2, 2, 2, 1}};  // beside the screen

  void rehearse(Program& p, bool bare, bool blends) {
    const MeshOnCard& mesh = meshes.get("quad");
    states(true, !blends, true, blends);
    blend(Blend::blend);
    if (blends) glEnable(GL_POLYGON_OFFSET_FILL);
    p.use();
    glUniformMatrix4fv(p["to_screen"], 1, false, nowhere.m.data());
    p.stamp = 0;
    bind_shadows(shadow_map);
    glBindTexture(GL_TEXTURE_2D, bare ? pictures.white() : pictures.sample());
    glBindVertexArray(mesh.array);
    glDrawElements(GL_TRIANGLES, 3, GL_UNSIGNED_SHORT, nullptr);
    glDisable(GL_POLYGON_OFFSET_FILL);
  }

  // Sparks, trails and names over heads: each kind of picture that the screen shows, behind whatever is nearer.
  bool rehearse_quads() {
    const auto try_out = [&](GLuint surface, Blend how) {
      begin_quads(nowhere);
      add_quad({}, {}, {}, {}, 0, 0);
      draw_quads(surface, {}, how);
    };
    if (rehearsed_pictures.empty())
      for (const GLuint shining : {pictures.sample(), pictures.get(make_texture(2, 2))}) try_out(shining, Blend::add);
    for (auto& command : frame->interface_list.commands) {
      if (!command.texture || command.depth >= unseen || !pictures.has(*command.texture)) continue;
      const Texture& picture = *command.texture;
      const bool wide = std::has_single_bit(unsigned(picture.width)),
                 high = std::has_single_bit(unsigned(picture.height));
      if (!rehearsed_pictures.insert(wide | high << 1 | picture.file.empty() << 2).second) continue;
      return try_out(pictures.get(command.texture), Blend::blend), true;
    }
    return false;
  }

  void begin_view(Program& p, const Eye& eye) {
    if (p.stamp == eye.stamp) return;
    p.stamp = eye.stamp;
    glUniformMatrix4fv(p["to_screen"], 1, false, eye.to_screen.m.data());
    glUniformMatrix4fv(p["to_shadow"], 1, false, sun_eye.to_screen.m.data());
    const Color& s = frame->light.sun;
    set(p["eye"], eye.at), set(p["to_sun"], frame->to_sun);
    set(p["sun"], Color{s.r * frame->sun_strength, s.g * frame->sun_strength, s.b * frame->sun_strength, 1});
    set(p["sky"], frame->light.sky), set(p["ground"], frame->light.ground), set(p["haze"], frame->light.haze);
    glUniform1f(p["haze_density"], frame->light.haze_density);
  }

  int features_of(const Item& item, const MeshOnCard& mesh, bool depth, bool shadows) const {
    const Material& m = *item.material;
    int features = item.bones >= 0 && mesh.skinned ? skinned : 0;
    if (m.blend == Blend::cut) features |= cut;
    if (depth) return features | depth_only;
    if (m.shading == Shading::plain) return features | unlit;
    if (m.blend == Blend::blend || m.blend == Blend::add) features |= clear_surface;
    if (m.shading == Shading::soft) return features | soft;
    if (m.gloss > 0.3f || m.metal > 0) features |= glossy;
    if (m.gloss <= 0) features |= matte;
    return shadows && item.receives_shadow ? features | shadowed : features;
  }

  static Matrix place_for(const Seen& one, const Eye& eye) {  // see MeshRenderer::least and ::behind
    Matrix place = one.item->place;
    if (one.item->least <= 0 && one.item->behind <= 0) return place;
    const float away = distance(one.center, eye.at), high = 2 * one.mesh->high.y * length(place.up);
    const float larger = std::max(1.f, one.item->least * 2 * eye.half_height * away / high);
    place.right = place.right * larger, place.up = place.up * larger, place.forward = place.forward * larger;
    // Nearer the eye by as much as it has grown into the ground, and smaller for that: it looks the same.
    const float near = std::max(0.5f, 1 - 10 * (larger - 1) * one.mesh->high.y / away);
    const float farther = near + one.item->behind * larger * high / 2 / away;
    place.right = place.right * near, place.up = place.up * near, place.forward = place.forward * near;
    place.origin += (one.center - eye.at) * (farther - 1);
    return place;
  }

  void draw(const std::vector<Seen>& items, const Eye& eye, bool depth, bool shadows) {
    // In pixels from the middle to the edge. Were it larger, hair would be seen to pierce coarse helmets.
    constexpr float small = 55;
    const Material* material = nullptr;
    const Program* last = nullptr;
    int bones = -1;
    for (const Seen& one : items) {
      const Item& item = *one.item;
      Program& p = program(features_of(item, *one.mesh, depth, shadows));
      if (&p != last) p.use(), begin_view(p, eye), last = &p, material = nullptr, bones = -1;
      if (item.material.get() != material) {
        const GLuint surface = pictures.get(item.material->texture);
        if (!surface) continue;
        material = item.material.get();
        glBindTexture(GL_TEXTURE_2D, surface);
        const Color& c = material->color;
        glUniform4f(p["tint"], c.r, c.g, c.b, c.a);
        const Vector2 offset{material->offset.x - std::floor(material->offset.x),
                             material->offset.y - std::floor(material->offset.y)};
        glUniform4f(p["picture"], offset.x, offset.y, material->tiling.x, material->tiling.y);
        glUniform1f(p["gloss"], material->gloss), glUniform1f(p["metal"], material->metal);
      }
      if (item.bones >= 0 && item.bones != bones) {
        bones = item.bones;
        for (int i = 0; i < bone_count; ++i)
          std::ranges::copy(rows_of(frame->bones[bones][i]), bone_rows.begin() + i * 12);
        glUniform4fv(p["bones"], bone_count * 3, bone_rows.data());
      }
      glUniform4fv(p["place"], 3, rows_of(depth ? item.place : place_for(one, eye)).data());
      glFrontFace(item.place.mirrored() != eye.flipped ? GL_CCW : GL_CW);
      const MeshOnCard& mesh =
          depth || eye.pixels * one.radius / distance(one.center, eye.at) < small ? *one.far : *one.mesh;
      glBindVertexArray(mesh.array);
      glDrawElements(GL_TRIANGLES, mesh.indices, GL_UNSIGNED_SHORT, nullptr);
    }
  }

  std::array<float, bone_count * 12> bone_rows{};

  void draw_shadows(const Eye& eye) {  // a square of light around the figures that this view shows
    std::vector<Seen> casters;
    Vector3 low{1e9f, 1e9f, 1e9f}, high = -low;
    for (const Seen& one : seen) {
      if (!one.item->casts_shadow || one.radius > 6 || one.item->material->blend == Blend::blend ||
          one.item->material->blend == Blend::add)
        continue;
      if (!eye.sees(one.center, one.radius + 1) || distance(one.center, eye.at) > frame->shadow_distance) continue;
      casters.push_back(one);
      low = {std::min(low.x, one.center.x), std::min(low.y, one.center.y), std::min(low.z, one.center.z)};
      high = {std::max(high.x, one.center.x), std::max(high.y, one.center.y), std::max(high.z, one.center.z)};
    }
    glBindFramebuffer(GL_FRAMEBUFFER, shadow_frame);
    glViewport(0, 0, shadow_side, shadow_side);
    states(true, true, true, false);
    glClear(GL_DEPTH_BUFFER_BIT);
    const float reach = casters.empty() ? 8 : std::clamp(std::ceil(distance(low, high) / 4 + 1.5f) * 2, 4.f, 24.f);
    const Vector3 center = casters.empty() ? Vector3{} : (low + high) / 2;
    Matrix light = Placement{{}, Quaternion::looking(-frame->to_sun)}.matrix();
    const float texel = 2 * reach / shadow_side;  // moving by whole texels keeps the edges still
    Vector3 c = light.inverse().point(center);
    c = {std::round(c.x / texel) * texel, std::round(c.y / texel) * texel, c.z - 30};
    light.origin = light.point(c);
    sun_eye = {
        parallel(reach, reach, 1, 70) * light.inverse(), light.origin, light.right, light.up, false, -1, ++stamps};
    bind_shadows(0);  // it is being drawn into
    const bool whole = allowance.all_there;
    draw(casters, sun_eye, true, false);
    allowance.all_there = whole;  // who stands beside the picture throws his shadow into it when he is read
    bind_shadows(shadow_map);
  }
  static void bind_shadows(GLuint map) {
    glActiveTexture(GL_TEXTURE1);
    glBindTexture(GL_TEXTURE_2D, map);
    glActiveTexture(GL_TEXTURE0);
  }

  Eye eye_of(const Sight& view, bool flipped, int height) {
    const Matrix& place = view.place;
    Matrix4 projection = view.orthographic > 0 ? parallel(view.orthographic * view.aspect, view.orthographic,
                                                          view.near_plane, view.far_plane)
                                               : perspective(view.fov, view.aspect, view.near_plane, view.far_plane);
    if (flipped)
      for (int i = 0; i < 4; ++i) projection.m[i * 4 + 1] *= -1;
    const float half = view.orthographic > 0 ? 0 : std::tan(view.fov * std::numbers::pi_v<float> / 360);
    return {projection * place.inverse(),        place.origin, place.right, place.up, flipped, view.layers, ++stamps,
            half > 0 ? height / 2 / half : 1e9f, half};
  }

  void clear(const Sight& view) {
    states(true, true, false, false);
    Color c = view.clear == Clear::sky ? frame->light.haze : view.background;
    if (view.clear == Clear::sky || view.clear == Clear::color) {
      glClearColor(c.r * c.a, c.g * c.a, c.b * c.a, view.clear == Clear::sky ? 1 : c.a);
      glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    } else if (view.clear == Clear::depth) glClear(GL_DEPTH_BUFFER_BIT);
  }

  static bool is_in(const Seen& one, const Eye& eye) {
    return (eye.layers >> one.item->layer & 1) && eye.sees(one.center, one.radius);
  }

  void draw_view(const Sight& view, const Eye& eye, bool shadows) {
    clear(view);
    std::vector<Seen> solid, clear_ones;
    for (const Seen& one : seen) {
      if (!is_in(one, eye)) continue;
      const Blend how = one.item->material->blend;
      (how == Blend::solid || how == Blend::cut ? solid : clear_ones).push_back(one);
    }
    std::ranges::stable_sort(solid, {}, [](const Seen& s) {
      return s.radius > 3 ? s.radius : 0;
    });  // what covers others first, the sky last
    draw(solid, eye, false, shadows);
    states(true, false, true, true);
    std::ranges::stable_sort(clear_ones, std::greater(), [&](const Seen& s) { return distance(s.center, eye.at); });
    glPolygonOffset(-1, -4);
    for (const Seen& one : clear_ones) {  // small ones are shadows and marks, which may lie a little below the pitch
      one.radius < 2 ? glEnable(GL_POLYGON_OFFSET_FILL) : glDisable(GL_POLYGON_OFFSET_FILL);
      blend(one.item->material->blend);
      draw({one}, eye, false, shadows);
    }
    glDisable(GL_POLYGON_OFFSET_FILL);
    draw_effects(eye);
  }

  // ---- trails and particles

  std::vector<QuadVertex> quads;

  // `a` and `b` lie at one end, `c` and `d` at the other.
  void add_quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, std::uint32_t first, std::uint32_t second) {
    const QuadVertex corners[4] = {{a, 0, 0, first}, {b, 0, 1, first}, {c, 1, 0, second}, {d, 1, 1, second}};
    for (int i : {0, 1, 2, 2, 1, 3}) quads.push_back(corners[i]);
  }

  void flush_quads(const Material& material) {
    if (quads.empty()) return;
    const bool whole = allowance.all_there;
    const GLuint surface = pictures.get(material.texture);
    allowance.all_there = whole;  // nobody misses a spark
    surface ? draw_quads(surface, material.color, material.blend) : quads.clear();
  }

  void draw_quads(GLuint surface, Color c, Blend how) {
    glBindTexture(GL_TEXTURE_2D, surface);
    glUniform4f(flat["tint"], c.r, c.g, c.b, c.a);
    blend(how);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(quads.size() * sizeof(QuadVertex)), quads.data(), GL_STREAM_DRAW);
    glDrawArrays(GL_TRIANGLES, 0, GLsizei(quads.size()));
    quads.clear();
  }

  void begin_quads(const Matrix4& to_screen) {
    states(true, false, false, true);
    flat.use();
    glUniformMatrix4fv(flat["to_screen"], 1, false, to_screen.m.data());
    glUniform1f(flat["grey"], 0);
    glBindVertexArray(quad_array);
    glBindBuffer(GL_ARRAY_BUFFER, quad_buffer);
    glVertexAttrib1f(edge, 0);
  }

  void draw_effects(const Eye& eye) {
    constexpr int world_layer = 1;  // where all effects are: the menu's camera, in front of the match, leaves it out
    if (!(eye.layers & world_layer) || (frame->ribbons.empty() && frame->sparks.empty())) return;
    begin_quads(eye.to_screen);
    for (const Ribbon& ribbon : frame->ribbons) {
      auto color_at = [&](float age) { return packed(lerp(ribbon.head, ribbon.tail, age)); };
      Vector3 before;
      for (std::size_t i = 0; i < ribbon.points.size(); ++i) {
        const auto [at, age] = ribbon.points[i];
        const Vector3 along =
            ribbon.points[std::min(i + 1, ribbon.points.size() - 1)].first - ribbon.points[i ? i - 1 : 0].first;
        const Vector3 side = normalized(cross(along, eye.at - at)) * (ribbon.width / 2 * (1 - 0.8f * age));
        if (i) {
          const auto [last, last_age] = ribbon.points[i - 1];
          add_quad(last + before, last - before, at + side, at - side, color_at(last_age), color_at(age));
        }
        before = side;
      }
      for (auto& q : quads) q.u = 0.5f;  // along the middle of a soft dot: soft edges
      flush_quads(*ribbon.material);
    }
    int material = -1;
    for (const Spark& s : frame->sparks) {
      if (s.material != material) {
        if (material >= 0) flush_quads(*frame->spark_materials[material]);
        material = s.material;
      }
      const float c = cosine(s.turn) * s.size / 2, n = sine(s.turn) * s.size / 2;
      Vector3 x = eye.right * c + eye.up * n, y = eye.up * c - eye.right * n;
      if (dot(s.along, s.along) > 0) x = normalized(cross(s.along, eye.at - s.at)) * (s.size / 2), y = s.along / 2;
      const auto color = packed(s.color);
      add_quad(s.at - x + y, s.at - x - y, s.at + x + y, s.at + x - y, color, color);
    }
    if (material >= 0) flush_quads(*frame->spark_materials[material]);
  }

  // ---- the interface

  void upload_interface() {
    const InterfaceList& list = frame->interface_list;
    glBindVertexArray(interface_array);
    glBindBuffer(GL_ARRAY_BUFFER, interface_buffers[0]);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(list.vertices.size() * sizeof(InterfaceVertex)), list.vertices.data(),
                 GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(list.indices.size() * 4), list.indices.data(), GL_STREAM_DRAW);
  }

  void draw_command(const InterfaceCommand& command, const Eye* eye) {
    const InterfaceList& list = frame->interface_list;
    if (command.blur) return blur_screen();
    if (command.keep) return keep_screen(command.texture);
    const bool in_world = command.place >= 0;
    const GLuint surface = pictures.get(command.texture);
    if ((in_world && !eye) || !surface) return;
    states(in_world, false, false, true);
    blend(Blend::blend);
    const Vector2 from = part_from, size = part_size;
    const Matrix4 canvas{{2 / size.x, 0, 0, 0, 0, 2 / size.y, 0, 0, 0, 0, 1, 0, -1 - 2 * from.x / size.x,
                          -1 - 2 * from.y / size.y, 0, 1}};
    const Matrix4 matrix = in_world ? eye->to_screen * list.places.at(command.place) : canvas;
    flat.use();
    glUniformMatrix4fv(flat["to_screen"], 1, false, matrix.m.data());
    glUniform4f(flat["tint"], 1, 1, 1, 1);
    glUniform1f(flat["grey"], command.grey);
    if (command.clipped) {
      const float x = width / size.x, y = height / size.y;
      const int left = int(std::round((command.clip[0] - from.x) * x));
      const int bottom = int(std::round((command.clip[1] - from.y) * y));
      glEnable(GL_SCISSOR_TEST);
      glScissor(left, bottom, std::max(0, int(std::round((command.clip[2] - from.x) * x)) - left),
                std::max(0, int(std::round((command.clip[3] - from.y) * y)) - bottom));
    }
    glBindTexture(GL_TEXTURE_2D, surface);
    glBindVertexArray(interface_array);
    glDrawElements(GL_TRIANGLES, GLsizei(command.count), GL_UNSIGNED_INT,
                   reinterpret_cast<void*>(command.first * std::size_t(4)));
  }

  static constexpr int blurred_width = 270, blurred_height = 480;
  void make_blur() {
    blur = std::make_unique<Program>(shaders::flat_vertex, shaders::blur_fragment, "");
    glGenTextures(3, blur_pictures), glGenFramebuffers(2, blur_frames);
    for (int i = 0; i < 3; ++i) {
      glBindTexture(GL_TEXTURE_2D, blur_pictures[i]);
      glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, blurred_width, blurred_height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
      for (GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
        glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
      for (GLenum wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, wrap, GL_CLAMP_TO_EDGE);
      if (i == 2) continue;
      glBindFramebuffer(GL_FRAMEBUFFER, blur_frames[i]);
      glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, blur_pictures[i], 0);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
  }

  void blur_screen() {
    if (!blur) make_blur();
    states(false, false, false, false);
    glBindTexture(GL_TEXTURE_2D, blur_pictures[2]);
    glCopyTexImage2D(GL_TEXTURE_2D, 0, GL_RGB, 0, 0, width, height, 0);
    blur->use();
    const Matrix4 whole{{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}};
    glUniformMatrix4fv((*blur)["to_screen"], 1, false, whole.m.data());
    glBindVertexArray(quad_array);
    glBindBuffer(GL_ARRAY_BUFFER, quad_buffer);
    const QuadVertex corners[] = {
        {{-1, -1, 0}, 0, 0, 0}, {{1, -1, 0}, 1, 0, 0}, {{-1, 1, 0}, 0, 1, 0}, {{1, 1, 0}, 1, 1, 0}};
    glBufferData(GL_ARRAY_BUFFER, sizeof corners, corners, GL_STREAM_DRAW);
    for (int pass = 0; pass < 3; ++pass) {  // across, up, and back onto the screen
      glBindFramebuffer(GL_FRAMEBUFFER, pass == 2 ? 0 : blur_frames[pass]);
      glViewport(0, 0, pass == 2 ? width : blurred_width, pass == 2 ? height : blurred_height);
      glUniform2f((*blur)["reach"], pass == 0 ? 1.5f / blurred_width : 0, pass == 1 ? 1.5f / blurred_height : 0);
      glBindTexture(GL_TEXTURE_2D, blur_pictures[pass == 0 ? 2 : pass - 1]);
      glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
    }
  }

  void keep_screen(const TexturePtr& into) {
    glBindTexture(GL_TEXTURE_2D, pictures.get(into));
    glCopyTexImage2D(GL_TEXTURE_2D, 0, GL_RGB, 0, 0, width, height, 0);
  }

  // ---- all of it

  void draw_textures() {  // of cameras that don't look onto the screen
    for (const Sight& view : frame->views) {
      if (!view.target) continue;
      const GLuint into = pictures.target(view.target).frame;
      glBindFramebuffer(GL_FRAMEBUFFER, into);
      glViewport(0, 0, view.target->width, view.target->height);
      draw_view(view, eye_of(view, true, view.target->height), false);
      if (software) glFinish();  // or it would keep memory for all of them at once
    }
  }

  std::vector<const InterfaceCommand*> seen_interface() const {  // the farthest first
    std::vector<const InterfaceCommand*> order;
    for (auto& command : frame->interface_list.commands)
      if (command.depth < unseen) order.push_back(&command);
    std::ranges::stable_sort(order, {}, &InterfaceCommand::depth);
    return order;
  }

  // It fills the whole screen with an opaque picture.
  bool covers(const InterfaceCommand& c) const {
    if (c.clipped || c.place >= 0 || c.blur || !c.texture || !c.texture->opaque) return false;
    const InterfaceList& list = frame->interface_list;
    const auto is_at = [&](std::uint32_t corner, bool right, bool top) {
      const InterfaceVertex& v = list.vertices[corner];
      return (right ? v.x >= list.canvas.x - 0.5f : v.x <= 0.5f) && (top ? v.y >= list.canvas.y - 0.5f : v.y <= 0.5f) &&
             v.color >> 24 == 255;
    };
    for (std::uint32_t i = c.first; i + 6 <= c.first + c.count; i += 3) {
      const std::uint32_t* quad = &list.indices[i];
      if (is_at(quad[0], false, false) && is_at(quad[1], true, false) && is_at(quad[2], true, true) &&
          quad[3] == quad[0] && quad[4] == quad[2] && is_at(quad[5], false, true))
        return true;
    }
    return false;
  }

  // Cameras and canvases share one order of depth: each view lies over the canvases behind it.
  void paint(const Frame& what, int w, int h, bool patient) {
    allowance.begin(patient);
    frame = &what, width = w, height = h;
    pictures.sweep(width <= 720);
    find_seen();
    const auto order = seen_interface();
    const auto cover =
        std::ranges::find_if(order.rbegin(), order.rend(), [&](auto* command) { return covers(*command); });
    const bool covered = cover != order.rend();
    auto next = covered ? std::prev(cover.base()) : order.begin();
    const float hidden_depth = covered ? (*cover)->depth : std::numeric_limits<float>::lowest();
    ask_for({next, order.end()}, hidden_depth, true);
    if (!allowance.all_there && !patient) return;  // a driver would keep all that is drawn in vain
    upload_interface();
    draw_textures();
    glBindFramebuffer(GL_FRAMEBUFFER, 0);  // a canvas may lie behind all cameras
    glViewport(0, 0, width, height);
    part_from = {}, part_size = what.interface_list.canvas;
    std::optional<Eye> eye;
    bool cleared = covered;
    if (covered) clear_screen();
    for (const Sight& view : what.views) {
      if (view.target) continue;
      for (; next != order.end() && (*next)->depth < view.depth; ++next) draw_command(**next, eye ? &*eye : nullptr);
      eye = eye_of(view, false, height);
      if (view.depth <= hidden_depth) continue;
      const bool shadows = what.shadows && view.orthographic <= 0 && view.layers;
      if (shadows) draw_shadows(*eye);
      glBindFramebuffer(GL_FRAMEBUFFER, 0);
      glViewport(0, 0, width, height);
      if (!cleared && view.clear != Clear::sky && view.clear != Clear::color) clear_screen();
      cleared = true;
      draw_view(view, *eye, shadows);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(0, 0, width, height);
    if (!cleared) clear_screen();
    for (; next != order.end(); ++next) draw_command(**next, eye ? &*eye : nullptr);
    if (patient) return;
    if (covered) ask_for({order.begin(), std::prev(cover.base())}, hidden_depth, false);  // it may be seen soon
    if (allowance.all_there && allowance.left()) prepare_program(), pictures.prepare();
  }

  // The pictures of these commands, and of the views above that depth, which are seen now, or of the others.
  void ask_for(std::span<const InterfaceCommand* const> commands, float depth, bool seen_now) {
    const auto ask = [&](const TexturePtr& picture) { seen_now ? void(pictures.get(picture)) : pictures.ask(picture); };
    for (auto* command : commands) ask(command->texture);
    for (const Sight& view : frame->views) {
      if ((view.target || view.depth > depth) != seen_now) continue;
      const Eye eye = eye_of(view, false, height);
      for (const Seen& one : seen)
        if (is_in(one, eye)) ask(one.item->material->texture);
    }
  }

  // What hangs below an unseen canvas, after `paint` has taken over the frame.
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
    part_from = from, part_size = to - from;
    for (auto& command : frame->interface_list.commands)
      if (command.depth >= unseen) draw_command(command, nullptr);
    Texture made = read(w, h);
    width = screen_width, height = screen_height;
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(0, 0, width, height);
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

  static void clear_screen() {
    states(true, true, false, false);
    glClearColor(0.02f, 0.04f, 0.18f, 1);  // a night's blue: between two scenes nobody is startled
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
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
  const bool meshes = parts_->meshes.fetch();  // both go on
  return parts_->pictures.fetch() && meshes;
}

std::size_t Painter::picture_bytes() const { return parts_->pictures.bytes(); }
void Painter::scene_begins() { parts_->pictures.scene_begins(); }
Texture Painter::read_screen(int width, int height) { return Parts::read(width, height); }
Texture Painter::picture(Vector2 from, Vector2 to, int width, int height) {
  return parts_->picture(from, to, width, height);
}

}  // namespace rt
