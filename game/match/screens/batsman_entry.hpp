// The new batter walks in and meets the one who is out. Both names slide into the picture.
#pragma once
#include "engine/animation/animator.hpp"
#include "engine/engine.hpp"
#include "engine/tween/tween.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class BatsmanEntry : public Component {
 public:
  static Ref<BatsmanEntry>& instance;
  static Event<>& OnBatsmanEntryAnimStarted;

  Ref<Node> batsmanEntryObject, batsmanEntryObjectHead, batsmanExitObject, batsmanExitObjectHead;
  Ref<Animator> batsmanEntryObjectAnim, batsmanEntryBatAnim, batsmanExitObjectAnim, batsmanExitBatAnim;
  ClipPtr batsmanEntry, batEntry, batsmanFistBumIn, batFistBumIn;
  float movingDuration = 1.8f;
  Vector3 cutSceneCameraOffset{0, 1.5f, -6}, initialPosition;
  Ref<Node> batsmanEntryUIObject, batsmanExitUIObject;
  Ref<Label> batsmanEntryNameText, batsmanExitNameText, batsmanEntryStyle, batsmanExitStyle, batsmanExitScore;
  Sequence AnimSequence;
  const int triggerMove = Animator::id("Move");

  void Init();
  void InitUI();
  void PlayBatsmanEntryAnimation(bool canPlayFistAnimation);
  void UpdateBatsmanEntryAndExitHeadObjects(bool canPlayFistAnimation);
  void AssignAnimationClips(bool canPlayFistAnimation);
  void UpdateBatsmanObjectAppearance(Ref<Node> modelParent, int character);
  void UpdateCharacterShoes(Ref<Node> modelParent, int character);
  void PlayFistBumAnimation(int trigger);
  void ShowBatsmanObjects(bool status);
  void UpdateUI(bool status);
  void AnimateBatsmenEntryUI();
  void DeactivateBatsmanObject();
  void EnableMatchUIAfterBatsmanSwitch();
  void ResetBatsmenEntryObjects();
  void ShowOutBatsmanScore();

  SCENE_CLASS(BatsmanEntry)

 protected:
  void created() override;

 private:
  int next_batter() const;
};

}  // namespace game
