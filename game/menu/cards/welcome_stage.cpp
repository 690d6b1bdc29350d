/*
 * Plays the welcome of a new character and the return of a recovered one on a separate stage. Both
 * start with prepare_stage, which dresses the figure and turns the menu's canvas off, and then
 * store their main sequence in animation_. The last call of that sequence leads to close_stage,
 * which gives back the canvas, the time scale and, on the dashboard, the daylight. Whether the
 * stage is playing is read from the visibility of the scene node, so a visible scene without a
 * living animation_ gets closed by update.
 */
#include "game/menu/cards/welcome_stage.hpp"

#include "engine/animation/animator.hpp"
#include "engine/script/calls.hpp"
#include "game/core/extensions.hpp"
#include "game/core/people/card_pictures.hpp"
#include "game/core/people/character_mesh_handler.hpp"
#include "game/core/people/characters.hpp"
#include "game/core/people/generic_team.hpp"
#include "game/core/sounds.hpp"
#include "game/menu/home/dashboard_stage.hpp"
#include "game/menu/home/navigation_manager.hpp"
#include "game/menu/progress/league/krt.hpp"
#include "game/menu/shop/customization_screen_c.hpp"

namespace game {

Ref<PlayerRecover>& PlayerRecover::instance = initially();

SCENE_FIELDS(PlayerRecover, headObjects, battingPlayer, kit, anim, playerRecoverEffects, playerUnlockEffects, player,
             floor, scene, mainCanvas, camera, cameraDuration, rotationDuration, rotations, unlockCharacterDuration,
             winnerMsgCg, characterNameCg, playerTeamLogo, rarityShine, comes, knock, appears, occasion, characterName,
             characterRarity, backToCity, cameraStartPos, &PlayerRecover::hurry)
SCRIPT_CALLS(PlayerRecover, &PlayerRecover::DoPlayerRecoverAnimation, &PlayerRecover::backToCity)

void PlayerRecover::SetCharacterAppearance(int character) {
  // Shows the head whose position in the list equals the id and hides the others.
  for (std::size_t i = 0; i < headObjects.size(); ++i) headObjects[i]->activate(int(i) == character);
  Mesh body = CharacterMeshSystem::asset().GetCharacterBodyMeshes(character);  // sets build and skin colour
  // Keeps the name from its first slash on and replaces what stands before it: "a/b" becomes
  // "figure_fine/b". The name must contain a slash, as substr throws without one.
  battingPlayer->mesh.name = "figure_fine" + body.name.substr(body.name.find('/'));
}
void PlayerRecover::SetHomeTeamColor() {
  // Reads currentCharId, so prepare_stage sets that before it calls this.
  const auto jersey = jersey_texture(CustomizationScreen_C::jerseySelectedID, currentCharId);
  battingPlayer->own_material().texture = jersey;
  for (auto& part : kit) part->own_material().texture = jersey;
}

// ---- shared by both animations

void PlayerRecover::prepare_stage(int character) {
  // An animation that is still running must go first, or its final call would close the stage
  // under the new one.
  animation_.kill();
  // If one animation interrupts another, the daylight is already the stage's own. Saving it again
  // would lose the light to be restored.
  if (!is_playing()) saved_daylight_ = rt::daylight;
  rt::daylight = {};  // the stage is bright even if the player's arena is dark
  currentCharId = character;
  SetCharacterAppearance(character);
  SetHomeTeamColor();
  mainCanvas->enable(false);
  camera->node().local.position = cameraStartPos;
  // Effects left on by an earlier run are switched off, so that activating them later starts them
  // afresh.
  for (auto& part : {playerRecoverEffects, playerUnlockEffects, player, floor, knock, appears}) part->activate(false);
  // From here on is_playing is true. The caller must set animation_ before the next update, which
  // would otherwise close the stage.
  scene->activate(true);
}
void PlayerRecover::close_stage() {
  animation_.kill();
  scene->activate(false);
  if (const auto dashboard = DashboardStage::instance; dashboard && dashboard->node().shown())
    rt::daylight = saved_daylight_;  // otherwise a match has set its own
  mainCanvas->enable(true);
  ResetTimeScale();
}

// Sets the first value at once, so the view doesn't jump when the tween begins. The value is half
// the visible height: going from 10 to 1.4 makes the figure appear about seven times larger.
Tween PlayerRecover::zoom_in(float from, float to) {
  camera->orthographic = from;
  return tween_value(
             camera, [this] { return camera->orthographic; },
             [this](float half_height) { camera->orthographic = half_height; }, to, cameraDuration)
      .ease(Ease::out_cubic);
}

// Starting or ending a match kills all tweens. Without this check the menu would then stay dark.
void PlayerRecover::update() {
  if (is_playing() && !animation_.exists()) close_stage();
}
void PlayerRecover::disabled() {
  if (is_playing()) close_stage();
}
// The steps add up and act on the time scale of the whole game: three touches give 1.3.
// close_stage sets it back to 1.
void PlayerRecover::hurry() { time_scale(time_scale() + 0.1); }

// ---- a new character

void PlayerRecover::StartCharacterUnlockAnimation(int character) {
  prepare_stage(character);
  using Characters = CharacterSystem4_Data;
  playerTeamLogo->picture = GenericTeam::instance->GetTeamLogo(CustomizationScreen_C::emblemsSelectedID);
  const bool is_league_prize = KRT::instance && KRT::instance->last_prize == character;
  occasion->text = is_league_prize ? "Your league team won!" : "Somebody joins your bench";
  characterName->text = upper(Characters::GetCharacterName(character));
  // The rarity's number is the index here, so the rows must keep the order of the enumeration.
  constexpr struct {
    const char* name;
    unsigned color;
  } rarities[]{{"COMMON", 0x8fc4ff}, {"RARE", 0xff9d3a}, {"EPIC", 0xc97bff}, {"LEGENDARY", 0x4ff0dc}};
  const auto& rarity = rarities[int(Characters::GetCharacterRarity(character))];
  characterRarity->text = rarity.name;
  characterRarity->color = rarityShine->color = Color::hex(rarity.color);
  winnerMsgCg->alpha = characterNameCg->alpha = 0;
  playerTeamLogo->node().activate(true);

  Ref<Node> logo = &playerTeamLogo->node(), shine = &rarityShine->node();
  logo->local.scale = {0.2f, 0.2f, 1};
  shine->local.scale = {0.3f, 0.3f, 1};
  // These two tweens aren't part of animation_ and run beside its first steps.
  scale_to(logo, 1, 0.5).ease(Ease::out_back);
  scale_to(shine, 1, 2.4).ease(Ease::out_cubic);
  play_sound(PalvSoundManager::GEM_REWARD_POPUP);
  comes->picture = character_portrait(character, true);
  // With the default durations the headline fades in until 0.4 s and the knocks last until 3.4 s.
  // The name is fully visible at 4.4 s, when the figure appears, and the stage closes at 7.4 s.
  animation_ = sequence()
                   .add(fade_to(winnerMsgCg, 1, 0.4))
                   .add(knock_sequence())
                   .call([headline = winnerMsgCg] { headline->alpha = 0; })
                   .call([light = appears] {
                     light->activate(true);
                     const auto glow = light->find("Light")->get<Picture>();
                     // The previous welcome faded this picture to 0, so it needs its full alpha
                     // again.
                     glow->color.a = 1;
                     fade_to(glow, 0, 0.9);
                   })
                   .add(fade_to(characterNameCg, 1, 1))
                   .call({this, &PlayerRecover::show_character})
                   .wait(rotationDuration + unlockCharacterDuration)
                   .call({this, &PlayerRecover::FinishCharacterUnlock});
}

// For three seconds the character knocks at the shield, and rises a little higher with each knock.
Sequence PlayerRecover::knock_sequence() const {
  constexpr double total_seconds = 3;
  constexpr struct {
    double start_seconds;
    float rise, strength;
  } knocks[]{{0.4, 60, 0.1f}, {1.2, 140, 0.16f}, {2, 205, 0.24f}};
  const auto silhouette = comes->node().get<Rect>();
  // Starts from the initial position, not the current one, so that repeated welcomes don't push
  // the silhouette higher each time.
  const float start_y = silhouette->initial_position().y;
  silhouette->at({0, start_y});
  // The wait fixes the length, and the knocks are placed inside it at absolute times. The last one
  // starts at 2 s and its punch ends at 2.6 s, which leaves a short pause.
  Sequence animation = sequence().wait(total_seconds);
  for (const auto& [start_seconds, rise, strength] : knocks) {
    const auto show_sparks = [sparks = knock] {
      // Switching the node off and on restarts the sparks, which are still active from the knock
      // before.
      sparks->activate(false);
      sparks->activate(true);
      play_sound(PalvSoundManager::KIT_BAG_FALL);
    };
    animation.call_at(start_seconds, show_sparks)
        .at(start_seconds, punch_scale(Ref<Node>(&playerTeamLogo->node()), {strength, -strength, 0}, 0.6, 5, 0.8f))
        .at(start_seconds, slide_y(silhouette, start_y + rise, 0.4).ease(Ease::out_back));
  }
  return animation;
}

// The tweens started here run outside animation_. The wait that follows in the sequence has to be
// long enough for the turn and the zoom to finish before the stage closes.
void PlayerRecover::show_character() {
  playerUnlockEffects->activate(true);
  player->activate(true);
  floor->activate(true);
  constexpr float figure_x = 0.44f;
  player->local.position.x = figure_x;
  player->local_euler({0, 0, 0});
  anim->trigger("Unlock");
  play_sound(PalvSoundManager::COIN_REWARD_POPUP);
  zoom_in(10, 1.4f);
  floor->local.scale = {0.14f, 0.14f, 1};
  scale_to(floor, 1, cameraDuration).ease(Ease::out_cubic);
  // The camera slides to the figure's x, which brings the figure to the middle while the view
  // narrows.
  move_local(Ref<Node>(&camera->node()), {figure_x, 0, 0}, cameraDuration, x_axis).ease(Ease::out_cubic);
  // With two rotations the turn ends at 900 degrees, the same direction as the 180 used for a
  // recovered character.
  spin(player, {0, rotations * 360 + 180, 0}, rotationDuration).ease(Ease::out_quad);
}

void PlayerRecover::FinishCharacterUnlock() {
  // The menu's canvas must be on again before the card opens. currentCharId survives the closing.
  close_stage();
  NavigationManager::instance->GoToCharCardExpanded(currentCharId, "", false, {}, true, false, false);
}

// ---- a recovered character

void PlayerRecover::DoPlayerRecoverAnimation(int character) {
  prepare_stage(character);
  winnerMsgCg->alpha = characterNameCg->alpha = 0;
  playerTeamLogo->node().activate(false);
  playerRecoverEffects->activate(true);
  player->activate(true);
  floor->activate(true);
  for (auto& part : {player, playerRecoverEffects}) part->local.position.x = cameraStartPos.x;  // where the camera is
  player->local_euler({0, 180, 0});
  anim->trigger("Recover");
  // The zoom alone sets the length of this animation, so the stage closes after cameraDuration.
  animation_ = sequence().add(zoom_in(5, 1.5f)).call({this, &PlayerRecover::FinishAnimation});
}
void PlayerRecover::FinishAnimation() {
  // The exchange clears the request, so it counts for one animation only. The screen changes while
  // the canvas is still off, and close_stage then checks whether the dashboard is shown.
  if (std::exchange(backToCity, false)) NavigationManager::instance->ForceMoveToScreen(0);
  close_stage();
}

}  // namespace game
