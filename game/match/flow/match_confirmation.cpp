#include "game/match/flow/match_confirmation.hpp"

#include "engine/runtime/values.hpp"
#include "records/match/messages.hpp"

namespace game {

MatchConfirmation::MatchConfirmation(const records::ResponseConnectMatchMakingServer& match) {
  const std::string &own_id = match.Ms, &opponent_id = match.OpponentMs;
  const bool bot = match.botMode == "1", master = match.isPlayerisMaster == "1";
  // Two players use the room of the one who bats first. Against a bot it is always the player's own.
  players = {bot || master ? own_id : opponent_id, own_id, opponent_id, master, bot, master ? own_id : opponent_id};
  opponent_line_up = {0, match.teamConfiguration.tmChar, match.teamConfiguration.wkpId, {}};
  for (const auto& place : match.teamConfiguration.field)
    opponent_line_up.field.emplace_back(place.id, place.p, place.d);

  const auto address = records::split_fields(std::string(match.desiredIpandPort));
  if (own_id.empty() || opponent_id.empty()) fault = "players without ids";
  else if (address.size() != 2 || address[0].empty() || !rt::read_value(address[1], port)) fault = "no address";
  else if (!rt::read_value(std::string(match.matchFix), matchFix) || matchFix < -1 || matchFix > 1)
    fault = "no plan for a bot";
  else if (match.protoPlayerShortInfoList.empty()) fault = "nothing about the opponent";
  else fault = opponent_line_up.fault().value_or("");
  if (fault.empty()) ip = address[0];
}

}  // namespace game
