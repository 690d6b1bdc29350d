#include "game/menu/home/homecoming.hpp"

#include "engine/tween/tween.hpp"
#include "game/core/people/character_mesh_handler.hpp"
#include "game/core/sounds.hpp"
#include "game/menu/home/dashboard_stage.hpp"
#include "game/menu/rewards/chest_slots_c.hpp"

namespace game {

SCENE_FIELDS(Homecoming, medal, rays, paper, bag, empty, crack, dust)

namespace {
constexpr double icon_time = 1.2, feast_time = 2.6;  // seconds: flight of coins or trophies; celebration of a new arena
// Seconds of the bag's flight: before the stroke starts, on the bat, to the slot, and lying there.
constexpr double throw_time = 0.25, contact_time = 0.12, flight_time = 0.65, rest_time = 1.5;

// In real time, because the game clock may still be stopped after a match.
void show_for(const Ref<Node>& what, double seconds) {
  constexpr double fades = 0.4;
  const auto group = what->get<Group>();
  kill_tweens(Ref<Object>(group));
  group->alpha = 1;
  what->activate(false), what->activate(true);  // restarts its particles
  fade_to(group, 0, fades).delay(seconds - fades).real_time().then([what] {
    if (what) what->activate(false);
  });
}
void jumps(const Ref<Node>& what, float by) {
  kill_tweens(Ref<Object>(what));
  what->local.scale = {1, 1, 1};
  punch_scale(what, {by, by, 0}, 0.7, 4, 0.8f).real_time();
}
double real_time() { return std::chrono::duration<double>(now().real).count(); }
void cheers() {
  if (DashboardStage::instance) DashboardStage::instance->cheer();
}
}  // namespace

void Homecoming::lasts(double seconds) { done_ = std::max(done_, real_time() + seconds); }
bool Homecoming::others_come() const { return real_time() < done_; }

void Homecoming::coins() {
  lasts(icon_time);
  jumps(medal, 0.35f);
  if (!awaited_) cheers();
}

void Homecoming::trophies() { lasts(icon_time); }

void Homecoming::new_arena() {
  constexpr double others_land = 2.3;
  lasts(others_land + feast_time);
  sequence()
      .wait(others_land)
      .call([self = Ref<Homecoming>(this)] {
        if (self && self->node().active()) self->celebrate();
      })
      .real_time();
}

void Homecoming::celebrate() {
  show_for(rays, feast_time), show_for(paper, feast_time);
  jumps(Ref<Node>(&node()), 0.16f);
  jumps(medal, 0.5f);
  play_sound(PalvSoundManager::PRIZE_REVEAL03);
  cheers();
}

// ---- the kit bag

void Homecoming::won_bag(const Ref<Node>& view, const std::string& picture) {
  if (awaited_ || !node().active() || !DashboardStage::instance) return;
  awaited_ = view;
  view->local.scale = {0, 0, 1};
  empty->position(view->position()), empty->activate(true);
  bag->get<Picture>()->picture = picture;
  lasts(throw_time + stroke_meets_after + contact_time + flight_time + rest_time);
  start(knocks_it_home());
}

Routine Homecoming::knocks_it_home() {
  const auto stage = DashboardStage::instance;
  const Vector3 bat = stage->meets_the_ball();
  fly({-200, bat.y, 0}, bat, 330, 1.8f, throw_time + stroke_meets_after);
  co_await real_seconds(throw_time);
  stage->drive();
  co_await real_seconds(stroke_meets_after);
  hit(bat);
  co_await real_seconds(contact_time);
  stage->hold(false);
  fly(bat, empty->position(), 450, 2.6f, flight_time);
  co_await real_seconds(flight_time);
  land();
}

// Flies in an arc with its top `high` above the straight line. The bag is largest in the middle, as if it passed the
// camera.
void Homecoming::fly(Vector3 from, Vector3 to, float high, float near, double seconds) {
  bag->activate(true);
  tween(bag, seconds,
        [=, bag = bag]() -> Setter {
          return [=](float part) {
            const float arc = 4 * part * (1 - part), size = 1 + (near - 1) * arc;
            bag->position(lerp(from, to, part) + Vector3{0, high * arc, 0});
            bag->local.scale = {size, size, 1};
            bag->local_euler({0, 0, -360 * part});
          };
        })
      .ease(Ease::linear)
      .real_time();
}

void Homecoming::hit(Vector3 bat) {  // the picture freezes for a moment
  DashboardStage::instance->hold(true);
  kill_tweens(Ref<Object>(bag));
  bag->position(bat);
  bag->local.scale = {0.75f, 1.25f, 1};
  crack->position(bat);
  show_for(crack, 0.6);
  const Ref<Node> wave = crack->find("Wave");
  wave->get<Picture>()->color.a = 1;
  wave->local.scale = {0.4f, 0.4f, 1};
  scale_to(wave, 1.6f, 0.3).ease(Ease::out_cubic).real_time();
  fade_to(wave->get<Picture>(), 0, 0.3).real_time();
  play_sound(PalvSoundManager::RUNS_6);
}

void Homecoming::land() {
  dust->position(empty->position());
  show_for(dust, 0.8);
  play_sound(PalvSoundManager::KIT_BAG_FALL);
  const auto view = awaited_;
  lies_there();
  if (view) punch_scale(view, {0.4f, -0.4f, 0}, 0.6, 4, 0.8f).real_time();
  punch_move(&ChestSlots_C::instance->node(), {0, -24, 0}, 0.4, 4, 0.7f).real_time();
  cheers();
}

void Homecoming::lies_there() {
  bag->activate(false), empty->activate(false);
  if (awaited_) awaited_->local.scale = {1, 1, 1};
  awaited_ = {};
  if (DashboardStage::instance) DashboardStage::instance->hold(false);
}

void Homecoming::disabled() {
  for (const auto& one : {rays, paper, crack, dust}) one->activate(false);
  lies_there();
  done_ = 0;
}

}  // namespace game
