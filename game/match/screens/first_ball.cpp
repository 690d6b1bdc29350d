/*
 * Loops a short scene in which a ball is bowled, struck or missed, and then bounces on the loser's
 * head. One routine runs each pass in order, cueing the two figures and moving this node's picture
 * between points they report in card coordinates. Both figures must therefore keep their stages
 * while it runs. Stopping ends the routine and hides the ball.
 */
#include "game/match/screens/first_ball.hpp"

#include "engine/ui/interface.hpp"
#include "engine/ui/widgets.hpp"
#include "game/core/sounds.hpp"

namespace game {

SCENE_FIELDS(FirstBall)

static Vector3 scale_vector(float scale) { return {scale, scale, 1}; }
constexpr float ball_scale_in_hand = 0.34f;

void FirstBall::play(const Ref<FirstBatsman>& own, const Ref<FirstBatsman>& rival, bool player_bats) {
  stop();
  // The flight reads hand, bat and head positions from both stages, so without two figures the
  // ball stays hidden.
  if (!own->has_figure() || !rival->has_figure()) return;
  // The last argument doubles as the outcome: the player's batter hits, the rival's misses.
  start(repeat_ball(player_bats ? rival : own, player_bats ? own : rival, player_bats));
}
void FirstBall::stop() {
  stop_routines();
  node().get<Picture>()->color.a = 0;
}

// Not a tween: loading the match scene ends all tweens, but the ball must keep flying.
Routine FirstBall::animate(double seconds, std::function<void(float part)> step) {
  using Seconds = std::chrono::duration<double>;
  const RealTime begin = now().real;
  for (double part = 0; part < 1; part = Seconds(now().real - begin).count() / seconds) {
    step(float(part));
    co_await next_frame;
  }
  // The loop ends once part reaches 1 or more, so this sets the exact end point whatever the frame
  // rate.
  step(1);
}

Routine FirstBall::bounce_on_head(Ref<FirstBatsman> loser) {  // until the match begins
  float bounce_height = 620, size = ball_scale_in_hand;
  for (double bounce_seconds : {0.6, 0.45, 0.4, 0.35}) {
    const Vector3 from = node().position();
    co_await animate(bounce_seconds, [=, this](float part) {
      // A parabola that is 0 at both ends and 1 halfway.
      const float up = 4 * part * (1 - part);
      node().position(lerp(from, loser->top_of_head(), part) + Vector3{0, bounce_height * up, 0});
      node().local.scale = scale_vector(size + up * bounce_height / 500);
      node().local_euler({0, 0, -400 * part});
    });
    loser->flinch();
    play_sound(PalvSoundManager::BALL_MISS);
    // The peaks are 620, 150, 135 and 121.5: one high flight, then small bounces.
    bounce_height = bounce_height > 300 ? 150 : bounce_height * 0.9f;
    size = 0.5f;
  }
}

// In real time, like the movements of the two players. It repeats because a slow link may delay the match.
Routine FirstBall::repeat_ball(Ref<FirstBatsman> bowler, Ref<FirstBatsman> batter, bool is_hit) {
  constexpr double flight_seconds = 0.4, past_bat_seconds = 0.1, pause_seconds = 1;
  const auto picture = node().get<Picture>();
  for (;; co_await real_seconds(pause_seconds)) {
    batter->face_ball();
    bowler->bowl();
    if (!is_hit) batter->add_wicket();
    // Waits 0.36 s, then 0.24 s after the swing starts. The ball leaves the hand at 0.6 s and
    // arrives at 1 s, just as the 0.64 s swing ends.
    co_await real_seconds(FirstBatsman::bowl_seconds + flight_seconds - FirstBatsman::swing_seconds);
    batter->swing(is_hit);
    co_await real_seconds(FirstBatsman::swing_seconds - flight_seconds);
    const Vector3 from = bowler->hand_position();
    picture->color.a = 1;
    co_await animate(flight_seconds, [=, this](float part) {
      // The target is read anew in each frame because the batter and the stage camera may still be
      // moving.
      node().position(lerp(from, batter->contact_position(), part) + Vector3{0, 300 * part * (1 - part), 0});
      node().local.scale = scale_vector(ball_scale_in_hand + 2 * part * (1 - part));
      node().local_euler({0, 0, -500 * part});
    });
    if (!is_hit) {
      const Vector3 contact_position = batter->contact_position(), stumps = batter->wicket_position();
      co_await animate(past_bat_seconds,
                       [=, this](float part) { node().position(lerp(contact_position, stumps, part)); });
      batter->lose_wicket();
    }
    bowler->react(!is_hit, false);
    batter->react(is_hit, true);
    play_sound(is_hit ? PalvSoundManager::RUNS_6 : PalvSoundManager::STUMP_0);
    co_await bounce_on_head(is_hit ? bowler : batter);
    picture->color.a = 0;
  }
}

}  // namespace game
