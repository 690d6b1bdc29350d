#include "game/menu/cards/level_up_show.hpp"

#include "game/club/roster/player_rating_manager.hpp"
#include "game/club/roster/roster.hpp"
#include "game/core/people/card_pictures.hpp"
#include "game/core/people/characters.hpp"
#include "game/core/sounds.hpp"
#include "game/menu/cards/card_in_list.hpp"

namespace game {

Ref<LevelUpShow>& LevelUpShow::instance = initially();

SCENE_FIELDS(LevelUpShow, face, card, touch, sparks, dust, veil, rays, halo, wave, light, flash, level, rating, gain,
             &LevelUpShow::hurry)

namespace {
constexpr float large = 1.8f;                                                           // against the cards of a list
constexpr double rises = 0.26, charges = 0.2, falls = 0.11, stays = 1.2, sinks = 0.26;  // seconds
constexpr double stamps = rises + charges + falls;                                      // from the beginning
constexpr double fanfare = 0.42, thud = 0.34;  // of each sound, until it is the stamp's

Ref<Node> node_of(const Ref<Picture>& picture) { return &picture->node(); }
float width_of(const Node& node) { return length(node.matrix().right); }
int rating_of(int character) {
  return PlayerRatingManager::GetPlayerRating(PlayerRoster2::instance().GetCurrentUpgradeLevelOfCharacter(character),
                                              character);
}
const char* gain_of(int character) {  // on the timing bar
  switch (CharacterSystem4_Data::GetCharacterRole(character)) {
    case Role::BOWLER:
      return "Harder to hit!";
    case Role::ALL_ROUNDER:
      return "Better with bat and ball!";
    default:
      return "More time to hit!";
  }
}
std::string rating_text(std::int64_t value) { return "Rating <color=#ffe14d>" + std::to_string(value) + "</color>"; }
}  // namespace

bool LevelUpShow::take(const Ref<ChestCharCard_C>& listed) {
  if (!node().parent()->active() || !listed->node().active()) return false;
  put_back();
  listed_ = listed;
  rating_ = rating_of(listed->charId);
  node().activate(true);
  show_face();
  start(show());
  return true;
}

Routine LevelUpShow::show() {
  rise();
  co_await real_seconds(stamps - fanfare);
  play_sound(PalvSoundManager::PLAYER_LEVELUP_APPEAR);
  co_await real_seconds(fanfare - thud);
  play_sound(PalvSoundManager::KIT_BAG_FALL);
  co_await real_seconds(rises - (stamps - thud));
  // It gathers strength: it shrinks, trembles and turns white.
  scale_to(card, large * 0.9f, charges).ease(Ease::in_quad).real_time();
  shake_move(card, {9, 9, 0}, charges, 30, 90, false).real_time();
  fade_to(light, 1, charges).ease(Ease::in_quad).real_time();
  fade_to(halo, 1, charges).real_time();
  co_await real_seconds(charges);
  stamp();
  co_await real_seconds(falls);
  land_stamp();
  co_await real_seconds(stays);
  co_await sink(sinks);
}

void LevelUpShow::show_face() {  // as he is now
  face->UpdateCardView(listed_->charId);
  face->charImage->picture = character_portrait(listed_->charId, true);
  face->arrowObj->activate(false);
}

void LevelUpShow::rise() {
  const Ref<Node> place = &listed_->charCardGeneric_C->node();
  card->position(place->position());
  const float small = width_of(*place) / width_of(node());
  card->local.scale = {small, small, 1};
  place->activate(false);  // it has left its list
  touch->activate(true);
  for (const auto& one : {sparks, dust}) one->activate(false);
  for (const auto& one : {veil, rays, halo, wave, light, flash}) one->color.a = 0;
  level->text = "";
  rating->text = rating_text(rating_), rating->color.a = 0;
  gain->text = gain_of(listed_->charId), gain->color.a = 0;
  move_local(card, {0, 70, 0}, rises).ease(Ease::out_cubic).real_time();
  scale_to(card, large, rises).ease(Ease::out_back).real_time();
  fade_to(veil, 0.88f, rises).real_time();
  fade_to(halo, 0.5f, rises).real_time();
  fade_to(rating, 1, rises).real_time();
  play_sound(PalvSoundManager::CARD_TRAVEL);
}

void LevelUpShow::stamp() {
  show_face();
  face->cardCountHolder->activate(false);
  level->text = std::exchange(face->lblLevelNumber->text, "");
  level->node().local.scale = {2.8f, 2.8f, 1};
  scale_to(Ref<Node>(&level->node()), 1, falls).ease(Ease::in_quad).real_time();
  fade_to(light, 0, 0.3).ease(Ease::in_quad).real_time();
}

void LevelUpShow::land_stamp() {
  punch_scale(&level->node(), {0.35f, 0.35f, 0}, 0.35, 3, 0.6f).real_time();
  card->local.scale = {large * 0.86f, large * 0.86f, 1};
  scale_to(card, large, 0.4).ease(Ease::out_elastic).real_time();
  shake_move(card, {16, 16, 0}, 0.3, 24).real_time();
  sparks->activate(true), dust->activate(true);
  flash->color.a = 0.5f, fade_to(flash, 0, 0.25).real_time();
  wave->color.a = 0.9f, fade_to(wave, 0, 0.45).real_time();
  node_of(wave)->local.scale = {0.3f, 0.3f, 1};
  scale_to(node_of(wave), 1.8f, 0.45).ease(Ease::out_cubic).real_time();
  node_of(rays)->local.scale = {0.3f, 0.3f, 1};
  scale_to(node_of(rays), 1, 0.35).ease(Ease::out_back).real_time();
  fade_to(rays, 0.75f, 0.15).real_time();
  const int now = rating_of(listed_->charId);
  count_whole(rating, rating_, now, 0.35, [label = rating](std::int64_t n) {
    label->text = rating_text(n);
  }).real_time();
  punch_scale(&rating->node(), {0.2f, 0.2f, 0}, 0.35, 3, 0.6f).real_time();
  fade_to(gain, 1, 0.2).real_time();
}

Routine LevelUpShow::sink(double length) {
  touch->activate(false);
  show_face();
  level->text = "";
  listed_->ShowXPGrantAnimation(card->position(), 10);
  const Ref<Node> place = &listed_->charCardGeneric_C->node();
  const float small = width_of(*place) / width_of(node());
  move_to(card, place->position(), length).ease(Ease::in_out_cubic).real_time();
  scale_to(card, small, length).ease(Ease::in_out_cubic).real_time();
  for (const auto& one : {veil, rays, halo, wave, light, flash}) fade_to(one, 0, length).real_time();
  for (const auto& text : {rating, gain}) fade_to(text, 0, length / 2).real_time();
  co_await real_seconds(length);
  listed_->settle();
  node().activate(false);
}

void LevelUpShow::hurry() {
  stop_routines();
  start(sink(0.15));
}

void LevelUpShow::enabled() {
  if (!listed_) node().activate(false);  // the panel wakes up again: who has left doesn't find it waiting
}
void LevelUpShow::disabled() { put_back(); }
void LevelUpShow::put_back() {
  if (const auto listed = std::exchange(listed_, {})) listed->charCardGeneric_C->node().activate(true);
  for (const auto& one : {card, Ref<Node>(&level->node())}) kill_tweens(Ref<Object>(one));
}

}  // namespace game
