// The clips of balls that have met the bat, and where they end.
#pragma once
#include "engine/animation/clip.hpp"

struct GenericAnimHolder {  // clips by path number, for one collect point
  int collect_point = 0;
  ClipPtr clip(int index) const;
};

struct GenericAnimationHolder {
  ClipPtr GetGenericAnimation(int collectPoint, int clipIndex) const;
  float GetGenericAnimationLength(int collectPoint, int clipIndex) const;  // seconds; makes no clip
  ClipPtr GetKeeperAnim(int index) const;                                  // by Ball3OeIeData::index
  float GetKeeperAnimLength(int index) const;
  ClipPtr GetCameraClip(int collectPoint, int clipIndex) const;  // by CameraController::camera3ClipNumber
  ClipPtr GetCameraCelebarationClip() const;
};

class Ball3AnimManager : public Component {
 public:
  static inline Ref<Ball3AnimManager>& Instance = initially();
  GenericAnimationHolder GenericAnimationHolderForBall3;

  ClipPtr GetBall3Animation(int collectPoint, int clipIndex) const {
    return GenericAnimationHolderForBall3.GetGenericAnimation(collectPoint, clipIndex);
  }
  float GetBall3AnimationLength(int collectPoint, int clipIndex) const {
    return GenericAnimationHolderForBall3.GetGenericAnimationLength(collectPoint, clipIndex);
  }
  ClipPtr GetBall3KeeperAnimation(int index) const { return GenericAnimationHolderForBall3.GetKeeperAnim(index); }
  float GetBall3KeeperAnimationLength(int index) const {
    return GenericAnimationHolderForBall3.GetKeeperAnimLength(index);
  }

  SCENE_CLASS(Ball3AnimManager)

 protected:
  void created() override {
    if (!Instance) Instance = this;
  }
};

struct Ball3EndPoints {
  std::array<Vector3, 3> endPoints;  // by collect point; x has the opposite sign of a right-hander's world
};
struct Ball3DestinationPointsData {
  std::vector<Ball3EndPoints> ball3DestinationPoints;  // by path number, 0 to 2520
  static const Ball3DestinationPointsData& asset();
};
