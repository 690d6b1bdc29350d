#include <random>

#include "engine/render/bones.hpp"
#include "engine/render/effect_look.hpp"
#include "engine/render/effects.hpp"
#include "engine/render/frame.hpp"
#include "engine/render/late.hpp"
#include "engine/render/mesh_renderer.hpp"
#include "engine/render/roll.hpp"
#include "engine/render/stillness.hpp"
#include "engine/storage/table.hpp"

namespace rt {

static std::uint64_t& covered_in = initially(~std::uint64_t());
void cover_the_world() { covered_in = now().frame; }
bool world_is_covered() { return covered_in == now().frame; }

namespace {
struct Stillness {
  double until = 0;  // in game time
  bool begun = false;
  std::vector<Item> items;
  std::vector<Bones> bones;
  std::vector<Ribbon> ribbons;
};
}  // namespace
static Stillness& stillness = initially();
void hold_the_world(double seconds) { stillness = {now().game + seconds}; }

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
    for (std::size_t i = 0; i < std::min<std::size_t>(bone_count, rows.size()); ++i)
      names[i] = rows[i].name, rest[i] = {rows[i].x, rows[i].y, rows[i].z};
  }
  static const Skeleton& get() {
    static const Skeleton one;
    return one;
  }
};

MaterialPtr shining_dot() {
  static const MaterialPtr dot = [] {
    auto made = std::make_shared<Material>();
    made->texture = make_texture(32, 32);
    for (int y = 0; y < 32; ++y)
      for (int x = 0; x < 32; ++x) {
        const float away = length(Vector2{x - 15.5f, y - 15.5f}) / 15.5f;
        made->texture->pixel(x, y, {1, 1, 1, std::max(0.f, 1 - away) * std::max(0.f, 1.4f - away)});
      }
    made->blend = Blend::add;
    made->shading = Shading::plain;
    return made;
  }();
  return dot;
}
}  // namespace

struct Gathering {
  Frame& frame;
  std::vector<std::pair<const Node*, int>> figures;  // those whose bones are in the frame already

  // ---- figures

  static BoneSource* bone_source(const Node& figure) {
    for (Component* c : figure.components())
      if (auto* source = dynamic_cast<BoneSource*>(c)) return source;
    return nullptr;
  }

  static Node* figure_of(SkinnedMesh& mesh) {
    if (mesh.figure) return mesh.figure.get();
    for (Ref<Node> at = &mesh.node(); at; at = at->parent())
      if (bone_source(*at) || at->find("Hip_Root")) return (mesh.figure = at).get();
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
            found[i] = child.get();
            break;
          }
        self(self, *child);
      }
    };
    if (auto hip = figure.find("Hip_Root")) found[0] = hip.get(), search(search, *hip);
    for (int i = 0; i < bone_count; ++i) {
      if (found[i]) bones[i] = to_figure * found[i]->matrix();
      else bones[i].origin = skeleton.rest[i];
    }
  }

  int bones_of(Node& figure) {
    for (auto& [known, index] : figures)
      if (known == &figure) return index;
    Bones& bones = frame.bones.emplace_back();
    if (auto* source = bone_source(figure)) source->read_bones(bones);
    else read_nodes(figure, bones);
    for (int i = 0; i < bone_count; ++i)
      bones[i].origin = bones[i].point(-Skeleton::get().rest[i]);  // the rest pose moves nothing
    figures.push_back({&figure, int(frame.bones.size()) - 1});
    return figures.back().second;
  }

  void items() {
    for (auto& renderer : roll<MeshRenderer>()) {
      if (!renderer || !renderer->mesh) continue;
      static const MaterialPtr plain = std::make_shared<Material>();
      Item item{renderer->mesh.name, renderer->material ? renderer->material : plain};
      item.layer = renderer->layer, item.least = renderer->least, item.behind = renderer->behind;
      item.opacity = renderer->opacity;
      item.casts_shadow = renderer->casts_shadows, item.receives_shadow = renderer->receives_shadows;
      const Node* place = &renderer->node();
      if (auto* skinned = dynamic_cast<SkinnedMesh*>(renderer.get()))
        if (Node* figure = figure_of(*skinned)) item.bones = bones_of(*figure), place = figure;
      item.place = place->matrix();
      frame.items.push_back(std::move(item));
    }
  }

  // ---- cameras and light

  void views() {
    for (auto& camera : roll<Camera>()) {
      if (!camera || (camera->still && camera->drawn_)) continue;
      if (covered_in == now().frame && !camera->target && camera->depth < 1) continue;
      camera->drawn_ = true;
      frame.views.push_back({camera->view(), seen_fov(*camera), camera->orthographic, camera->aspect(),
                             camera->near_plane, camera->far_plane, camera->depth, camera->clear, camera->background,
                             camera->layers, camera->target, seen_shift(*camera), camera->aside});
    }
    std::ranges::stable_sort(frame.views, {}, &Sight::depth);
  }

  void light() {
    frame.light = daylight;
    const Color plain = Daylight().ambient, now = daylight.ambient;
    for (Color* c : {&frame.light.sky, &frame.light.ground})
      c->r *= now.r / plain.r, c->g *= now.g / plain.g, c->b *= now.b / plain.b;
    frame.to_sun = normalized(daylight.to_sun);
    frame.sun_strength = 1;
    frame.shadows = false;
    frame.shadow_distance = shadow_distance;
    for (auto& light : roll<Light>()) {
      if (!light) continue;
      constexpr float full_daylight = 0.36f;
      frame.to_sun = -light->shines();
      frame.sun_strength = light->intensity / full_daylight;
      frame.light.sun = {daylight.sun.r * light->color.r, daylight.sun.g * light->color.g,
                         daylight.sun.b * light->color.b, 1};
      frame.shadows = light->shadows && shadows_allowed;
      break;
    }
  }

  // ---- effects

  static const EffectLook& look_of(const Component& effect) {
    static const EffectLook usual;
    const auto own = effect.node().get<EffectLook>();
    return own ? *own : usual;
  }

  void trails() {
    for (auto& trail : roll<Trail>()) {
      if (!trail) continue;
      const double time = now().game;
      auto& points = trail->points_;
      const Vector3 here = trail->node().position();
      if (trail->emitting && (points.empty() || distance(points.back().at, here) > 0.01f))
        points.push_back({here, time});
      while (!points.empty() && time - points.front().time > trail->seconds) points.pop_front();
      if (points.size() < 2) continue;
      Ribbon ribbon{{}, trail->width, trail->head, trail->tail, trail->material ? trail->material : shining_dot()};
      for (auto& p : points) ribbon.points.push_back({p.at, float((time - p.time) / trail->seconds)});
      if (look_of(*trail).whole) {
        const float left = std::min(1.f, 3 * (1 - ribbon.points.front().second)), last = float(points.size() - 1);
        for (std::size_t i = 0; i < points.size(); ++i) ribbon.points[i].second = 1 - float(i) / last;
        ribbon.points.back().second = 1;
        ribbon.head.a *= left, ribbon.tail.a *= left;
      }
      frame.ribbons.push_back(std::move(ribbon));
    }
  }

  static std::minstd_rand& chance() {  // separate from the game's random numbers
    static std::minstd_rand& own = initially();
    return own;
  }
  static float between(float low, float high) { return low + (high - low) * float(chance()() % 65536) / 65535; }

  static void throw_one(ParticleSystem& system, const Matrix& place) {
    const Vector3 offset{between(-0.5f, 0.5f) * system.box.x, between(-0.5f, 0.5f) * system.box.y,
                         between(-0.5f, 0.5f) * system.box.z};
    const float lean = system.cone * std::sqrt(between(0, 1)), turn = between(0, 360);
    const Vector3 way = place.direction({sine(lean) * cosine(turn), cosine(lean), sine(lean) * sine(turn)});
    const float life = std::max(0.05f, system.life + between(-1, 1) * system.life_spread);
    system.flying_.push_back({place.point(offset),
                              normalized(way) * (system.speed + between(-1, 1) * system.speed_spread), 0, life,
                              between(0, system.spin > 0 ? 360 : 0), between(-system.spin, system.spin),
                              system.colors[chance()() % system.colors.size()]});
  }

  static void move(ParticleSystem& system) {
    const double time = now().game;
    const float step = std::min(float(time - system.last_), 0.1f);
    system.last_ = time;
    for (auto& p : system.flying_) {
      p.age += step;
      p.speed.y -= system.gravity * step;
      p.speed = p.speed / (1 + system.drag * step);
      p.at += p.speed * step;
      p.turn += p.spin * step;
    }
    std::erase_if(system.flying_, [](auto& p) { return p.age >= p.life; });
    if (!system.playing_ || system.colors.empty()) return;
    const Matrix place = system.node().matrix();
    if (system.burst_due_ && time >= system.begun_ + system.delay) {
      const bool missed = time > system.begun_ + system.delay + system.duration + 0.5;  // nobody was looking then
      for (int i = 0; i < system.burst && !missed; ++i) throw_one(system, place);
      system.burst_due_ = false;
    }
    for (system.owed_ += system.rate * step; system.owed_ >= 1; --system.owed_) throw_one(system, place);
    if (time < system.begun_ + system.delay + system.duration) return;
    if (system.looping) system.begun_ = time, system.burst_due_ = true;
    else system.playing_ = false;
  }

  void particles() {
    for (auto& system : roll<ParticleSystem>()) {
      if (!system) continue;
      move(*system);
      const int material = int(frame.spark_materials.size());
      frame.spark_materials.push_back(system->material ? system->material : shining_dot());
      const EffectLook& look = look_of(*system);
      for (auto& p : system->flying_) {
        const float part = p.age / p.life;
        Color color = p.color;
        if (system->fades) color.a *= std::min(1.f, 3 * (1 - part));
        frame.sparks.push_back({p.at, p.speed * system->stretch,
                                system->size + (system->end_size - system->size) * part, p.turn, color, material,
                                look.largest, look.flutters ? std::abs(cosine(2.3f * p.turn)) : 1, look.of_picture});
      }
    }
  }
};

void move_effects() {
  Frame unseen;
  Gathering all{unseen, {}};
  if (remembers()) all.items();  // the next picture may show it late
  all.trails();
  all.particles();
  remember(unseen);
}

// All pictures of a stillness show what was in the first one.
static void hold_still(Frame& frame) {
  if (now().game >= stillness.until) {
    if (stillness.begun) stillness = {};
  } else if (std::exchange(stillness.begun, true)) {
    frame.items = stillness.items, frame.bones = stillness.bones, frame.ribbons = stillness.ribbons;
  } else {
    stillness.items = frame.items, stillness.bones = frame.bones, stillness.ribbons = frame.ribbons;
  }
}

void gather(Frame& frame) {
  InterfaceList interface_list = std::move(frame.interface_list);  // reuses its memory
  interface_list.clear();
  frame = {};
  frame.interface_list = std::move(interface_list);
  Gathering all{frame, {}};
  all.light();
  all.items();
  all.trails();
  all.particles();
  remember(frame);
  hold_still(frame);
  lay_back(frame);
  all.views();
  if (fill_interface) fill_interface(frame.interface_list);
}

}  // namespace rt
