/*
 * Fills a Frame from the live objects and moves trails and particles on while doing so. gather()
 * empties the frame, lets a FrameBuilder add light, items and effects, hands the result to
 * record_frame(), then to apply_frozen_world() and apply_delay(), and adds the cameras after that.
 * move_effects() runs the same effect steps into a frame that is thrown away. Both move particles
 * by the game time since the last call, so either can serve a given frame. The covered mark and
 * the frozen world are kept between frames.
 */
#include <random>

#include "engine/render/delayed_picture.hpp"
#include "engine/render/effect_look.hpp"
#include "engine/render/effects.hpp"
#include "engine/render/frame.hpp"
#include "engine/render/frozen_picture.hpp"
#include "engine/render/instances.hpp"
#include "engine/render/mesh_renderer.hpp"
#include "engine/storage/table.hpp"

namespace rt {

// The frame in which the world was last marked as covered. The mark lapses by itself when the
// frame number moves on. The start value has all bits set, so that early frames don't count as
// covered.
static std::uint64_t& covered_frame = initially(~std::uint64_t());
void mark_world_covered() { covered_frame = now().frame; }
bool is_world_covered() { return covered_frame == now().frame; }

namespace {
// The lists stay empty until the first gather() after freeze_world_picture() fills them. Items
// refer to bones by index, so both lists must be kept and put back together.
struct FrozenWorld {
  double until_time = 0;  // in game time
  bool has_begun = false;
  std::vector<DrawItem> items;
  std::vector<Bones> bones;
  std::vector<Ribbon> ribbons;
};
}  // namespace
static FrozenWorld& frozen_world = initially();
// A call during a stillness drops the kept lists, so the next gather() takes a new picture.
void freeze_world_picture(double seconds) { frozen_world = {now().game + seconds}; }

namespace {
struct Bone {
  std::string name;
  float x = 0, y = 0, z = 0;
  TABLE_ROW(name, x, y, z)
};
struct Skeleton {  // data/tables/skeleton.tsv
  std::array<std::string, bone_count> names;
  std::array<Vector3, bone_count> rest;

  Skeleton() {
    const auto rows = read_table<Bone>("skeleton");
    // The row number becomes the bone's index, so the order of the table matters. Rows beyond
    // bone_count are ignored.
    for (std::size_t i = 0; i < std::min<std::size_t>(bone_count, rows.size()); ++i) {
      names[i] = rows[i].name;
      rest[i] = {rows[i].x, rows[i].y, rows[i].z};
    }
  }
  static const Skeleton& get() {
    static const Skeleton skeleton;
    return skeleton;
  }
};

MaterialPtr glowing_dot() {
  static const MaterialPtr dot = [] {
    auto glow = std::make_shared<Material>();
    glow->texture = make_texture(32, 32);
    for (int y = 0; y < 32; ++y)
      for (int x = 0; x < 32; ++x) {
        // The middle of pixels 0 to 31 is 15.5. Halfway out the opacity is 0.5 * 0.9 = 0.45. Each
        // factor is cut off at 0 by itself, as two negative ones would give a positive product in
        // the corners.
        const float distance_to_center = length(Vector2{x - 15.5f, y - 15.5f}) / 15.5f;
        glow->texture->pixel(
            x, y, {1, 1, 1, std::max(0.f, 1 - distance_to_center) * std::max(0.f, 1.4f - distance_to_center)});
      }
    glow->blend = Blend::add;
    glow->shading = Shading::plain;
    return glow;
  }();
  return dot;
}
}  // namespace

// One builder serves one frame, because `figures` holds bare pointers and indexes into that
// frame's bones.
struct FrameBuilder {
  Frame& frame;
  std::vector<std::pair<const Node*, int>> figures;  // those whose bones are in the frame already

  // ---- figures

  static Node* figure_of(SkinnedMesh& mesh) {
    // A figure once found is kept. A failed search isn't remembered and runs again next time.
    if (mesh.figure) return mesh.figure.get();
    for (Ref<Node> ancestor = &mesh.node(); ancestor; ancestor = ancestor->parent())
      if (ancestor->find("Hip_Root")) return (mesh.figure = ancestor).get();
    return nullptr;
  }

  static void read_nodes(const Node& figure, Bones& bones) {
    const Matrix to_figure = figure.matrix().inverse();
    const Skeleton& skeleton = Skeleton::get();
    std::array<const Node*, bone_count> found{};
    auto search = [&](auto& self, const Node& at) -> void {
      for (auto& child : at.children()) {
        for (int i = 0; i < bone_count; ++i)
          if (child->name == skeleton.names[i]) {
            // If a name occurs twice below the hip, the node visited last wins.
            found[i] = child.get();
            break;
          }
        self(self, *child);
      }
    };
    if (auto hip = figure.find("Hip_Root")) {
      // The search looks at children only, so the hip is entered here, as index 0. The table's
      // first row has to be the hip.
      found[0] = hip.get();
      search(search, *hip);
    }
    for (int i = 0; i < bone_count; ++i) {
      if (found[i]) bones[i] = to_figure * found[i]->matrix();
      else bones[i].origin = skeleton.rest[i];
    }
  }

  int bones_of(Node& figure) {
    // Meshes of one figure share an entry, so its nodes are read once per frame.
    for (auto& [known, index] : figures)
      if (known == &figure) return index;
    Bones& bones = frame.bones.emplace_back();
    read_nodes(figure, bones);
    // Taking off the rest position first makes mesh points turn around their bone. With a rest of
    // (0, 1, 0), an unturned bone at (0, 1.2, 0) gets the origin (0, 0.2, 0).
    for (int i = 0; i < bone_count; ++i)
      bones[i].origin = bones[i].point(-Skeleton::get().rest[i]);  // the rest pose moves nothing
    figures.push_back({&figure, int(frame.bones.size()) - 1});
    return figures.back().second;
  }

  void add_items() {
    for (auto& renderer : instances<MeshRenderer>()) {
      if (!renderer || !renderer->mesh) continue;
      static const MaterialPtr plain = std::make_shared<Material>();
      DrawItem item{renderer->mesh.name, renderer->material ? renderer->material : plain};
      item.layer = renderer->layer;
      item.min_height = renderer->least;
      item.behind = renderer->behind;
      item.opacity = renderer->opacity;
      item.casts_shadow = renderer->casts_shadows;
      item.receives_shadow = renderer->receives_shadows;
      // Bones are relative to the figure, so a skinned mesh must be placed by the figure's matrix
      // and not by that of its own node.
      const Node* origin_node = &renderer->node();
      if (auto* skinned = dynamic_cast<SkinnedMesh*>(renderer.get()))
        if (Node* figure = figure_of(*skinned)) {
          item.bones = bones_of(*figure);
          origin_node = figure;
        }
      item.transform = origin_node->matrix();
      frame.items.push_back(std::move(item));
    }
  }

  // ---- cameras and light

  void add_views() {
    for (auto& camera : instances<Camera>()) {
      // A still camera is drawn once. `drawn_` is set after both checks, so one that is skipped
      // while the world is covered still gets its turn later.
      if (!camera || (camera->still && camera->drawn_)) continue;
      if (covered_frame == now().frame && !camera->target && camera->depth < 1) continue;
      camera->drawn_ = true;
      frame.views.push_back({camera->view(), screen_fov(*camera), camera->orthographic, camera->aspect(),
                             camera->near_plane, camera->far_plane, camera->depth, camera->clear, camera->background,
                             camera->layers, camera->target, screen_shift(*camera), camera->aside});
    }
    // Being stable, this keeps cameras of equal depth in the order of their instances.
    std::ranges::stable_sort(frame.views, {}, &CameraView::depth);
  }

  void add_light() {
    frame.light = daylight;
    // Sky and ground follow the ambient color in proportion to its default: half the default red
    // halves their red.
    const Color default_ambient = Daylight().ambient, now = daylight.ambient;
    for (Color* c : {&frame.light.sky, &frame.light.ground}) {
      c->r *= now.r / default_ambient.r;
      c->g *= now.g / default_ambient.g;
      c->b *= now.b / default_ambient.b;
    }
    frame.to_sun = normalized(daylight.to_sun);
    frame.sun_strength = 1;
    frame.shadows = false;
    frame.shadow_distance = shadow_distance;
    // The first light that exists decides, and further ones are ignored. Without one, the values
    // above stand and there are no shadows.
    for (auto& light : instances<Light>()) {
      if (!light) continue;
      constexpr float full_daylight = 0.36f;
      frame.to_sun = -light->direction();
      // An intensity of 0.18 gives a strength of 0.5.
      frame.sun_strength = light->intensity / full_daylight;
      frame.light.sun = {daylight.sun.r * light->color.r, daylight.sun.g * light->color.g,
                         daylight.sun.b * light->color.b, 1};
      frame.shadows = light->shadows && shadows_allowed;
      break;
    }
  }

  // ---- effects

  static const EffectLook& look_of(const Component& effect) {
    static const EffectLook default_look;
    const auto own_look = effect.node().get<EffectLook>();
    return own_look ? *own_look : default_look;
  }

  void add_trails() {
    for (auto& trail : instances<Trail>()) {
      if (!trail) continue;
      const double time = now().game;
      auto& points = trail->points_;
      const Vector3 position = trail->node().position();
      // A trail at rest gets no new points, so it vanishes as the old ones run out.
      if (trail->emitting && (points.empty() || distance(points.back().position, position) > 0.01f))
        points.push_back({position, time});
      while (!points.empty() && time - points.front().time > trail->seconds) points.pop_front();
      if (points.size() < 2) continue;
      Ribbon ribbon{{}, trail->width, trail->head, trail->tail, trail->material ? trail->material : glowing_dot()};
      for (auto& p : points) ribbon.points.push_back({p.position, float((time - p.time) / trail->seconds)});
      if (look_of(*trail).whole) {
        // This must read the oldest point's age before the loop overwrites it. Fading starts at
        // two thirds of the trail's time: an age of 0.8 gives 3 * 0.2 = 0.6.
        const float opacity = std::min(1.f, 3 * (1 - ribbon.points.front().second)), last = float(points.size() - 1);
        for (std::size_t i = 0; i < points.size(); ++i) ribbon.points[i].second = 1 - float(i) / last;
        ribbon.points.back().second = 1;
        ribbon.head.a *= opacity;
        ribbon.tail.a *= opacity;
      }
      frame.ribbons.push_back(std::move(ribbon));
    }
  }

  static std::minstd_rand& generator() {  // separate from the game's random numbers
    static std::minstd_rand& own = initially();
    return own;
  }
  // Both ends can occur, as the remainder runs from 0 to 65535.
  static float random_between(float low, float high) {
    return low + (high - low) * float(generator()() % 65536) / 65535;
  }

  static void emit_particle(ParticleSystem& system, const Matrix& transform) {
    const Vector3 offset{random_between(-0.5f, 0.5f) * system.box.x, random_between(-0.5f, 0.5f) * system.box.y,
                         random_between(-0.5f, 0.5f) * system.box.z};
    // The root keeps directions from crowding around the axis: with a cone of 20, a draw of 0.25
    // leans by 10, not 5.
    const float lean = system.cone * std::sqrt(random_between(0, 1)), angle = random_between(0, 360);
    const Vector3 direction = transform.direction({sine(lean) * cosine(angle), cosine(lean), sine(lean) * sine(angle)});
    // The lower limit matters with a wide spread, since add_particles() divides by the life.
    const float life = std::max(0.05f, system.life + random_between(-1, 1) * system.life_spread);
    // Place and speed are stored after the node's transform, so particles already out don't follow
    // the node. `colors` must not be empty; update_particles() checks that.
    system.particles_.push_back(
        {transform.point(offset), normalized(direction) * (system.speed + random_between(-1, 1) * system.speed_spread),
         0, life, random_between(0, system.spin > 0 ? 360 : 0), random_between(-system.spin, system.spin),
         system.colors[generator()() % system.colors.size()]});
  }

  static void update_particles(ParticleSystem& system) {
    const double time = now().game;
    // After a long gap particles move on by 0.1 s at most, instead of leaping.
    const float step = std::min(float(time - system.last_time_), 0.1f);
    system.last_time_ = time;
    for (auto& p : system.particles_) {
      p.age += step;
      p.speed.y -= system.gravity * step;
      // Dividing means that strong drag can't reverse the speed: a drag of 20 and a step of 0.1
      // leave a third of it.
      p.speed = p.speed / (1 + system.drag * step);
      p.position += p.speed * step;
      p.angle += p.spin * step;
    }
    std::erase_if(system.particles_, [](auto& p) { return p.age >= p.life; });
    // Particles already out were moved above, so they live on after their system has stopped.
    if (!system.playing_ || system.colors.empty()) return;
    const Matrix transform = system.node().matrix();
    if (system.burst_due_ && time >= system.started_at_ + system.delay) {
      // With a start at 10, a delay of 1 and a duration of 2, the burst is due at 11 and dropped
      // after 13.5.
      const bool is_missed =
          time > system.started_at_ + system.delay + system.duration + 0.5;  // nobody was looking then
      for (int i = 0; i < system.burst && !is_missed; ++i) emit_particle(system, transform);
      system.burst_due_ = false;
    }
    // The fraction is carried over: a rate of 25 and a step of 0.1 give 2.5, so two come now and
    // 0.5 stays.
    for (system.particles_due_ += system.rate * step; system.particles_due_ >= 1; --system.particles_due_)
      emit_particle(system, transform);
    if (time < system.started_at_ + system.delay + system.duration) return;
    if (system.looping) {
      // The new round counts from now, so its burst waits for the delay again.
      system.started_at_ = time;
      system.burst_due_ = true;
    } else {
      system.playing_ = false;
    }
  }

  void add_particles() {
    for (auto& system : instances<ParticleSystem>()) {
      if (!system) continue;
      update_particles(*system);
      const int material = int(frame.particle_materials.size());
      frame.particle_materials.push_back(system->material ? system->material : glowing_dot());
      const EffectLook& look = look_of(*system);
      for (auto& p : system->particles_) {
        const float age_fraction = p.age / p.life;
        Color color = p.color;
        // Full opacity for two thirds of the life, then down to 0.
        if (system->fades) color.a *= std::min(1.f, 3 * (1 - age_fraction));
        frame.particles.push_back({p.position, p.speed * system->stretch,
                                   system->size + (system->end_size - system->size) * age_fraction, p.angle, color,
                                   material, look.largest, look.flutters ? std::abs(cosine(2.3f * p.angle)) : 1,
                                   look.of_picture});
      }
    }
  }
};

void move_effects() {
  Frame unseen;
  FrameBuilder builder{unseen, {}};
  if (is_recording()) builder.add_items();  // the next picture may show it late
  builder.add_trails();
  builder.add_particles();
  record_frame(unseen);
}

// All pictures of a stillness show what was in the first one.
static void apply_frozen_world(Frame& frame) {
  if (now().game >= frozen_world.until_time) {
    if (frozen_world.has_begun) frozen_world = {};
  } else if (std::exchange(frozen_world.has_begun, true)) {
    frame.items = frozen_world.items;
    frame.bones = frozen_world.bones;
    frame.ribbons = frozen_world.ribbons;
  } else {
    frozen_world.items = frame.items;
    frozen_world.bones = frame.bones;
    frozen_world.ribbons = frame.ribbons;
  }
}

void gather(Frame& frame) {
  InterfaceList interface_list = std::move(frame.interface_list);  // both reuse their memory
  std::vector<DrawnParticle> particles = std::move(frame.particles);
  interface_list.clear();
  particles.clear();
  // The builder only appends, so anything left in the lists would be drawn again.
  frame = {};
  frame.interface_list = std::move(interface_list);
  frame.particles = std::move(particles);
  FrameBuilder builder{frame, {}};
  builder.add_light();
  builder.add_items();
  builder.add_trails();
  builder.add_particles();
  // This comes before the frozen lists are put in, so it gets the live world even during a
  // stillness.
  record_frame(frame);
  apply_frozen_world(frame);
  apply_delay(frame);
  // Cameras are read after the lists were replaced, so they go on moving during a stillness.
  builder.add_views();
  if (fill_interface) fill_interface(frame.interface_list);
}

}  // namespace rt
