#include "game/pitch/stadium/faces.hpp"

#include "engine/render/ahead.hpp"
#include "game/pitch/ball/struck_ball.hpp"
#include "game/pitch/context/delivery_result.hpp"
#include "game/pitch/context/match_context.hpp"

namespace game {

SCENE_FIELDS(Faces, batter, bowler)

void Faces::enabled() {
  const auto& match = the_match();
  constexpr int once_they_are_dressed = 1;
  match.while_enabled(EVENT_RECEIVED_BOTH_READY_DELIVERY, {this, &Faces::ball_begins}, once_they_are_dressed);
  match.while_enabled(EVENT_BOWLER_ANIMATION_AT_RELEASE_FRAME, {this, &Faces::ball_comes});
  match.while_enabled(EVENT_BALL2_ANIMATION_AT_CONTACT_FRAME, {this, &Faces::ball_is_hit_or_missed}, 1);
}

void show_face(const Ref<Node>& heads, int character, Face face) {
  const auto head = heads->child(0)->child(2)->get<MeshRenderer>();
  if (face == Face::usual) head->material = CharacterMeshSystem::asset().GetCharacterHeadMaterials(character);
  else head->own_material().texture = face_of(character, face);
}
static void will_show(int character, Face face) {
  if (face != Face::usual) read_soon(face_of(character, face));
}

void Faces::ball_begins() {
  const auto& match = the_match();
  cancel_calls(this);
  show_face(batter, match.striker(), Face::usual);
  show_face(bowler, match.bowler(),
            match.balls_of_over() ? bowler_feels_ : Face::usual);  // each over has a new bowler
  will_show(match.striker(), Face::firm);
}

void Faces::ball_comes() { show_face(batter, the_match().striker(), Face::firm); }

void Faces::ball_is_hit_or_missed() {
  const auto& match = the_match();
  const int result = match.result_to_show();
  const bool boundary = result == 4 || result == 6, for_bowler = result == 0 || result == wicket;
  const bool learns_to_run = match.tutorial && result > 0 && result < 4;
  batter_feels_ = boundary || learns_to_run ? Face::laughs : for_bowler ? Face::beaten : Face::usual;
  bowler_feels_ = boundary ? Face::beaten : for_bowler ? Face::laughs : Face::usual;
  will_show(match.striker(), batter_feels_);
  will_show(match.bowler(), bowler_feels_);
  constexpr float has_ended_his_stroke = 1.3f;
  const float caught =
      result == wicket && match.shot().connects ? Ball3ControllerNew_M::instance->taken_after().value_or(0) : 0;
  after(std::max(has_ended_his_stroke, caught), {this, &Faces::they_see}, replace);
}
void Faces::hero_laughs(bool bats) {
  const auto& match = the_match();
  cancel_calls(this);
  show_face(bats ? batter : bowler, bats ? match.striker() : match.bowler(), Face::laughs);
}
void Faces::they_see() {
  show_face(batter, the_match().striker(), batter_feels_);
  show_face(bowler, the_match().bowler(), bowler_feels_);
}

}  // namespace game
