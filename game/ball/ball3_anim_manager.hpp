// The clips of balls that have met the bat, and where they end.
#pragma once
#include "engine/animation/clip.hpp"
#include "game/ball/flights.hpp"

struct GenericAnimHolder {  // clips by path number, for one collect point
  int collect_point = 0;
  ClipPtr clip(int index) const;
};

struct GenericAnimationHolder {
  ClipPtr GetGenericAnimation(int collectPoint, int clipIndex, Ending ending = Ending::behind) const;
  float GetGenericAnimationLength(int collectPoint, int clipIndex) const;  // seconds; makes no clip
  ClipPtr GetKeeperAnim(int index) const;                                  // by Ball3OeIeData::index
  float GetKeeperAnimLength(int index) const;
  ClipPtr GetCameraClip(int collectPoint, int clipIndex,  // by CameraController::camera3ClipNumber
                        Ending ending = Ending::behind, bool other_side = false) const;
  ClipPtr GetCameraCelebarationClip() const;
};

class Ball3AnimManager : public Component {
 public:
  static inline Ref<Ball3AnimManager>& Instance = initially();
  GenericAnimationHolder GenericAnimationHolderForBall3;

  Ending ending = Ending::behind;  // of the present ball
  bool from_other_side = false;
  void choose_ending(int collect_point, int path);                    // never the last one's
  std::optional<Vector3> six_end(int collect_point, int path) const;  // where it lands, for a right-hander

  ClipPtr GetBall3Animation(int collectPoint, int clipIndex) const {
    return GenericAnimationHolderForBall3.GetGenericAnimation(collectPoint, clipIndex, ending);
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

 private:
  int fours_ = 0, sixes_ = 0;
};

struct Ball3EndPoints {
  std::array<Vector3, 3> endPoints;  // by collect point; x has the opposite sign of a right-hander's world
};
struct Ball3DestinationPointsData {
  std::vector<Ball3EndPoints> ball3DestinationPoints;  // by path number, 0 to 2520
  static const Ball3DestinationPointsData& asset();
};
