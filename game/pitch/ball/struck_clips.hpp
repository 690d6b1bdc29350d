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
                        const Landing& landing = {}, const StoppedBall& stopped = {}) const;
  ClipPtr GetCameraCelebarationClip() const;
};

struct EndingTurn {
  Ending ending = Ending::crowd_from_behind;
  bool camera_on_other_side = false;  // next time
};

class Ball3AnimManager : public Component {
 public:
  static Ref<Ball3AnimManager>& Instance;
  GenericAnimationHolder GenericAnimationHolderForBall3;

  Landing landing;      // of the present ball
  int run_variant = 0;  // of the present ball: the variants take turns
  // Varies how balls over the rope end. Picks the ending that was not used for longest and for which `find_place`
  // returns a place.
  using FindPlace = std::function<std::optional<Vector3>(Ending, Vector3 usual_place)>;
  void choose_landing(int collect_point, int path_number, const FindPlace& find_place);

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
  Turns sixes_{{crowd_from_behind}, {crowd_from_ahead}, {roof}, {stall}, {crowd_from_side}, {car},
               {floodlight},        {over_fielder}},
      fours_{{past_diving_fielder}, {boards}, {bounce_over_rope}};
  bool first_ending_chosen_ = false;
};

struct Ball3EndPoints {
  std::array<Vector3, 3> endPoints;  // by collect point; the sign of x is opposite to a right-hander's world
};
struct Ball3DestinationPointsData {
  std::vector<Ball3EndPoints> ball3DestinationPoints;  // by path number, 0 to 2520
  static const Ball3DestinationPointsData& asset();
};

}  // namespace game
