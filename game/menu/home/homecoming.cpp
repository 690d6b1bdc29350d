#include "game/menu/home/homecoming.hpp"

#include "engine/tween/tween.hpp"
#include "game/club/money/coins_and_gems.hpp"
#include "game/core/sounds.hpp"
#include "game/menu/home/dashboard_stage.hpp"

namespace game {

SCENE_FIELDS(Homecoming, medal, sum, purse, feast)

namespace {
constexpr double others_land = 2.4, feasts = 2.6;  // seconds: coins and trophies, then a new arena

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

void Homecoming::coins(int won) {
  lasts(1 + ResourceChecker_C::GetTweenDuration(won));  // until the last one is counted
  sum->text = "+" + std::to_string(won);
  show_for(purse, 2.4);
  jumps(medal, 0.35f);
  cheers();
}

void Homecoming::trophies() { lasts(2.2); }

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

void Homecoming::disabled() {
  purse->activate(false), feast->activate(false);
  done_ = 0;
}

}  // namespace game
