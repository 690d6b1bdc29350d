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
constexpr float card_scale = 2.1f;  // compared with the cards of a list
constexpr double lift_seconds = 0.3, absorb_seconds = 0.7, charge_seconds = 0.2, stamp_seconds = 0.12,
                 result_seconds = 2.4, return_seconds = 0.3;
// Seconds from the start of each sound to its climax, which coincides with the burst.
constexpr double fanfare_lead_seconds = 0.42, thud_lead_seconds = 0.34;

Ref<Node> node_of(const Ref<Picture>& picture) { return &picture->node(); }
float width_of(const Node& node) { return length(node.matrix().right); }
int level_of(int character) { return PlayerRoster2::instance().GetCurrentUpgradeLevelOfCharacter(character); }
}  // namespace

bool LevelUpShow::start_for_card(const Ref<ChestCharCard_C>& list_card) {
  if (!node().parent()->active() || !list_card->node().active()) return false;
  restore_list_card();
  list_card_ = list_card;
  has_pending_experience_ = true;
  rating_ = PlayerRatingManager::GetPlayerRating(level_of(list_card->charId), list_card->charId);
  cards_ = UpgradeCost::for_character(list_card->charId).cards;
  started_at_ = now().real;
  node().activate(true);
  show_face();
  start(play_animation());
  return true;
}

Routine LevelUpShow::play_animation() {
  lift_card();
  co_await real_seconds(lift_seconds);
  absorb_cards();
  co_await real_seconds(absorb_seconds + charge_seconds - fanfare_lead_seconds);
  play_sound(PalvSoundManager::PLAYER_LEVELUP_APPEAR);
  co_await real_seconds(fanfare_lead_seconds - thud_lead_seconds);
  play_sound(PalvSoundManager::KIT_BAG_FALL);
  co_await real_seconds(thud_lead_seconds - charge_seconds);
  charge_card();
  co_await real_seconds(charge_seconds);
  co_await play_result();
}

Routine LevelUpShow::play_result() {
  reveal_character();
  co_await real_seconds(stamp_seconds);
  show_stamp_impact();
  co_await real_seconds(0.25);
  figures->show_upgrade(list_card_->charId, rating_);
  co_await real_seconds(result_seconds);
  co_await return_card(return_seconds);
}

void LevelUpShow::show_face() {  // with the current level
  face->UpdateCardView(list_card_->charId);
  face->charImage->picture = character_portrait(list_card_->charId, true);
  face->arrowObj->activate(false);
}

void LevelUpShow::lift_card() {
  const Ref<Node> list_face = &list_card_->charCardGeneric_C->node();
  card->activate(true);
  card->position(list_face->position());
  const float list_scale = width_of(*list_face) / width_of(node());
  card->local.scale = {list_scale, list_scale, 1};
  list_face->activate(false);  // hides the card in the list
  touch->activate(true);
  man->prepare_figure(list_card_->charId);
  for (const auto& effect : {sparks, dust, Ref<Node>(&figures->node())}) effect->activate(false);
  for (const auto& card_copy : spent) card_copy->activate(false);
  for (const auto& picture : {veil, rays, halo, wave, light, flash}) picture->color.a = 0;
  level->text = "";
  move_local(card, {0, 110, 0}, lift_seconds).ease(Ease::out_cubic).real_time();
  scale_to(card, card_scale, lift_seconds).ease(Ease::out_back).real_time();
  fade_to(veil, 1, lift_seconds).real_time();
  fade_to(halo, 0.5f, lift_seconds).real_time();
  node_of(rays)->local.scale = {1, 1, 1};
  fade_to(rays, 0.3f, lift_seconds).real_time();
  play_sound(PalvSoundManager::CARD_TRAVEL);
}

// The spent cards start at the card counter, swing out to both sides and vanish in the character's picture.
void LevelUpShow::absorb_cards() {
  constexpr double flight_seconds = 0.42;
  const int card_count = std::min(cards_, int(spent.size()));
  for (int i = 0; i < card_count; ++i) {
    const auto& card_copy = spent[std::size_t(i)];
    const float side = i % 2 ? 1.f : -1.f, height = float(i / 2) * 190;
    card_copy->find("Back")->get<Picture>()->picture = face->cardBg->picture;
    card_copy->find("Window/Portrait")->get<Picture>()->picture = face->charImage->picture;
    card_copy->find("Role")->get<Picture>()->picture = face->role->picture;
    card_copy->find("Name")->get<Label>()->text = face->nameText->text;
    card_copy->local.position = {side * 60, -380, 0};
    card_copy->local.scale = {0.3f, 0.3f, 1};
    card_copy->local_euler({0, 0, side * 30});
    card_copy->activate(true);
    const double delay_seconds = (absorb_seconds - flight_seconds) * i / card_count;
    scale_to(card_copy, 0.8f, flight_seconds / 2).delay(delay_seconds).real_time();
    rotate_local(card_copy, {0, 0, side * -25}, flight_seconds).delay(delay_seconds).real_time();
    move_along(card_copy, {{side * 350, -260 + height, 0}, {0, 40, 0}}, flight_seconds, {.local = true})
        .delay(delay_seconds)
        .ease(Ease::in_quad)
        .real_time()
        .then([card_copy, light = light] {
          card_copy->activate(false);
          light->color.a = std::min(light->color.a + 0.12f, 0.5f);
          play_sound(PalvSoundManager::CARD_TRAVEL);
        });
  }
}

void LevelUpShow::charge_card() {  // the card shrinks, trembles and turns white
  scale_to(card, card_scale * 0.85f, charge_seconds).ease(Ease::in_quad).real_time();
  shake_move(card, {12, 12, 0}, charge_seconds, 30, 90, false).real_time();
  fade_to(light, 1, charge_seconds).ease(Ease::in_quad).real_time();
  fade_to(halo, 1, charge_seconds).real_time();
}

void LevelUpShow::reveal_character() {
  card->activate(false);
  man->leap_out();
  play_sound("cheer");
  level->text = "Level " + std::to_string(level_of(list_card_->charId) + 1);
  level->node().local.scale = {2.8f, 2.8f, 1};
  scale_to(Ref<Node>(&level->node()), 1, stamp_seconds).ease(Ease::in_quad).real_time();
  sparks->activate(true);
  flash->color.a = 0.7f;
  fade_to(flash, 0, 0.3).real_time();
  wave->color.a = 0.9f;
  fade_to(wave, 0, 0.5).real_time();
  node_of(wave)->local.scale = {0.3f, 0.3f, 1};
  scale_to(node_of(wave), 2, 0.5).ease(Ease::out_cubic).real_time();
  node_of(rays)->local.scale = {0.3f, 0.3f, 1};
  scale_to(node_of(rays), 1, 0.35).ease(Ease::out_back).real_time();
  fade_to(rays, 0.8f, 0.15).real_time();
}

void LevelUpShow::show_stamp_impact() {
  dust->activate(true);
  punch_scale(&level->node(), {0.35f, 0.35f, 0}, 0.35, 3, 0.6f).real_time();
  shake_move(&man->node(), {18, 18, 0}, 0.3, 24).real_time();
}

Routine LevelUpShow::return_card(double duration) {
  touch->activate(false);
  figures->node().activate(false);
  man->remove_figure();
  for (const auto& card_copy : spent) card_copy->activate(false);
  level->text = "";
  card->activate(true);
  show_face();
  show_experience_gain();
  const Ref<Node> list_face = &list_card_->charCardGeneric_C->node();
  const float list_scale = width_of(*list_face) / width_of(node());
  move_to(card, list_face->position(), duration).ease(Ease::in_out_cubic).real_time();
  scale_to(card, list_scale, duration).ease(Ease::in_out_cubic).real_time();
  for (const auto& picture : {veil, rays, halo, wave, light, flash}) fade_to(picture, 0, duration).real_time();
  co_await real_seconds(duration);
  list_card_->play_return_effect();
  node().activate(false);
}

void LevelUpShow::show_experience_gain() {
  if (!std::exchange(has_pending_experience_, false) || !list_card_) return;
  // If the whole menu is being destroyed, nothing flies.
  const auto fly_icons_later = [listed = list_card_, from = card->position()] {
    if (listed) listed->ShowXPGrantAnimation(from, 10);
  };
  sequence().call(fly_icons_later).real_time();
}

void LevelUpShow::touched() {
  if (now().real - started_at_ < std::chrono::duration<double>(lift_seconds)) return;  // a double tap on UPGRADE
  if (!card->active()) return skip_to_end();
  stop_routines();
  for (const auto& card_copy : spent) {
    kill_tweens(card_copy);
    card_copy->activate(false);
  }
  play_sound(PalvSoundManager::PLAYER_LEVELUP_APPEAR);
  start(play_result());
}
void LevelUpShow::skip_to_end() {
  stop_routines();
  start(return_card(0.15));
}

void LevelUpShow::enabled() {
  if (!list_card_) node().activate(false);  // the panel was left during the animation and is open again
}
void LevelUpShow::disabled() { restore_list_card(); }
void LevelUpShow::restore_list_card() {
  show_experience_gain();
  if (const auto list_card = std::exchange(list_card_, {})) list_card->charCardGeneric_C->node().activate(true);
  for (const auto& node_to_stop : {card, Ref<Node>(&level->node())}) kill_tweens(node_to_stop);
  for (const auto& card_copy : spent) kill_tweens(card_copy);
}

}  // namespace game
