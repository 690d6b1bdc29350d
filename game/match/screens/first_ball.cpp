#include "game/match/screens/first_ball.hpp"

#include "engine/ui/interface.hpp"
#include "engine/ui/widgets.hpp"
#include "game/core/sounds.hpp"

namespace game {

SCENE_FIELDS(FirstBall)

static Vector3 sized(float scale) { return {scale, scale, 1}; }

void FirstBall::play(const Ref<FirstBatsman>& players, const Ref<FirstBatsman>& rival, bool player_bats) {
  stop();
  if (!players->can_play() || !rival->can_play()) return;
  start(again_and_again(player_bats ? rival : players, player_bats ? players : rival, player_bats));
}
void FirstBall::stop() {
  stop_routines();
  node().get<Picture>()->color.a = 0;
}

// No tween: it goes on while the match's scene begins, which ends them all.
Routine FirstBall::fly(double seconds, std::function<void(float part)> way) {
  using Seconds = std::chrono::duration<double>;
  const Real begin = now().real;
  for (double part = 0; part < 1; part = Seconds(now().real - begin).count() / seconds) {
    way(float(part));
    co_await next_frame;
  }
  way(1);
}

// In real time, as the two men move. A slow link may let them wait for the match.
Routine FirstBall::again_and_again(Ref<FirstBatsman> bowler, Ref<FirstBatsman> batter, bool hits) {
  constexpr double flies = 0.4, soars = 0.4, till_the_next = 2.4;
  constexpr float small = 0.34f;  // as it lies in the hand
  const auto picture = node().get<Picture>();
  for (;; co_await real_seconds(till_the_next)) {
    batter->face_it(), bowler->bowl();
    co_await real_seconds(FirstBatsman::bowls + flies - FirstBatsman::swings);
    batter->swing(hits);
    co_await real_seconds(FirstBatsman::swings - flies);
    const Vector3 from = bowler->hand(), met = batter->meets_it(), on = (met - from) * 0.9f;
    picture->color.a = 1;
    co_await fly(flies, [=, this](float part) {
      node().position(lerp(from, met, part) + Vector3{0, 300 * part * (1 - part), 0});
      node().local.scale = sized(small), node().local_euler({0, 0, -500 * part});
    });
    bowler->react(!hits, false), batter->react(hits, true);
    if (hits) play_sound(PalvSoundManager::RUNS_6);
    else play_sound(PalvSoundManager::BALL_MISS);
    co_await fly(soars, [=, this](float part) {
      const Vector3 over_our_heads{canvas_size().x * 0.55f, canvas_size().y * 1.35f, 0};
      node().position(hits ? lerp(met, over_our_heads, part) : met + on * part);
      node().local.scale = sized(hits ? small + 6 * part * part : small * (1 - part));
    });
    picture->color.a = 0;
  }
}

}  // namespace game
