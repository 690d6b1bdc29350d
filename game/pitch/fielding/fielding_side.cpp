#include "game/pitch/fielding/fielding_side.hpp"

#include "engine/render/preload.hpp"
#include "game/core/event_id.hpp"
#include "game/core/people/character_mesh_handler.hpp"
#include "game/pitch/ball/flights.hpp"
#include "game/pitch/context/delivery_result.hpp"
#include "game/pitch/context/match_context.hpp"
#include "game/pitch/context/match_events.hpp"
#include "game/pitch/fielding/warm_up_throws.hpp"
#include "game/pitch/fielding/wicketkeeper_c.hpp"
#include "game/pitch/nets/testing_manager.hpp"
#include "game/pitch/stadium/camera_controller.hpp"
#include "game/pitch/stadium/faces.hpp"

namespace game {

Ref<FieldingManagerNew_M>& FieldingManagerNew_M::instance = initially();

SCENE_FIELDS(FieldingManagerNew_M, dummyBall, fielders)

namespace {

constexpr int bowler_body = 6, keeper_body = 7;

// Positions that can be taken, and the mirrored position of each for a left-hander.
constexpr int normalFielderPositions[] = {2, 3, 4, 6, 7, 8, 11, 12, 13, 14, 16, 17, 18, 19, 22, 23, 20, 21};
constexpr int invertedFielderPositions[] = {8, 7, 6, 4, 3, 2, 19, 18, 17, 16, 14, 13, 12, 11, 23, 22, 20, 21};
// The ball comes to fielders who play these clips, so they stay in place.
constexpr int lookAtReactionFielders[] = {2, 5, 6, 15, 20, 21, 44, 45, 47, 50};

template <class List>
int index_in(const List& list, int value) {
  const auto found = std::ranges::find(list, value);
  return found == std::ranges::end(list) ? -1 : int(found - std::ranges::begin(list));
}

std::optional<int> read_int(const std::string& text) {
  int value = 0;
  return read_value(text, value) ? std::optional(value) : std::nullopt;
}

}  // namespace

void FieldingManagerNew_M::Init() {
  for (auto& body : fielders) body->Init();
  the_match().able_fielder = [self = Ref(this)](int position, int dive) {
    const int index = self ? self->GetFielderIndexAtPosIndex(position) : -1;
    return index >= 0 && self->DoesFielderAtIndexSatisfyDiveAbility(index, dive) ? index : -1;
  };
  the_match().field = [self = Ref(this)] {
    std::vector<FielderPlace> field;
    for (std::size_t i = 0; self && i < self->currentFielderPositions.size(); ++i)
      field.push_back({self->fielders[i]->fielderId, self->currentFielderPositions[i]});
    return field;
  };
}

void FieldingManagerNew_M::enabled() {
  InningsGameState::enabled();
  const auto& match = the_match();
  match.while_enabled(EVENT_RECEIVED_BOTH_READY_DELIVERY,
                      {this, &FieldingManagerNew_M::EventReceivedBothReadyDelivery});
  match.while_enabled(EVENT_BALL2_ANIMATION_AT_CONTACT_FRAME,
                      {this, &FieldingManagerNew_M::EventBall2AnimationAtContactFrame});
  match.while_enabled(EVENT_BALL2_ANIMATION_AT_STUMPS_FRAME,
                      {this, &FieldingManagerNew_M::EventBall2AnimationAtStumpsFrame});
  Wicketkeeper_C::OnKeeperCollectsBall.while_enabled({this, &FieldingManagerNew_M::on_ball_missed});
  MatchEvents::selection_started.while_enabled({this, &FieldingManagerNew_M::OnPlayerSelectonUIShown});
  // After the listeners that show the keeper again.
  MatchEvents::selection_started.while_enabled({this, &FieldingManagerNew_M::hide_keeper}, 1);
  MatchEvents::celebration_started.while_enabled({this, &FieldingManagerNew_M::OnPlayingMatchEndGameAnimations});
}

// ---- innings and overs

void FieldingManagerNew_M::OnInningsStart() {
  currentOver = 0;
  PerformAllOperationsForNewDelivery();
  HandleCharacterShoes();
}

void FieldingManagerNew_M::OnOverStart() {
  if (currentOver < the_match().max_overs()) ++currentOver;
  PositionFieldersOnOverStart();
  PerformAllOperationsForNewDelivery();
  if (the_match().practice()) warm_up(bowler_body);
}

void FieldingManagerNew_M::warm_up(int bodies) {
  for (int i = 0; i < bodies; ++i) fielders[i]->fielderAnimation->warm_up(i);
  if (WarmUpThrows::instance) WarmUpThrows::instance->begin();
}

void FieldingManagerNew_M::OnUpdatingScores() { show_fielders(); }
void FieldingManagerNew_M::show_fielders() {
  cancel({this, &FieldingManagerNew_M::HideAllFiederBodiesOnBatsmaOut});
  ActivateAllFielderBodies(true);
  fielders[bowler_body]->show_body();  // the camera may have hidden the bowler after a catch
  if (const auto& camera = CameraController::instance) camera->hide_fielders_again();
}

TeamConfiguration FieldingManagerNew_M::fielding_team() { return the_match().fielding_team(); }

// The bowler's position goes to the team-mate without one. The result depends only on the line-up and on who has
// bowled, so both phones get the same field, even if one of them was restarted.
std::vector<FieldPlacement> FieldingManagerNew_M::present_field() {
  const auto team = fielding_team();
  auto field = team.field;
  if (the_match().tutorial) return field;
  const auto find_placement = [&](int character) {
    return std::ranges::find(field, character, [](auto& placement) { return read_int(placement.id).value_or(-1); });
  };
  auto bowlers = the_match().bowlers_so_far();
  bowlers.push_back(the_match().bowler());
  for (int bowler : bowlers) {
    const auto placement = find_placement(bowler);
    if (placement == field.end()) continue;
    const auto has_no_position = [&](int character) {
      return character != the_match().keeper() && character != team.wkpId && find_placement(character) == field.end();
    };
    const auto next = std::ranges::find_if(team.tmChar, has_no_position);
    if (next != team.tmChar.end()) placement->UpdateCharacterId(*next);
  }
  return field;
}

void FieldingManagerNew_M::PositionFieldersOnOverStart() {
  const auto field = present_field();
  if (field.empty()) return;
  fielder = field;
  const auto meshes = CharacterMeshHandler::instance;
  for (int i = 0; i < bowler_body && i < int(fielder.size()); ++i) {
    const auto character = read_int(fielder[i].id), position = read_int(fielder[i].p);
    if (!character || !position) continue;  // keep the old values if the new ones are invalid
    auto& body = *fielders[i];
    body.SetCharacterId(*character);
    body.PositionFieldersOnOverStart(*position);
    if (meshes) {
      meshes->UpdateCharacterApperance(body.fielderHeadParent, body.characterId);
      meshes->UpdateCharacterHands(body.fielderBody, body.characterId);
    }
    body.UpdateFielderAppearanceOnStart();
  }
  fielders[bowler_body]->SetCharacterId(the_match().bowler());
  fielders[bowler_body]->PositionFieldersOnOverStart(bowlerPositionIndex);
  if (meshes) meshes->UpdateCharacterHands(fielders[bowler_body]->fielderBody, fielders[bowler_body]->characterId);
  fielders[keeper_body]->SetCharacterId(the_match().keeper());
  fielders[keeper_body]->PositionFieldersOnOverStart(keeperPositionIndex);
}

void FieldingManagerNew_M::HandleCharacterShoes() {
  if (const auto meshes = CharacterMeshHandler::instance)
    for (int i = 0; i < bowler_body; ++i)
      meshes->UpdateCharacterShoes(fielders[i]->fielderHeadParent, the_match().shoes(false));
}

// ---- each ball

// Dive abilities are updated for every ball, since they depend on the bowler. Positions only change with the over.
void FieldingManagerNew_M::reset_bodies(bool with_positions) {
  cancel({this, &FieldingManagerNew_M::sigh});
  hasDiveAssignedToFielder = false;
  currentFielderDiveAbilities.clear();
  if (with_positions) currentFielderPositions.clear();
  for (auto& body : fielders) {
    body->ResetPosition();
    currentFielderDiveAbilities.push_back(body->fielderId < 0 ? 0 : body->GetDiveAbility());
    if (with_positions)
      currentFielderPositions.push_back(body->fielderType == FielderType::BOWLER   ? bowlerPositionIndex
                                        : body->fielderType == FielderType::KEEPER ? keeperPositionIndex
                                                                                   : body->GetPositionIndex());
    if (body->fielderType == FielderType::FIELDER) body->fielderAnimation->PlayFieldersStanceAnimation();
  }
  if (the_match().practice() && the_match().input_stopped()) warm_up(bowler_body + 1);  // no more balls until the match
  else if (!the_match().practice() && WarmUpThrows::instance) WarmUpThrows::instance->end();
  DisableDummyBall();
}
void FieldingManagerNew_M::PerformAllOperationsForNewDelivery() { reset_bodies(true); }
void FieldingManagerNew_M::PrepareFieldersForNewDelivery() { reset_bodies(false); }

void FieldingManagerNew_M::EventReceivedBothReadyDelivery() {
  show_fielders();  // the last ball may have ended on the other phone only
  if (the_match().balls_of_over() <= 0 || fielder != present_field()) {  // or the player has reconnected during an over
    PositionFieldersOnOverStart();
    PerformAllOperationsForNewDelivery();
  }
  PrepareFieldersForNewDelivery();
}

void FieldingManagerNew_M::OnPlayerSelectonUIShown() {
  int place = 0;
  for (auto& body : fielders) {
    body->ResetPosition();
    if (body->fielderType == FielderType::FIELDER) body->fielderAnimation->PlayFieldersIdleAnimation(place++);
  }
  if (!the_match().practice()) play_catch();
}

// While a player chooses, the fielders stand in a circle beside the pitch and throw a ball to each other. The camera
// keeps them in the middle.
void FieldingManagerNew_M::play_catch() {
  for (int i = 0; i < bowler_body; ++i) {
    Node& figure = fielders[i]->body();
    const float angle = 30 + 360 * float(i) / bowler_body;
    figure.position(catch_circle_centre + Vector3{1.45f * sine(angle), figure.position().y, 2 * cosine(angle)});
    fielders[i]->fielderAnimation->PlayFieldersStanceAnimation();
  }
  ActivateAllFielderBodies(true);
  if (WarmUpThrows::instance) WarmUpThrows::instance->begin(true);
}
// The keeper would stand at the lower edge of the screen. The next ball shows the figure again (SecondLook).
void FieldingManagerNew_M::hide_keeper() {
  if (const auto& keeper = Wicketkeeper_C::instance; keeper && !the_match().practice()) keeper->TurnOFFKeeper();
}

void FieldingManagerNew_M::on_ball_missed() {
  constexpr double catch_seconds = 0.35;
  if (!the_match().shot().forced_out) after(catch_seconds, {this, &FieldingManagerNew_M::sigh}, replace);
}
void FieldingManagerNew_M::sigh() {
  ++miss_count_;
  for (int i = 0; i < bowler_body; ++i) fielders[i]->fielderAnimation->sigh(i + miss_count_);
}

// ---- who takes the ball

int FieldingManagerNew_M::real_position(int position) const {
  if (the_match().right_handed()) return position;
  const int index = index_in(normalFielderPositions, position);
  return index < 0 ? -1 : invertedFielderPositions[index];
}

int FieldingManagerNew_M::GetFielderIndexAtPosIndex(int position) const {
  const int mapped_position = real_position(position);
  return mapped_position < 0 ? -1 : index_in(currentFielderPositions, mapped_position);
}

bool FieldingManagerNew_M::DoesFielderAtIndexSatisfyDiveAbility(int fielderIndex, int requiredDive) const {
  return currentFielderDiveAbilities.at(fielderIndex) >= requiredDive;
}

void FieldingManagerNew_M::SetFielderAnimations(int lowestMatchIndex, const Nine& posIndex, const Nine& passiveClips,
                                                const Nine& reactionClips, const Nine& catchPointsForReaction,
                                                const Nine& catchPoints, int diveClip, float ball3Seconds) {
  for (int row = 0; row < int(posIndex.size()); ++row) {
    int fielder_index = GetFielderIndexAtPosIndex(posIndex[row]);
    if (row == lowestMatchIndex) {
      if (fielder_index < 0) fielder_index = keeper_body;  // the last candidate is always a figure that exists
      auto& body = *fielders[fielder_index];
      TestingManager::Test_ShowAcitveFielderClipName(diveClip);
      body.fielderAnimation->SetFielderAnimations(diveClip);
      body.isActive = true;
      body.canReact = false;
      body.canRepositionFielder = index_in(lookAtReactionFielders, diveClip) < 0;
      activeFielderCollectAnimationLength = body.fielderAnimation->collectAnimationLength;
      activeFielderPosition = &body.body();
      active_fielder_ = &body;
    } else if (fielder_index >= 0 && index_in(normalFielderPositions, posIndex[row]) >= 0) {
      auto& body = *fielders[fielder_index];
      // The first other candidate runs for the ball in vain.
      body.passiveReact = row != int(posIndex.size()) - 1 && !hasDiveAssignedToFielder;
      if (body.passiveReact) {
        TestingManager::Tes_ShowPassiveFielderClipNumber(reactionClips[row]);
        hasDiveAssignedToFielder = true;
        reactiveFielderIndex = row;
      }
      body.fielderAnimation->SetFielderAnimations(body.passiveReact ? reactionClips[row] : passiveClips[row]);
      body.isActive = false;
      body.canReact = true;
    }
  }
  UpdateBall3DestinationPositonForReaction(lowestMatchIndex, catchPointsForReaction, catchPoints, ball3Seconds);
}

void FieldingManagerNew_M::assign_roles(const FielderAllocationStruct& row, int chosen, float ball3Seconds) {
  const int dive = row.requiredDive[chosen];
  const auto& clips = dive >= 2 ? row.dive2Clips : dive == 1 ? row.dive1Clips : row.dive0Clips;
  SetFielderAnimations(chosen, row.posIndex, row.passive, row.reactionClips, row.catchPointForReaction, row.catchPoint,
                       clips[chosen], ball3Seconds);
}

void FieldingManagerNew_M::UpdateBall3DestinationPositonForReaction(int lowestMatchIndex,
                                                                    const Nine& catchPointsForReaction,
                                                                    const Nine& catchPoints, float ball3Seconds) {
  const auto path = ball_path(the_match().struck_ball().path_number);
  if (!path) throw KeyNotFound("There is no ball path " + std::to_string(the_match().struck_ball().path_number));
  const auto end = [&](int point) {  // like the path tables, with the opposite sign of x
    const Vector3 at = flight_end(*path, point);
    return Vector3{-at.x, at.y, at.z};
  };
  const int reaction = catchPointsForReaction[reactiveFielderIndex];
  for (auto& body : fielders) {
    body->SetCollectPointReaction(reaction);
    if (reaction != 99) body->SetBall3DestinationPositonForReaction(end(reaction));
    body->SetBall3DestinationPoint(end(catchPoints[lowestMatchIndex]));
    body->fielderAnimation->SetBall3FielderAnimationLength(ball3Seconds);
  }
}

Ref<FieldingManager_C2> FieldingManagerNew_M::active_fielder() const {
  return active_fielder_ && active_fielder_->isActive ? active_fielder_ : Ref<FieldingManager_C2>();
}
Ref<FieldingManager_C2> FieldingManagerNew_M::catcher() const {
  const auto active = active_fielder();
  return active && active->isFielderTakesCatch ? active : Ref<FieldingManager_C2>();
}
bool FieldingManagerNew_M::is_diving_catch() const {
  const auto diver = catcher();
  if (!diver) return false;
  const Ref<Node> hips = diver->fielderAnimation->anim->node().find("Hip_Root"), chest = hips->find("Spine1/Spine2");
  return chest->position().y - hips->position().y < 0.5f * distance(chest->position(), hips->position());
}
Ref<FieldingManager_C2> FieldingManagerNew_M::chasing_fielder() const {
  const auto found = std::ranges::find_if(fielders, [](auto& body) { return body->passiveReact; });
  return found == fielders.end() ? Ref<FieldingManager_C2>() : *found;
}

// ---- bat and stumps

void FieldingManagerNew_M::EventBall2AnimationAtContactFrame() {
  const auto& match = the_match();
  if (match.last_ball() && match.fielders_celebrate(true))  // they laugh if this wins the match
    for (int i = 0; i < bowler_body; ++i) preload_picture(face_texture(fielders[i]->characterId, Face::laughing));
  const auto shot = match.shot();
  if (!shot.forced_out && !shot.connects) return;
  for (auto& body : fielders) {
    if (shot.forced_out) body->PlayReactionAnimation();
    else body->StartMovingFielders();
  }
}

void FieldingManagerNew_M::EventBall2AnimationAtStumpsFrame() {
  for (int i = 0; i < bowler_body; ++i)
    fielders[i]->fielderAnimation->PlayOtherFielderReactAnimation(fielders[bowler_body]->body().position());
  if (!the_match().tutorial && !the_match().last_ball())
    after(2, {this, &FieldingManagerNew_M::HideAllFiederBodiesOnBatsmaOut});
}

// ---- information for others

bool FieldingManagerNew_M::IsFielderAvailableInSlip() const {
  return index_in(currentFielderPositions, the_match().right_handed() ? 22 : 23) >= 0;
}

static std::vector<int> positions_among(const std::vector<int>& positions, std::initializer_list<int> wanted) {
  std::vector<int> found;
  for (int position : positions)
    if (index_in(wanted, position) >= 0) found.push_back(position);
  return found;
}
std::vector<int> FieldingManagerNew_M::GetAvailableFielderForOeBallonOutType() const {
  return positions_among(currentFielderPositions, {8, 9, 18, 19});
}
std::vector<int> FieldingManagerNew_M::GetAvailableFielderForIeBallonOutType() const {
  return positions_among(currentFielderPositions, {1, 2, 11, 12});
}
std::vector<int> FieldingManagerNew_M::GetAvailableFielderWithDiveTwoAbility() const {
  std::vector<int> found;
  for (std::size_t i = 0; i < currentFielderDiveAbilities.size(); ++i)
    if (currentFielderDiveAbilities[i] == 2) found.push_back(currentFielderPositions.at(i));
  return found;
}

void FieldingManagerNew_M::SetDummyBallInFielderHand() {
  if (the_match().result() != wicket || !dummyBall) return;
  const auto catcher = std::ranges::find_if(fielders, [](auto& body) { return body->isActive; });
  dummyBall->activate(true);
  dummyBall->parent((catcher == fielders.end() ? fielders.front() : *catcher)->fielderRightHandTransform);
  dummyBall->local.position = {0, 0.06f, 0.03f};
}
void FieldingManagerNew_M::DisableDummyBall() {
  if (dummyBall) dummyBall->activate(false);
}

void FieldingManagerNew_M::PlayReactiveFielderHighFiveAnimation() {
  const auto mate = std::ranges::find_if(fielders, [](auto& body) { return !body->isActive; });
  if (mate != fielders.end()) (*mate)->fielderAnimation->PlayReactiveFielder();
}

void FieldingManagerNew_M::HideAllFiederBodiesOnBatsmaOut() { ActivateAllFielderBodies(false); }
void FieldingManagerNew_M::ActivateAllFielderBodies(bool show) {
  for (auto& body : fielders)
    if (body->fielderType == FielderType::FIELDER) body->DeactivateFielderBody(show);
}

void FieldingManagerNew_M::OnPlayingMatchEndGameAnimations(bool hasMatchWon) {
  if (the_match().fielders_celebrate(hasMatchWon)) {
    ActivateAllFielderBodies(true);  // the last ball's cameras may have hidden some
    for (int i = 0; i < bowler_body; ++i) {
      fielders[i]->fielderAnimation->PlayGameoverCelebrationAnimation(i);
      show_face(fielders[i]->fielderHeadParent, fielders[i]->characterId, Face::laughing);
    }
    DisableDummyBall();
  } else {
    ActivateAllFielderBodies(false);
    fielders[bowler_body]->DeactivateFielderBody(true);
    fielders[bowler_body]->fielderAnimation->PlayBowlerFielderAnimation(hasMatchWon);
  }
}

}  // namespace game
