// The report to the master server about a match that the opponent has left.
#include "game/club/account/player_data_info.hpp"
#include "game/club/career/career_tables.hpp"
#include "game/core/chosen_match.hpp"
#include "game/core/extensions.hpp"
#include "game/match/link/game_server_api.hpp"
#include "game/match/link/server_links.hpp"

namespace game {

std::string PlayerDataInfo::GetOppnentInfomationmatchPlayrWonByDisconnected() {
  const auto link = PalvGameWrapperApi::Instance;
  const auto network = PalvenorNetworkManager::instance;
  if (chosen_match().level.gamePlayMode != ONLINE || !link || link->GetIsOpponentBot() || !network ||
      !network->IsGameOverByDisconnected())
    return "";
  const int lost_trophies =
      DataManager::Instance->trophiesData->GetTrophies(trophies(), StringExtensions::ToInt(GetOpponentTrophy()), false);
  return write_json(RequestOpponentInfo{"1", network->IsPlayerWonByDisconnected() ? "1" : "0", GetOpponentRid(),
                                        link->GetOpponentID(), link->GetPlayerID(), std::to_string(lost_trophies)});
}

}  // namespace game
