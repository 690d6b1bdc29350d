#include "game/menu/cards/level_up_parts.hpp"

#include "engine/animation/animator.hpp"
#include "engine/render/camera.hpp"
#include "engine/render/mesh_renderer.hpp"
#include "game/club/roster/player_rating_manager.hpp"
#include "game/club/roster/roster.hpp"
#include "game/core/people/character_mesh_handler.hpp"
#include "game/core/people/characters.hpp"
#include "game/core/sounds.hpp"
#include "game/menu/shop/customization_screen_c.hpp"

namespace game {

SCENE_FIELDS(ManFromCard, light)
SCENE_FIELDS(LevelUpFigures, rating, more, gain, perfect, changed, pointer, man)

// ---- the man

void ManFromCard::get_ready(int character) {
  leave();
  stage_ = make("templates/opening_stage");
  stage_->position({0, -1200, 0});
  const Ref<Node> man = stage_->find("Batsman"), figure = man->find("Figure");
  dress_finely(figure, character, CustomizationScreen_C::jerseySelectedID, CustomizationScreen_C::shoesSelectedID);
  figure->find("Head")->get<SkinnedMesh>()->own_material().texture = texture(face_of(character, Face::laughs));
  const bool bowls = CharacterSystem4_Data::GetCharacterRole(character) == Role::BOWLER;
  figure->get<Animator>()->use("opening");
  man->find("Bat")->get<Animator>()->use("opening_bat");
  man->find("Thrown")->get<Animator>()->use("opening_ball");
  man->find("Bat")->activate(!bowls);
  for (const char* part : {"Gloves", "Pads"}) figure->find(part)->activate(!bowls);
  figure->find("Hands")->activate(bowls);
  const auto eye = stage_->find("Eye")->get<Camera>();
  const auto picture = node().get<Picture>();
  const Vector2 size = picture->rect().size() * std::min(1.f, 1.5f * canvas_scale());
  eye->depth = 4;
  eye->target = picture->texture = light->texture = camera_texture(int(size.x), int(size.y));
  picture->color.a = light->color.a = 0;
}

void ManFromCard::leap() {
  if (!stage_) return;
  const bool bats = stage_->find("Batsman/Bat")->active();
  for (auto& part : stage_->get_all<Animator>()) part->play(bats ? "Leaps" : "Pumps");
  node().get<Picture>()->color.a = light->color.a = 1;
  fade_to(light, 0, 0.35).ease(Ease::in_quad).real_time();
  node().local.scale = {0.6f, 0.6f, 1};
  scale_to(Ref<Node>(&node()), 1, 0.4).ease(Ease::out_back).real_time();
}

void ManFromCard::play() {
  if (!stage_) return;
  const bool bats = stage_->find("Batsman/Bat")->active();
  for (auto& part : stage_->get_all<Animator>()) part->trigger(bats ? "bats" : "bowls below");
}

void ManFromCard::leave() {
  if (!stage_) return;
  stage_->destroy(), stage_ = {};
  const auto picture = node().get<Picture>();
  picture->color.a = light->color.a = 0;
  picture->texture = light->texture = {};
}

// ---- his figures

namespace {
constexpr float begins = 0.05f, ends = 0.65f;  // of the whole bar: where a swipe hits at all
constexpr int usual_batsman = 4;               // his level on the bar
const char* gain_of(Role role) {
  return role == Role::BOWLER        ? "Harder to hit!"
         : role == Role::ALL_ROUNDER ? "Better with bat and ball!"
                                     : "More time to hit!";
}
}  // namespace

void LevelUpFigures::lay(const Ref<Rect>& part, float from, float to) const {
  const float whole = rect_of(perfect->node().parent())->size().x / (ends - begins);
  part->size({whole * (to - from), part->size().y});
  part->x(whole * ((from + to) / 2 - (begins + ends) / 2));
}

void LevelUpFigures::come(int character, int rating_before) {
  node().activate(true);
  start(tell(character, rating_before));
}

// Against a bowler who is as good as he was a swipe that came too late is perfect now, for his gold grows. A bowler's
// own card shows what he takes from a batsman.
Routine LevelUpFigures::tell(int character, int rating_before) {
  const Role role = CharacterSystem4_Data::GetCharacterRole(character);
  const bool bowls = role == Role::BOWLER;
  const int level = bowls ? usual_batsman : CharacterSystem4_Data::GetCharacterTimingWindowLevel(character);
  const TimingBar was = timing_bar(level, false),
                  is = timing_bar(std::min(bowls ? level - 1 : level + 1, best_timing_level), false);
  const int now = PlayerRatingManager::GetPlayerRating(
      PlayerRoster2::instance().GetCurrentUpgradeLevelOfCharacter(character), character);
  const auto pops = [](const Ref<Label>& label) {
    label->color.a = 1;
    label->node().local.scale = {0.3f, 0.3f, 1};
    scale_to(Ref<Node>(&label->node()), 1, 0.3).ease(Ease::out_back).real_time();
  };
  rating->text = std::to_string(rating_before);
  more->text = "+" + std::to_string(now - rating_before);
  gain->text = gain_of(role);
  more->color.a = gain->color.a = 0;
  changed->node().activate(false);
  changed->node().get<Picture>()->color = Color::hex(bowls ? 0xe5383b : 0xffffff);
  lay(perfect, was[1], was[2]);
  const Ref<Picture> swipe = pointer->node().get<Picture>();
  swipe->color.a = 0;

  const auto whole = node().get<Group>();
  const Ref<Rect> place = rect_of(&node());
  whole->alpha = 0, fade_to(whole, 1, 0.2).real_time();
  place->at(place->home() - Vector2{0, 160});
  slide_y(place, place->home().y, 0.35).ease(Ease::out_back).real_time();
  co_await real_seconds(0.4);

  play_sound(PalvSoundManager::PROGRESSBAR_TALLY);
  count_whole(rating, rating_before, now, 0.4, [label = rating](std::int64_t n) {
    label->text = std::to_string(n);
  }).real_time();
  co_await real_seconds(0.4);
  punch_scale(&rating->node(), {0.3f, 0.3f, 0}, 0.35, 3, 0.6f).real_time();
  if (now > rating_before) pops(more);

  const int edge = was[1] != is[1] ? 1 : 2;
  const auto lay_changed = [=, this](float to) { lay(changed, std::min(was[edge], to), std::max(was[edge], to)); };
  lay_changed(is[edge]);
  swipe->color.a = 1;
  pointer->x(-rect_of(pointer->node().parent())->size().x / 2);
  slide_x(pointer, changed->at().x, 0.5).ease(Ease::in_quad).real_time();
  man->play();
  co_await real_seconds(0.55);
  if (!bowls) play_sound(PalvSoundManager::RUNS_6);
  play_sound(PalvSoundManager::PRIZE_REVEAL02);
  punch_scale(&pointer->node(), {0.4f, -0.4f, 0}, 0.4, 3, 0.6f).real_time();
  count_to(perfect, 0, 1, 0.4,
           [=, this](float part) {
             lay(perfect, lerp(was[1], is[1], part), lerp(was[2], is[2], part));
             lay_changed(lerp(was[edge], is[edge], part));
           })
      .ease(Ease::out_back)
      .real_time();
  changed->node().local.scale = {1, 2.6f, 1};
  changed->node().activate(true);
  scale_to(Ref<Node>(&changed->node()), 1, 0.6).ease(Ease::out_back).real_time();
  pops(gain);
}

}  // namespace game
