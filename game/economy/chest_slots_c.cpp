#include "game/economy/chest_slots_c.hpp"

#include "game/core/extensions.hpp"
#include "game/net/backend/palvenor_api_wrapper.hpp"
#include "game/player/player_data_info.hpp"

Task<> ChestSlots_C::RequestRewardChestOnGameOver(std::string lastChestSquenceIndex) {
  lastPopulatedChestId = StringExtensions::ToInt(lastChestSquenceIndex);
  co_await delay(1s);  // the result screen opens first
  PalvenorApiWrapper::API.Chest.RequestChestReward(lastPopulatedChestId, PlayerDataInfo::GetIfPlayerPlayedTutorial())
      .OnReceiveJsonResponse({});
}
