// Power-ups of a match. Nobody owns any yet, and the buttons hide themselves.
#pragma once
#include "engine/engine.hpp"

enum class PowerUpType { SuperShot, SuperBall, BounceIndicator, InfiniteCards, DoubleXp };

struct PowerupServerStruct {  // as the master server keeps them
  std::string superBallCount, superShotCount, bounceIndicatorCount, doubleXpEndTime, infiniteCardEndTime;
};

struct PowerupManager {
  static inline PowerupServerStruct& from_server = initially();
  static void AssignPowerupValuesFromServer(const PowerupServerStruct& sent) { from_server = sent; }
  static int GetSuperBallCount() { return 0; }
  static int GetSuperShotCount() { return 0; }
  static int GetBounceIndicatorCount() { return 0; }
};

class Powerup_C : public Component {  // the button of one
 public:
  enum State { usable = 0, disabled_look = 2 };
  static inline Event<PowerUpType>& OnSelectingPowerup = initially();  // the player uses one
  void SetButtonState(int) { node().activate(false); }
  void PowerUpStatus(int) { node().activate(false); }
  SCENE_CLASS(Powerup_C)
};
