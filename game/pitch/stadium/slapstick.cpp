#include "game/pitch/stadium/slapstick.hpp"

#include "game/core/graphics.hpp"
#include "game/core/sounds.hpp"
#include "game/pitch/batting/striker.hpp"
#include "game/pitch/clips/clips.hpp"
#include "game/pitch/context/delivery_result.hpp"
#include "game/pitch/context/match_calls.hpp"
#include "game/pitch/context/match_context.hpp"
#include "game/pitch/fielding/wicketkeeper_c.hpp"
#include "game/pitch/stadium/gulls.hpp"

namespace game {

Ref<Slapstick>& Slapstick::instance = initially();

SCENE_FIELDS(Slapstick, stars, dust, feathers, steam)

Mishap mishap() {
  const auto& all = Slapstick::instance;
  return all && all->enabled_now() ? all->of_this_ball() : Mishap::none;
}

double batter_feels_it_after() {
  return std::max(the_match().bowler_spins() ? 0.28 : 0.06, BatsmanController2::instance->until_bat_is_past());
}

void Slapstick::created() {
  instance = this;
  turn_ = random_to_see(int(Mishap::none));
  for (auto& star : stars) star->posed_by = this;
  dust->node().posed_by = steam->node().posed_by = this;
}

void Slapstick::enabled() {
  const auto& match = the_match();
  match.while_enabled(EVENT_BALL2_ANIMATION_AT_KEEPER_FRAME, {this, &Slapstick::ball_is_missed});
  match.while_enabled(EVENT_RECEIVED_BOTH_READY_DELIVERY, {this, &Slapstick::forget});
  MatchCalls::selection_begins.while_enabled({this, &Slapstick::forget});
  MatchCalls::celebration.while_enabled({this, &Slapstick::forget});
  forget();
}

void Slapstick::forget() {
  cancel_calls(this);
  present_.reset();
  for (auto& star : stars) star->activate(false);
  for (auto& effect : {dust, feathers, steam}) effect->clear();
  slides_ = {};
}

Mishap Slapstick::of_this_ball() {
  if (!present_) present_ = next();
  return *present_;
}

// No mishaps after a wicket or in a decisive moment, and none in lessons, where they would distract.
Mishap Slapstick::next() {
  const auto& match = the_match();
  const Shot shot = match.shot();
  if (match.tutorial || match.kind() == SUPEROVER || match.last_ball()) return Mishap::none;
  if (shot.connects || shot.forced_out || DeliveryResult::pIsPlayerBowled()) return Mishap::none;
  if (const auto gulls = find_any<Gulls>(); gulls && gulls->answer_next_miss()) return Mishap::none;
  turn_ = (turn_ + 1) % int(Mishap::none);
  return Mishap(turn_);
}

void Slapstick::ball_is_missed() {
  const double begins = batter_feels_it_after();
  const auto& batter = BatsmanController2::instance->batsmanHips;
  const double keeper_begins = clips::keeper_has_reacted(Wicketkeeper_C::instance->way_back);
  switch (of_this_ball()) {
    case Mishap::whirls:
      play_sound("slideWhistle");
      return after(begins + clips::whirled_down, {this, &Slapstick::batter_sits});
    case Mishap::keeper_falls:
      return after(keeper_begins + clips::keeper_lands, {this, &Slapstick::keeper_lands});
    case Mishap::is_pecked:
      feathers->node().position(batter->position() + Vector3{0, 0.4f, 0.3f});
      play_effect(feathers);
      return after(begins + clips::gull_is_back, {this, &Slapstick::all_laugh});
    case Mishap::loses_his_bat:
      play_sound(PalvSoundManager::ONBOARDING_BAT_SWOOSH);
      return after(begins + clips::bat_lands, {this, &Slapstick::bat_lands});
    case Mishap::burns_his_hand:
      play_effect(steam);
      return after(keeper_begins + 0.4, {this, &Slapstick::all_laugh});
    case Mishap::none:
      return;
  }
}

void Slapstick::batter_sits() {
  falls(BatsmanController2::instance->batsmanHips);
  for (auto& star : stars) star->activate(visual_effects());
}
void Slapstick::keeper_lands() { falls(Wicketkeeper_C::instance->anim->node().find("Hip_Root")); }
void Slapstick::falls(const Ref<Node>& hips) {
  slides_ = hips;
  play_effect(dust);
  play_sound(PalvSoundManager::KIT_BAG_FALL);
  all_laugh();
}
void Slapstick::bat_lands() {
  const Vector3 handle = BatsmanController2::instance->animBat->node().find("Bat")->position();
  dust->node().local.position = {handle.x, 0.1f, handle.z};
  play_effect(dust);
  play_sound("spring");
  all_laugh();
}
void Slapstick::all_laugh() { play_sound("laughter"); }

// Stars with trails circle round the head. Their ring is tilted towards a camera on the pitch.
void Slapstick::pose_nodes() {
  if (slides_) {
    const Vector3 hips = slides_->position();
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
