// Ball3ControllerNew_M: the rules of the struck ball: which fielder reaches it, the result, and its flight.
#pragma once
#include "game/pitch/ball/struck_ball_view.hpp"
#include "game/pitch/batting/right_shots.hpp"
#include "game/pitch/context/innings_game_state.hpp"
#include "game/pitch/fielding/fielder_data.hpp"

namespace game {

bool is_airborne_edge(OutType out, float sector);  // a fielder can catch it; such edges have their own rows
std::string allocation_key(OutType out, int ball3_level, int window, float sector);  // "2_1_7.5"
int level_of_clean_hits();  // of the present striker; the highest one in a player's first match
int first_able_candidate(const FielderAllocationStruct& row);  // the first candidate of the row who can take the ball

class Ball3ControllerNew_M : public InningsGameState {
 public:
  static Ref<Ball3ControllerNew_M>& instance;

  Ref<Ball3Controller_C> ball3Controller_C;
  Ref<Node> distanceToBoundaryFinder;

  // The present allocation. All three parts of its key are 99 for edges in the air.
  int selectedShotTimingWindow = 0;
  float selectedSector = 0;
  int charball3Level = 0;
  std::string ball3AnimKey;  // of the row, or of the edge to the keeper
  FielderAllocationStruct tempFielderAllocation;
  int ball3AnimIndex = 0;  // path number
  int collectPointIndex = 0;
  float timeScaleBasedOnBall3Level = 1;
  int forcedOutAnimIndex = 0;                        // of an edge to the keeper
  bool isIEBowled = false;                           // promised: never read
  float ball3TravelDuration() const;                 // seconds
  float flight_seconds() const;                      // of this ball, also if it is an edge to the keeper
  std::optional<float> seconds_until_taken() const;  // seconds until a fielder has the ball

  void Init();
  void AllocateBall3AndFielder(int timingWindow, float sector);
  void CalculateBall3ForcedOut();
  void StartBall3Animation();
  void Ball3AtEndFrame();
  int GetTimingWindowLevel(int timingWindow, float sector) const;
  int GetCharacterBall3Level() const;
  int GetCharacterBall3LevelInCaseOfTutorial() const;
  int GetLowestMatchIndex() const { return first_able_candidate(tempFielderAllocation); }
  void SetTimeScaleBasedOnBall3Level(int timingWindow);
  float GetBall3ForceoutAnimDuration() const;
  int GetBall3Sign() const;  // -1 for a left-hander
  void UnhideBall(bool show);
  void TurnOffBall3() { UnhideBall(false); }

  // ---- promised: the game itself calls none of these
  float GetBall3DeactivationDuration() const { return ball3TravelDuration(); }
  static Vector3 GetGroundLevelCoordinate(Vector3 point) { return {point.x, 0.07f, point.z}; }

  SCENE_CLASS(Ball3ControllerNew_M)

 protected:
  void created() override { instance = this; }
  void enabled() override;

 private:
  void EventReceivedBothReadyDelivery();
  void EventBall2AnimationAtContactFrame();
  void EventBall3AnimationAtEndFrame();
};

}  // namespace game
