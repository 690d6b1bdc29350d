#include "game/pitch/stadium/slapstick.hpp"

#include "game/core/graphics.hpp"
#include "game/core/sounds.hpp"
#include "game/pitch/batting/striker.hpp"
#include "game/pitch/clips/clips.hpp"
#include "game/pitch/context/delivery_result.hpp"
#include "game/pitch/context/match_context.hpp"
#include "game/pitch/context/match_events.hpp"
#include "game/pitch/fielding/wicketkeeper_c.hpp"
#include "game/pitch/stadium/gulls.hpp"

namespace game {

Ref<Slapstick>& Slapstick::instance = initially();

SCENE_FIELDS(Slapstick, stars, dust, feathers, steam)

Mishap present_mishap() {
  const auto& slapstick = Slapstick::instance;
  return slapstick && slapstick->is_enabled() ? slapstick->mishap_of_ball() : Mishap::none;
}

double batter_reaction_delay() {
  return std::max(the_match().bowler_spins() ? 0.28 : 0.06, BatsmanController2::instance->seconds_until_bat_passed());
}

void Slapstick::created() {
  instance = this;
  last_mishap_ = random_cosmetic(int(Mishap::none));
  for (auto& star : stars) star->posed_by = this;
  dust->node().posed_by = steam->node().posed_by = this;
}

void Slapstick::enabled() {
  const auto& match = the_match();
  match.while_enabled(EVENT_BALL2_ANIMATION_AT_KEEPER_FRAME, {this, &Slapstick::on_ball_missed});
  match.while_enabled(EVENT_RECEIVED_BOTH_READY_DELIVERY, {this, &Slapstick::reset});
  MatchEvents::selection_started.while_enabled({this, &Slapstick::reset});
  MatchEvents::celebration_started.while_enabled({this, &Slapstick::reset});
  reset();
}

void Slapstick::reset() {
  cancel_calls(this);
  present_.reset();
  for (auto& star : stars) star->activate(false);
  for (auto& effect : {dust, feathers, steam}) effect->clear();
  sliding_hips_ = {};
}

Mishap Slapstick::mishap_of_ball() {
  if (!present_) present_ = choose_mishap();
  return *present_;
}

// No mishaps after a wicket or in a decisive moment, and none in lessons, where they would distract.
Mishap Slapstick::choose_mishap() {
  const auto& match = the_match();
  const Shot shot = match.shot();
  if (match.tutorial || match.kind() == SUPEROVER || match.last_ball()) return Mishap::none;
  if (shot.connects || shot.forced_out || DeliveryResult::pIsPlayerBowled()) return Mishap::none;
  if (const auto gulls = find_any<Gulls>(); gulls && gulls->will_react_to_miss()) return Mishap::none;
  last_mishap_ = (last_mishap_ + 1) % int(Mishap::none);
  return Mishap(last_mishap_);
}

void Slapstick::on_ball_missed() {
  const double batter_delay = batter_reaction_delay();
  const auto& batter = BatsmanController2::instance->batsmanHips;
  const double keeper_delay = clips::keeper_reaction_seconds(Wicketkeeper_C::instance->return_throw);
  switch (mishap_of_ball()) {
    case Mishap::batter_spins:
      play_sound("slideWhistle");
      return after(batter_delay + clips::batter_sits_seconds, {this, &Slapstick::show_batter_fall});
    case Mishap::keeper_falls:
      return after(keeper_delay + clips::keeper_landing_seconds, {this, &Slapstick::show_keeper_fall});
    case Mishap::gull_attacks:
      feathers->node().position(batter->position() + Vector3{0, 0.4f, 0.3f});
      play_effect(feathers);
      return after(batter_delay + clips::gull_return_seconds, {this, &Slapstick::play_laughter});
    case Mishap::batter_loses_bat:
      play_sound(PalvSoundManager::ONBOARDING_BAT_SWOOSH);
      return after(batter_delay + clips::bat_landing_seconds, {this, &Slapstick::show_bat_landing});
    case Mishap::keeper_burns_hand:
      play_effect(steam);
      return after(keeper_delay + 0.4, {this, &Slapstick::play_laughter});
    case Mishap::none:
      return;
  }
}

void Slapstick::show_batter_fall() {
  show_fall(BatsmanController2::instance->batsmanHips);
  for (auto& star : stars) star->activate(has_visual_effects());
}
void Slapstick::show_keeper_fall() { show_fall(Wicketkeeper_C::instance->anim->node().find("Hip_Root")); }
void Slapstick::show_fall(const Ref<Node>& hips) {
  sliding_hips_ = hips;
  play_effect(dust);
  play_sound(PalvSoundManager::KIT_BAG_FALL);
  play_laughter();
}
void Slapstick::show_bat_landing() {
  const Vector3 handle = BatsmanController2::instance->animBat->node().find("Bat")->position();
  dust->node().local.position = {handle.x, 0.1f, handle.z};
  play_effect(dust);
  play_sound("spring");
  play_laughter();
}
void Slapstick::play_laughter() { play_sound("laughter"); }

// Stars with trails circle round the head. Their ring is tilted towards a camera on the pitch.
void Slapstick::pose_nodes() {
  if (sliding_hips_) {
    const Vector3 hips = sliding_hips_->position();
    dust->node().local.position = {hips.x, 0.1f, hips.z};
  }
  if (steam->playing()) steam->node().local.position = Wicketkeeper_C::instance->keeperFielder->hand();
  if (stars.empty() || !stars[0]->active()) return;
  const Vector3 head = BatsmanController2::instance->anim->node().find("Hip_Root/Spine1/Spine2/Neck/Head")->position();
  for (std::size_t i = 0; i < stars.size(); ++i) {
    const float turn = float(std::fmod(now().game, 1.) * 360) + 360 * float(i) / float(stars.size());
    stars[i]->local.position = head + Vector3{0.36f * sine(turn), 0.62f - 0.15f * cosine(turn), 0.32f * cosine(turn)};
  }
}

}  // namespace game
