#include "game/pitch/bowling/run_up_suspense.hpp"

#include "engine/tween/tween.hpp"
#include "game/core/sounds.hpp"
#include "game/pitch/bowling/bowler.hpp"
#include "game/pitch/context/match_context.hpp"
#include "game/pitch/context/match_events.hpp"

namespace game {

SCENE_FIELDS(RunUpSuspense, shown, ring, ball)

constexpr double never = 1e9, ring_closing_seconds = 0.62;

void RunUpSuspense::enabled() {
  hide();
  auto& match = the_match();
  if (match.tutorial) return;  // the coach is speaking
  BowlerController2::OnBowlerRunupStarts.while_enabled({this, &RunUpSuspense::on_run_up_started});
  match.while_enabled(EVENT_START_NEW_DELIVERY, {this, &RunUpSuspense::on_delivery_started},
                      1);  // after the bowler has received it
  match.while_enabled(EVENT_BOWLER_ANIMATION_AT_RELEASE_FRAME, {this, &RunUpSuspense::on_ball_released});
  match.while_enabled(EVENT_RECEIVED_BOTH_READY_DELIVERY, {this, &RunUpSuspense::hide});  // the last ball was cancelled
  MatchEvents::selection_started.while_enabled({this, &RunUpSuspense::hide});
  MatchEvents::celebration_started.while_enabled({this, &RunUpSuspense::hide});
}

void RunUpSuspense::hide() {
  stop(std::exchange(drumming_, {}));
  release_time_ = never;
  kill_tweens(shown);
  shown->alpha = 0;
}

void RunUpSuspense::on_run_up_started() {
  if (the_match().practice()) return;
  run_up_start_ = now().game;
  stop(std::exchange(drumming_, {}));
  drumming_ = start(play_drum());
}

// The beats get faster while the time of the release is unknown, then speed up towards it. The last moment is silent.
Routine RunUpSuspense::play_drum() {
  float volume = 0.2f;
  for (;;) {
    last_beat_time_ = now().game;
    play_sound("runUpBeat", volume);
    volume = std::min(0.65f, volume + 0.06f);
    const double seconds_left = release_time_ - now().game;
    const double beat_interval = std::max(0.3, 0.56 - 0.09 * (now().game - run_up_start_));
    co_await seconds(seconds_left < 0.16 ? never : std::min(beat_interval, std::max(0.1, seconds_left / 4)));
  }
}

void RunUpSuspense::on_delivery_started() {
  if (!bowler_) bowler_ = find_any<BowlerController2>();
  if (!bowler_ || the_match().practice()) return;
  const float frames =
      float(bowler_->releaseFrameNumber) - bowler_->GetCurrentNormalizedTime() * float(bowler_->totalFrameNumber);
  release_time_ = now().game + frames / 30 / bowler_->animBowler->speed;
}

void RunUpSuspense::on_ball_released() {
  const bool was_shown = shown->alpha > 0;
  hide();
  if (!was_shown) return;
  shown->alpha = 1;
  ball->local.scale = ring->local.scale = {1, 1, 1};
  // Real time, because the game may be paused for a beginner.
  scale_to(ball, 1.7f, 0.22).ease(Ease::out_quad).real_time();
  fade_to(shown, 0, 0.22).real_time();
}

// While the release time is unknown, the ring stays open and beats with the drum. Then it closes.
void RunUpSuspense::late_update() {
  if (!drumming_ || !the_match().player_bats()) return;
  constexpr float open_scale = 3.5f, open_alpha = 0.25f;
  const double time = now().game;
  const float fraction_left = float((release_time_ - time) / ring_closing_seconds);
  const float beat = std::exp(-7 * float(time - last_beat_time_));
  const float size =
      fraction_left < 1 ? 1 + (open_scale - 1) * std::max(0.f, fraction_left) : open_scale * (1 + 0.1f * beat);
  shown->alpha = fraction_left < 1 ? 1 - (1 - open_alpha) * std::max(0.f, fraction_left)
                                   : open_alpha * std::clamp(2 * float(time - run_up_start_) - 1.6f, 0.f, 1.f);
  ring->local.scale = {size, size, 1};
  ball->local.scale = Vector3{1, 1, 1} * (1 + 0.25f * beat);
}

}  // namespace game
