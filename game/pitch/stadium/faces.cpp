#include "game/pitch/stadium/faces.hpp"

#include "engine/render/preload.hpp"
#include "game/pitch/ball/struck_ball.hpp"
#include "game/pitch/context/delivery_result.hpp"
#include "game/pitch/context/match_context.hpp"

namespace game {

SCENE_FIELDS(Faces, batter, bowler)

void Faces::enabled() {
  const auto& match = the_match();
  constexpr int after_outfits = 1;
  match.while_enabled(EVENT_RECEIVED_BOTH_READY_DELIVERY, {this, &Faces::on_ball_started}, after_outfits);
  match.while_enabled(EVENT_BOWLER_ANIMATION_AT_RELEASE_FRAME, {this, &Faces::on_ball_released});
  match.while_enabled(EVENT_BALL2_ANIMATION_AT_CONTACT_FRAME, {this, &Faces::on_contact}, 1);
}

void show_face(const Ref<Node>& heads, int character, Face face) {
  const auto head = heads->child(0)->child(2)->get<MeshRenderer>();
  if (face == Face::neutral) head->material = CharacterMeshSystem::asset().GetCharacterHeadMaterials(character);
  else head->own_material().texture = face_texture(character, face);
}
static void preload_face(int character, Face face) {
  if (face != Face::neutral) preload_picture(face_texture(character, face));
}

void Faces::on_ball_started() {
  const auto& match = the_match();
  cancel_calls(this);
  show_face(batter, match.striker(), Face::neutral);
  // Each over has a new bowler.
  show_face(bowler, match.bowler(), match.balls_of_over() ? bowler_face_ : Face::neutral);
  preload_face(match.striker(), Face::firm);
}

void Faces::on_ball_released() { show_face(batter, the_match().striker(), Face::firm); }

void Faces::on_contact() {
  const auto& match = the_match();
  const int result = match.result_to_show();
  const bool boundary = result == 4 || result == 6, is_good_for_bowler = result == 0 || result == wicket;
  const bool is_running_lesson = match.tutorial && result > 0 && result < 4;
  batter_face_ = boundary || is_running_lesson ? Face::laughing : is_good_for_bowler ? Face::beaten : Face::neutral;
  bowler_face_ = boundary ? Face::beaten : is_good_for_bowler ? Face::laughing : Face::neutral;
  preload_face(match.striker(), batter_face_);
  preload_face(match.bowler(), bowler_face_);
  constexpr float stroke_seconds = 1.3f;
  const float catch_seconds =
      result == wicket && match.shot().connects ? Ball3ControllerNew_M::instance->seconds_until_taken().value_or(0) : 0;
  after(std::max(stroke_seconds, catch_seconds), {this, &Faces::show_reactions}, replace);
}
void Faces::show_laugh(bool is_batter) {
  const auto& match = the_match();
  cancel_calls(this);
  show_face(is_batter ? batter : bowler, is_batter ? match.striker() : match.bowler(), Face::laughing);
}
void Faces::show_reactions() {
  show_face(batter, the_match().striker(), batter_face_);
  show_face(bowler, the_match().bowler(), bowler_face_);
}

}  // namespace game
