#include "game/pitch/fielding/fielding_body.hpp"

#include "game/core/people/characters.hpp"
#include "game/pitch/batting/right_shots.hpp"
#include "game/pitch/bowling/bowler.hpp"
#include "game/pitch/clips/clips.hpp"
#include "game/pitch/context/delivery_result.hpp"
#include "game/pitch/context/match_context.hpp"
#include "game/pitch/fielding/fielder_data.hpp"
#include "game/pitch/fielding/wicketkeeper_c.hpp"

namespace game {

SCENE_FIELDS(FieldingManager_C2, fielderType, figure, wicket, lookatBall3, fielderRightHandTransform, fielderHeadParent,
             fielderBody, fielderShadow, fielderAnimation, startRotation, &FieldingManager_C2::CollectStateAtFirstFrame)

// ---- identity

void FieldingManager_C2::Init() {
  fielderAnimation->Init(this);
  if (auto clips = fielderAnimation->anim->node().get<BowlerAnimEvent>())
    clips->collect_started += {this, &FieldingManager_C2::CollectStateAtFirstFrame};
  const std::string arm =
      "Hip_Root/Spine1/Spine2/Clavical_?/Shoulder_JNT_IK_?/Elbow_JNT_IK_?/Wrist_JNT_IK_?/?_Index_Finger1";
  const auto finger = [&](char side) {
    std::string path = arm;
    std::ranges::replace(path, '?', side);
    return body().find(path);
  };
  rightHand = finger('R');
  leftHand = finger('L');
  capTransform = body().find("Body/Guards/Cap");
  hairNormalTransform = body().find("Body/Heads/Chr_5_Varkel/HairNormal_Chr_5");
  hairCapTransform = body().find("Body/Heads/Chr_5_Varkel/HairCapHelmet_Chr_5");
}

void FieldingManager_C2::SetCharacterId(int id) {
  fielderId = id;
  for (auto& hook : fielderAnimation->anim->hooks<FielderStateBehaviour>()) hook->SetId(id);
  characterId = CharacterSystem4_Data::GetCharacterId(id);
  DisableCapAndEnableNormalHair(id);
}

static void show(const Ref<Node>& part, bool shown) {
  if (part) part->activate(shown);
}

void FieldingManager_C2::DisableCapAndEnableNormalHair(int id) {
  if (fielderType != FielderType::FIELDER) return;
  const bool bare_headed = id == 10 || id == 15 || id == 40 || id == 66;
  show(hairNormalTransform, bare_headed);
  show(capTransform, !bare_headed);
  show(hairCapTransform, !bare_headed);
}

void FieldingManager_C2::DeactivateFielderHairCap(int id) {
  if (fielderType == FielderType::FIELDER) show(fielderBody->child(1)->child(0), id != 5);
}

void FieldingManager_C2::DeactivateFielderBody(bool shown) {
  show(fielderBody, shown);
  show(fielderShadow ? fielderShadow : body().find("Shadow"), shown);
}

int FieldingManager_C2::GetDiveAbility() const {
  return CharacterSystem4_Data::GetCaptaincy(the_match().bowler()) == 1 ? 2
                                                                        : CharacterSystem4_Data::GetDiveType(fielderId);
}

// ---- position

void FieldingManager_C2::LookAtToWicket() {
  const Vector3 direction = wicket->position() - body().position();
  body().rotation(Quaternion::look_rotation({direction.x, 0, direction.z}));
}
void FieldingManager_C2::UpdateFielderAppearanceOnStart() {
  if (fielderType == FielderType::FIELDER) LookAtToWicket();
}

void FieldingManager_C2::PositionFieldersOnOverStart(int position) {
  positionIndex = position;
  if (fielderType == FielderType::FIELDER) {
    startPosition = FielderData::GetFielderPosition(position);
    body().position(startPosition);
    LookAtToWicket();
  }
  isActive = canReact = passiveReact = false;
  DeactivateFielderHairCap(fielderId);
}

void FieldingManager_C2::ResetPosition() {
  fielderAnimation->cancel_scheduled();
  if (fielderType == FielderType::FIELDER) {
    body().position(startPosition);
    body().euler(startRotation);
    LookAtToWicket();
    if (lookatBall3) lookatBall3->local.rotation = {};
    canRepositionFielder = false;
    body().local.scale = {1, 1, 1};
  }
  isFielderTakesCatch = isActive = canReact = passiveReact = false;
}

// ---- the ball is struck

Vector3 FieldingManager_C2::in_world(Vector3 point) const {
  return {point.x * FieldingAnimation2::GetBatsmantype(), point.y, point.z};
}
void FieldingManager_C2::set_ground_position(Vector3 ground) {
  body().position({ground.x, body().position().y, ground.z});
}

void FieldingManager_C2::StartMovingFielders() {
  const int result = the_match().result();
  const auto hips = fielderAnimation->anim->node().find("Hip_Root");
  const Vector3 start = hips ? hips->position() : body().position();
  if (fielderType == FielderType::KEEPER && isActive && result != 4 && result != 6) body().parent()->position({});
  ball3DestinationPointForFielders = in_world(ball3DestinationPoint);
  if (isActive && result == game::wicket) isFielderTakesCatch = true;
  SetFielderScale();
  if (isActive || passiveReact) {
    SetFielderPosition();
    if (fielderType == FielderType::FIELDER && the_match().shot().out_type != OutType::OESlips) LookAtToWicket();
    if (fielderType == FielderType::FIELDER && body().position().z > 20) hide_until_cut();
  }
  if (isActive && !result) fielderAnimation->hold_ball();
  if (isActive && fielderType != FielderType::FIELDER && result < 4) FetchBall(start);
  else if (canReact && !isActive && fielderType == FielderType::BOWLER) LookFrom(start);
  if (isActive || canReact) fielderAnimation->PlayCollectAnimation();
  else fielderAnimation->PlayOtherFielderReactAnimation(ball3DestinationPointForFielders);
  SetTimeScale();
}

// Behind the bowler, the figure would suddenly appear in front of the camera, so it stays hidden until the cut.
void FieldingManager_C2::hide_until_cut() {
  DeactivateFielderBody(false);
  after(0.22, {this, &FieldingManager_C2::show_body}, replace);
}

// Bowler and keeper run from their own wicket to wherever the ball ends. Other fielders are placed near it instead.
void FieldingManager_C2::FetchBall(Vector3 start) {
  Animator& animator = *fielderAnimation->anim;
  const Matrix to_local = animator.node().matrix().inverse();
  animator.clip("1", clips::fetch_ball_clip(animator.clip("1")->name, to_local.point(start),
                                            to_local.point(ball3DestinationPointForFielders), !the_match().result()));
}

// The bowler turns to the ball at the end of the follow-through.
void FieldingManager_C2::LookFrom(Vector3 start) {
  SetFielderPosition();
  Animator& animator = *fielderAnimation->anim;
  ClipPtr look_clip = animator.clip("1");
  const int result = the_match().result();
  if ((result == 4 || result == 6) && (look_clip->name == "44" || look_clip->name == "45"))
    look_clip = find_clip("fielder/" + look_clip->name + " in despair");
  animator.clip("1", clips::clip_starting_at(look_clip, animator.node().matrix().inverse().point(start)));
}

void FieldingManager_C2::SetFielderPosition() {
  const int result = the_match().result();
  const auto shot = the_match().shot();
  if (isActive && canRepositionFielder && fielderType == FielderType::FIELDER) {
    if (shot.out_type != OutType::OESlips || result != game::wicket)
      return set_ground_position(in_world(ball3DestinationPoint));
    body().position({});  // this catch is played from the origin
    body().rotation({});
  } else if (shot.connects && fielderType == FielderType::BOWLER &&
             (canReact || (isActive && (result == 4 || result == 6)))) {
    body().position({});  // so are the bowler's clips
  } else if (passiveReact && result != game::wicket && collectPointForReaction != 99) {
    set_ground_position(in_world(ball3DestinationPointForReact));
  }
}

void FieldingManager_C2::SetFielderScale() {
  // A bowler who isn't involved keeps the present scale, which may be mirrored for a left-armer.
  if (fielderType == FielderType::BOWLER && !isActive && !canReact) return;
  body().local.scale = {float(GetSign()), 1, 1};
}

int FieldingManager_C2::GetSign() const {
  if (fielderType != FielderType::FIELDER) return isActive && ball3DestinationPointForFielders.x >= 0 ? -1 : 1;
  if (!rightHand || !leftHand) return 1;
  const auto to_ball = [&](const Ref<Node>& hand) {
    return distance(hand->position(), ball3DestinationPointForFielders);
  };
  return to_ball(rightHand) > to_ball(leftHand) ? -1 : 1;
}

void FieldingManager_C2::SetTimeScale() {
  if (isActive) time_scale(the_match().struck_ball().time_scale);
}

void FieldingManager_C2::PlayReactionAnimation() {
  if (fielderType == FielderType::FIELDER)
    fielderAnimation->PlayOtherFielderReactAnimation(Wicketkeeper_C::instance->node().position());
}

void FieldingManager_C2::CollectStateAtFirstFrame() {
  if (fielderType == FielderType::BOWLER) SetFielderPosition();
}

Vector3 FieldingManager_C2::ground_position() const {
  const auto hips = fielderAnimation->anim->node().find("Hip_Root");
  const Vector3 at = hips ? hips->position() : body().position();
  return {at.x, 0, at.z};
}
Vector3 FieldingManager_C2::hand() const { return rightHand ? rightHand->position() : body().position(); }

}  // namespace game
