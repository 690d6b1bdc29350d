// The result of the present ball: 0 to 6 runs, or 10 for a wicket. This device computes one, and the other side may
// report its own. Also the duration of the batters' runs.
#pragma once
#include "engine/engine.hpp"
#include "records/cricket_rules.hpp"

namespace game {

using records::wicket;

// As shown on a board.
inline std::string result_text(int result) { return result == wicket ? "W" : std::to_string(result); }

// Seconds for each leg of 1 to 3 runs, if the struck ball travels for `ball_travel_seconds`. Turning at the ends takes
// extra time.
std::vector<float> run_leg_seconds(int runs, float ball_travel_seconds);
float turning_seconds(int runs);

class DeliveryResult {
 public:
  static DeliveryResult& instance;  // created again with each match scene
  static bool& isPlayerBowled;
  static bool& isBallWide;  // never set

  int localDeliveryResult = 0;

  static int pDeliveryResult() { return instance.localDeliveryResult; }
  static bool pIsPlayerBowled() { return isPlayerBowled; }
  static bool pIsBallWide() { return isBallWide; }

  int GetDeliveryResult() const;                   // counts for the score
  static int GetDeliveryResultForVisualUpdates();  // for display: the reported result, if there is one
  void SetDeliveryResult(int result);              // called when the path of the struck ball is chosen
  void SetDeliveryResultInCaseOfMiss();

  // ---- promised: the game itself calls none of these
  float GetOneRunDuration() const;
  std::array<float, 2> GetTwoRunDuration() const;
  std::array<float, 3> GetThreeRunDuration() const;

 private:
  void set_missed_result();
  static std::vector<float> leg_seconds(int runs);
};

}  // namespace game
