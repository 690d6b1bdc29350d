#include "game/pitch/bowling/run_up_suspense.hpp"

#include "engine/tween/tween.hpp"
#include "game/core/sounds.hpp"
#include "game/pitch/bowling/bowler.hpp"
#include "game/pitch/context/match_calls.hpp"
#include "game/pitch/context/match_context.hpp"

namespace game {

SCENE_FIELDS(RunUpSuspense, shown, ring, ball)

constexpr double never = 1e9, ring_closing_time = 0.62;  // seconds

void RunUpSuspense::enabled() {
  end();
  auto& match = the_match();
  if (match.tutorial) return;  // the coach is speaking
  BowlerController2::OnBowlerRunupStarts.while_enabled({this, &RunUpSuspense::he_runs});
  match.while_enabled(EVENT_START_NEW_DELIVERY, {this, &RunUpSuspense::ball_is_chosen},
                      1);  // after the bowler has received it
  match.while_enabled(EVENT_BOWLER_ANIMATION_AT_RELEASE_FRAME, {this, &RunUpSuspense::lets_go});
  match.while_enabled(EVENT_RECEIVED_BOTH_READY_DELIVERY, {this, &RunUpSuspense::end});  // the last ball was cancelled
  MatchCalls::selection_begins.while_enabled({this, &RunUpSuspense::end});
  MatchCalls::celebration.while_enabled({this, &RunUpSuspense::end});
}

void RunUpSuspense::end() {
  stop(std::exchange(drumming_, {}));
  lets_go_at_ = never;
  kill_tweens(Ref<Object>(shown));
  shown->alpha = 0;
}

void RunUpSuspense::he_runs() {
  if (the_match().practice()) return;
  runs_since_ = now().game;
  stop(std::exchange(drumming_, {}));
  drumming_ = start(drum());
}

// The beats get faster while the time of the release is unknown, then speed up towards it. The last moment is silent.
Routine RunUpSuspense::drum() {
  float loud = 0.2f;
  for (;;) {
    last_beat_ = now().game;
    play_sound("runUpBeat", loud);
    loud = std::min(0.65f, loud + 0.06f);
    const double left = lets_go_at_ - now().game;
    const double usual = std::max(0.3, 0.56 - 0.09 * (now().game - runs_since_));
    co_await seconds(left < 0.16 ? never : std::min(usual, std::max(0.1, left / 4)));
  }
}

void RunUpSuspense::ball_is_chosen() {
  const auto bowler = find_any<BowlerController2>();
  if (!bowler || the_match().practice()) return;
  const float frames =
      float(bowler->releaseFrameNumber) - bowler->GetCurrentNormalizedTime() * float(bowler->totalFrameNumber);
  lets_go_at_ = now().game + frames / 30 / bowler->animBowler->speed;
}

void RunUpSuspense::lets_go() {
  const bool seen = shown->alpha > 0;
  end();
  if (!seen) return;
  shown->alpha = 1;
  ball->local.scale = ring->local.scale = {1, 1, 1};
  // Real time, because the game may be paused for a beginner.
  scale_to(ball, 1.7f, 0.22).ease(Ease::out_quad).real_time();
  fade_to(shown, 0, 0.22).real_time();
}

// While the release time is unknown, the ring stays open and beats with the drum. Then it closes.
void RunUpSuspense::late_update() {
  if (!drumming_ || !the_match().player_bats()) return;
  constexpr float wide = 3.5f, faint = 0.25f;
  const double time = now().game;
  const float left = float((lets_go_at_ - time) / ring_closing_time);
  const float beat = std::exp(-7 * float(time - last_beat_));
  const float size = left < 1 ? 1 + (wide - 1) * std::max(0.f, left) : wide * (1 + 0.1f * beat);
  shown->alpha = left < 1 ? 1 - (1 - faint) * std::max(0.f, left)
                          : faint * std::clamp(2 * float(time - runs_since_) - 1.6f, 0.f, 1.f);
  ring->local.scale = {size, size, 1};
  ball->local.scale = Vector3{1, 1, 1} * (1 + 0.25f * beat);
}

}  // namespace game
