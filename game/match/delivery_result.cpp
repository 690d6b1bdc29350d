#include "game/match/delivery_result.hpp"
#include "game/core/palvenor_config.hpp"

float turning_time(int runs) {
  using P = PalvenorConfig;
  return runs < 2 ? 0 : (runs - 1) * (P::RUN_TO_GROUND_STOP_ANIMATION_DURATION + P::TURN_BACK_ANIMATION_DURATION + P::TURN_WHILE_ANIMATION_SPEED);
}

std::vector<float> run_legs(int runs, float ball_travels) {
  const float running = ball_travels - turning_time(runs) - PalvenorConfig::DELAY_FOR_BATSMAN_TO_START_RUN_ANIM;
  if (runs == 2) {
    const float first = running * PalvenorConfig::TWO_RUNS_PERCENTAGE;
    return {first, running - first};
  }
  if (runs == 3) {
    const float leg = running * PalvenorConfig::THREE_RUNS_PERCENTAGE;
    return {leg, leg, running - 2 * leg};
  }
  return {running};
}

int DeliveryResult::GetDeliveryResult() const { return localDeliveryResult; }
int DeliveryResult::GetDeliveryResultForVisualUpdates() { return instance.localDeliveryResult; }
void DeliveryResult::SetDeliveryResult(int result) { localDeliveryResult = result; }
void DeliveryResult::SetDeliveryResultInCaseOfMiss() {}
void DeliveryResult::missed() {}
float DeliveryResult::GetOneRunDuration() const { return 1; }
std::array<float, 2> DeliveryResult::GetTwoRunDuration() const { return {1, 1}; }
std::array<float, 3> DeliveryResult::GetThreeRunDuration() const { return {1, 1, 1}; }
