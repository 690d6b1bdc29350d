// Ball3AnimManager: the clips of struck balls, and where these balls end.
#pragma once
#include "engine/animation/clip.hpp"
#include "game/pitch/ball/flights.hpp"

namespace game {

struct GenericAnimHolder {  // clips by path number, for one collect point
  int collect_point = 0;
  ClipPtr clip(int index) const;
};

struct GenericAnimationHolder {
  ClipPtr GetGenericAnimation(int collectPoint, int clipIndex, const Landing& landing = {}) const;
  float GetGenericAnimationLength(int collectPoint, int clipIndex) const;  // seconds; creates no clip
  ClipPtr GetKeeperAnim(int index, bool bowled = false) const;             // by Ball3OeIeData::index
  float GetKeeperAnimLength(int index) const;
  ClipPtr GetCameraClip(int collectPoint, int clipIndex,  // by CameraController::camera3ClipNumber
                        const Landing& landing = {}, const Stopped& stopped = {}) const;
  ClipPtr GetCameraCelebarationClip() const;
};

struct EndingTurn {
  Ending ending = Ending::behind;
  bool other_side = false;  // next time
};

class Ball3AnimManager : public Component {
 public:
  static Ref<Ball3AnimManager>& Instance;
  GenericAnimationHolder GenericAnimationHolderForBall3;

  Landing landing;     // of the present ball
  int run_manner = 0;  // of the present ball: the manners take turns
  // Varies how balls over the rope end. Picks the ending that was not used for longest and for which `finds` returns a
  // place.
  using Finds = std::function<std::optional<Vector3>(Ending, Vector3 usual_place)>;
  void choose_landing(int collect_point, int path, const Finds& finds);

  ClipPtr GetBall3Animation(int collectPoint, int clipIndex) const {
    return GenericAnimationHolderForBall3.GetGenericAnimation(collectPoint, clipIndex, landing);
  }
  float GetBall3AnimationLength(int collectPoint, int clipIndex) const {
    return GenericAnimationHolderForBall3.GetGenericAnimationLength(collectPoint, clipIndex);
  }
  ClipPtr GetBall3KeeperAnimation(int index, bool bowled) const {
    return GenericAnimationHolderForBall3.GetKeeperAnim(index, bowled);
  }

  // ---- promised: the game itself calls none of these
  float GetBall3KeeperAnimationLength(int index) const {
    return GenericAnimationHolderForBall3.GetKeeperAnimLength(index);
  }

  SCENE_CLASS(Ball3AnimManager)

 protected:
  void created() override {
    if (!Instance) Instance = this;
  }

 private:
  using enum Ending;
  using Turns = std::vector<EndingTurn>;  // the next one is first
  Turns sixes_{{behind}, {ahead}, {roof}, {stall}, {beside}, {car}, {lamps}, {over}}, fours_{{dive}, {boards}, {hops}};
  bool begun_ = false;
};

struct Ball3EndPoints {
  std::array<Vector3, 3> endPoints;  // by collect point; the sign of x is opposite to a right-hander's world
};
struct Ball3DestinationPointsData {
  std::vector<Ball3EndPoints> ball3DestinationPoints;  // by path number, 0 to 2520
  static const Ball3DestinationPointsData& asset();
};

}  // namespace game
