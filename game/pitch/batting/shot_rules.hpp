// The effect of a shot on a ball. The rules are pure functions. CharactersBattingLogic3 calls them with the values of
// the match and stores the outcome for all actors.
#pragma once
#include "engine/engine.hpp"
#include "game/pitch/batting/right_shots.hpp"
#include "game/pitch/bowling/ball_length.hpp"
#include "records/match/messages.hpp"

namespace game {

constexpr int out_of_reach = -1;  // replaces the contact line if the batter has stepped too far away

struct BallAtBat {  // a ball when it reaches the batter, mirrored to a right-hander's frame
  int line = 1;     // contact line 1 to 6, after the batter's steps across the crease
  int raw_length = BallLength::full;
  int lateral = 0;  // sideways movement: 0 to 2
  bool in_reach = true;
  int cell() const;                        // 0 to 23: the row of the batting tables
  bool is_right_sector(int sector) const;  // whether a shot into that sector is right for this ball
};

struct ShotOutcome {
  OutType out_type = OutType::Runs;
  bool connecting = false, forced_out = false, correct = false, dummy = false;
  int sector = 0;
  bool operator==(const ShotOutcome&) const = default;
};

struct PlayedShot {
  int sector = 0;  // in a right-hander's frame
  int window = records::Shot::perfect;
  int level = 1;         // timing-window level; 7 is the super shot
  int form = 0;          // number of wrong shots that the batter still survives
  bool spinner = false;  // of the bowler
};
ShotOutcome judge_shot(const BallAtBat& ball, const PlayedShot& shot);
OutType out_type_of_wrong_shot(int cell, int sector, bool spinner);
// For the other device, which only receives the sector and `connecting`. Must give the same out type.
OutType judge_received_shot(const BallAtBat& ball, int sector, bool connecting, bool spinner);

struct BotPlan {
  int runs = 0, form = 0;
  bool loses_wicket = false, first_ball = false;  // first_ball: the bot must be out, whatever the plan
  bool ball_hits_stumps = false;
};
ShotOutcome judge_bot(const BallAtBat& ball, const BotPlan& plan);

int lateral_movement(int delivery_type);  // -2 to 2; positive moves towards a right-hander
int lateral_index(int release_point, int delivery_type, int line);

class CharactersBattingLogic3 {
 public:
  // The outcome of the present ball.
  static bool& isShotConnecting;
  static int& selectedSector;
  static bool& isForcedOut;
  static OutType& currentOutType;
  static int& currentTimingWindowLevel;
  static bool& hasPlayedCorrectShot;
  static bool& isplayingDummyShot;
  static int& netLateralMotionIndex;
  // After a wrong shot: the right sectors, for the striker's hand.
  static std::vector<int>& currentSectors;
  static std::vector<int>& availableFieldrsforOeBallonOutType;
  static std::vector<int>& availableFieldrsforIeBallonOutType;
  static std::vector<int>& availableFieldrsWithDiveTwoAbility;  // promised: never read

  // Setters of the outcome. Exactly one of these is called for each ball.
  static void SetBattingVariablesBasedOnInput(bool isBatsmanRightHanded, int cpLine, int cpLength, int deliveryType,
                                              int sector, int currentForm, int timingWindow, int correctedCpLine);
  static void SetBattingVariablesForBot(bool isBatsmanRightHanded, int cpLine, int cpLength, int deliveryType,
                                        int runsReq, int form, bool hasToLossWicket, int correctedCpline);
  static void SetOutTypeOnBowlingClient(int sector, int cpLine, int cpLength, int lateralIndex, int correctedCpLine,
                                        bool connecting);
  // A swipe to the wrong side while the ball is held in the air. It always counts as wrong.
  static void SetBattingVariablesBasedOnWrongTimmingIntroInput(int cpLine, int cpLength, int deliveryType, int sector);
  static void SetBattingVariablesForTutorial(int timingWindowLevel, float tapAngle);
  static void SetBattingVariablesForDummyShot();
  static void ResetAlldata();

  static int GetIndexBasedOnCpLineAndCpLength(int cpLine, int cpLength);
  static int SetAndGetLateralMotionIndex(int deliveryType, int cpLine);  // for the present bowler
  static void SetCurrentTimingWindowLevel(int level) { currentTimingWindowLevel = level; }
  static int GetMissedShotIndex(int cpLine, int cpLength);  // the clip of a miss into the chosen sector
  static int GetShotSectorForBot(int lateralIndex, bool canReturnCorrectQuad, int index);  // index: BallAtBat::cell

  // Conversion of sectors for the striker's hand.
  static int GetSectorForLeftHandedBatsman(int sector);
  static float GetSectorBasedOnRightLeftHandedBatsman(float sector);

  // The fraction of the ball's flight after which a bot plays.
  static float GetTimingBasedOnOutcome(int outcome, int level);
  static void SetAvailableFieldersForoutType();

  // A bot's dismissals by kind; the planner uses the tables instead.
  static bool CheckForOutType(int kind);
  static bool SetOeBallonOutType();
  static bool SetIeBallonOutType();
  static bool SetOeSlipOutType();
  static bool SetIeKeeperOutType();

  // ---- promised: the game itself calls none of these
  static int GetAbsoluteLateralMotionIndex(int deliveryType) { return lateral_movement(deliveryType); }
  static bool ShouldConnectShot() { return currentOutType != OutType::Miss; }
  // The steps of judging a wrong shot; they read and set currentOutType.
  static OutType SetOutTypeForRealPlayer(int index, int selectedSector);
  static OutType SetOutType(int index, int selectedSector, bool fielderAvailableInSlip);
  static bool SetBatsmanForcedOut(bool isBotPlayingBatting);
  static int GetSector(int angle);
  static int GetEffectiveTimingWindow(float elapsedTime, float swipeDistance);
  static void SetBotOutType();

 private:
  static void apply_outcome(const ShotOutcome& outcome);
  static void SelectCorrectSectors(const BallAtBat& ball);
  static void TriggerPossibleOutComeOnSectorMissmatch(int sector);
};

}  // namespace game
