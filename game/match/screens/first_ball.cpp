#include "game/match/screens/first_ball.hpp"

#include "engine/ui/interface.hpp"
#include "engine/ui/widgets.hpp"
#include "game/core/sounds.hpp"

namespace game {

SCENE_FIELDS(FirstBall)

static Vector3 sized(float scale) { return {scale, scale, 1}; }
constexpr float small = 0.34f;  // scale of the ball in a hand

void FirstBall::play(const Ref<FirstBatsman>& players, const Ref<FirstBatsman>& rival, bool player_bats) {
  stop();
  if (!players->can_play() || !rival->can_play()) return;
  start(again_and_again(player_bats ? rival : players, player_bats ? players : rival, player_bats));
}
void FirstBall::stop() {
  stop_routines();
  node().get<Picture>()->color.a = 0;
}

// Not a tween: loading the match scene ends all tweens, but the ball must keep flying.
Routine FirstBall::fly(double seconds, std::function<void(float part)> way) {
  using Seconds = std::chrono::duration<double>;
  const Real begin = now().real;
  for (double part = 0; part < 1; part = Seconds(now().real - begin).count() / seconds) {
    way(float(part));
    co_await next_frame;
  }
  way(1);
}

Routine FirstBall::hops_on(Ref<FirstBatsman> loser) {  // until the match begins
  float high = 620, size = small;
  for (double lasts : {0.6, 0.45, 0.4, 0.35}) {
    const Vector3 from = node().position();
    co_await fly(lasts, [=, this](float part) {
      const float up = 4 * part * (1 - part);
      node().position(lerp(from, loser->top_of_head(), part) + Vector3{0, high * up, 0});
      node().local.scale = sized(size + up * high / 500), node().local_euler({0, 0, -400 * part});
    });
    loser->flinch();
    play_sound(PalvSoundManager::BALL_MISS);
    high = high > 300 ? 150 : high * 0.9f, size = 0.5f;
  }
}

// In real time, like the movements of the two players. It repeats because a slow link may delay the match.
Routine FirstBall::again_and_again(Ref<FirstBatsman> bowler, Ref<FirstBatsman> batter, bool hits) {
  constexpr double flies = 0.4, goes_on = 0.1, till_the_next = 1;
  const auto picture = node().get<Picture>();
  for (;; co_await real_seconds(till_the_next)) {
    batter->face_it(), bowler->bowl();
    if (!hits) batter->guard();
    co_await real_seconds(FirstBatsman::bowls + flies - FirstBatsman::swings);
    batter->swing(hits);
    co_await real_seconds(FirstBatsman::swings - flies);
    const Vector3 from = bowler->hand();
    picture->color.a = 1;
    co_await fly(flies, [=, this](float part) {
      node().position(lerp(from, batter->meets_it(), part) + Vector3{0, 300 * part * (1 - part), 0});
      node().local.scale = sized(small + 2 * part * (1 - part)), node().local_euler({0, 0, -500 * part});
    });
    if (!hits) {
      const Vector3 past_him = batter->meets_it(), stumps = batter->guarded();
      co_await fly(goes_on, [=, this](float part) { node().position(lerp(past_him, stumps, part)); });
      batter->lose_wicket();
    }
    bowler->react(!hits, false), batter->react(hits, true);
    play_sound(hits ? PalvSoundManager::RUNS_6 : PalvSoundManager::STUMP_0);
    co_await hops_on(hits ? bowler : batter);
    picture->color.a = 0;
  }
}

}  // namespace game
