#include "game/menu/cards/level_up_show.hpp"

#include "game/club/roster/player_rating_manager.hpp"
#include "game/club/roster/roster.hpp"
#include "game/core/people/card_pictures.hpp"
#include "game/core/people/characters.hpp"
#include "game/core/sounds.hpp"
#include "game/menu/cards/card_in_list.hpp"
#include "game/menu/cards/level_up_parts.hpp"

namespace game {

Ref<LevelUpShow>& LevelUpShow::instance = initially();

SCENE_FIELDS(LevelUpShow, face, card, spent, touch, sparks, dust, veil, rays, halo, wave, light, flash, level, man,
             figures, &LevelUpShow::touched)

namespace {
constexpr float large = 2.1f;  // compared with the cards of a list
constexpr double rises = 0.3, takes_in = 0.7, charges = 0.2, falls = 0.12, stays = 2.4, sinks = 0.3;  // seconds
// Seconds from the start of each sound to its climax, which coincides with the burst.
constexpr double fanfare = 0.42, thud = 0.34;

Ref<Node> node_of(const Ref<Picture>& picture) { return &picture->node(); }
float width_of(const Node& node) { return length(node.matrix().right); }
int level_of(int character) { return PlayerRoster2::instance().GetCurrentUpgradeLevelOfCharacter(character); }
}  // namespace

bool LevelUpShow::take(const Ref<ChestCharCard_C>& listed) {
  if (!node().parent()->active() || !listed->node().active()) return false;
  put_back();
  listed_ = listed, owes_experience_ = true;
  rating_ = PlayerRatingManager::GetPlayerRating(level_of(listed->charId), listed->charId);
  cards_ = UpgradeCost::of(listed->charId).cards;
  began_ = now().real;
  node().activate(true);
  show_face();
  start(show());
  return true;
}

Routine LevelUpShow::show() {
  rise();
  co_await real_seconds(rises);
  take_in_cards();
  co_await real_seconds(takes_in + charges - fanfare);
  play_sound(PalvSoundManager::PLAYER_LEVELUP_APPEAR);
  co_await real_seconds(fanfare - thud);
  play_sound(PalvSoundManager::KIT_BAG_FALL);
  co_await real_seconds(thud - charges);
  gather_strength();
  co_await real_seconds(charges);
  co_await reveal();
}

Routine LevelUpShow::reveal() {
  leap_out();
  co_await real_seconds(falls);
  land_stamp();
  co_await real_seconds(0.25);
  figures->come(listed_->charId, rating_);
  co_await real_seconds(stays);
  co_await sink(sinks);
}

void LevelUpShow::show_face() {  // with the current level
  face->UpdateCardView(listed_->charId);
  face->charImage->picture = character_portrait(listed_->charId, true);
  face->arrowObj->activate(false);
}

void LevelUpShow::rise() {
  const Ref<Node> place = &listed_->charCardGeneric_C->node();
  card->activate(true);
  card->position(place->position());
  const float small = width_of(*place) / width_of(node());
  card->local.scale = {small, small, 1};
  place->activate(false);  // hides the card in the list
  touch->activate(true);
  man->get_ready(listed_->charId);
  for (const auto& one : {sparks, dust, Ref<Node>(&figures->node())}) one->activate(false);
  for (const auto& one : spent) one->activate(false);
  for (const auto& one : {veil, rays, halo, wave, light, flash}) one->color.a = 0;
  level->text = "";
  move_local(card, {0, 110, 0}, rises).ease(Ease::out_cubic).real_time();
  scale_to(card, large, rises).ease(Ease::out_back).real_time();
  fade_to(veil, 1, rises).real_time();
  fade_to(halo, 0.5f, rises).real_time();
  node_of(rays)->local.scale = {1, 1, 1};
  fade_to(rays, 0.3f, rises).real_time();
  play_sound(PalvSoundManager::CARD_TRAVEL);
}

// The spent cards start at the card counter, swing out to both sides and vanish in the character's picture.
void LevelUpShow::take_in_cards() {
  constexpr double flies = 0.42;
  const int all = std::min(cards_, int(spent.size()));
  for (int i = 0; i < all; ++i) {
    const auto& one = spent[std::size_t(i)];
    const float side = i % 2 ? 1.f : -1.f, high = float(i / 2) * 190;
    one->find("Back")->get<Picture>()->picture = face->cardBg->picture;
    one->find("Window/Portrait")->get<Picture>()->picture = face->charImage->picture;
    one->find("Role")->get<Picture>()->picture = face->role->picture;
    one->find("Name")->get<Label>()->text = face->nameText->text;
    one->local.position = {side * 60, -380, 0};
    one->local.scale = {0.3f, 0.3f, 1};
    one->local_euler({0, 0, side * 30});
    one->activate(true);
    const double waits = (takes_in - flies) * i / all;
    scale_to(one, 0.8f, flies / 2).delay(waits).real_time();
    turn_local(one, {0, 0, side * -25}, flies).delay(waits).real_time();
    move_along(one, {{side * 350, -260 + high, 0}, {0, 40, 0}}, flies, {.local = true})
        .delay(waits)
        .ease(Ease::in_quad)
        .real_time()
        .then([one, light = light] {
          one->activate(false);
          light->color.a = std::min(light->color.a + 0.12f, 0.5f);
          play_sound(PalvSoundManager::CARD_TRAVEL);
        });
  }
}

void LevelUpShow::gather_strength() {  // the card shrinks, trembles and turns white
  scale_to(card, large * 0.85f, charges).ease(Ease::in_quad).real_time();
  shake_move(card, {12, 12, 0}, charges, 30, 90, false).real_time();
  fade_to(light, 1, charges).ease(Ease::in_quad).real_time();
  fade_to(halo, 1, charges).real_time();
}

void LevelUpShow::leap_out() {
  card->activate(false);
  man->leap();
  play_sound("cheer");
  level->text = "Level " + std::to_string(level_of(listed_->charId) + 1);
  level->node().local.scale = {2.8f, 2.8f, 1};
  scale_to(Ref<Node>(&level->node()), 1, falls).ease(Ease::in_quad).real_time();
  sparks->activate(true);
  flash->color.a = 0.7f, fade_to(flash, 0, 0.3).real_time();
  wave->color.a = 0.9f, fade_to(wave, 0, 0.5).real_time();
  node_of(wave)->local.scale = {0.3f, 0.3f, 1};
  scale_to(node_of(wave), 2, 0.5).ease(Ease::out_cubic).real_time();
  node_of(rays)->local.scale = {0.3f, 0.3f, 1};
  scale_to(node_of(rays), 1, 0.35).ease(Ease::out_back).real_time();
  fade_to(rays, 0.8f, 0.15).real_time();
}

void LevelUpShow::land_stamp() {
  dust->activate(true);
  punch_scale(&level->node(), {0.35f, 0.35f, 0}, 0.35, 3, 0.6f).real_time();
  shake_move(&man->node(), {18, 18, 0}, 0.3, 24).real_time();
}

Routine LevelUpShow::sink(double length) {
  touch->activate(false);
  figures->node().activate(false);
  man->leave();
  for (const auto& one : spent) one->activate(false);
  level->text = "";
  card->activate(true);
  show_face();
  give_experience();
  const Ref<Node> place = &listed_->charCardGeneric_C->node();
  const float small = width_of(*place) / width_of(node());
  move_to(card, place->position(), length).ease(Ease::in_out_cubic).real_time();
  scale_to(card, small, length).ease(Ease::in_out_cubic).real_time();
  for (const auto& one : {veil, rays, halo, wave, light, flash}) fade_to(one, 0, length).real_time();
  co_await real_seconds(length);
  listed_->settle();
  node().activate(false);
}

void LevelUpShow::give_experience() {
  if (!std::exchange(owes_experience_, false) || !listed_) return;
  // If the whole menu is being destroyed, nothing flies.
  const auto later = [listed = listed_, from = card->position()] {
    if (listed) listed->ShowXPGrantAnimation(from, 10);
  };
  sequence().call(later).real_time();
}

void LevelUpShow::touched() {
  if (now().real - began_ < std::chrono::duration<double>(rises)) return;  // a double tap on UPGRADE
  if (!card->active()) return hurry();
  stop_routines();
  for (const auto& one : spent) kill_tweens(Ref<Object>(one)), one->activate(false);
  play_sound(PalvSoundManager::PLAYER_LEVELUP_APPEAR);
  start(reveal());
}
void LevelUpShow::hurry() {
  stop_routines();
  start(sink(0.15));
}

void LevelUpShow::enabled() {
  if (!listed_) node().activate(false);  // the panel was left during the animation and is open again
}
void LevelUpShow::disabled() { put_back(); }
void LevelUpShow::put_back() {
  give_experience();
  if (const auto listed = std::exchange(listed_, {})) listed->charCardGeneric_C->node().activate(true);
  for (const auto& one : {card, Ref<Node>(&level->node())}) kill_tweens(Ref<Object>(one));
  for (const auto& one : spent) kill_tweens(Ref<Object>(one));
}

}  // namespace game
