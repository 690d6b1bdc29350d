// A cricketer's figures in the current match.
#pragma once
#include <string>

#include "engine/storage/json.hpp"

namespace game {

struct BattingStats {
  int runs = 0;
  float strikeRate = 0;  // runs per hundred balls
  int lastBallRuns = 0;
  int consecutiveBoundary = 1, consecutiveSix = 1;  // 1: none in a row yet
  int dotBalls = 0;
  int ballsFaced = 0;  // without wides
  int boundary = 0, six = 0;
  std::string batsmanName;
  int duck = 0;  // counted only for the player's own side
  int runsAgainstSpinners = 0, runsAgainstBowlers = 0;
  int fours = 0;
  int consecutiveFours = 1;
  int currentRuns = 0;  // off the latest ball; Reset() keeps it

  int pRuns() const { return runs; }
  int pDotBalls() const { return dotBalls; }
  int pBoundary() const { return boundary; }
  int pSix() const { return six; }
  int pFours() const { return fours; }
  const std::string& pBatsmanName() const { return batsmanName; }
  int pRunsAgainstSpinners() const { return runsAgainstSpinners; }
  int pRunsAgainstBowlers() const { return runsAgainstBowlers; }
  int pConsecutiveBoundary() const { return consecutiveBoundary == 1 ? 0 : consecutiveBoundary; }
  int pConsecutiveSix() const { return consecutiveSix == 1 ? 0 : consecutiveSix; }
  void Reset() {
    int latest = currentRuns;
    *this = {};
    currentRuns = latest;
  }

  // ---- promised: the game itself calls none of these
  float pStrikeRate() const { return strikeRate; }
  int pLastBallRuns() const { return lastBallRuns; }
  int pBallsFaced() const { return ballsFaced; }
  int pDuck() const { return duck; }
  int pConsecutiveFours() const { return consecutiveFours == 1 ? 0 : consecutiveFours; }
};

struct BowlingStats {
  enum BallType { InSwing, OutSwing, Straight, None };
  BallType ballType = None;
  int speedFactor = 0;
  int maidenOverCount = 0;
  std::string bowlerName;
  int wickets = 0, runsConceded = 0;
  float bowlingAverge = 0;     // runs per wicket; all runs if there is no wicket yet
  float totalBallsBowled = 0;  // including wides
  int hattrickWickets = 0;
  int runsConcededUsingSpinner = 0, runsConcededUsingPacer = 0;
  int wicketsUsingSpinner = 0, wicketsUsingPacer = 0;  // counted only for the player's own side
  int dotBalls = 0;

  const std::string& pBowlerName() const { return bowlerName; }
  int pWickets() const { return wickets; }
  int pRunsConceded() const { return runsConceded; }
  int pHattrickWickets() const { return hattrickWickets; }
  int pRunsConcededUsingSpinner() const { return runsConcededUsingSpinner; }
  int pRunsConcededUsingPacer() const { return runsConcededUsingPacer; }
  int pWicketsUsingSpinner() const { return wicketsUsingSpinner; }
  int pWicketsUsingPacer() const { return wicketsUsingPacer; }
  int pDotBalls() const { return dotBalls; }
  void Reset() { *this = {}; }

  // ---- promised: the game itself calls none of these
  BallType pBallType() const { return ballType; }
  int pSpeedFactor() const { return speedFactor; }
  int pMaidenOverCount() const { return maidenOverCount; }
  float pBowlingAverage() const { return bowlingAverge; }
  float pTotalBallsBowled() const { return totalBallsBowled; }
};

struct LocalPlayerStats {  // figures of the player's side in a match
  int winLoss = 0;
  int runsScored = 0, ballsFaced = 0, nof6s = 0, nof4s = 0, duck = 0;
  int runsGiven = 0, wicketsTaken = 0, ballsBowled = 0, maiden = 0, hattrick = 0;
  int isPlayingTutorial = 0;
  int wicketsLost = 0;
  JSON_FIELDS(winLoss, runsScored, ballsFaced, nof6s, nof4s, duck, runsGiven, wicketsTaken, ballsBowled, maiden,
              hattrick, isPlayingTutorial, wicketsLost)
};

}  // namespace game
