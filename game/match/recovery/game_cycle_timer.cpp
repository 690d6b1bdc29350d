#include "game/match/recovery/game_cycle_timer.hpp"

#include <cmath>

#include "engine/script/calls.hpp"
#include "game/core/game_constants.hpp"
#include "game/match/link/game_server_api.hpp"
#include "game/match/link/server_links.hpp"
#include "game/match/recovery/reconnect_popup.hpp"

namespace game {

Ref<GameCycleTimer>& GameCycleTimer::instance = initially();
bool& GameCycleTimer::isWaitTimeEnable = initially(false);

SCENE_FIELDS(GameCycleTimer, waitTimeText)

static float GetRemainingTimeBasedOnBall() { return reconnect_manager().GetRemainingTimeBasedOnBall(); }
SCRIPT_CALLS(GameCycleTimer, &GetRemainingTimeBasedOnBall, &GameCycleTimer::TotalRemainingTime,
             &GameCycleTimer::isWaitTimeEnable)

constexpr auto start_delay = 1200ms;

void GameCycleTimer::created() {
  instance = this;
  isWaitTimeEnable = false;
}

void GameCycleTimer::StartFirstTimeEnableTimer() {
  reconnect_manager().UpdateIsFirstTimeGameStart(true);
  reconnect_manager().DeliverySelectedRecived(true, "GameCycleTimer");
  reconnect_manager().ShotSelectedRecived(true);
  EnableTimer(0);
}

// If it is started several times, only the first start whose delay ends begins the countdown.
Task<> GameCycleTimer::EnableTimer(int extra_milliseconds) {
  stop_counting();
  TotalRemainingTime = reconnect_manager().GetRemainingTimeBasedOnBall();
  const int resets = reset_count_;
  co_await delay(std::chrono::milliseconds(extra_milliseconds) + start_delay);
  if (!alive() || resets != reset_count_ || isWaitTimeEnable) co_return;
  isWaitTimeEnable = true;
  pauseTimer = false;
  EnableWaitTimer(TotalRemainingTime = reconnect_manager().GetRemainingTimeBasedOnBall());
}

Task<> GameCycleTimer::EnableWaitTimer(float total_seconds) {
  show_remaining_time();
  timeStart = now().real;
  ElapsTime = 0;
  EnableTimerCancelationSource = std::stop_source();
  const auto stopped = EnableTimerCancelationSource.get_token();
  while (co_await delay(1s, stopped) && alive() && isWaitTimeEnable) {
    const auto popups = ReconnectPopup::Instance;
    if (popups && (popups->IsReconnectPopUserEnable() || popups->IsReconnectPopOpponent())) ProcessPauseGameCycle();
    if (!pauseTimer) {
      ElapsTime = float(std::chrono::floor<std::chrono::seconds>(now().real - timeStart).count());
      TotalRemainingTime = total_seconds - ElapsTime;
    }
    show_remaining_time();
    const bool is_message_late = ShouldExpectGameCycleTimeOut(TotalRemainingTime, total_seconds);
    if (!is_message_late && (TotalRemainingTime > 0 || (popups && popups->isReconnectTimeoutOver))) continue;
    isWaitTimeEnable = false;
    reconnect_manager().HandleGameCycleTimeOut(!is_message_late);
  }
}

float GameCycleTimer::GetRamainingTimeExpireFor_102(float, float total_seconds) {
  return total_seconds - PalvenorConfig::RAMINING_TIME_FOR_EXPECT_DELIVER_SELECTED;
}
float GameCycleTimer::GetRamainingTimeExpireFor_104(float, float total_seconds) {
  return total_seconds - PalvenorConfig::RAMINING_TIME_FOR_EXPECT_SHOT_SELECTED;
}

bool GameCycleTimer::ShouldExpectGameCycleTimeOut(float remaining, float total_seconds) const {
  if (is_against_bot()) return false;
  if (reconnect_manager().IsPlayerBatting())
    return remaining <= GetRamainingTimeExpireFor_102(remaining, total_seconds) &&
           !reconnect_manager().IsDeliverySelectedRecived();
  return remaining <= GetRamainingTimeExpireFor_104(remaining, total_seconds) &&
         !reconnect_manager().IsShotSelectedRecived();
}

void GameCycleTimer::ProcessPauseGameCycle() {
  if (isWaitTimeEnable) pauseTimer = true;
}
void GameCycleTimer::ProcessResumeCycle() {
  if (!isWaitTimeEnable || !std::exchange(pauseTimer, false)) return;
  timeStart = now().real - std::chrono::seconds(int(ElapsTime));
}

void GameCycleTimer::ResetData() {
  ++reset_count_;
  stop_counting();
  pauseTimer = false;
  ElapsTime = 0;
  if (waitTimeText) waitTimeText->text.clear();
}

void GameCycleTimer::stop_counting() {
  EnableTimerCancelationSource.request_stop();
  isWaitTimeEnable = false;
}

void GameCycleTimer::show_remaining_time() {
  if (waitTimeText) waitTimeText->text = "00:" + decimal(TotalRemainingTime);
}

}  // namespace game
