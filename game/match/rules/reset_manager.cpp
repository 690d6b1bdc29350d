#include "game/match/rules/reset_manager.hpp"

#include "game/match/rules/delivery_result.hpp"
#include "game/match/rules/match_context.hpp"

SCENE_FIELDS(ResetManager)

void ResetManager::enabled() {
  the_match().while_enabled(EVENT_RECEIVED_SHOT_SELECTED, {this, &ResetManager::EventOnRecievedShotSelected});
  PalvEventHandler::while_enabled(EVENT_RECEIVED_DELIVERY_OUTCOME,
                                  {this, &ResetManager::EventOnDeliveryOutcomeReceived});
}

void ResetManager::ResetAllValues() {
  hasRecieved104 = hasRecieved105 = hasExecuted105 = isShotConnected = isForcedOut = canResetFromFielderCollectsBall =
      false;
}

void ResetManager::EventOnRecievedShotSelected(const Texts& shot) {
  hasRecieved104 = true;
  isShotConnected = shot.size() > 3 && shot[3] == "1";
  isForcedOut = shot.size() > 5 && shot[5] == "1";
}

void ResetManager::update() {
  if (hasRecieved104 && hasRecieved105 && !hasExecuted105) decide();
}

void ResetManager::decide() {
  hasExecuted105 = true;
  const int result = DeliveryResult::instance.GetDeliveryResult();
  canResetFromFielderCollectsBall = result == 0 ? isShotConnected : result <= 3;
}

bool ResetManager::pcanResetFromFielderCollectsBall() {
  if (!hasExecuted105) decide();
  return canResetFromFielderCollectsBall;
}
