// A bot's batting: before each ball it decides how many runs it wants and whether it gets out, and writes the shot
// message that a human opponent would have sent. A chase is planned at its first ball, so that the match ends as it was
// arranged.
#pragma once
#include "engine/engine.hpp"
#include "game/pitch/bowling/catalogue_ball.hpp"

namespace game {

struct BotBattingSlots {
  std::vector<int> slots;
};

struct BotBattingLogicData {
  // By the player's XP level: three targets that cut chases into bands.
  std::vector<BotBattingSlots> botWinLossRatioData;
  std::vector<BotBattingSlots> chaseInBalls;  // by band: the plan's length in balls, [first, second)
  static const BotBattingLogicData& asset();
  void Initialize() const;
};

class BotBattingLogic {
 public:
  enum class BallType { Prefect, Good, Bad, Early, None };

  static inline BallType& ballType = each_match(BallType::Prefect);
  static inline int& runsReq = each_match(0);
  static inline int& wanted_runs = initially(-1);   // of a script, for each ball; -1: as it likes
  static inline bool& means_it = initially(false);  // offline, too, it plans its chase as against somebody online
  // the plan of a chase: it is used up from its last place to its first
  static inline int& totalBallsRequiredToCompleteMatch = each_match(-1);  // -1: no plan yet
  static inline int& ballsRequiredToCompletedMatch = each_match(-1);      // still to come, this ball included
  static inline int& targetScoreSlotIndex = each_match(-1);
  static inline int& minimumRunsToScore = initially(8);  // targets up to this are always chased to win
  static inline bool& hasToLossWicket = each_match(false);
  static inline std::vector<int>& ballNumbersToLossWickets = each_match();  // places in the plan, highest first
  static inline std::vector<int>& scoringCurveList = each_match();          // runs by place

  static std::string GetBotBattingEvent(const DeliveryLogicAsset2& selectedDeliv);
  static int GetExpectedResult() { return runsReq; }
  static void ResetBotBattingVariables();
  static bool IsBotPlayingTutorialFirstBall();

  static BallType GetBallType();
  static int GetRunsRequired();
  static int CalculateRunsForBotBatting(BallType type);
  static int GetTargetScoreSlotIndex(int targetScore);
  static int GetRequiredBallsToCompleteMatch(int targetScore, int ballsCompleted);
  static void GenerateRandomBallNumbersList(int minRange, int maxRange);
  static void CheckForConsecutiveAndUpdateList();
  static void SetScoringCurve(int balls, int targetScore);
  static void CompareAndUpdateScoringCurveNadBallNumberList();
  static int GetRunsToScore(int ballsLeft, int requiredRuns, int targetScore, BallType type);
  static int GetRunsForBotLossCondition(float strikeRate);
  static int GetRunsForBotWinCondition(float strikeRate);
  static int GetRunsReqBasedOnTargetScore(int gameplayMode);
  static int GetRunsReqBasedOnTargetScoreForOfflineMode(int reqScore);
  static int GetTimingWindowBasedOnRuns(int runs);  // the shot's window: 1 perfect, 2 good, 3 ok
  static void SetBatsmanFormBasedOnShot();
  static std::string GetBattingEventData(int shotSelector, int shotTimingWindowOnBattingClient, bool isShotConnected,
                                         int shotType, int isForceOut, int timingWindowLevel);

  // older rules that no match asks
  static int CalculateTimingWindowValues(BallType type);
  static int GetNewtimimgWindowForCharacter(int window, bool spin);
  static int GetTimingWindowBasedOnDelivery(BallType type);
  static int CalculateRuns(BallType type);
};

}  // namespace game
