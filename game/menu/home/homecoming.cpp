#include "game/menu/home/homecoming.hpp"

#include "engine/tween/tween.hpp"
#include "game/core/sounds.hpp"
#include "game/menu/home/dashboard_stage.hpp"

namespace game {

SCENE_FIELDS(Homecoming, medal, purse, feast, bag, empty, crack, dust)

namespace {
constexpr double others_land = 2.6, feasts = 2.6;               // seconds: coins and trophies, then a new arena
constexpr double falls = 0.53, flies = 0.65, is_admired = 1.2;  // the bag: until the bat meets it, to its slot, there

// On real time, as whoever comes from a match may have left the clock standing.
void show_for(const Ref<Node>& what, double seconds) {
  constexpr double fades = 0.4;
  const auto group = what->get<Group>();
  kill_tweens(Ref<Object>(group));
  group->alpha = 1;
  what->activate(false), what->activate(true);  // its sparks begin anew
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
bool Homecoming::celebrates() const { return real_time() < done_; }

void Homecoming::coins() {
  lasts(2);  // until the last one is counted
  show_for(purse, 2.4);
  jumps(medal, 0.35f);
  cheers();
}

void Homecoming::trophies() { lasts(1.6); }

void Homecoming::new_arena() {
  lasts(others_land + feasts);
  sequence()
      .wait(others_land)
      .call([self = Ref<Homecoming>(this)] {
        if (self && self->node().active()) self->celebrate();
      })
      .real_time();
}

void Homecoming::celebrate() {
  show_for(feast, feasts);
  jumps(Ref<Node>(&node()), 0.16f);
  jumps(medal, 0.5f);
  play_sound(PalvSoundManager::PRIZE_REVEAL03);
  cheers();
}

// ---- the bag

void Homecoming::won_bag(const Ref<Node>& view, const std::string& picture) {
  if (awaited_ || !node().active() || !DashboardStage::instance) return;
  awaited_ = view;
  view->local.scale = {0, 0, 1};
  empty->position(view->position()), empty->activate(true);
  bag->get<Picture>()->picture = picture;
  lasts(falls);
  start(knocks_it_home());
}

Routine Homecoming::knocks_it_home() {
  co_await next_frame;  // coins and a new arena come first
  co_await until([this] { return done_ - real_time() < falls; });
  lasts(falls + flies + is_admired);
  const auto stage = DashboardStage::instance;
  const Vector3 bat = stage->meets_the_ball();
  stage->drive();
  fall_towards(bat);
  co_await real_seconds(falls);
  fly_from(bat);
  co_await real_seconds(flies);
  land();
}

void Homecoming::fall_towards(Vector3 bat) {
  bag->position({bat.x - 420, canvas_size().y + 160, 0});
  bag->local = {bag->local.position, {}, {1, 1, 1}};
  bag->activate(true);
  move_to(bag, bat, falls).ease(Ease::in_quad).real_time();
  spin(bag, {0, 0, -360}, falls).ease(Ease::linear).real_time();
}

void Homecoming::fly_from(Vector3 bat) {  // towards you, so it grows; then down
  const Vector3 near{bat.x + 230, bat.y + 330, 0};
  move_along(bag, {near, empty->position()}, flies).ease(Ease::linear).real_time();
  spin(bag, {0, 0, 720}, flies).ease(Ease::linear).real_time();
  scale_to(bag, 2.4f, flies / 2).ease(Ease::out_quad).loops(2, Loop::there_and_back).real_time();
  crack->position(bat);
  show_for(crack, 0.8);
  play_sound(PalvSoundManager::RUNS_6);
}

void Homecoming::land() {
  dust->position(empty->position());
  show_for(dust, 0.8);
  play_sound(PalvSoundManager::KIT_BAG_FALL);
  const auto view = awaited_;
  lies_there();
  if (view) jumps(view, 0.4f);
}

void Homecoming::lies_there() {
  bag->activate(false), empty->activate(false);
  if (awaited_) awaited_->local.scale = {1, 1, 1};
  awaited_ = {};
}

void Homecoming::disabled() {
  for (const auto& one : {purse, feast, crack, dust}) one->activate(false);
  lies_there();
  done_ = 0;
}

}  // namespace game
