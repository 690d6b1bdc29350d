// FieldingManager_C2: one fielding figure: a fielder, or the bowler or keeper while fielding. It stands at its position
// in the field and moves to where the ball will be taken.
#pragma once
#include "game/pitch/fielding/fielding_clips.hpp"

namespace game {

enum class FielderType { BOWLER, KEEPER, FIELDER };
constexpr const char* names_of(FielderType) { return "bowler, keeper, fielder"; }

class FieldingManager_C2 : public Component {
 public:
  FielderType fielderType = FielderType::FIELDER;
  Ref<Node> figure;  // the node to move; if the scene names none, this component's own node
  int fielderId = -1, characterId = -1;
  Ref<Node> wicket;  // the figure faces it
  Ref<Node> lookatBall3;
  Ref<Node> fielderRightHandTransform;  // holds a caught ball
  Ref<Node> fielderHeadParent, fielderBody, fielderShadow;
  Ref<FieldingAnimation2> fielderAnimation;
  Vector3 startPosition, startRotation;
  int positionIndex = -1;

  // Role in the present shot, until the next reset.
  bool isActive = false;              // takes the ball
  bool canReact = false;              // a candidate of the row who doesn't take the ball
  bool passiveReact = false;          // runs for the ball in vain
  bool canRepositionFielder = false;  // may be placed where the ball ends
  bool isFielderTakesCatch = false;
  int collectPointForReaction = 99;                              // 99: none
  Vector3 ball3DestinationPoint, ball3DestinationPointForReact;  // from the path table, with the opposite sign of x
  Vector3 ball3DestinationPointForFielders;                      // in the world

  Node& body() const { return figure ? *figure : node(); }
  Vector3 ground_position() const;  // on the ground, including the clip's movement

  void Init();
  void SetCharacterId(int id);
  void DisableCapAndEnableNormalHair(int id);
  void DeactivateFielderHairCap(int id);
  void PositionFieldersOnOverStart(int position);
  void UpdateFielderAppearanceOnStart();
  void LookAtToWicket();
  void ResetPosition();
  int GetPositionIndex() const { return positionIndex; }
  int GetDiveAbility() const;  // 0 to 2; while a captain bowls, 2 for everyone
  void SetCollectPointReaction(int point) { collectPointForReaction = point; }
  void SetBall3DestinationPoint(Vector3 point) { ball3DestinationPoint = point; }
  void SetBall3DestinationPositonForReaction(Vector3 point) { ball3DestinationPointForReact = point; }
  void StartMovingFielders();
  void SetFielderPosition();
  void SetFielderScale();
  int GetSign() const;  // -1: the left hand is nearer to the ball, so the clip is mirrored
  void SetTimeScale();
  void PlayReactionAnimation();
  void DeactivateFielderBody(bool show);  // shows the figure, too
  void CollectStateAtFirstFrame();        // called by clips
  void hide_until_cut();
  void show_body() { DeactivateFielderBody(true); }
  void FetchBall(Vector3 start);
  void LookFrom(Vector3 start);
  Vector3 hand() const;  // the hand that takes the ball

  // ---- promised: the game itself calls none of these
  Vector3 GetBall3DestinationPoint() const { return ball3DestinationPoint; }
  Ref<Node> GetFielderHeadParent() const { return fielderHeadParent; }
  Ref<Node> GetFielderBodyParent() const { return fielderBody; }

  SCENE_CLASS(FieldingManager_C2)

 private:
  Vector3 in_world(Vector3 table_point) const;
  void set_ground_position(Vector3 ground);  // keeps the height
  Ref<Node> rightHand, leftHand, capTransform, hairNormalTransform, hairCapTransform;
};

}  // namespace game
