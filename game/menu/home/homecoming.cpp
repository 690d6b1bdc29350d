#include "game/menu/home/homecoming.hpp"

#include "engine/tween/tween.hpp"
#include "game/core/people/character_mesh_handler.hpp"
#include "game/core/sounds.hpp"
#include "game/menu/home/dashboard_stage.hpp"
#include "game/menu/rewards/chest_slots_c.hpp"

namespace game {

SCENE_FIELDS(Homecoming, medal, rays, paper, bag, empty, crack, dust)

namespace {
constexpr double icon_time = 1.2;         // seconds; flight of coins or trophies
constexpr double celebration_time = 2.6;  // seconds; of a new arena
// Seconds of the bag's flight: before the stroke starts, on the bat, to the slot, and lying there.
constexpr double throw_time = 0.25, contact_time = 0.12, flight_time = 0.65, rest_time = 1.5;

// In real time, because the game clock may still be stopped after a match.
void show_effect(const Ref<Node>& effect, double seconds) {
  constexpr double fade_seconds = 0.4;
  const auto group = effect->get<Group>();
  kill_tweens(group);
  group->alpha = 1;
  effect->activate(false);
  effect->activate(true);  // restarts its particles
  fade_to(group, 0, fade_seconds).delay(seconds - fade_seconds).real_time().then([effect] {
    if (effect) effect->activate(false);
  });
}
void bump(const Ref<Node>& node, float amount) {
  kill_tweens(node);
  node->local.scale = {1, 1, 1};
  punch_scale(node, {amount, amount, 0}, 0.7, 4, 0.8f).real_time();
}
void cheer_on_stage() {
  if (DashboardStage::instance) DashboardStage::instance->cheer();
}
}  // namespace

void Homecoming::extend_celebration(double seconds) { ends_at_ = std::max(ends_at_, now().real_seconds() + seconds); }
bool Homecoming::is_animating() const { return now().real_seconds() < ends_at_; }

void Homecoming::celebrate_coins() {
  extend_celebration(icon_time);
  bump(medal, 0.35f);
  if (!bag_view_) cheer_on_stage();
}

void Homecoming::celebrate_trophies() { extend_celebration(icon_time); }

void Homecoming::celebrate_arena() {
  constexpr double landing_seconds = 2.3;
  extend_celebration(landing_seconds + celebration_time);
  sequence()
      .wait(landing_seconds)
      .call([self = Ref<Homecoming>(this)] {
        if (self && self->node().active()) self->show_arena_celebration();
      })
      .real_time();
}

void Homecoming::show_arena_celebration() {
  show_effect(rays, celebration_time);
  show_effect(paper, celebration_time);
  bump(Ref<Node>(&node()), 0.16f);
  bump(medal, 0.5f);
  play_sound(PalvSoundManager::PRIZE_REVEAL03);
  cheer_on_stage();
}

// ---- the kit bag

void Homecoming::celebrate_bag(const Ref<Node>& view, const std::string& picture) {
  if (bag_view_ || !node().active() || !DashboardStage::instance) return;
  bag_view_ = view;
  view->local.scale = {0, 0, 1};
  empty->position(view->position());
  empty->activate(true);
  bag->get<Picture>()->picture = picture;
  extend_celebration(throw_time + bat_contact_seconds + contact_time + flight_time + rest_time);
  start(hit_bag_into_slot());
}

Routine Homecoming::hit_bag_into_slot() {
  const auto stage = DashboardStage::instance;
  const Vector3 contact = stage->contact_point();
  animate_bag({-200, contact.y, 0}, contact, 330, 1.8f, throw_time + bat_contact_seconds);
  co_await real_seconds(throw_time);
  stage->play_drive();
  co_await real_seconds(bat_contact_seconds);
  show_hit(contact);
  co_await real_seconds(contact_time);
  stage->freeze(false);
  animate_bag(contact, empty->position(), 450, 2.6f, flight_time);
  co_await real_seconds(flight_time);
  show_landing();
}

// Flies in an arc with its top `height` above the straight line. The bag is largest in the middle, as if it passed the
// camera.
void Homecoming::animate_bag(Vector3 from, Vector3 to, float height, float max_scale, double seconds) {
  bag->activate(true);
  tween(bag, seconds,
        [=, bag = bag]() -> Setter {
          return [=](float part) {
            const float arc = 4 * part * (1 - part), size = 1 + (max_scale - 1) * arc;
            bag->position(lerp(from, to, part) + Vector3{0, height * arc, 0});
            bag->local.scale = {size, size, 1};
            bag->local_euler({0, 0, -360 * part});
          };
        })
      .ease(Ease::linear)
      .real_time();
}

void Homecoming::show_hit(Vector3 contact) {  // the picture freezes for a moment
  DashboardStage::instance->freeze(true);
  kill_tweens(bag);
  bag->position(contact);
  bag->local.scale = {0.75f, 1.25f, 1};
  crack->position(contact);
  show_effect(crack, 0.6);
  const Ref<Node> wave = crack->find("Wave");
  wave->get<Picture>()->color.a = 1;
  wave->local.scale = {0.4f, 0.4f, 1};
  scale_to(wave, 1.6f, 0.3).ease(Ease::out_cubic).real_time();
  fade_to(wave->get<Picture>(), 0, 0.3).real_time();
  play_sound(PalvSoundManager::RUNS_6);
}

void Homecoming::show_landing() {
  dust->position(empty->position());
  show_effect(dust, 0.8);
  play_sound(PalvSoundManager::KIT_BAG_FALL);
  const auto view = bag_view_;
  show_bag_in_slot();
  if (view) punch_scale(view, {0.4f, -0.4f, 0}, 0.6, 4, 0.8f).real_time();
  punch_move(&ChestSlots_C::instance->node(), {0, -24, 0}, 0.4, 4, 0.7f).real_time();
  cheer_on_stage();
}

void Homecoming::show_bag_in_slot() {
  bag->activate(false);
  empty->activate(false);
  if (bag_view_) bag_view_->local.scale = {1, 1, 1};
  bag_view_ = {};
  if (DashboardStage::instance) DashboardStage::instance->freeze(false);
}

void Homecoming::disabled() {
  for (const auto& effect : {rays, paper, crack, dust}) effect->activate(false);
  show_bag_in_slot();
  ends_at_ = 0;
}

}  // namespace game
