#include "game/menu/home/homecoming.hpp"

#include "engine/tween/tween.hpp"
#include "game/core/sounds.hpp"
#include "game/menu/home/dashboard_stage.hpp"

namespace game {

SCENE_FIELDS(Homecoming, medal, title, sums, coin_sum, trophy_sum, purse, feast)

namespace {
constexpr double others_land = 2.6, feasts = 2.6;  // seconds: coins and trophies, then a new arena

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

void Homecoming::tell(const Ref<Label>& sum, int won) {
  constexpr double seen = 2.2, changes = 0.25;
  const Ref<Node> plate = sum->node().parent();
  sum->text = "+" + std::to_string(won);
  sums->node().activate(true), plate->activate(true);
  jumps(plate, 0.35f);
  kill_tweens(Ref<Object>(sums)), kill_tweens(Ref<Object>(title));
  sums->alpha = 1, title->alpha = 0;
  fade_to(sums, 0, changes).delay(seen).real_time();
  fade_to(title, 1, changes).delay(seen + changes).real_time().then({this, &Homecoming::name_the_arena});
}
void Homecoming::name_the_arena() {
  kill_tweens(Ref<Object>(sums)), kill_tweens(Ref<Object>(title));
  for (const auto& sum : {coin_sum, trophy_sum}) sum->node().parent()->activate(false);
  sums->node().activate(false), title->alpha = 1;
}

void Homecoming::coins(int won) {
  lasts(2);  // until the last one is counted
  tell(coin_sum, won);
  show_for(purse, 2.4);
  jumps(medal, 0.35f);
  cheers();
}

void Homecoming::trophies(int won) {
  lasts(2.2);
  tell(trophy_sum, won);
}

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
  name_the_arena();
  show_for(feast, feasts);
  jumps(Ref<Node>(&node()), 0.16f);
  jumps(medal, 0.5f);
  play_sound(PalvSoundManager::PRIZE_REVEAL03);
  cheers();
}

void Homecoming::disabled() {
  purse->activate(false), feast->activate(false);
  name_the_arena();
  done_ = 0;
}

}  // namespace game
