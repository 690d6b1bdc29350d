// What the present ball is worth: 0 to 6 runs, or 10 for a wicket. This device plays it out, and the other side may
// report what it played out. Also how long the batters' runs take.
#pragma once
#include "engine/engine.hpp"
#include "records/turns.hpp"

namespace game {

using records::wicket;

inline std::string sign_of(int result) { return result == wicket ? "W" : std::to_string(result); }  // on a board

// Seconds of each of 1 to 3 legs, while a struck ball travels so long. Turning at the ends takes time of its own.
std::vector<float> run_legs(int runs, float ball_travels);
float turning_time(int runs);

class DeliveryResult {
 public:
  static DeliveryResult& instance;  // made anew with each match scene
  static bool& isPlayerBowled;
  static bool& isBallWide;  // nothing sets it

  int localDeliveryResult = 0;

  static int pDeliveryResult() { return instance.localDeliveryResult; }
  static bool pIsPlayerBowled() { return isPlayerBowled; }
  static bool pIsBallWide() { return isBallWide; }

  int GetDeliveryResult() const;                   // to score
  static int GetDeliveryResultForVisualUpdates();  // to show: the reported one as soon as there is one
  void SetDeliveryResult(int result);              // the struck ball's end is chosen
  void SetDeliveryResultInCaseOfMiss();

  // ---- promised: the game itself calls none of these
  float GetOneRunDuration() const;
  std::array<float, 2> GetTwoRunDuration() const;
  std::array<float, 3> GetThreeRunDuration() const;

 private:
  void missed();
  static std::vector<float> legs(int runs);
};

}  // namespace game
