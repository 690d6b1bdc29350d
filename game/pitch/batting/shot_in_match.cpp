#include "game/core/event_bus.hpp"
#include "game/pitch/batting/batting_m.hpp"
#include "game/pitch/batting/bot_batting_logic.hpp"
#include "game/pitch/batting/shot_rules.hpp"
#include "game/pitch/batting/timing_level.hpp"
#include "game/pitch/batting/timing_windows.hpp"
#include "game/pitch/bowling/present_delivery.hpp"
#include "game/pitch/context/match_context.hpp"

namespace game {

namespace {

BallAtBat ball_at_bat(int line, int raw_length, int delivery_type, int corrected_line) {
  const bool in_reach = corrected_line != out_of_reach;
  if (in_reach) line = corrected_line;
  return {line, raw_length, CharactersBattingLogic3::SetAndGetLateralMotionIndex(delivery_type, line), in_reach};
}

std::vector<int> occupied_positions(std::initializer_list<int> positions) {
  std::vector<int> found;
  for (auto& fielder : the_match().field())
    if (std::ranges::count(positions, fielder.position)) found.push_back(fielder.position);
  return found;
}

}  // namespace

void CharactersBattingLogic3::apply_outcome(const ShotOutcome& outcome) {
  isShotConnecting = outcome.connecting;
  selectedSector = outcome.sector;
  isForcedOut = outcome.forced_out;
  currentOutType = outcome.out_type;
  hasPlayedCorrectShot = outcome.correct;
}

void CharactersBattingLogic3::SetBattingVariablesBasedOnInput(bool, int cpLine, int cpLength, int deliveryType,
                                                              int sector, int form, int window, int correctedCpLine) {
  const BallAtBat ball = ball_at_bat(cpLine, cpLength, deliveryType, correctedCpLine);
  apply_outcome(judge_shot(ball, {sector, window, currentTimingWindowLevel, form, the_match().bowler_spins()}));
  if (hasPlayedCorrectShot) return;
  SelectCorrectSectors(ball);
  TriggerPossibleOutComeOnSectorMissmatch(sector);
}

void CharactersBattingLogic3::SetBattingVariablesForBot(bool, int cpLine, int cpLength, int deliveryType, int runsReq,
                                                        int form, bool hasToLossWicket, int) {
  const BallAtBat ball = ball_at_bat(cpLine, cpLength, deliveryType, cpLine);
  const bool hits_stumps = AllDeliveries2::GetStumpIndexBasedOnBatsmanType(the_match().right_handed()) != -1;
  const ShotOutcome outcome =
      judge_bot(ball, {runsReq, form, hasToLossWicket, BotBattingLogic::IsBotPlayingTutorialFirstBall(), hits_stumps});
  apply_outcome(outcome);
  isplayingDummyShot = outcome.dummy;
  currentTimingWindowLevel = 0;
}

void CharactersBattingLogic3::SetOutTypeOnBowlingClient(int sector, int cpLine, int cpLength, int lateralIndex,
                                                        int correctedCpLine, bool connecting) {
  const bool in_reach = correctedCpLine != out_of_reach;
  const BallAtBat ball{in_reach ? correctedCpLine : cpLine, cpLength, lateralIndex, in_reach};
  selectedSector = sector;
  currentOutType = judge_received_shot(ball, sector, connecting, the_match().bowler_spins());
}

void CharactersBattingLogic3::SetBattingVariablesBasedOnWrongTimmingIntroInput(int cpLine, int cpLength,
                                                                               int deliveryType, int sector) {
  apply_outcome({.out_type = OutType::Miss, .sector = sector});
  SelectCorrectSectors(ball_at_bat(cpLine, cpLength, deliveryType, cpLine));
  TriggerPossibleOutComeOnSectorMissmatch(sector);
}

void CharactersBattingLogic3::SetBattingVariablesForTutorial(int timingWindowLevel, float) {
  currentTimingWindowLevel = timingWindowLevel;
  currentOutType = OutType::Runs;
}

void CharactersBattingLogic3::SetBattingVariablesForDummyShot() {
  apply_outcome({.connecting = true, .correct = true, .dummy = true, .sector = 5});
  currentTimingWindowLevel = 0;
}

void CharactersBattingLogic3::ResetAlldata() {
  isShotConnecting = isForcedOut = hasPlayedCorrectShot = false;
  currentOutType = OutType::Runs;
  currentTimingWindowLevel = 0;
}

int CharactersBattingLogic3::SetAndGetLateralMotionIndex(int deliveryType, int cpLine) {
  return netLateralMotionIndex = lateral_index(the_match().release_point(), deliveryType, cpLine);
}

int CharactersBattingLogic3::GetMissedShotIndex(int cpLine, int cpLength) {
  return CharactersBattingData::tables()
      .btMasterMissShotIndex[GetIndexBasedOnCpLineAndCpLength(cpLine, cpLength)][selectedSector];
}

OutType CharactersBattingLogic3::SetOutTypeForRealPlayer(int cell, int sector) {
  currentOutType = OutType(CharactersBattingData::tables().btMasterOut[cell][sector]);
  return out_type_of_wrong_shot(cell, sector, the_match().bowler_spins());
}

void CharactersBattingLogic3::SelectCorrectSectors(const BallAtBat& ball) {
  currentSectors.clear();
  for (int sector = 0; sector < 10; ++sector)
    if (ball.is_right_sector(sector)) currentSectors.push_back(GetSectorForLeftHandedBatsman(sector));
}

void CharactersBattingLogic3::TriggerPossibleOutComeOnSectorMissmatch(int sector) {
  if (!the_match().player_bats() || (Batting_M::instance && Batting_M::instance->IsDefaultDeliverySent())) return;
  PalvEventHandler::TriggerEvent(the_match().event(EVENT_ON_SECTOR_MISMATCH), GetSectorForLeftHandedBatsman(sector));
}

int CharactersBattingLogic3::GetSectorForLeftHandedBatsman(int sector) {
  return the_match().right_handed() ? sector : 9 - sector;
}
float CharactersBattingLogic3::GetSectorBasedOnRightLeftHandedBatsman(float sector) {
  return the_match().right_handed() ? sector : 9.5f - sector;
}

int CharactersBattingLogic3::GetSector(int angle) {
  for (auto& s : CharactersBattingData::ShotSectorStructs()) {
    const bool inside = s.startAngle < s.endAngle
                            ? s.startAngle <= angle && angle < s.endAngle
                            : (s.startAngle <= angle && angle < 360) || (0 <= angle && angle < s.endAngle);
    if (inside) return s.SectorNumber;
  }
  return 0;
}

int CharactersBattingLogic3::GetEffectiveTimingWindow(float elapsedTime, float swipeDistance) {
  return CharacterTimingWindowCalculator::instance->GetCurrentTimingWindow(elapsedTime, currentTimingWindowLevel,
                                                                           swipeDistance);
}

float CharactersBattingLogic3::GetTimingBasedOnOutcome(int outcome, int level) {
  const TimingBar& bar = timing_bar(level, is_spin(AllDeliveries2::GetDeliveryType()));
  return outcome >= 1 && outcome <= 3 ? bar[3] : outcome == 6 ? bar[1] : bar[2];
}

void CharactersBattingLogic3::SetAvailableFieldersForoutType() {
  availableFieldrsforOeBallonOutType = occupied_positions({8, 9, 18, 19});
  availableFieldrsforIeBallonOutType = occupied_positions({1, 2, 11, 12});
  availableFieldrsWithDiveTwoAbility.clear();
  for (auto& fielder : the_match().field())
    if (int able = the_match().able_fielder(fielder.position, 2); able != -1)
      availableFieldrsWithDiveTwoAbility.push_back(able);
}

// ---- a bot's dismissals by kind

void CharactersBattingLogic3::SetBotOutType() {
  std::vector<int> kinds{0, 1, 2, 3};
  for (std::size_t pass = 0; pass < kinds.size(); ++pass) {
    const int drawn = random_int(0, int(kinds.size()));
    if (CheckForOutType(drawn)) return;
    kinds.erase(kinds.begin() + drawn);
  }
}

bool CharactersBattingLogic3::CheckForOutType(int kind) {
  switch (kind) {
    case 0:
      return !availableFieldrsforOeBallonOutType.empty() && SetOeBallonOutType();
    case 1:
      return !availableFieldrsforIeBallonOutType.empty() && SetIeBallonOutType();
    case 2:
      return !occupied_positions({the_match().right_handed() ? 22 : 23}).empty() && SetOeSlipOutType();
    case 3:
      return SetIeKeeperOutType();
    default:
      return false;
  }
}

bool CharactersBattingLogic3::SetOeBallonOutType() {
  if (!the_match().right_handed() && availableFieldrsforIeBallonOutType.empty()) return false;
  currentOutType = OutType::OEBalloon;
  selectedSector = 8;
  return true;
}
bool CharactersBattingLogic3::SetIeBallonOutType() {
  if (!the_match().right_handed() && availableFieldrsforOeBallonOutType.empty()) return false;
  currentOutType = OutType::IEBalloon;
  selectedSector = 1;
  return true;
}
bool CharactersBattingLogic3::SetOeSlipOutType() {
  currentOutType = OutType::OESlips;
  return true;
}
bool CharactersBattingLogic3::SetIeKeeperOutType() {
  currentOutType = OutType::IEKeeper;
  return true;
}

}  // namespace game
